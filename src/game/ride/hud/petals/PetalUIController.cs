using TrophySystem;
using Vorel.Patterns.GameEvents;
using Vorel.Types;
using eType = Velmora.SegmentLaneCell.eType;

namespace Velmora;

/// <summary>Counts the petals of this ride and detects when the goal is reached.</summary>
public partial class PetalUIController : Component
{
    public const string CONFIG_KEY_ENHANCEMENT_MULTIPLIERS = "PetalEnhancementMultipliers";
    const string CONFIG_KEY_PETAL_VALUES_FORMAT = "PetalClusterValues_{0}";
    const int PETAL_NEIGH_COUNT = 70, PETALS_TO_GOAL_COUNT_VO = 50, DefaultGoal = 200;
    static readonly (eType type, int value)[] DEFAULT_PETAL_VALUES = [(eType.PETAL_INDIVIDUAL, 1), (eType.PETAL_GROUP, 5), (eType.PETAL_SUPER, 9)];

    [Stored] public PetalUIDisplay? m_PetalUIDisplay;
    [Stored] public Particles? m_PetalPickupEffect, m_PayoffPetalPickupEffect;
    [Stored] public MinMaxInt m_PetalEffectBurstRange = new(5, 10);

    Dictionary<eType, int>? m_PetalValues;
    PlayerContext m_PlayerContext = null!;

    public int PetalsCollected { get; set; }
    public float PetalMultiplier { get; protected set; } = 1;
    public RideDefinition RideDefinition => m_PlayerContext.RideDefinition;

    /// <summary>Falls back to a default, as a ride that can be won always needs a goal.</summary>
    public int PetalGoal => RideDefinition.PetalGoal < 1 && !RideDefinition.IsEndless ? DefaultGoal : RideDefinition.PetalGoal;

    /// <summary>True once this ride has tried to preload the ad that doubles the embers.</summary>
    public bool RequestRewardAdCache { get; set; }

    public IReadOnlyDictionary<eType, int> PetalValues => m_PetalValues ??= DEFAULT_PETAL_VALUES.ToDictionary(
        it => it.type, it => DataParser.GetIntSetting(string.Format(CONFIG_KEY_PETAL_VALUES_FORMAT, it.type), it.value));

    public void Initialize(PlayerContext playerContext, Node? effectAnchor)
    {
        m_PlayerContext = playerContext;
        finalRunParameters = null;
        MeterHelper.AttachTo(m_PetalPickupEffect, effectAnchor);
        MeterHelper.AttachTo(m_PayoffPetalPickupEffect, effectAnchor);
        PetalMultiplier = MeterHelper.GetMultiplier(RideDefinition, eArmourId.eEnhancement.PETAL, CONFIG_KEY_ENHANCEMENT_MULTIPLIERS);
        m_PetalUIDisplay?.Initialize(PetalGoal, PetalMultiplier, RideDefinition.IsEndless);
    }

    public void OnPetalHit(Petal petalItem)
    {
        RideDefinition ride = RideDefinition;
        int goal = PetalGoal;
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.GetId(petalItem.Petal_Type), ride.CharacterId, GameEvents.RentBox(PetalMultiplier));
        int amount = PetalValues.GetValueOrDefault(petalItem.Petal_Type, 1) * (int)PetalMultiplier;
        PetalsCollected += amount;
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.PETALS_TOTAL, ride.CharacterId, GameEvents.RentBox(amount));

        if (ride.IsEndless || PetalsCollected < goal) m_PetalPickupEffect?.Emit(m_PetalEffectBurstRange.GetRandomValue());
        if (PetalsCollected + PETALS_TO_GOAL_COUNT_VO >= goal) AnnounceFinalRun();
        if (PetalsCollected >= goal && !ride.IsEndless)
        {
            PetalsCollected = goal;
            if (ride.ShowPayoff) m_PlayerContext.SetCurrentState(SuccessState);
        }
        m_PetalUIDisplay?.DisplayPetalUI(petalItem.ItemTransform.Position, PetalsCollected);

        PlayerSFXController? sounds = m_PlayerContext.PlayerSFXController;
        sounds?.PlayPetalCollectSFX();
        if (PetalsCollected % PETAL_NEIGH_COUNT == 0) sounds?.PlayNeighSFX();
        PreloadRewardedAd(goal);
    }

    public void PlayPayoffPetals()
    {
        m_PetalUIDisplay?.PlayPayoffParticles();
        m_PayoffPetalPickupEffect?.Play();
    }
}
