using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>A line that asks for something to be done.</summary>
public class Instruction : Voiceover
{
    [Stored] public float m_Again;                                                          // seconds of rest after which it is repeated
}

/// <summary>Says an instruction again to a child that only looks on: after ever longer rests, until it does something.
/// Another line or another screen ends it.</summary>
public sealed class Reminder : SingletonComponent<Reminder>
{
    static string? task;
    static View? home;                                                                      // where that is to be done
    static (string? line, View? place) question;
    static readonly Dictionary<string, int> asked = [];
    const float Usual = 20;
    const int Rarest = 2;                                                                   // doublings

    VoiceoverResource? line;
    View? view;
    float rest, time;

    static Reminder()
    {
        Statics.OnReset(() => (task, home, question) = (null, null, default));
        Memory.OnNextChild(asked.Clear);
    }

    /// <summary>What there is to do here while nothing else was asked for.</summary>
    public static string? Task
    {
        set
        {
            (task, home) = (value, Here);
            Forget();
        }
    }

    /// <summary>Nobody helps with this task any more. What has been asked for since holds.</summary>
    public static void End(string line)
    {
        if (task == line) Task = null;
    }

    /// <summary>What was said last cannot be done now: it is not said again.</summary>
    public static void Forget() => Current?.Await(null);

    /// <summary>This line asks for something on the open screen. Elsewhere it only tells.</summary>
    public static void Asks(string line) => question = (line, Here);

    /// <summary>It was said last of all that asks for something, and will be said again.</summary>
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

    void OnStarted(ManagedVoiceover it)
    {
        if (it.Resource is not { } said || !VoiceoverManager.Instance.Speaks(it)) return;
        if (said.Name == task) asked[said.Name] = asked.GetValueOrDefault(said.Name) + 1;
        if (said.Name == line?.Name) (rest, time) = (rest * 2, 0);
        else Await(said is Instruction || question == (said.Name, Here) ? said : null);
    }

    void Await(VoiceoverResource? said)
    {
        line = VoiceoverEventHandler.GetVoiceoverResource(said?.Name ?? task ?? "");
        (rest, time) = (Again, 0);
        view = said == null ? home : Here;
    }

    // What there is to do was said at the last visit, too: each time there is longer to look round.
    float Again => ((line as Instruction)?.m_Again ?? Usual) * (line?.Name == task ? 1 << Math.Min(asked.GetValueOrDefault(task ?? ""), Rarest) : 1);

    static View? Here => FlowManager.Current?.CurrentView;

    protected override void OnFrame()
    {
        if (line == null) return;
        if (view is { Exists: false })                                                                // that screen is gone
        {
            if (view == home) line = null;
            else Await(null);
        }
        else if (!Input.IsIdle) (rest, time) = (Again, 0);
        else if (VoiceoverManager.Instance.IsPlaying) time = 0;
        else if ((view?.IsAtRest ?? Here is null) && !Time.IsPaused && (time += Time.Delta) >= rest)
        {
            time = 0;
            VoiceoverEventHandler.PlayVO(line, null, null);
        }
    }
}
