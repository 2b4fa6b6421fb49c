using Vorel.Audio.Voiceovers.Assets;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>The great tree: it grows, and the way back is shown now and then.</summary>
public class TreetopVoiceoverEventHandler : VoiceoverEventHandler
{
    public const float TAP_TIMER_TIME = 15;

    readonly Vorel.Utilities.Timer m_TapTimer = new();
    const int Known = 4;                                                                    // after so many presents one knows the way
    float rest = TAP_TIMER_TIME / 2;                                                        // who looks for long is called ever more rarely

    [Pausable] protected override void OnFrame() => m_TapTimer.Update();

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        switch (eventKey)
        {
            case "EventTapFairyGuide":
                bool rests = m_TapTimer.IsStarted || rest < TAP_TIMER_TIME && CustomSaveManager.Instance.DailyBonusViewCount >= Known;
                if (!m_TapTimer.IsStarted) m_TapTimer.Start(rest *= 2);
                Say(rests ? "" : Key.TREE_EXIT, onStart, onEnd);
                break;
            case "TreetopEvolutionStarted":
                Say(eventObject switch { 0 => Key.EVOLUTION_1, 1 => Key.EVOLUTION_2, 2 => Key.EVOLUTION_3, 3 => Key.EVOLUTION_4, _ => "" }, onStart, onEnd);
                break;
        }
    }
}
