using System.Globalization;
using Velmora.Analytics;
using Vorel.Ntp;
using Vorel.Patterns.Singleton;
using Vorel.Saving;
using static Velmora.SaveFlags;

namespace Velmora;

/// <summary>The player's progress: rides counted, screens seen, voice-overs heard. VelmoraInitializer creates it first.</summary>
public class CustomSaveManager : Singleton<CustomSaveManager>
{
    const string NextRewardKey = "NEXT_DAILY_REWARD_TIME", TimeDifferenceKey = "DEVICE_TIME_TO_GMT_DIFFERENCE";
    const string DateFormat = "M/d/yyyy h:mm:ss tt";

    // Dates are written and read with the same culture, whatever the device's language.
    readonly CultureInfo m_DateTimeFormat = CultureInfo.GetCultureInfo("en-us");

    // Offer attempts and the armor confirmation are not loaded: they start over with each launch.
    readonly SavedValue<bool> rateFirstConditionMet = new("RATE_THIS_APP_POPUP_FIRST_CONDITION_MET", false, Loaded | Resaved);
    readonly SavedValue<int> rateLaunchCount = new("RATE_THIS_APP_LAUNCH_COUNT", 0, Loaded | Resaved);
    readonly SavedValue<int> firstGameLoopAttempts = new("NB_FIRST_GAME_LOOP_ATTEMPTS", 0, Loaded | Resaved | Resettable);
    readonly SavedValue<int> runNumber = new("RUN_NUMBER", 0, Loaded | Resaved | Resettable);
    readonly SavedValue<string> userType = new("USER_TYPE", "", Loaded | Resaved);
    readonly SavedValue<int> upsellCount = new("UpsellCharacterCount", 0, Loaded);
    readonly SavedValue<string> upsellLastChosen = new("UpsellCharacter", "", Loaded);
    readonly SavedValue<bool> hasVisitedAchievements = new("HAS_USER_VISITED_ACHIEVEMENTS", false, Loaded | Resettable);
    readonly SavedValue<int> dailyBonusViewCount = new("DAILY_BONUS_VIEW_NUMBER_KEY", 0, Loaded);
    readonly SavedValue<bool> hasCompletedNewFtux = new("HAS_COMPLETED_NEW_FTUX", false, Loaded | Resaved | Resettable);
    readonly SavedValue<bool> hasViewedStable = new("HAS_VIEWED_STABLE", false, Loaded | Resettable);
    readonly SavedValue<bool> hasViewedArmourConfirmation = new("HAS_VIEWED_ARMOR_CONFIRMATION_POPUP", false, Resettable);
    readonly SavedValue<bool> hasViewedArmour = new("HAS_VIEWED_ARMOUR", false, Loaded | Resettable);
    readonly SavedValue<bool> hasViewedRoom = new("HAS_VIEWED_ROOM", false, Loaded | Resettable);
    readonly SavedValue<bool> hasEnergyBeenFull = new("HAS_ENERGY_BEEN_FULL", false, Loaded | Resettable);
    readonly SavedValue<bool> hasHeardCleanVO = new("HAS_HEARD_CLEAN_VO", false, Loaded | Resettable);
    readonly SavedValue<int> doubleEmbersAttempts = new("DOUBLE_EMBERS_ATTEMPTS", 0, Resettable);
    readonly SavedValue<int> insertCoinsAttempts = new("INSERT_COINS_ATTEMTPS", 0, Resettable);
    readonly SavedValue<bool> hasHeardEnhancement = new("HAS_HEARD_STARTOFRUN_ENHANCEMENTS", false, Loaded | Resettable);
    readonly SavedValue<bool> hasHeardSpeedburst = new("HAS_HEARD_STARTOFRUN_SPEEDBURST", false, Loaded | Resettable);
    readonly SavedValue<int> enhancementCount = new("STARTOFRUN_ENHANCEMENT_COUNT", 0, Loaded | Resettable);
    readonly SavedValue<int> newItemsHintCount = new("NEW_THINGS_HINTS", 0, Loaded | Resettable);
    readonly SavedValue<int> armourGiftsShown = new("ARMOUR_GIFTS_SHOWN", 0, Loaded | Resettable);
    readonly SavedValue<string> ftuxCharacter = new("FTUX_CHARACTER", "", Loaded | Resettable);
    readonly SavedValue<int> numRunsCompleted = new("NUMBER_OF_RUNS_COMPLETED", 0, Loaded | Resettable);
    readonly SavedValue<int> goalReduction = new("GOAL_EASE", 0, Loaded | Resettable);
    readonly SavedValue<int> pendingEmbers = new("EMBERS_OWED", 0, Loaded);
    readonly SavedValue<string> rideCheckpoint = new("PETALS_ON_THE_WAY", "", Loaded);
    readonly SavedValue<string> pendingMoments = new("OWED_MOMENTS", "", Loaded | Resettable);
    readonly SavedValue<bool> hasReceivedInternetTime = new("HAS_RECEIVED_INTERNET_TIME", false, Loaded | Resaved);
    DateTime nextDailyRewardTime;
    TimeSpan deviceTimeToGMTDifference;

    ISavedValue[] All =>
    [
        rateFirstConditionMet, rateLaunchCount, firstGameLoopAttempts, runNumber, userType, upsellCount, upsellLastChosen,
        hasVisitedAchievements, dailyBonusViewCount, hasCompletedNewFtux, hasViewedStable, hasViewedArmourConfirmation, hasViewedArmour,
        hasViewedRoom, hasEnergyBeenFull, hasHeardCleanVO, doubleEmbersAttempts, insertCoinsAttempts, hasHeardEnhancement,
        hasHeardSpeedburst, enhancementCount, newItemsHintCount, armourGiftsShown, ftuxCharacter, numRunsCompleted, goalReduction, pendingEmbers,
        rideCheckpoint, pendingMoments,
        hasReceivedInternetTime,
    ];

    IEnumerable<ISavedValue> ValuesWith(SaveFlags flags) => All.Where(it => it.Flags.HasFlag(flags));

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
    public int NewItemsHintCount { get => newItemsHintCount.Value; set => newItemsHintCount.Value = value; }

    /// <summary>One bit for each enhancement that was already presented at length.</summary>
    public int ArmourGiftsShown { get => armourGiftsShown.Value; set => armourGiftsShown.Value = value; }
    public string FtuxCharacter { get => ftuxCharacter.Value; set => ftuxCharacter.Value = value; }
    public int NumRunsCompleted { get => numRunsCompleted.Value; set => numRunsCompleted.Value = value; }

    /// <summary>Steps by which the next flower's goal is lowered: each lost ride adds two, each won ride takes one away.</summary>
    public int GoalReduction { get => goalReduction.Value; set => goalReduction.Value = value; }

    /// <summary>Embers owed by a ride whose last heart is gone, until the ride is over.</summary>
    public int PendingEmbers { get => pendingEmbers.Value; set => pendingEmbers.Value = value; }

    /// <summary>State of an endless ride until it is over: its horse and what it had collected at the last portal or with its last heart.</summary>
    public string RideCheckpoint { get => rideCheckpoint.Value; set => rideCheckpoint.Value = value; }

    /// <summary>Used only by the class of the same name.</summary>
    public string PendingMoments { get => pendingMoments.Value; set => pendingMoments.Value = value; }
    public bool HasReceivedInternetTime { get => hasReceivedInternetTime.Value; set => hasReceivedInternetTime.Value = value; }

    /// <summary>Not saved: the brushing game plays it once per launch, until it has been heard to the end.</summary>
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

    /// <summary>Internet time minus device time. The first value also starts the daily reward's clock.</summary>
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
        foreach (var it in ValuesWith(Loaded)) it.Load();

        string text = SaveManager.Instance.Load(NextRewardKey, "");
        if (!DateTime.TryParse(text, m_DateTimeFormat, out nextDailyRewardTime))
        {
            nextDailyRewardTime = Time.Local;
            if (text.Length > 0) Log.Warning($"Cannot read the saved time of the next daily reward: \"{text}\".");
        }
        text = SaveManager.Instance.Load(TimeDifferenceKey, "");
        if (!TimeSpan.TryParse(text, CultureInfo.InvariantCulture, out deviceTimeToGMTDifference) && text.Length > 0)
            Log.Warning($"Cannot read the saved clock difference: \"{text}\".");

        StableSaveManager.Instance.LoadStableData();
    }

    public void SaveImpl()
    {
        foreach (var it in ValuesWith(Resaved)) it.Save();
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
        // Starts the daily reward's clock, as a player who lost may not visit the tree, which asks for the time.
        if (NtpClient.UsesDeviceClock) DeviceTimeToGMTDifference = Time.Utc - Time.Local;
        TimeHelper.SetTodayAsPlayed();
        Telemetry.Tutorial_Completed();
    }

    public void ResetGame()
    {
        foreach (var it in ValuesWith(Resettable)) it.Reset();
        HasBrushSparklesVOPlayed = false;
        CarouselItemManager.LastSelectedCharacter = null;
    }
}
