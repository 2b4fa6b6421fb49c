using System.Globalization;
using TrophySystem;
using Vorel.Patterns.GameEvents;
using Vorel.Types;
using Vorel.UI.Components;
using eType = Velmora.SegmentLaneCell.eType;

namespace Velmora;

/// <summary>Counts the embers of this ride. Each one sends a spark to the counter, which changes when the spark arrives.</summary>
public class InGameEmberUI : EmberUIController, IRideIntroMeter
{
    const string CONFIG_KEY_EMBER_VALUES_FORMAT = "EmberClusterValues_{0}", CONFIG_KEY_ENHANCEMENT_MULTIPLIERS = "EmberEnhancementMultipliers";
    const float EMBER_FILL_TIME = 0.25f;
    static readonly (eType type, int value)[] DEFAULT_EMBER_VALUES = [(eType.EMBER, 1), (eType.EMBER_LARGE, 5)];

    [Stored] public Particles? m_EmberPickupEffect;
    [Stored] public MinMaxInt m_EmberEffectBurstRange = new(5, 10);

    readonly PendingTotals m_EmberCountQueue = new("Last ember count in queue does not match the expected count.");
    Dictionary<eType, int>? m_EmberValues;
    SteeredParticles? m_TrailSteering;
    UIPanel? m_Panel;
    PlayerContext m_PlayerContext = null!;

    public int EmberCount { get; protected internal set; }
    public int EmberMultiplier { get; protected set; } = 1;
    public RideDefinition RideDefinition => m_PlayerContext.RideDefinition;
    public IReadOnlyDictionary<eType, int> EmberValues => m_EmberValues ??= DEFAULT_EMBER_VALUES.ToDictionary(
        it => it.type, it => DataParser.GetIntSetting(string.Format(CONFIG_KEY_EMBER_VALUES_FORMAT, it.type), it.value));

    protected override void OnCreated()
    {
        base.OnCreated();
        m_TrailSteering = Node.Find<SteeredParticles>(true);
        if (m_EmberUI != null) m_TrailSteering?.Initialize(m_EmberUI.Node.Position, false, null, RefreshMeter, null);
        m_Panel = Node.Find<UIPanel>(true);
        if (m_Panel != null) m_Panel.PanelAnimationComplete += MoveTarget;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (m_Panel is { } panel) panel.PanelAnimationComplete -= MoveTarget;
    }

    void MoveTarget(bool isHidden)
    {
        if (m_EmberUI != null) m_TrailSteering?.SetTarget(m_EmberUI.Node.Position);
    }

    public void Initialize(PlayerContext playerContext, Node? effectAnchor)
    {
        m_PlayerContext = playerContext;
        MeterHelper.AttachTo(m_EmberPickupEffect, effectAnchor);
        EmberMultiplier = Math.Max((int)MeterHelper.GetMultiplier(RideDefinition, eArmourId.eEnhancement.EMBER, CONFIG_KEY_ENHANCEMENT_MULTIPLIERS), 1);
        (m_EmberUI as InGameEmberUIPanel)?.m_RideIntroUI?.Initialize(EmberMultiplier);
    }

    public void OnEmberHit(Ember emberItem)
    {
        eCharacterId horse = RideDefinition.CharacterId;
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.GetId(emberItem.EmberType), horse, GameEvents.RentBox(EmberMultiplier));
        int amount = EmberValues.GetValueOrDefault(emberItem.EmberType, 1) * EmberMultiplier;
        EmberCount += amount;
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.EMBERS_TOTAL, horse, GameEvents.RentBox(amount));
        m_EmberPickupEffect?.Emit(m_EmberEffectBurstRange.GetRandomValue());
        m_PlayerContext.PlayerSFXController?.PlayEmberCollectSFX();
        UpdateEmberCounter(emberItem.ItemTransform.Position, EmberCount);
    }

    void UpdateEmberCounter(Vector3 worldPosition, int totalEmbers)
    {
        m_EmberCountQueue.Add(totalEmbers);
        if (m_TrailSteering != null && MeterHelper.TryWorldToGui(worldPosition, out Vector3 position))
        {
            MoveTarget(false);                                // the counter stays at the edge of a window that changes its size
            m_TrailSteering.Emit(position, 1);
        }
        else RefreshMeter([]);
    }

    void RefreshMeter(object[] parameters) => UpdateEmberCounter(m_EmberCountQueue.Next(), EMBER_FILL_TIME, false);

    public void RideIntro() => (m_EmberUI as InGameEmberUIPanel)?.m_RideIntroUI?.RideIntro(null);
    public void EndRideIntro() => (m_EmberUI as InGameEmberUIPanel)?.m_RideIntroUI?.EndRideIntro();
}

/// <summary>The panel used in a ride: a short number that bounces when it has changed.</summary>
public class InGameEmberUIPanel : EmberUIPanel
{
    const int MAX_NUMBER = 999;
    const string NUMBER_FORMAT = "{0}k";

    [Stored] public RideIntroUI? m_RideIntroUI;
    [Stored] public WorldText? m_CounterTextPro;
    [Stored] public BouncyScale? m_BouncyScale;

    int shownCount = -1;

    public override void Initialize(int startingEmbers, bool showPanelAsset, bool hidePanel, bool pulseIconOnCollect, int pulseCount)
    {
        base.Initialize(startingEmbers, showPanelAsset, hidePanel, pulseIconOnCollect, pulseCount);
        m_BouncyScale?.Initialize(false);
        OnTallyingDone += PlayScalingAnimation;
    }

    void PlayScalingAnimation() => m_BouncyScale?.StartBounce(null);

    protected override void OnCurrentCountSet()
    {
        int count = (int)m_CurrentCount;
        if (m_CounterTextPro == null || count == shownCount) return;
        shownCount = count;
        m_CounterTextPro.Text = FormatCount(count);
    }

    internal static string FormatCount(int count) => count <= MAX_NUMBER ? count.ToString(CultureInfo.InvariantCulture)
        : string.Format(NUMBER_FORMAT, (count / 1000f).ToString("0.0", CultureInfo.InvariantCulture));
}
