namespace Velmora;

/// <summary>An ember counter that creates its own panel.</summary>
public class EmberUIController : Component
{
    [Stored] public string m_BasePrefabPath = "Prefabs/Common/EmberUI";
    [Stored] public bool m_IsTotalEmberCount = true, m_ShowPanelAsset, m_HidePanelOnAwake, m_PlayEmberTallySFX, m_PulseIconOnCollect;
    [Stored] public int m_PulseIconOnCollectPulseNumber = 1;

    protected EmberUIPanel? m_EmberUI;

    public Node? EmberTransForm => m_EmberUI?.EmberTransform;

    protected override void OnCreated()
    {
        if (Resources.Load<Node>(m_BasePrefabPath) is { } template)
        {
            Node panel = Copy(template, Node);
            panel.LocalPosition = Vector3.Zero;
            m_EmberUI = panel.Find<EmberUIPanel>();
        }
        if (m_EmberUI == null) Log.Error("Could not initialize Ember UI!");
        else m_EmberUI.Initialize(m_IsTotalEmberCount ? EmberManager.Instance.CurrentEmbers : 0, m_ShowPanelAsset, m_HidePanelOnAwake, m_PulseIconOnCollect,
            m_PulseIconOnCollectPulseNumber);
    }

    /// <summary>Embers that are already in the purse but still flying to the counter.</summary>
    public int EmbersInFlight { get; set; }

    public void UpdateEmberCounter(float timeToFill) =>
        // those in flight may already be spent
        UpdateEmberCounter(Math.Max(EmberManager.Instance.CurrentEmbers - EmbersInFlight, 0), timeToFill, m_PlayEmberTallySFX);

    public void UpdateEmberCounter(int totalEmbers, float timeToFill, bool sfx) =>
        m_EmberUI?.UpdateEmberTotal(totalEmbers, timeToFill, sfx, m_PulseIconOnCollectPulseNumber);

    public void Show(Action? onShown = null) => m_EmberUI?.ShowPanel(onShown);
    public void Hide(Action? onHidden = null, bool immediate = false) => m_EmberUI?.HidePanel(onHidden, immediate);
}

/// <summary>Updates itself when the purse changes.</summary>
public class PopUpEmberUI : EmberUIController
{
    const float EMBER_DECREASE_TIME = 0.2f;               // less than the popup takes to close

    protected override void OnFrame()
    {
        if (m_EmberUI is { IsLive: true } && m_EmberUI.TargetCount != EmberManager.Instance.CurrentEmbers) UpdateEmberCounter(EMBER_DECREASE_TIME);
    }
}
