using Vorel.Achievements;
using Vorel.Audio.Voiceovers.Assets;
using Vorelworks.Voiceovers.VoiceoverResources;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>The ride: the horse's story at the start, the first swipes, a word when it ends.</summary>
public class GameSceneVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string RUN_FAILED_VO_FORMAT = "NORMAL_MODE_FAILED_{0}";
    const string STORY_KEY = "BIO_VOICEOVER_";

    static int hungryStarts, hungryEnds;

    static GameSceneVoiceoverEventHandler() => Memory.OnNextChild(() => hungryStarts = hungryEnds = 0);

    bool m_PlayedRightVO, m_PlayedLeftVO, m_PlayedJumpVO, m_PlayedFinalRunVO, hasPraised;

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        string? key = eventKey switch
        {
            "EventRunStart" => eventObject is RideDefinition { IsFTUX: false } ride ? Opening(ride) : "",
            "STARTOFRUN_SPEEDBURST_EVENT" => Key.STARTOFRUN_SPEEDBURST,
            "LowEnergy" => NowAndThen(hungryStarts++, Key.ENERGY_LOW_INGAME),
            "EventPauseForInput" => SwipeHint(eventObject),
            "EventSlowDownTutorial" => eventObject switch
            {
                "PETAL_TUTORIAL_STATE" => Key.FTUX_PETAL_METER,
                "EMBER_TUTORIAL_STATE" => Key.FTUX_01_EMBERS,
                _ => "",
            },
            "FINAL_RUN_VO" => LastFlower(eventObject),
            "FailedRunNotification" => Entry(eventObject, "NOTIFICATION_STATE")?.ToString() switch
            {
                "NO_ENERGY" => Or(NowAndThen(hungryEnds++, Key.FAILED_RUN_NO_ENERGY), KindWord(eventObject)),
                // embers are always enough for something, later on
                "NEW_ITEM" => Or(EverRarer(++CustomSaveManager.Instance.NewThingsHints, Key.FAILED_RUN_NEW_ITEMS), KindWord(eventObject)),
                "EQUIP_ARMOUR" => IsArmoured(eventObject) ? KindWord(eventObject) : Key.FAILED_RUN_NEW_ITEMS_ALT,
                _ => "",
            },
            "EventRunFailed" => KindWord(eventObject),
            "EventEndlessRunFail" => eventObject is not System.Collections.IDictionary ? "" : Praise(eventObject),
            _ => null,
        };
        if (key is not null) Say(key, onStart, onEnd);
    }

    // Where the story rests, armour is worth a word.
    static string Opening(RideDefinition ride)
    {
        string story = STORY_KEY + ride.CharacterId.Value;
        bool rests = GetVoiceoverResource(story) is BioVoiceoverResource it && it.GetNextVoiceover() == null;
        if (!rests || ride.CharacterData is not { Enhancements.Count: > 0 }) return story;
        return EverRarer(++CustomSaveManager.Instance.StartOfRunEnhancementCount, Key.STARTOFRUN_ENHANCEMENTS);
    }

    // A hungry horse says so at its first ride, then at every third, and each time in other words.
    static string NowAndThen(int time, string line) => time % 3 == 0 ? InOtherWords(line, CustomSaveManager.Instance.RunNumber / 3) : "";

    static string Or(string line, string other) => line.Length > 0 ? line : other;

    string KindWord(object? eventObject) => !hasPraised && Rider(eventObject) is { } horse ? string.Format(RUN_FAILED_VO_FORMAT, Key.NameOf(horse)) : "";

    // An endless ride ends with one kind word, at every third the horse's own.
    string Praise(object? eventObject)
    {
        string word = Entry(eventObject, "NEW_ENDLESS_HIGH_SCORE") is true ? InOtherWords(Key.ENDLESS_MODE_HIGH_SCORE)
            : CustomSaveManager.Instance.RunNumber % 3 == 2 ? KindWord(eventObject) : InOtherWords(Key.ENDLESS_MODE_FAILED);
        hasPraised = true;
        return word;
    }

    static bool IsArmoured(object? eventObject) => Rider(eventObject) is { } horse && StableDataManager.Instance.GetEquippedArmours(horse).Count > 0;

    static eCharacterId? Rider(object? eventObject) => HorseOf(Entry(eventObject, "FAILED_RUN_CHARACTER"));

    // Each way is explained once in a ride.
    string SwipeHint(object? direction) => direction switch
    {
        SwipeDetector.eSwipeDirection.UP => Once(ref m_PlayedJumpVO, Key.FTUX_SWIPE_UP),
        SwipeDetector.eSwipeDirection.RIGHT => Once(ref m_PlayedRightVO, Key.FTUX_SWIPE_RIGHT),
        SwipeDetector.eSwipeDirection.LEFT => Once(ref m_PlayedLeftVO, Key.FTUX_SWIPE_LEFT),
        _ => "",
    };

    // This ride may open the horse's last flower.
    string LastFlower(object? eventObject)
    {
        if (m_PlayedFinalRunVO || eventObject is not RideDefinition { CharacterId: { } horse }) return "";
        var flowers = CustomAchievementManager.Instance;
        return flowers.GetTotalNbRewards(horse) == flowers.GetNbRewardsEarned(horse) + 1 ? Once(ref m_PlayedFinalRunVO, Key.NameOf(horse) + "_ENDING") : "";
    }

    static string Once(ref bool wasPlayed, string key)
    {
        if (wasPlayed) return "";
        wasPlayed = true;
        return key;
    }
}
