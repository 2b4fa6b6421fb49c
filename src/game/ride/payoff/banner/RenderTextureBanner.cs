using Vorel.Extensions;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Renders a group of nodes into one texture and lets it burn away from right to left, in sparks that fly to a counter.</summary>
public class RenderTextureBanner : Component
{
    const string RENDER_LAYER = "Render";
    const float BURN_TIME = 2.5f, START_RATIO = 0.55f, PARTICLE_DELAY = 0.75f;
    static readonly Vector3 CAMERA_OFFSET = new(0, 0, -100);
    static readonly Property RATIO_PROPERTY = "_Ratio";

    [Stored] public Camera? m_RenderCamera;
    [Stored] public Renderer? m_Renderer;
    [Stored] public Shader? m_SnapshotShader;
    [Stored] public List<string> m_IgnoredRenderers = [];
    [Stored] public Particles? m_Particles;
    [Stored] public SteeredParticles? m_ParticleSteering;
    [Stored] public bool m_IsPausable = true;
    [Stored] public EmberUIController? m_EmberUI;

    readonly Timer m_BurnTimer = new(), m_ParticleTimer = new();
    readonly List<Renderer> group = [];
    RenderTexture? m_RenderTexture;
    Action? m_OnComplete;
    Node? m_ParticleTarget;

    public EmberUIController? EmberUI { get => m_EmberUI; set => m_EmberUI = value; }

    protected override void OnCreated()
    {
        if (m_Renderer is { SharedMaterial: { } shared }) m_Renderer.SharedMaterial = new(shared);
    }

    protected override void OnFrame()
    {
        if (m_IsPausable && Time.IsPaused) return;
        m_BurnTimer.Update();
        m_ParticleTimer.Update();
    }

    public void Initialize(Node? objectToRender, Node? particleTarget)
    {
        if (objectToRender == null) return;
        objectToRender.FindAll(group, includeInactive: false);
        if (group.Count == 0) return;
        m_ParticleTarget = particleTarget ?? m_EmberUI?.EmberTransForm;

        var bounds = group[0].Bounds;
        foreach (var renderer in group)
        {
            if (m_IgnoredRenderers.Contains(renderer.Node.Name)) continue;
            bounds.Include(renderer.Bounds);
            if (m_SnapshotShader != null && renderer is not WorldText && renderer.SharedMaterial != null) renderer.Material.Shader = m_SnapshotShader;
        }
        int layer = objectToRender.Layer;
        objectToRender.SetLayer(Layers.IndexOf(RENDER_LAYER), includeChildren: true);
        RenderToTexture(bounds);
        foreach (var renderer in group) renderer.Enabled = false;
        objectToRender.SetLayer(layer, includeChildren: true);
        group.Clear();

        if (m_Renderer == null) return;
        m_Renderer.Node.SetLossyScale(new(bounds.Size.X, bounds.Size.Y, 1));
        m_Renderer.Node.Position = bounds.Center;
        m_Renderer.Enabled = true;
        SetRatio(START_RATIO);
    }

    void RenderToTexture(Bounds bounds)
    {
        int width = Math.Max(1, Maths.NearestPowerOfTwo((int)bounds.Size.X)), height = Math.Max(1, Maths.NearestPowerOfTwo((int)bounds.Size.Y));
        if (m_RenderTexture == null || (m_RenderTexture.Width != width && m_RenderTexture.Height != height))
        {
            ReleaseTexture();
            m_RenderTexture = new(width, height);
        }
        m_Renderer?.SharedMaterial?.Texture = m_RenderTexture;
        if (m_RenderCamera == null) return;
        m_RenderCamera.Node.Position = bounds.Center + CAMERA_OFFSET;
        m_RenderCamera.IsOrthographic = true;
        m_RenderCamera.Size = bounds.Size.Y / 2;
        m_RenderCamera.Aspect = bounds.Size.X / MathF.Max(bounds.Size.Y, 1e-3f);
        m_RenderCamera.Target = m_RenderTexture;
        m_RenderCamera.Render();
    }

    public void BurnOut(Action? onComplete)
    {
        m_OnComplete = onComplete;
        (m_BurnTimer.OnUpdate, m_BurnTimer.OnDone) = (UpdateBurn, OnBurnTimerDone);
        m_BurnTimer.Start(BURN_TIME);
        (m_ParticleTimer.OnUpdate, m_ParticleTimer.OnDone) = (null, StartParticle);
        m_ParticleTimer.Start(PARTICLE_DELAY);
    }

    // Burns faster and faster.
    void UpdateBurn() => SetRatio(START_RATIO * (1 - m_BurnTimer.Ratio * m_BurnTimer.Ratio));

    void SetRatio(float ratio)
    {
        if (m_Renderer is { SharedMaterial: { } material } && material.Has(RATIO_PROPERTY)) material.Set(RATIO_PROPERTY, ratio);
    }

    void StartParticle()
    {
        (m_ParticleTimer.OnUpdate, m_ParticleTimer.OnDone) = (UpdateParticle, OnParticleTimerDone);
        m_ParticleTimer.Start(BURN_TIME - PARTICLE_DELAY);
        UpdateParticle();                                               // before the first sparks appear
        if (m_Particles != null) m_Particles.Play();
        if (m_ParticleTarget != null) m_ParticleSteering?.Initialize(m_ParticleTarget.Position, false, null, null, null);
    }

    // Keeps the sparks at the glowing edge.
    void UpdateParticle()
    {
        if (m_Particles == null || m_Renderer == null) return;
        var bounds = m_Renderer.Bounds;
        float progress = m_ParticleTimer.Ratio * m_ParticleTimer.Ratio;
        m_Particles.Node.Position = new(bounds.Max.X - bounds.Size.X * progress, bounds.Center.Y, m_Particles.Node.Position.Z);
    }

    void OnParticleTimerDone() => m_Particles?.Stop();

    void OnBurnTimerDone()
    {
        SetRatio(0);
        if (m_Renderer != null) m_Renderer.Enabled = false;
        Pending.Take(ref m_OnComplete)?.Invoke();
    }

    public void ReleaseTexture()
    {
        if (m_RenderTexture == null) return;
        if (m_RenderCamera != null) m_RenderCamera.Target = null;
        Destroy(m_RenderTexture);
        m_RenderTexture = null;
    }

    protected override void OnDestroyed() => ReleaseTexture();
}
