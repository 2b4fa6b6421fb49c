using Vorel.Achievements;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorelworks.Voiceovers.VoiceoverResources;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>The ride: the horse's story at the start, the first swipes, a word when it ends.</summary>
public class GameSceneVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string RUN_FAILED_VO_FORMAT = "NORMAL_MODE_FAILED_{0}";
    const string STORY_KEY = "BIO_VOICEOVER_";

    static int hungryStarts, hungryEnds;
    static string lastEnd = "";
    static readonly HashSet<string> told = [];

    static GameSceneVoiceoverEventHandler() => Memory.OnNextChild(() =>
    {
        (hungryStarts, hungryEnds, lastEnd) = (0, 0, "");
        told.Clear();
    });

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
                "NO_ENERGY" => Hint(NowAndThen(hungryEnds++, Key.FAILED_RUN_NO_ENERGY), eventObject),
                // embers are always enough for something, later on
                "NEW_ITEM" => Hint(EverRarer(++CustomSaveManager.Instance.NewThingsHints, Key.FAILED_RUN_NEW_ITEMS), eventObject),
                "EQUIP_ARMOUR" => Hint(IsArmoured(eventObject) ? "" : Key.FAILED_RUN_NEW_ITEMS_ALT, eventObject),
                _ => "",
            },
            "EventRunFailed" => KindWord(eventObject),
            "EventEndlessRunFail" => eventObject is not System.Collections.IDictionary ? "" : Praise(eventObject),
            _ => null,
        };
        if (key is not null) Say(key, onStart, key.StartsWith(STORY_KEY, StringComparison.Ordinal) ? Remember(onEnd) : onEnd);
    }

    // A piece that was heard to its end.
    static Action<VoiceoverResource?>? Remember(Action<VoiceoverResource?>? onEnd) => line =>
    {
        if (line is BioVoiceoverResource { Current.Name: { } piece } && FlowManager.Current?.CurrentView is GameSceneView { IsAtRest: true }) told.Add(piece);
        onEnd?.Invoke(line);
    };

    // The story rests between two pieces, and until the next one when a piece was heard to its end. There armour is worth a word.
    static string Opening(RideDefinition ride)
    {
        string story = STORY_KEY + ride.CharacterId.Value;
        if (GetVoiceoverResource(story) is BioVoiceoverResource it && it.GetNextVoiceover() is { } piece && !told.Contains(piece.Name)) return story;
        return ride.CharacterData is { Enhancements.Count: > 0 } ? EverRarer(++CustomSaveManager.Instance.StartOfRunEnhancementCount, Key.STARTOFRUN_ENHANCEMENTS) : "";
    }

    // A hungry horse says so at its first ride, then at every third, and each time in other words.
    static string NowAndThen(int time, string line) => time % 3 == 0 ? InOtherWords(line, CustomSaveManager.Instance.RunNumber / 3) : "";

    // What one ride ended with, the next one does not: instead of the same hint there is a kind word, the horse's own in turn with others.
    string Hint(string line, object? eventObject) => line.Length > 0 && line != lastEnd ? lastEnd = line : KindWord(eventObject);

    string KindWord(object? eventObject)
    {
        if (hasPraised || Rider(eventObject) is not { } horse) return "";
        string own = string.Format(RUN_FAILED_VO_FORMAT, Key.NameOf(horse));
        return lastEnd = own == lastEnd ? InOtherWords(Key.ENDLESS_MODE_FAILED) : own;
    }

    // An endless ride ends with one kind word, at every sixth the horse's own: whoever always rides the same one hears none more often than the others.
    string Praise(object? eventObject)
    {
        string word = Entry(eventObject, "NEW_ENDLESS_HIGH_SCORE") is true ? InOtherWords(Key.ENDLESS_MODE_HIGH_SCORE)
            : CustomSaveManager.Instance.RunNumber % 6 == 5 ? KindWord(eventObject) : InOtherWords(Key.ENDLESS_MODE_FAILED);
        hasPraised = true;
        return lastEnd = word;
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
