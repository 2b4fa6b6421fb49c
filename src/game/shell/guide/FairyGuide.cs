namespace Velmora;

/// <summary>The fairy: her gestures, her trail and what she carries. FairyGuideContext decides where she goes.</summary>
public class FairyGuide : Component
{
    public const string ANIMATOR_IDLE = "Idle", ANIMATOR_FLYING = "Flying", ANIMATOR_POINT_RIGHT = "PointRight", ANIMATOR_POINT_LEFT = "PointLeft",
        ANIMATOR_GIGGLING = "Giggling", ANIMATOR_WHEEL = "Wheel", ANIMATOR_BRUSH = "Brush";

    public static readonly IReadOnlyList<string> ANIMATOR_KEYS =
        [ANIMATOR_IDLE, ANIMATOR_FLYING, ANIMATOR_POINT_LEFT, ANIMATOR_POINT_RIGHT, ANIMATOR_GIGGLING, ANIMATOR_WHEEL, ANIMATOR_BRUSH];

    [Stored] public Node? m_Brush, m_Tail, m_ParticleDefaultParent, m_Body;
    [Stored] public bool m_ForceParticles;
    Animator? m_FairyAnimator;
    Hover? m_Hover;
    Particles? m_ParticleTrail;

    public Animator? Animator => m_FairyAnimator;

    public bool IsHovering
    {
        get => m_Hover is { IsHovering: true };
        set
        {
            m_Hover?.IsHovering = value;
        }
    }

    public bool ParticlesActive
    {
        get => m_ParticleTrail is { Node.Active: true };
        set
        {
            m_ParticleTrail?.Node.Active = value;
        }
    }

    /// <summary>Keeps the trail glowing during every gesture.</summary>
    public bool ForceParticles
    {
        get => m_ForceParticles;
        set
        {
            m_ForceParticles = value;
            if (!value) return;
            ParticlesActive = true;
            m_ParticleTrail?.Stop(clear: true);               // what she left elsewhere, perhaps unseen
            m_ParticleTrail?.Play();
        }
    }

    protected override void OnCreated()
    {
        m_FairyAnimator = Node.Find<Animator>(includeInactive: true);
        m_Hover = Node.Find<Hover>(includeInactive: true);
        m_ParticleTrail = Node.Find<Particles>(includeInactive: true);
        SetBrushActive(false);
    }

    public void PlayFlightAnimation() => Gesture(ANIMATOR_FLYING, hovers: false, leavesTrail: true);
    public void PlayIdleAnimation() => Gesture(ANIMATOR_IDLE, hovers: true);
    public void PlayPointRightAnimation() => Gesture(ANIMATOR_POINT_RIGHT, hovers: false);
    public void PlayPointLeftAnimation() => Gesture(ANIMATOR_POINT_LEFT, hovers: false);
    public void PlayGigglingAnimation(Action? onDone = null) => Gesture(ANIMATOR_GIGGLING, hovers: null);
    public void PlayWheelAnimation() => Gesture(ANIMATOR_WHEEL, hovers: false, leavesTrail: true, trailAtTail: true);
    public void PlayBrushAnimation() => Gesture(ANIMATOR_BRUSH, hovers: false, holdsBrush: true);

    void Gesture(string key, bool? hovers, bool leavesTrail = false, bool trailAtTail = false, bool holdsBrush = false)
    {
        SetBrushActive(holdsBrush);
        SetTrailParticleParent(!trailAtTail);
        PlayAnimation(key);
        if (hovers is { } isHovering) IsHovering = isHovering;
        if (m_ParticleTrail == null) return;
        if (leavesTrail) m_ParticleTrail.Play();
        else if (!m_ForceParticles) m_ParticleTrail.Stop();
    }

    /// <summary>Scales her effects along with her, as far as they do not follow the size of her node.</summary>
    public void Resize(Vector3 newScale)
    {
        float ratio = newScale.X / Node.LocalScale.X;
        Node.LocalScale = newScale;
        if (m_Hover != null)
        {
            m_Hover.HorizontalFloatDistance *= ratio;
            m_Hover.VerticalFloatDistance *= ratio;
        }
        if (m_ParticleTrail != null)
        {
            m_ParticleTrail.StartSize.Min *= ratio;
            m_ParticleTrail.StartSize.Max *= ratio;
        }
        if (Node.Find<FairyGuideTouchHint>(includeInactive: true) is { } hint) hint.Resize(ratio);
    }

    public void EnableBody(bool enable) => m_Body?.Active = enable;

    public void SetBrushActive(bool enable) => m_Brush?.Active = enable;

    public void SetTrailParticleParent(bool useDefaultParent)
    {
        var parent = useDefaultParent ? m_ParticleDefaultParent : m_Tail;
        if (m_ParticleTrail == null || parent == null) return;
        m_ParticleTrail.Node.SetParent(parent);
        m_ParticleTrail.Node.LocalPosition = Vector3.Zero;
    }

    public void PlayAnimation(string animationKey)
    {
        if (m_FairyAnimator == null) return;
        m_FairyAnimator.Set(animationKey, true);
        foreach (string key in ANIMATOR_KEYS)
            if (key != animationKey) m_FairyAnimator.Set(key, false);
    }
}

/// <summary>A ripple that spreads where she invites a tap.</summary>
public class FairyGuideTouchHint : Component
{
    [Stored] public Particles? m_Ripple;

    /// <summary>Does nothing while a page hides her, as there would be nothing to tap.</summary>
    public void PlayTouchRipple()
    {
        if (Node.Get<FairyGuide>() is not { m_Body.Active: false }) m_Ripple?.Play();
    }

    public void Resize(float ratio)
    {
        if (m_Ripple == null) return;
        m_Ripple.StartSize.Min *= ratio;
        m_Ripple.StartSize.Max *= ratio;
    }
}

/// <summary>Her glow, pulsing in size and strength.</summary>
public class FairyGuideGlow : Component
{
    Pulse? m_GlowPulseScale;
    PulseAlpha? m_GlowPulseAlpha;
    bool m_IsEnabled, m_IsPaused;

    public bool IsPaused
    {
        get => m_IsPaused;
        set
        {
            m_IsPaused = value;
            m_GlowPulseScale?.IsPaused = value;
            m_GlowPulseAlpha?.IsPaused = value;
        }
    }

    public bool IsEnabled
    {
        get => m_IsEnabled;
        set
        {
            m_IsEnabled = value;
            m_GlowPulseScale?.IsEnabled = value;
            m_GlowPulseAlpha?.IsEnabled = value;
        }
    }

    protected override void OnCreated()
    {
        m_GlowPulseScale = Node.Find<Pulse>();
        m_GlowPulseAlpha = Node.Find<PulseAlpha>();
        m_GlowPulseAlpha?.Initialize();
    }
}
