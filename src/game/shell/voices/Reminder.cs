using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorel.Patterns.Singleton;
using Vorel.Pausing;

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

    Instruction? line;
    View? view;
    float rest, time;

    static Reminder() => Statics.OnReset(() => (task, home) = (null, null));

    /// <summary>What there is to do here while nothing else was asked for.</summary>
    public static string? Task
    {
        set
        {
            (task, home) = (value, Here);
            if (!IsInstanceNull) Instance.Await(null);
        }
    }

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
        if (it.Resource is not { } said || it.AudioSource?.Sound != said.AudioClip) return;                                   // it was ignored
        if (said.Name == line?.Name) (rest, time) = (rest * 2, 0);
        else Await(said as Instruction);
    }

    void Await(Instruction? said)
    {
        line = VoiceoverEventHandler.GetVoiceoverResource(said?.Name ?? task ?? "") as Instruction;
        (rest, time) = (line?.m_Again ?? 0, 0);
        view = said == null ? home : Here;
    }

    static View? Here => FlowManager.Current?.CurrentView;

    protected override void OnFrame()
    {
        if (line == null) return;
        if (view is { Exists: false }) line = null;                                                   // that screen is gone
        else if (!Input.IsIdle) (rest, time) = (line.m_Again, 0);
        else if (VoiceoverManager.Instance.IsPlaying) time = 0;
        else if (Here == view && (view is null || !FlowManager.Instance.IsBusy) && !PauseManager.Instance.IsPaused && (time += Time.Delta) >= rest)
        {
            time = 0;
            VoiceoverEventHandler.PlayVO(line, null, null);
        }
    }
}
