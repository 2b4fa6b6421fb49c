using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>Voice lines of the carousel: the horses' names, their stories, and how to choose one.</summary>
public class CarouselVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string FORCE_STOP_VO = "Force_Stop_Vo";
    const string MainMenu = "MainMenuView";

    static bool m_HasPlayedReachedVO;
    static int lockedIdleCount, trophyHintCount;
    static readonly Dictionary<eCharacterId, bool> m_BioVoPlayed = eCharacterId.ALL.ToDictionary(horse => horse, _ => false);

    /// <summary>True for mares.</summary>
    public readonly Dictionary<eCharacterId, bool> CHARACTER_GENDER_DICTIONARY = new()
    {
        [eCharacterId.CRIMSON] = true, [eCharacterId.LILY] = true, [eCharacterId.MAPLE] = true, [eCharacterId.MINT] = false, [eCharacterId.OAKHEART] = false,
        [eCharacterId.ORCHID] = true, [eCharacterId.ROSE] = true, [eCharacterId.STAR_FLOWER] = false,
        [eCharacterId.THORN] = false, [eCharacterId.VIOLET] = true,
    };

    readonly Vorel.Utilities.Timer m_BioVoTimer = new();
    bool m_PlayVOs = true;
    int tapHintCount, idleCount;
    eCharacterId? m_CharacterBioVo;
    VoiceoverResource? currentLine;

    static CarouselVoiceoverEventHandler() => PlayerStatics.OnReset(() =>
    {
        m_HasPlayedReachedVO = false;
        lockedIdleCount = trophyHintCount = 0;
        foreach (var horse in eCharacterId.ALL) m_BioVoPlayed[horse] = false;
    });

    [Pausable] protected override void OnFrame() => m_BioVoTimer.Update();

    /// <summary>The main menu also sends plain strings.</summary>
    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (args is not string text || subject.GetType().Name != MainMenu) return;
        switch (text)
        {
            case "EVENT_STOP_VOS":
                VoiceoverManager.Instance.Stop();
                m_PlayVOs = false;
                break;
            case "EVENT_ENABLE_VOS":
                m_PlayVOs = true;
                break;
        }
    }

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        var horse = HorseOf(eventObject);
        switch (eventKey)
        {
            case "EventReachedCarousel":
                bool isFirst = m_PlayVOs && !m_HasPlayedReachedVO;
                m_HasPlayedReachedVO |= isFirst;
                Say(isFirst ? Key.SELECT_HORSE_SWIPE : "", onStart, onEnd);
                break;
            case "EventCharacterArrived":
                idleCount = 0;
                StopLine();
                break;
            case "EventCharacterSelected":
                Say(m_PlayVOs && horse is not null ? "CHARACTER_NAME_" + Key.NameOf(horse) : "", onStart, onEnd);
                break;
            case "EventCarouselInactivity":
                SayWhileIdle(horse, onStart, onEnd);
                break;
            case "EventEndlessModeUnlocked":
                bool isMare = false;
                bool isKnown = m_PlayVOs && horse is not null && CHARACTER_GENDER_DICTIONARY.TryGetValue(horse, out isMare);
                Say(!isKnown ? "" : isMare ? Key.ENDLESS_MODE_F : Key.ENDLESS_MODE_M, onStart, onEnd);
                break;
            case "TROPHY_FTUX":
                Say(WithBackoff(trophyHintCount + 1, Key.FTUX_17_ACHIEVEMENTS), onStart, line =>
                {
                    if (FlowManager.Current?.CurrentView is MainMenuView { IsIdle: true }) trophyHintCount++;     // interrupted lines do not count
                    onEnd?.Invoke(line);
                });
                break;
            case FORCE_STOP_VO:
                m_BioVoTimer.Stop();
                break;
        }
    }

    // An owned horse tells its story until it has been heard to the end. A locked one alternates between its story and a line saying
    // that it can be met later, or that it is waiting once there are enough embers; ever more rarely, as nobody may be listening.
    void SayWhileIdle(eCharacterId? horse, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        VoiceoverResource? voice = null;
        if (m_PlayVOs && horse is not null && !PayoffController.IsInPayoff && (!StoreExtensions.IsItemLocked(horse) || int.IsPow2(++idleCount)))
        {
            m_CharacterBioVo = horse;
            bool isLocked = StoreExtensions.IsItemLocked(horse), tellsStory = !m_BioVoPlayed[horse] || isLocked && ++lockedIdleCount % 2 == 0;
            voice = GetVoiceoverResource(isLocked && !tellsStory ? NextLockedHorseLine(horse)
                : tellsStory ? Key.NameOf(horse) + "_BIO" : CustomSaveManager.Instance.HasViewedStable ? "" : WithBackoff(++tapHintCount, Key.SELECT_HORSE_TAP));
            if (voice != null && tellsStory) StartBioTimer(voice);
        }
        PlayVO(currentLine = voice, onStart, onEnd);
    }

    static string NextLockedHorseLine(eCharacterId horse) =>
        EmberManager.Instance.CurrentEmbers >= StoreExtensions.GetEmberCost(horse) ? StoreVoiceoverEventHandler.NextInvitation(horse)
        : lockedIdleCount % 4 == 1 ? Key.CAROUSEL_IDLE_RANDOM_LOCKED : Key.UPSELL_CHARACTER;

    // Stops the line of a horse that has moved on. Its story will start from the beginning.
    void StopLine()
    {
        m_BioVoTimer.Stop();
        if (Pending.Take(ref currentLine) is { } line) VoiceoverManager.Instance.Stop(line);
    }

    void StartBioTimer(VoiceoverResource voice)
    {
        m_BioVoTimer.Stop();
        m_BioVoTimer.OnDone = OnBioDone;
        m_BioVoTimer.Start(voice.PlaybackDuration);
    }

    void OnBioDone()
    {
        if (m_CharacterBioVo is { } horse) m_BioVoPlayed[horse] = true;
        m_CharacterBioVo = null;
    }
}
