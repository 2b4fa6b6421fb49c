using System.Globalization;
using Velmora.Analytics;
using Vorel.Patterns.Singleton;
using Vorel.Saving;
using static Velmora.Kept;

namespace Velmora;

/// <summary>The player's progress: rides counted, screens seen, voices heard. The first thing that the game creates at start.</summary>
public class CustomSaveManager : Singleton<CustomSaveManager>
{
    const string NextRewardKey = "NEXT_DAILY_REWARD_TIME", TimeDifferenceKey = "DEVICE_TIME_TO_GMT_DIFFERENCE";
    const string DateFormat = "M/d/yyyy h:mm:ss tt";

    // The same culture in both directions, whatever the device's language is.
    readonly CultureInfo m_DateTimeFormat = CultureInfo.GetCultureInfo("en-us");

    // Attempts at offers and the armour confirmation are not loaded: they begin anew with each launch.
    readonly Saved<bool> rateFirstConditionMet = new("RATE_THIS_APP_POPUP_FIRST_CONDITION_MET", false, Loaded | SavedAgain);
    readonly Saved<int> rateLaunchCount = new("RATE_THIS_APP_LAUNCH_COUNT", 0, Loaded | SavedAgain);
    readonly Saved<int> firstGameLoopAttempts = new("NB_FIRST_GAME_LOOP_ATTEMPTS", 0, Loaded | SavedAgain | Forgotten);
    readonly Saved<int> runNumber = new("RUN_NUMBER", 0, Loaded | SavedAgain | Forgotten);
    readonly Saved<string> userType = new("USER_TYPE", "", Loaded | SavedAgain);
    readonly Saved<int> upsellCount = new("UpsellCharacterCount", 0, Loaded);
    readonly Saved<string> upsellLastChosen = new("UpsellCharacter", "", Loaded);
    readonly Saved<bool> hasVisitedAchievements = new("HAS_USER_VISITED_ACHIEVEMENTS", false, Loaded | Forgotten);
    readonly Saved<int> dailyBonusViewCount = new("DAILY_BONUS_VIEW_NUMBER_KEY", 0, Loaded);
    readonly Saved<bool> hasCompletedNewFtux = new("HAS_COMPLETED_NEW_FTUX", false, Loaded | SavedAgain | Forgotten);
    readonly Saved<bool> hasViewedStable = new("HAS_VIEWED_STABLE", false, Loaded | Forgotten);
    readonly Saved<bool> hasViewedArmourConfirmation = new("HAS_VIEWED_ARMOR_CONFIRMATION_POPUP", false, Forgotten);
    readonly Saved<bool> hasViewedArmour = new("HAS_VIEWED_ARMOUR", false, Loaded | Forgotten);
    readonly Saved<bool> hasViewedRoom = new("HAS_VIEWED_ROOM", false, Loaded | Forgotten);
    readonly Saved<bool> hasEnergyBeenFull = new("HAS_ENERGY_BEEN_FULL", false, Loaded | Forgotten);
    readonly Saved<bool> hasHeardCleanVO = new("HAS_HEARD_CLEAN_VO", false, Loaded | Forgotten);
    readonly Saved<int> doubleEmbersAttempts = new("DOUBLE_EMBERS_ATTEMPTS", 0, Forgotten);
    readonly Saved<int> insertCoinsAttempts = new("INSERT_COINS_ATTEMTPS", 0, Forgotten);
    readonly Saved<bool> hasHeardEnhancement = new("HAS_HEARD_STARTOFRUN_ENHANCEMENTS", false, Loaded | Forgotten);
    readonly Saved<bool> hasHeardSpeedburst = new("HAS_HEARD_STARTOFRUN_SPEEDBURST", false, Loaded | Forgotten);
    readonly Saved<int> enhancementCount = new("STARTOFRUN_ENHANCEMENT_COUNT", 0, Loaded | Forgotten);
    readonly Saved<int> newThingsHints = new("NEW_THINGS_HINTS", 0, Loaded | Forgotten);
    readonly Saved<int> armourGiftsShown = new("ARMOUR_GIFTS_SHOWN", 0, Loaded | Forgotten);
    readonly Saved<string> ftuxCharacter = new("FTUX_CHARACTER", "", Loaded | Forgotten);
    readonly Saved<int> numRunsCompleted = new("NUMBER_OF_RUNS_COMPLETED", 0, Loaded | Forgotten);
    readonly Saved<int> goalEase = new("GOAL_EASE", 0, Loaded | Forgotten);
    readonly Saved<int> embersOwed = new("EMBERS_OWED", 0, Loaded);
    readonly Saved<string> petalsOnTheWay = new("PETALS_ON_THE_WAY", "", Loaded);
    readonly Saved<string> owed = new("OWED_MOMENTS", "", Loaded | Forgotten);
    readonly Saved<bool> hasReceivedInternetTime = new("HAS_RECEIVED_INTERNET_TIME", false, Loaded | SavedAgain);
    DateTime nextDailyRewardTime;
    TimeSpan deviceTimeToGMTDifference;

    ISaved[] All =>
    [
        rateFirstConditionMet, rateLaunchCount, firstGameLoopAttempts, runNumber, userType, upsellCount, upsellLastChosen,
        hasVisitedAchievements, dailyBonusViewCount, hasCompletedNewFtux, hasViewedStable, hasViewedArmourConfirmation, hasViewedArmour,
        hasViewedRoom, hasEnergyBeenFull, hasHeardCleanVO, doubleEmbersAttempts, insertCoinsAttempts, hasHeardEnhancement,
        hasHeardSpeedburst, enhancementCount, newThingsHints, armourGiftsShown, ftuxCharacter, numRunsCompleted, goalEase, embersOwed, petalsOnTheWay, owed,
        hasReceivedInternetTime,
    ];

    IEnumerable<ISaved> Those(Kept kept) => All.Where(it => it.Kept.HasFlag(kept));

    public bool RateThisAppFirstConditionMet { get => rateFirstConditionMet.Value; set => rateFirstConditionMet.Value = value; }
    public int RateThisAppLaunchCount { get => rateLaunchCount.Value; set => rateLaunchCount.Value = value; }
    public int NbFirstGameLoopAttempts { get => firstGameLoopAttempts.Value; set => firstGameLoopAttempts.Value = value; }
    public int RunNumber { get => runNumber.Value; set => runNumber.Value = value; }
    public string UserType { get => userType.Value; set => userType.Value = value; }
    public int CharacterUpsellCount { get => upsellCount.Value; set => upsellCount.Value = value; }
    public string CharacterUpsellLastChosen { get => upsellLastChosen.Value; set => upsellLastChosen.Value = value; }
    public bool HasVisitedAchievements { get => hasVisitedAchievements.Value; set => hasVisitedAchievements.Value = value; }
    public int DailyBonusViewCount { get => dailyBonusViewCount.Value; set => dailyBonusViewCount.Value = value; }
    public bool HasCompletedNewFtux { get => hasCompletedNewFtux.Value; set => hasCompletedNewFtux.Value = value; }
    public bool HasViewedStable { get => hasViewedStable.Value; set => hasViewedStable.Value = value; }
    public bool HasViewedArmourConfirmation { get => hasViewedArmourConfirmation.Value; set => hasViewedArmourConfirmation.Value = value; }
    public bool HasViewedArmour { get => hasViewedArmour.Value; set => hasViewedArmour.Value = value; }
    public bool HasViewedRoom { get => hasViewedRoom.Value; set => hasViewedRoom.Value = value; }
    public bool HasEnergyBeenFull { get => hasEnergyBeenFull.Value; set => hasEnergyBeenFull.Value = value; }
    public bool HasHeardCleanVO { get => hasHeardCleanVO.Value; set => hasHeardCleanVO.Value = value; }
    public int DoubleEmbersAttempts { get => doubleEmbersAttempts.Value; set => doubleEmbersAttempts.Value = value; }
    public int InsertCoinsAttempts { get => insertCoinsAttempts.Value; set => insertCoinsAttempts.Value = value; }
    public bool HasHeardStartOfRunEnhancement { get => hasHeardEnhancement.Value; set => hasHeardEnhancement.Value = value; }
    public bool HasHeardStartOfRunSpeedburst { get => hasHeardSpeedburst.Value; set => hasHeardSpeedburst.Value = value; }
    public int StartOfRunEnhancementCount { get => enhancementCount.Value; set => enhancementCount.Value = value; }
    public int NewThingsHints { get => newThingsHints.Value; set => newThingsHints.Value = value; }

    /// <summary>One bit for each kind of gift that was presented at length.</summary>
    public int ArmourGiftsShown { get => armourGiftsShown.Value; set => armourGiftsShown.Value = value; }
    public string FtuxCharacter { get => ftuxCharacter.Value; set => ftuxCharacter.Value = value; }
    public int NumRunsCompleted { get => numRunsCompleted.Value; set => numRunsCompleted.Value = value; }

    /// <summary>By how many steps the next flower asks for less: each lost ride adds two, each won one takes one back.</summary>
    public int GoalEase { get => goalEase.Value; set => goalEase.Value = value; }

    /// <summary>By a ride whose last heart is gone, until it is over.</summary>
    public int EmbersOwed { get => embersOwed.Value; set => embersOwed.Value = value; }

    /// <summary>Of an endless ride, until it is over: its horse and what it had gathered at the last gate, or with its last heart.</summary>
    public string PetalsOnTheWay { get => petalsOnTheWay.Value; set => petalsOnTheWay.Value = value; }

    /// <summary>Only for the class of this name.</summary>
    public string Owed { get => owed.Value; set => owed.Value = value; }
    public bool HasReceivedInternetTime { get => hasReceivedInternetTime.Value; set => hasReceivedInternetTime.Value = value; }

    /// <summary>Not saved: the brushing game says it once for each launch, until it was heard to the end.</summary>
    public bool HasBrushSparklesVOPlayed { get; set; }

    public DateTime NextDailyRewardTime
    {
        get => nextDailyRewardTime;
        set
        {
            nextDailyRewardTime = value;
            SaveNextDailyRewardTime();
        }
    }

    /// <summary>Internet time less the device's. The daily reward's clock starts when it is known for the first time.</summary>
    public TimeSpan DeviceTimeToGMTDifference
    {
        get => deviceTimeToGMTDifference;
        set
        {
            deviceTimeToGMTDifference = value;
            SaveTimeDifference();
            if (HasReceivedInternetTime) return;
            GenericFunctions.IncrementDailyRewardTime(Time.Local + value);
            HasReceivedInternetTime = true;
        }
    }

    protected override void Initialize()
    {
        base.Initialize();
        SaveManager.Instance.SaveImpl += SaveImpl;
        SaveManager.Instance.LoadImpl += LoadImpl;
        LoadImpl();
    }

    public void LoadImpl()
    {
        foreach (var it in Those(Loaded)) it.Load();

        string text = SaveManager.Instance.Load(NextRewardKey, "");
        if (!DateTime.TryParse(text, m_DateTimeFormat, out nextDailyRewardTime))
        {
            nextDailyRewardTime = Time.Local;
            if (text.Length > 0) Log.Warning($"The saved time of the next daily reward is unreadable: \"{text}\".");
        }
        text = SaveManager.Instance.Load(TimeDifferenceKey, "");
        if (!TimeSpan.TryParse(text, CultureInfo.InvariantCulture, out deviceTimeToGMTDifference) && text.Length > 0)
            Log.Warning($"The saved difference of the clocks is unreadable: \"{text}\".");

        StableSaveManager.Instance.LoadStableData();
    }

    public void SaveImpl()
    {
        foreach (var it in Those(SavedAgain)) it.Save();
        SaveNextDailyRewardTime();
        SaveTimeDifference();
        StableSaveManager.Instance.SaveStableData();
    }

    void SaveNextDailyRewardTime() => SaveManager.Instance.Save(NextRewardKey, nextDailyRewardTime.ToString(DateFormat, m_DateTimeFormat), true);
    void SaveTimeDifference() => SaveManager.Instance.Save(TimeDifferenceKey, deviceTimeToGMTDifference.ToString("c"), true);

    public void CompleteFirstGameLoop()
    {
        if (HasCompletedNewFtux) return;
        HasCompletedNewFtux = true;
        TimeHelper.SetTodayAsPlayed();
        Telemetry.Tutorial_Completed();
    }

    public void ResetGame()
    {
        foreach (var it in Those(Forgotten)) it.Forget();
        HasBrushSparklesVOPlayed = false;
        CarouselItemManager.LastSelectedCharacter = null;
    }
}
