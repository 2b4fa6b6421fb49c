using Velmora.Analytics;
using Vorel.Achievements;
using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

public sealed class eRideIntroStateId : TypeSafeEnum
{
    public static readonly eRideIntroStateId SHOW_BLACK_BARS = new();
    public static readonly eRideIntroStateId POWER_UP_METER_STATE = new();
    public static readonly eRideIntroStateId HEART_STATE = new();
    public static readonly eRideIntroStateId PETAL_METER_STATE = new();
    public static readonly eRideIntroStateId EMBER_STATE = new();
    public static readonly eRideIntroStateId ALL_ENHANCEMENTS_STATE = new();
    public static readonly eRideIntroStateId HIDE_BLACK_BARS = new();

    static eRideIntroStateId() { }

    public static implicit operator eRideIntroStateId(string value) => CastedImplicitOperator<eRideIntroStateId>(value);
}

/// <summary>Before the ride, presents what the horse's armor improves, one meter after the other.</summary>
public sealed class RideIntroContext : Context
{
    const int RewardsPerBranch = 12;

    [Stored] public WidescreenBars m_WideScreenBars = null!;

    CharacterData m_CharacterData = null!;
    Action? m_OnComplete;
    int m_CurrentEnhancementIndex;
    readonly List<eArmourId.eEnhancement> m_ShownEnhancements = [];

    public WidescreenBars WideScreenBars => m_WideScreenBars;
    public List<eArmourId.eEnhancement> AllEnhancements => m_CharacterData.Enhancements;

    public void Initialize(CharacterData characterData) => m_CharacterData = characterData;

    public void StartIntro(bool isFtux, Action? onComplete)
    {
        m_OnComplete = onComplete;
        eCharacterId horse = m_CharacterData.CharacterId;
        VelmoraAnalyticsUserProperties.UpdateTotalRunAttempts();
        VelmoraAnalyticsUserProperties.UpdateTotalGuardianRunAttempt(horse.Value);
        VelmoraAnalyticsUserProperties.StartRunnerTimer();
        if (CustomAchievementManager.Instance.GetNbRewardsEarned(horse) == RewardsPerBranch) VelmoraAnalyticsUserProperties.UpdateTotalAmountOfEndlessRunners();
        if (AllEnhancements.Count > 0 && !isFtux) SetCurrentState(eRideIntroStateId.SHOW_BLACK_BARS);
        else Complete();
    }

    public override void SetCurrentState(string stateId)
    {
        base.SetCurrentState(stateId);
        if (CurrentState == null) Complete();
    }

    void Complete() => Pending.Take(ref m_OnComplete)?.Invoke();

    /// <summary>Enhancements that were presented on earlier rides, and are now shown together.</summary>
    internal List<RideIntroEnhancementState> KnownEnhancementStates { get; } = [];

    static bool WasPresented(eArmourId.eEnhancement enhancement) => (CustomSaveManager.Instance.ArmourGiftsShown & (1 << (int)enhancement)) != 0;

    /// <summary>Counts one presentation for each new enhancement, and one for all known ones together.</summary>
    internal static int CountPresentations(IEnumerable<eArmourId.eEnhancement> enhancements) =>
        enhancements.DistinctBy(it => WasPresented(it) ? -1 : (int)it).Count();

    /// <summary>Shows each enhancement once, in the order in which the horse wears it.
    /// One that is new to the player is presented on its own.</summary>
    internal string SelectNextStateId()
    {
        if (CurrentState is RideIntroEnhancementState { Enhancement: var presented }) CustomSaveManager.Instance.ArmourGiftsShown |= 1 << (int)presented;
        while (m_CurrentEnhancementIndex < AllEnhancements.Count)
        {
            var enhancement = AllEnhancements[m_CurrentEnhancementIndex++];
            if (m_ShownEnhancements.Contains(enhancement)) continue;
            m_ShownEnhancements.Add(enhancement);
            var enhancementState = States.Find(it => it is RideIntroEnhancementState state && state.Enhancement == enhancement) as RideIntroEnhancementState;
            if (enhancementState is null || !WasPresented(enhancement)) return enhancementState?.StateId ?? "";
            KnownEnhancementStates.Add(enhancementState);
        }
        if (KnownEnhancementStates.Count > 0 && CurrentState is not RideIntroAllEnhancementsState
            && GetState(eRideIntroStateId.ALL_ENHANCEMENTS_STATE) is { } all) return all.StateId;
        return eRideIntroStateId.HIDE_BLACK_BARS;
    }
}

public class RideIntroState : State
{
    [Stored] public string m_RideIntroStateId = "";

    public override string StateId { get => m_RideIntroStateId; set => m_RideIntroStateId = value; }
    protected RideIntroContext m_RideIntroContext => (RideIntroContext)CurrentContext;
    public override string GetNextStateId() => m_RideIntroContext.SelectNextStateId();
}

public sealed class RideIntroShowBlackBarsState : RideIntroState
{
    public override void OnBegin()
    {
        base.OnBegin();
        m_RideIntroContext.WideScreenBars.MoveBarsIn(() => IsDone = true);
    }
}

/// <summary>Keeps the bars if a start sequence follows.</summary>
public sealed class RideIntroHideBlackBarsState : RideIntroState
{
    [Stored] public SpeedBurstContext m_SpeedBurstContext = null!;
    [Stored] public LowEnergySequence m_LowEnergySequence = null!;

    public override void OnBegin()
    {
        base.OnBegin();
        if (!m_SpeedBurstContext.ActivateSpeedBurst && !m_LowEnergySequence.ActivateLowEnergy) m_RideIntroContext.WideScreenBars.MoveBarsOut(0.5f);
        IsDone = true;
    }

    public override string GetNextStateId() => "";
}
