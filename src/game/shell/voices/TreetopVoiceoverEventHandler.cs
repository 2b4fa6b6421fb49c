using Vorel.Audio.Voiceovers.Assets;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>Voice lines of the treetop: the tree grows, and now and then a hint shows the way back.</summary>
public class TreetopVoiceoverEventHandler : VoiceoverEventHandler
{
    public const float TAP_TIMER_TIME = 15;

    readonly Vorel.Utilities.Timer m_TapTimer = new();
    const int MaxHintedRewards = 4;                                                         // after this many rewards, the way is known
    float hintDelay = TAP_TIMER_TIME / 2;                                                   // doubles each time, so the hint gets rarer

    [Pausable] protected override void OnFrame() => m_TapTimer.Update();

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        switch (eventKey)
        {
            case "EventTapFairyGuide":
                bool isSkipped = m_TapTimer.IsStarted || hintDelay < TAP_TIMER_TIME && CustomSaveManager.Instance.DailyBonusViewCount >= MaxHintedRewards;
                if (!m_TapTimer.IsStarted) m_TapTimer.Start(hintDelay *= 2);
                Say(isSkipped ? "" : Key.TREE_EXIT, onStart, onEnd);
                break;
            case "TreetopEvolutionStarted":
                Say(eventObject switch { 0 => Key.EVOLUTION_1, 1 => Key.EVOLUTION_2, 2 => Key.EVOLUTION_3, 3 => Key.EVOLUTION_4, _ => "" }, onStart, onEnd);
                break;
        }
    }
}
