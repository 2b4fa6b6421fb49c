using System.Globalization;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Sprites;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>The ember counter: a number that counts to its new value, the orb beside it, their background and their glow.</summary>
public partial class EmberUIPanel : Component
{
    const float DISTANCE_BETWEEN_COUNTER_AND_EMBER = 30, SPACING_PER_CHARACTER = 35, PANEL_BG_WIDTH_BUFFER = 35;
    const int MAX_DIGIT_COUNT = 5;
    const string EMBER_TALLY_TAG = "Ember_Tally_Sfx", OverflowText = "99999+";

    [Stored] public WorldText? m_CounterText;
    [Stored] public VorelSprite? m_PanelAsset;
    [Stored] public Node? m_EmberLocationTransform;
    [Stored] public Renderer? m_EmberRenderer;
    [Stored] public string m_TextFormat = "F0";
    [Stored] public float m_TallySpeed = 1;                               // per second
    [Stored] public Sound? m_EmberTallySFXStart, m_EmberTallySFXLoop, m_EmberTallySFXEnd;
    [Stored] public RenderTexture? m_EmberRenderTexture;

    protected float m_CurrentCount;
    int m_TargetCount;
    UIPanel? m_UIPanel;
    Action? m_OnPanelAnimationComplete;
    Particles[] m_EmberParticles = [];

    public event Action? OnTallyingDone;

    public int TargetCount => m_TargetCount;
    public Node? EmberTransform => m_EmberLocationTransform;

    public virtual void Initialize(int startingEmbers, bool showPanelAsset, bool hidePanel, bool pulseIconOnCollect, int pulseCount)
    {
        if (m_PanelAsset != null) m_PanelAsset.Node.Active = showPanelAsset;
        m_UIPanel = Node.Get<UIPanel>();
        if (m_UIPanel != null)
        {
            m_UIPanel.Initialize();
            if (hidePanel) m_UIPanel.HideImmediate(false);
            m_UIPanel.PanelAnimationComplete += OnPanelAnimationComplete;
        }
        m_EmberParticles = Node.FindAll<Particles>(true);
        if (m_EmberLocationTransform != null) CopyTrailMaterials();
        m_CurrentCount = startingEmbers;
        UpdateEmberTotal(startingEmbers, 0, false, pulseCount);
        if (showPanelAsset) ResizeBackground();
        InitializePulse(pulseIconOnCollect, pulseCount);
        InitializeGlow();
    }

    // Effects that shared a trail material share its copy.
    void CopyTrailMaterials()
    {
        Dictionary<Material, Material> copies = [];
        foreach (Particles particles in m_EmberParticles)
        {
            if (particles.TrailMaterial is not { } trail) continue;
            if (!copies.TryGetValue(trail, out Material? own)) copies[trail] = own = new(trail);
            particles.TrailMaterial = own;
        }
    }

    public void ShowPanel(Action? onShowing)
    {
        m_OnPanelAnimationComplete = onShowing;
        m_UIPanel?.Show();
    }

    public void HidePanel(Action? onHidden, bool immediate)
    {
        if (immediate)
        {
            m_UIPanel?.HideImmediate(true);
            onHidden?.Invoke();
            return;
        }
        m_OnPanelAnimationComplete = onHidden;
        m_UIPanel?.Hide();
    }

    void OnPanelAnimationComplete(bool isHidden) => Pending.Take(ref m_OnPanelAnimationComplete)?.Invoke();

    public void UpdateEmberTotal(int emberTotal, float timeToFill, bool sfx, int numberOfPulses)
    {
        m_TargetCount = emberTotal;
        if (timeToFill <= 0 || emberTotal == m_CurrentCount)                  // nothing to count, so no sound
        {
            m_CurrentCount = emberTotal;
            OnCurrentCountSet();
            return;
        }
        m_TallySpeed = (emberTotal - m_CurrentCount) / timeToFill;
        if (sfx) PlayTally();
        StartPulse(timeToFill);
    }

    protected override void OnFrame()
    {
        if (m_CurrentCount == m_TargetCount)
        {
            UpdateIdle();
            return;
        }
        bool isRising = m_CurrentCount < m_TargetCount;
        m_CurrentCount += Time.Delta * m_TallySpeed;
        if (isRising ? m_CurrentCount > m_TargetCount : m_CurrentCount < m_TargetCount)
        {
            EndPulse();
            StopTally();
            m_CurrentCount = m_TargetCount;
            OnTallyingDone?.Invoke();
        }
        OnCurrentCountSet();
        RaiseGlow();
    }

    void UpdateIdle()
    {
        if (!LowerGlow()) return;
        EndPulse();
        StopTally();
    }

    void PlayTally()
    {
        if (AudioManager.Current is { } audio && !audio.IsLoopingSFXOn(EMBER_TALLY_TAG))
            audio.PlayLoopingSFX(EMBER_TALLY_TAG, m_EmberTallySFXStart, m_EmberTallySFXLoop, m_EmberTallySFXEnd, 1, false);
    }

    static void StopTally() => AudioManager.Current?.StopLoopingSFX(EMBER_TALLY_TAG, false);

    protected virtual void OnCurrentCountSet()
    {
        string text = (int)m_CurrentCount >= 100000 ? OverflowText : m_CurrentCount.ToString(m_TextFormat, CultureInfo.InvariantCulture);
        if (m_CounterText != null) m_CounterText.Text = text;
        PlaceIcon(text.Length);
        ResizeBackground();
    }

    // Places the orb beside the number, which grows to the left.
    void PlaceIcon(int characters)
    {
        if (m_CounterText == null || m_EmberRenderer == null) return;
        Node icon = m_EmberRenderer.Node;
        icon.Position = icon.Position with { X = m_CounterText.Bounds.Max.X - (characters * SPACING_PER_CHARACTER + DISTANCE_BETWEEN_COUNTER_AND_EMBER) };
    }

    // Stretches the background from the orb to the right edge of the view.
    void ResizeBackground()
    {
        if (m_PanelAsset is not { IsLive: true } || m_CounterText == null || m_EmberRenderer == null) return;
        Node background = m_PanelAsset.Node;
        float width = m_CounterText.Bounds.Max.X - m_EmberRenderer.Bounds.Min.X + PANEL_BG_WIDTH_BUFFER, currentWidth = m_PanelAsset.MeshRenderer.Bounds.Size.X;
        if (currentWidth > float.Epsilon) background.LocalScale *= new System.Numerics.Vector3(width / currentWidth, 1, 1);
        if (CameraManager.Current?.GUICamera is not { } guiCamera) return;
        background.Position += new System.Numerics.Vector3(guiCamera.Size * guiCamera.Aspect - m_PanelAsset.MeshRenderer.Bounds.Max.X, 0, 0);
    }

    protected override void OnDestroyed()
    {
        if (m_UIPanel is { } panel) panel.PanelAnimationComplete -= OnPanelAnimationComplete;
        ReleaseGlow();
        m_EmberRenderTexture?.Return();
        if (m_EmberPulse is { } pulse) Tween.KillAll(pulse);
        StopTally();
    }
}
