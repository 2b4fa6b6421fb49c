using Engine;
using Vorel.Types;

namespace Velmora;

/// A counter of embers that brings its own panel.
public class EmberUIController : Component
{
    [Stored] public string m_BasePrefabPath = "Prefabs/Common/EmberUI";
    [Stored] public bool m_IsTotalEmberCount = true, m_ShowPanelAsset, m_HidePanelOnAwake, m_PlayEmberTallySFX, m_PulseIconOnCollect;
    [Stored] public int m_PulseIconOnCollectPulseNumber = 1;

    protected EmberUIPanel? m_EmberUI;

    public Node? EmberTransForm => m_EmberUI.Alive()?.EmberTransform;
    public void UpdateEmberCounter(float timeToFill) { }
    public void UpdateEmberCounter(int totalEmbers, float timeToFill, bool sfx) { }
    public void Show(Action? onShown = null) { }
    public void Hide(Action? onHidden = null, bool immediate = false) { }
}

public class EmberUIPanel : Component
{
    [Stored] public Node? m_EmberLocationTransform;
    public event Action? OnTallyingDone;
    public int TargetCount { get; protected set; }
    public Node? EmberTransform => m_EmberLocationTransform;
    public virtual void Initialize(int startingEmbers, bool showPanelAsset, bool hidePanel, bool pulseIconOnCollect, int numPulses) { }
    protected virtual void OnCurrentCountSet() => OnTallyingDone?.Invoke();
    public void UpdateEmberTotal(int emberTotal, float timeToFill, bool sfx, int numberOfPulses) { }
    public void ShowPanel(Action? onShowing) { }
    public void HidePanel(Action? onHidden, bool immediate) { }
}

/// Counts the embers of this ride.
public class InGameEmberUI : EmberUIController
{
    [Stored] public Particles? m_EmberPickupEffect;
    [Stored] public MinMaxInt m_EmberEffectBurstRange = new(5, 10);

    public int EmberCount { get; protected set; }
    public int EmberMultiplier { get; protected set; } = 1;
    public RideDefinition RideDefinition { get; protected set; } = null!;
    public void Initialize(PlayerContext playerContext, Node? effectAnchor) { }
    public void OnEmberHit(Ember emberItem) { }
    public void RideIntro() { }
    public void EndRideIntro() { }
}

public class InGameEmberUIPanel : EmberUIPanel;

public class PopUpEmberUI : EmberUIController;

public class EmberScaleAndBounce : Component;
