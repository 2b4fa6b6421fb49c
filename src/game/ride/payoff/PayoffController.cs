using TrophySystem;
using Vorel.Extensions;

namespace Velmora;

/// <summary>Holds the one payoff there is.</summary>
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
    /// <summary>It has covered everything with its white.</summary>
    public static bool IsWhite => White >= 1;
    public static float White => Payoff?.m_WhiteRenderer.Material.Tint.A ?? 0;
    /// <summary>While the next ride begins, the white of the last one still clears over it.</summary>
    public static bool Follows(RideDefinition ride) => Payoff?.CurrentRide == ride;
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
        EmberUIController? emberTransform, PetalMeter? petalUIPanel, List<Trophy>? newTrophies, Dictionary<string, float>? initialTrophyCompletion,
        string startingPayoffStateId)
    {
        Start(payoffType, rideDefinition, lastEncounteredBiomeId, startEmberAmount, embersCollected, emberTransform, petalUIPanel, newTrophies, initialTrophyCompletion,
            startingPayoffStateId);
        Vorel.CrossPromo.CrossPromoDrawer.GameLoopCompleted();
        CustomSaveManager.Instance.CompleteFirstGameLoop();
    }

    static void Start(ePayoffType payoffType, RideDefinition rideDefinition, eBiomeId lastEncounteredBiomeId, int startEmberAmount, int embersCollected,
        EmberUIController? emberTransform, PetalMeter? petalUIPanel, List<Trophy>? newTrophies, Dictionary<string, float>? initialTrophyCompletion,
        string startingPayoffStateId)
    {
        m_CurrentPayoff = CreatePayoff(payoffType);
        if (m_CurrentPayoff is { Exists: true })
        {
            m_CurrentPayoff.Initialize(rideDefinition, lastEncounteredBiomeId, startEmberAmount, embersCollected, emberTransform, petalUIPanel,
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
            payoff.Node.Persist();                        // screens come and go under it
            return payoff;
        }
        Log.Error($"Could not create payoff with path '{path}'.");
        return null;
    }

    /// <summary>What somebody has won and left too early to see: first all that the great tree owes, then the stables. True when one of them begins.</summary>
    public static bool BeginOwed()
    {
        if (IsInPayoff) return false;
        var feast = Owed.First(eMoment.Feast);
        if ((feast ?? Owed.First(Owed.AtStable) ?? (OwesTree ? CarouselItemManager.LastSelectedCharacter : null)) is not { } horse) return false;
        Start(ePayoffType.STORY_MODE_SUCCESS_PAYOFF, RideDefinition.Seen(horse, withFlower: feast is not null), eBiomeId.DESERT,
            EmberManager.Instance.CurrentEmbers, 0, null, null, null, null,
            OwesTree ? eStoryModeSuccessPayoffStateId.LOAD_TREETOP_STATE : eStoryModeSuccessPayoffStateId.STABLE_PROGRESSION_STATE);
        return true;
    }

    /// <summary>The flower of this payoff was the last one of all.</summary>
    public static bool IsFinale => PayoffCharacter is { } horse && Owed.Is(eMoment.Finale, horse);

    public static bool OwesTree => Owed.First(eMoment.Feast) is not null || Owed.Is(eMoment.Growth);

    public static void ResumePayoff()
    {
        if (Payoff is { } payoff) payoff.ResumePayoff();
        else Log.Warning("Payoff is null, cannot resume.");
    }

    public static void Skip() => Payoff?.Skip();

    /// <summary>The player hurried home: nobody sees the way there.</summary>
    public static bool IsBehindWhite => Payoff?.CurrentState is StoryModeSuccessLoadMainMenuState;

    public static bool IsOnWayToTree => Payoff?.CurrentState is StoryModeSuccessPayoffLoadTreetopState;
    public static void DoubleEmbers() => Payoff?.DoubleEmbers();

    public static void DestroyPayoff()
    {
        CustomSaveManager.Instance.CompleteFirstGameLoop();
        EngineObject.Destroy(Payoff?.Node);
        m_CurrentPayoff = null;
        Once.Take(ref m_OnPayoffComplete)?.Invoke();
    }

    /// <summary>Fills the embers of the first ride up to a fixed amount; who found more gets the usual bonus.</summary>
    public static int FtuxRunCompleteBonusAmount(int currentEmbersBeingAdded)
    {
        m_FtuxRunBonusAmount = DataText.Count(FTUX_RUN_COMPLETE_BONUS_AMOUNT_KEY, 245) - currentEmbersBeingAdded;
        if (m_FtuxRunBonusAmount < 1) m_FtuxRunBonusAmount = DataText.Count("RunCompleteBonus", 50);
        return m_FtuxRunBonusAmount;
    }
}
