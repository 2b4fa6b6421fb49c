using Vorel.Achievements;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorelworks.Voiceovers.VoiceoverResources;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>Voice lines of the ride: the horse's story at the start, the first swipes, and a comment at the end.</summary>
public class GameSceneVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string RUN_FAILED_VO_FORMAT = "NORMAL_MODE_FAILED_{0}";
    const string STORY_KEY = "BIO_VOICEOVER_";

    static int hungryStartCount, hungryEndCount;
    static string lastEndLine = "";
    static readonly HashSet<string> heardPieces = [];

    static GameSceneVoiceoverEventHandler() => PlayerStatics.OnReset(() =>
    {
        (hungryStartCount, hungryEndCount, lastEndLine) = (0, 0, "");
        heardPieces.Clear();
    });

    bool m_PlayedRightVO, m_PlayedLeftVO, m_PlayedJumpVO, m_PlayedFinalRunVO, hasPraised;

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        string? key = eventKey switch
        {
            "EventRunStart" => eventObject is RideDefinition { IsFTUX: false } ride ? ChooseOpeningLine(ride) : "",
            "STARTOFRUN_SPEEDBURST_EVENT" => Key.STARTOFRUN_SPEEDBURST,
            "LowEnergy" => EveryThirdTime(hungryStartCount++, Key.ENERGY_LOW_INGAME),
            "EventPauseForInput" => SwipeHint(eventObject),
            "EventSlowDownTutorial" => eventObject switch
            {
                "PETAL_TUTORIAL_STATE" => Key.FTUX_PETAL_METER,
                "EMBER_TUTORIAL_STATE" => Key.FTUX_01_EMBERS,
                _ => "",
            },
            "FINAL_RUN_VO" => LastFlowerLine(eventObject),
            "FailedRunNotification" => GetEntry(eventObject, "NOTIFICATION_STATE")?.ToString() switch
            {
                "NO_ENERGY" => ChooseHint(EveryThirdTime(hungryEndCount++, Key.FAILED_RUN_NO_ENERGY), eventObject),
                // later on, there are always enough embers for something
                "NEW_ITEM" => ChooseHint(WithBackoff(++CustomSaveManager.Instance.NewItemsHintCount, Key.FAILED_RUN_NEW_ITEMS), eventObject),
                "EQUIP_ARMOUR" => ChooseHint(IsArmoured(eventObject) ? "" : Key.FAILED_RUN_NEW_ITEMS_ALT, eventObject),
                _ => "",
            },
            "EventRunFailed" => ChooseEncouragement(eventObject),
            "EventEndlessRunFail" => eventObject is not System.Collections.IDictionary ? "" : ChoosePraise(eventObject),
            _ => null,
        };
        if (key is not null) Say(key, onStart, key.StartsWith(STORY_KEY, StringComparison.Ordinal) ? MarkHeard(onEnd) : onEnd);
    }

    // Remembers a piece that has been heard to the end.
    static Action<VoiceoverResource?>? MarkHeard(Action<VoiceoverResource?>? onEnd) => line =>
    {
        if (line is BioVoiceoverResource { Current.Name: { } piece } && FlowManager.Current?.CurrentView is GameSceneView { IsIdle: true }) heardPieces.Add(piece);
        onEnd?.Invoke(line);
    };

    // Tells the piece of the story that is due, until it has been heard to the end. Otherwise, armor is mentioned now and then.
    static string ChooseOpeningLine(RideDefinition ride)
    {
        string story = STORY_KEY + ride.CharacterId.Value;
        if (GetVoiceoverResource(story) is BioVoiceoverResource it && it.GetNextVoiceover() is { } piece && !heardPieces.Contains(piece.Name)) return story;
        return ride.CharacterData is { Enhancements.Count: > 0 }
            ? WithBackoff(++CustomSaveManager.Instance.StartOfRunEnhancementCount, Key.STARTOFRUN_ENHANCEMENTS) : "";
    }

    // A hungry horse says so the first time, then every third time, in different words.
    static string EveryThirdTime(int count, string line) => count % 3 == 0 ? GetVariant(line, CustomSaveManager.Instance.RunNumber / 3) : "";

    // Two rides never end with the same line: a repeated hint is replaced by encouragement, the horse's own alternating with others.
    string ChooseHint(string line, object? eventObject) => line.Length > 0 && line != lastEndLine ? lastEndLine = line : ChooseEncouragement(eventObject);

    string ChooseEncouragement(object? eventObject)
    {
        if (hasPraised || FailedRunHorse(eventObject) is not { } horse) return "";
        string own = string.Format(RUN_FAILED_VO_FORMAT, Key.NameOf(horse));
        return lastEndLine = own == lastEndLine ? GetVariant(Key.ENDLESS_MODE_FAILED) : own;
    }

    // An endless ride ends with one kind line, every sixth time the horse's own, so that no line repeats more often than others with the same horse.
    string ChoosePraise(object? eventObject)
    {
        string line = GetEntry(eventObject, "NEW_ENDLESS_HIGH_SCORE") is true ? GetVariant(Key.ENDLESS_MODE_HIGH_SCORE)
            : CustomSaveManager.Instance.RunNumber % 6 == 5 ? ChooseEncouragement(eventObject) : GetVariant(Key.ENDLESS_MODE_FAILED);
        hasPraised = true;
        return lastEndLine = line;
    }

    static bool IsArmoured(object? eventObject) => FailedRunHorse(eventObject) is { } horse && StableDataManager.Instance.GetEquippedArmours(horse).Count > 0;

    static eCharacterId? FailedRunHorse(object? eventObject) => HorseOf(GetEntry(eventObject, "FAILED_RUN_CHARACTER"));

    // Explains each direction once per ride.
    string SwipeHint(object? direction) => direction switch
    {
        SwipeDetector.eSwipeDirection.UP => Once(ref m_PlayedJumpVO, Key.FTUX_SWIPE_UP),
        SwipeDetector.eSwipeDirection.RIGHT => Once(ref m_PlayedRightVO, Key.FTUX_SWIPE_RIGHT),
        SwipeDetector.eSwipeDirection.LEFT => Once(ref m_PlayedLeftVO, Key.FTUX_SWIPE_LEFT),
        _ => "",
    };

    // This ride may earn the horse's last flower.
    string LastFlowerLine(object? eventObject)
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
