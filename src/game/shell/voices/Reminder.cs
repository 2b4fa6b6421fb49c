using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>A line that asks the player to do something.</summary>
public class Instruction : Voiceover
{
    [Stored] public float m_RepeatDelay;                                                    // seconds without input after which it is repeated
}

/// <summary>Repeats an instruction to an idle player, with increasing delays. Input resets the delay.
/// Another line or another screen ends it.</summary>
public sealed class Reminder : SingletonComponent<Reminder>
{
    static string? task;
    static View? taskView;                                                                  // the screen of that task
    static (string? line, View? view) pageInstruction;
    static readonly Dictionary<string, int> taskCounts = [];
    const float DefaultDelay = 20;
    const int MaxDoublings = 2;

    VoiceoverResource? line;
    View? view;
    float delay, idleTime;

    static Reminder()
    {
        Statics.OnReset(() => (task, taskView, pageInstruction) = (null, null, default));
        PlayerStatics.OnReset(taskCounts.Clear);
    }

    /// <summary>What to do on this screen while there is no other instruction.</summary>
    public static string? Task
    {
        set
        {
            (task, taskView) = (value, CurrentView);
            CancelInstruction();
        }
    }

    /// <summary>Ends this task. A task set since then stays active.</summary>
    public static void End(string line)
    {
        if (task == line) Task = null;
    }

    /// <summary>Stops repeating the last instruction, as it cannot be followed now.</summary>
    public static void CancelInstruction() => Current?.SetLine(null);

    /// <summary>Makes a line count as an instruction, but only on the current screen.</summary>
    public static void TreatAsInstruction(string line) => pageInstruction = (line, CurrentView);

    /// <summary>Whether this line is the last instruction and will be repeated.</summary>
    public static bool IsAsking(string line) => Current?.line?.Name == line;

    protected override void Initialize()
    {
        base.Initialize();
        VoiceoverManager.VoiceoverStarted += OnStarted;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        VoiceoverManager.VoiceoverStarted -= OnStarted;
    }

    void OnStarted(ManagedVoiceover voiceover)
    {
        if (voiceover.Resource is not { } resource || !VoiceoverManager.Instance.IsCurrent(voiceover)) return;
        if (resource.Name == task) taskCounts[resource.Name] = taskCounts.GetValueOrDefault(resource.Name) + 1;
        if (resource.Name == line?.Name) (delay, idleTime) = (delay * 2, 0);
        else SetLine(resource is Instruction || pageInstruction == (resource.Name, CurrentView) ? resource : null);
    }

    void SetLine(VoiceoverResource? instruction)
    {
        line = VoiceoverEventHandler.GetVoiceoverResource(instruction?.Name ?? task ?? "");
        (delay, idleTime) = (RepeatDelay, 0);
        view = instruction == null ? taskView : CurrentView;
    }

    // The delay for a task grows each time it has been said, to leave more time to look around.
    float RepeatDelay => ((line as Instruction)?.m_RepeatDelay ?? DefaultDelay)
        * (line?.Name == task ? 1 << Math.Min(taskCounts.GetValueOrDefault(task ?? ""), MaxDoublings) : 1);

    static View? CurrentView => FlowManager.Current?.CurrentView;

    protected override void OnFrame()
    {
        if (line == null) return;
        if (view is { Exists: false })                                                                // the screen is gone
        {
            if (view == taskView) line = null;
            else SetLine(null);
        }
        else if (!Input.IsIdle) (delay, idleTime) = (RepeatDelay, 0);
        else if (VoiceoverManager.Instance.IsPlaying) idleTime = 0;
        else if ((view?.IsIdle ?? CurrentView is null) && !Time.IsPaused && (idleTime += Time.Delta) >= delay)
        {
            idleTime = 0;
            VoiceoverEventHandler.PlayVO(line, null, null);
        }
    }
}
