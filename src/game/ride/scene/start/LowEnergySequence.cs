using System.Collections;
using System.Globalization;
using Vorel.Configurations;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Shows the horse's energy before the ride, as a hungry horse is slower.</summary>
public sealed class LowEnergySequence : Subject
{
    public enum eHappinessLevel { LOW, REDUCED, NORMAL, BURST }

    public const string EVENT_LOW_ENERGY = "LowEnergy", LOW_ENERGY_LABEL_VO_THRESHOLD = "LowEnergyLabelVOThreshold";
    const float MeterMoveTime = 0.5f;

    [Stored] public WidescreenBars m_WideScreenBars = null!;
    [Stored] public LowEnergyHappinessMeter m_HappinessMeter = null!;

    Action? m_OnComplete;

    public bool ActivateLowEnergy { get; private set; }
    public static float LabelThreshold => ConfigurationManager.Instance.GetFloatValue(LOW_ENERGY_LABEL_VO_THRESHOLD, 0.5f);

    public void Initialize(eCharacterId characterId, CharacterData characterData)
    {
        m_HappinessMeter.Initialize(characterId, characterData, LevelOf(characterData.Happiness));
        ActivateLowEnergy = true;
    }

    internal static eHappinessLevel LevelOf(float happiness)
    {
        GetHappinessThresholds(out float lowest, out float highest);
        return happiness < lowest ? eHappinessLevel.LOW : happiness > highest && happiness < 1 ? eHappinessLevel.NORMAL : eHappinessLevel.REDUCED;
    }

    /// <summary>Returns the limits that also determine the horse's speed.</summary>
    public static void GetHappinessThresholds(out float lowestNonZeroThreshold, out float highestThreshold)
    {
        (lowestNonZeroThreshold, highestThreshold) = (1, 0);
        if (ConfigurationManager.Instance.GetValue<IDictionary?>(PlayerAccelerationState.CONFIG_KEY_SPEED_CURVES, null) is not { } table) return;
        foreach (object key in table.Keys)
        {
            float.TryParse(key.ToString()!.Replace(PlayerAccelerationState.ENERGY_KEY_PREFIX, ""), NumberStyles.Any,
                CultureInfo.InvariantCulture, out float threshold);
            threshold /= 100;
            highestThreshold = MathF.Max(highestThreshold, threshold);
            if (!Maths.AlmostEquals(threshold, 0)) lowestNonZeroThreshold = MathF.Min(lowestNonZeroThreshold, threshold);
        }
    }

    public void StartSequence(Action? onDone, CharacterData characterData)
    {
        if (!ActivateLowEnergy)
        {
            m_HappinessMeter.Node.Active = false;
            onDone?.Invoke();
            return;
        }
        if (characterData.Happiness < LabelThreshold) NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_LOW_ENERGY));
        m_OnComplete = onDone;
        m_WideScreenBars.MoveBarsIn(null);
        Node meter = m_HappinessMeter.Node;
        Tween.Move(meter, meter.Position with { X = 0 }, MeterMoveTime).With(Ease.Linear).OnComplete(() => m_HappinessMeter.LowEnergyPulse(OnBarDone));
    }

    void OnBarDone()
    {
        m_WideScreenBars.MoveBarsOut(0);
        m_HappinessMeter.m_Pulse.IsPaused = true;
        WidescreenBars.MoveMeterOut(m_HappinessMeter.Node).OnComplete(() => m_HappinessMeter.Node.Active = false);
        Pending.Take(ref m_OnComplete)?.Invoke();
    }
}

/// <summary>Energy bar in green, yellow or red, with an apple where the energy ends.</summary>
public sealed class LowEnergyHappinessMeter : HappinessMeterController
{
    [Record]
    public struct PulsingTransparencyObject
    {
        [Stored] public MeshRenderer? m_MeshRenderer;
        [Stored] public Color m_Color;
        [Stored] public VorelSprite? m_Sprite;
        [Stored] public Vector2 TransparencyLerpRanges;
    }

    static readonly Color Green = new(0, 255, 0, 0.5f), Yellow = new(255, 255, 0, 0.5f), Red = new(255, 0, 0, 0.5f);

    [Stored] public int m_NumPulses = 1;
    [Stored] public Pulse m_Pulse = null!;
    [Stored] public BouncyScale? m_TextBounce;
    [Stored] public LocalizedText? m_Text;
    [Stored] public Renderer? m_RedOutline, m_ExclamationMark;
    [Stored] public Node? m_Apple;
    [Stored] public PulsingTransparencyObject[] m_PulsingTransparencyObjects = [];

    public override void Initialize(eCharacterId character)
    {
        base.Initialize(character);
        m_TextBounce?.Initialize(true);
    }

    public void Initialize(eCharacterId character, CharacterData characterData, LowEnergySequence.eHappinessLevel happinessLevel)
    {
        Initialize(character);
        bool isLow = happinessLevel == LowEnergySequence.eHappinessLevel.LOW, isNormal = happinessLevel == LowEnergySequence.eHappinessLevel.NORMAL;
        m_RedOutline?.Material.Tint = isLow ? Red : isNormal ? Green : Yellow;
        if (!isLow)
        {
            SetActive(m_ExclamationMark?.Node, false);
            if (isNormal || characterData.Happiness > LowEnergySequence.LabelThreshold) SetActive(m_Text?.Node, false);
            else if (m_Text?.Node.Get<WorldText>() is { } label) label.Color = new(1, 1, 0);
        }
        if (m_Apple == null || m_NotFullMeterAsset == null) return;
        Bounds bar = m_NotFullMeterAsset.Bounds;
        m_Apple.Position = m_Apple.Position with { X = bar.Min.X + bar.Size.X * m_CurrentRatio };
    }

    static void SetActive(Node? node, bool on) => node?.Active = on;

    public void LowEnergyPulse(Action onPulseDone)
    {
        m_Pulse.CountedPulse(m_NumPulses, onPulseDone);
        m_TextBounce?.StartBounce(null);
    }

    protected override void OnFrame()
    {
        if (!m_Pulse.IsEnabled || m_Pulse.IsPaused) return;
        foreach (var it in m_PulsingTransparencyObjects)
            if (it.m_Sprite != null)
                it.m_Sprite.Color = it.m_Color with { A = Maths.Lerp(it.TransparencyLerpRanges.X, it.TransparencyLerpRanges.Y, m_Pulse.TimeScale) };
    }
}
