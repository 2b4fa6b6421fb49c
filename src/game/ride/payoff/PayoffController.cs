using TrophySystem;
using Vorel.Extensions;

namespace Velmora;

/// <summary>Gives access to the current payoff. There is at most one.</summary>
public static class PayoffController
{
    public enum ePayoffType { STORY_MODE_SUCCESS_PAYOFF, STORY_MODE_FAIL_PAYOFF }

    public const string PAYOFF_PATH = "Prefabs/Payoffs/{0}", FTUX_RUN_COMPLETE_BONUS_AMOUNT_KEY = "FTUXRunEmberTallyAmount";

    static PayoffContext? m_CurrentPayoff;
    static Action? m_OnPayoffComplete;
    static bool m_IsRewardRevealed;
    static int m_FtuxRunBonusAmount;

    static PayoffController() => Statics.OnReset(() =>
    {
        m_CurrentPayoff = null;
        m_OnPayoffComplete = null;
        m_IsRewardRevealed = false;
        m_FtuxRunBonusAmount = 0;
        CurrentPayoffType = default;
    });

    static PayoffContext? Payoff => m_CurrentPayoff.IfExists();

    public static bool IsInPayoff => m_CurrentPayoff is { Exists: true };
    /// <summary>True while the payoff's white covers the whole screen.</summary>
    public static bool IsScreenWhite => WhiteAlpha >= 1;
    public static float WhiteAlpha => Payoff?.m_WhiteRenderer.Material.Tint.A ?? 0;
    /// <summary>False for the next ride, over which the white of the last payoff may still be clearing.</summary>
    public static bool IsForRide(RideDefinition ride) => Payoff?.CurrentRide == ride;
    public static ePayoffType CurrentPayoffType { get; private set; }
    public static eCharacterId? PayoffCharacter => Payoff?.CharacterId;
    public static CharacterData? PayoffCharacterData => Payoff?.CharacterData;
    public static int RetryCounter => Payoff?.CurrentRide.RetryCounter ?? 0;
    public static Vorel.Achievements.Achievement? PayoffAchievement => Payoff?.Achievement;
    public static bool IsEndless => Payoff?.IsEndless ?? false;
    public static int PetalsCollected => Payoff?.CurrentRide.PetalsCollected ?? 0;
    public static int PreviousHighScore => Payoff?.PreviousHighScore ?? 0;
    public static int StartEmberAmount => Payoff?.StartEmberAmount ?? 0;
    public static int EmbersCollected => Payoff?.EmbersCollected ?? 0;
    public static List<Trophy> NewTrophies => Payoff?.NewTrophies ?? [];
    public static Dictionary<string, float> InitialTrophyCompletion => Payoff?.InitialTrophyCompletion ?? [];
    public static eBiomeId LastEncounteredBiome => Payoff?.LastBiomeEncountered ?? eBiomeId.DESERT;
    public static bool IsFtuxPayoff => Payoff?.IsFtuxPayoff ?? false;
    public static int FtuxRunBonusAmount => m_FtuxRunBonusAmount;

    public static bool IsRewardRevealed
    {
        get => !IsInPayoff || CurrentPayoffType == ePayoffType.STORY_MODE_FAIL_PAYOFF || m_IsRewardRevealed;
        set => m_IsRewardRevealed = value;
    }

    public static Action? OnPayoffComplete
    {
        get => m_OnPayoffComplete;
        set { if (IsInPayoff) m_OnPayoffComplete = value; }
    }

    public static void StartPayoff(ePayoffType payoffType, RideDefinition rideDefinition, eBiomeId lastEncounteredBiomeId,
        int startEmberAmount, int embersCollected,
        EmberUIController? emberUI, PetalMeter? petalUIPanel, List<Trophy>? newTrophies, Dictionary<string, float>? initialTrophyCompletion,
        string startingPayoffStateId)
    {
        Start(payoffType, rideDefinition, lastEncounteredBiomeId, startEmberAmount, embersCollected, emberUI, petalUIPanel, newTrophies, initialTrophyCompletion,
            startingPayoffStateId);
        Vorel.CrossPromo.CrossPromoDrawer.GameLoopCompleted();
        CustomSaveManager.Instance.CompleteFirstGameLoop();
    }

    static void Start(ePayoffType payoffType, RideDefinition rideDefinition, eBiomeId lastEncounteredBiomeId, int startEmberAmount, int embersCollected,
        EmberUIController? emberUI, PetalMeter? petalUIPanel, List<Trophy>? newTrophies, Dictionary<string, float>? initialTrophyCompletion,
        string startingPayoffStateId)
    {
        m_CurrentPayoff = CreatePayoff(payoffType);
        if (m_CurrentPayoff is { Exists: true })
        {
            m_CurrentPayoff.Initialize(rideDefinition, lastEncounteredBiomeId, startEmberAmount, embersCollected, emberUI, petalUIPanel,
                newTrophies, initialTrophyCompletion, !CustomSaveManager.Instance.HasCompletedNewFtux);
            m_CurrentPayoff.StartPayoff(startingPayoffStateId);
            CurrentPayoffType = payoffType;
            m_IsRewardRevealed = false;
        }
    }

    static PayoffContext? CreatePayoff(ePayoffType type)
    {
        if (IsInPayoff)
        {
            Log.Warning("There was already an active payoff, be careful!");
            DestroyPayoff();
        }
        string path = PAYOFF_PATH.Replace("{0}", type.ToString().EnumToAssetName());
        if (Resources.Load<PayoffContext>(path) is { } template)
        {
            var payoff = EngineObject.Copy(template);
            payoff.Node.Persist();                        // survives view changes
            return payoff;
        }
        Log.Error($"Could not create payoff with path '{path}'.");
        return null;
    }

    /// <summary>Starts the payoff for moments that the player left too early to see: first those at the great tree, then those at the stables.
    /// Returns true if one starts.</summary>
    public static bool BeginPending()
    {
        if (IsInPayoff) return false;
        var feastHorse = PendingMoments.First(eMoment.Feast);
        if ((feastHorse ?? PendingMoments.First(PendingMoments.StableMoments)
            ?? (IsTreetopPending ? CarouselItemManager.LastSelectedCharacter : null)) is not { } horse) return false;
        Start(ePayoffType.STORY_MODE_SUCCESS_PAYOFF, RideDefinition.CreateForPayoff(horse, withAchievement: feastHorse is not null), eBiomeId.DESERT,
            EmberManager.Instance.CurrentEmbers, 0, null, null, null, null,
            IsTreetopPending ? eStoryModeSuccessPayoffStateId.LOAD_TREETOP_STATE : eStoryModeSuccessPayoffStateId.STABLE_PROGRESSION_STATE);
        return true;
    }

    /// <summary>True if the flower of this payoff was the last one of all.</summary>
    public static bool IsFinale => PayoffCharacter is { } horse && PendingMoments.Contains(eMoment.Finale, horse);

    public static bool IsTreetopPending => PendingMoments.First(eMoment.Feast) is not null || PendingMoments.Contains(eMoment.Growth);

    public static void ResumePayoff()
    {
        if (Payoff is { } payoff) payoff.ResumePayoff();
        else Log.Warning("Payoff is null, cannot resume.");
    }

    public static void Skip() => Payoff?.Skip();

    /// <summary>True while a hurried player is taken straight to the main menu.</summary>
    public static bool IsLoadingMainMenu => Payoff?.CurrentState is StoryModeSuccessLoadMainMenuState;

    public static bool IsLoadingTreetop => Payoff?.CurrentState is StoryModeSuccessPayoffLoadTreetopState;
    public static void DoubleEmbers() => Payoff?.DoubleEmbers();

    public static void DestroyPayoff()
    {
        CustomSaveManager.Instance.CompleteFirstGameLoop();
        EngineObject.Destroy(Payoff?.Node);
        m_CurrentPayoff = null;
        Pending.Take(ref m_OnPayoffComplete)?.Invoke();
    }

    /// <summary>Returns the bonus that fills the embers of the first ride up to a fixed amount; a player who found more gets the usual one.</summary>
    public static int FtuxRunCompleteBonusAmount(int currentEmbersBeingAdded)
    {
        m_FtuxRunBonusAmount = DataParser.GetIntSetting(FTUX_RUN_COMPLETE_BONUS_AMOUNT_KEY, 245) - currentEmbersBeingAdded;
        if (m_FtuxRunBonusAmount < 1) m_FtuxRunBonusAmount = DataParser.GetIntSetting("RunCompleteBonus", 50);
        return m_FtuxRunBonusAmount;
    }
}
