using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A hand that demonstrates a gesture to an idle player. This one clicks; the others override parts of the cycle:
/// Hint, OnHintStarted, OnHintDone, LoopHint.</summary>
public class HandHint : Subject
{
    public delegate void OnStart();
    public delegate void OnUpdate(Vector3 position);
    public delegate void OnDoneCallback();

    public const float FTUX_HINT_INACTIVITY_TIME = 3, HINT_INACTIVITY_TIME = 5, DEFAULT_TIMER_TIME = 0.5f;
    public const string HINT_PREFAB_PATH = "Animations/Hints/HandHint/Prefab/HandHint";
    public const string ANIM_NAME_IDLE = "Base", ANIM_NAME_TOUCH_START = "StarAnim", ANIM_NAME_TOUCHING = "StillAnim",
        ANIM_NAME_TOUCH_END = "FinishAnim", ANIM_NAME_CLICK = "ClickAnim";
    public static readonly Vector3 POINTING_FINGER_CENTERED_OFFSET = new(-15, 65, 0);

    [Stored] public bool m_PlayOnStart, m_IsLooping;
    [Stored] public float m_FTUXInactivityTime = FTUX_HINT_INACTIVITY_TIME, m_InactivityTime = HINT_INACTIVITY_TIME;
    [Stored] public float m_TimerTime = DEFAULT_TIMER_TIME, m_LoopingFrequency = 2;
    [Stored] public Vector3 m_CenteredOffset = POINTING_FINGER_CENTERED_OFFSET;
    public OnDoneCallback? OnDone;
    protected AnimationPlayer? m_Animation;
    protected Node m_HandHint = null!;
    protected Particles? m_ParticleTrail;
    protected OnStart? m_OnStart;
    protected OnUpdate? m_OnUpdate;
    protected Timer? m_HintTimer;
    protected bool m_IsPlaying, m_IsFTUX = true;
    protected Vector3 m_StartPosition, m_StartScale = Vector3.One;

    public bool IsPlaying => m_IsPlaying;
    public bool IsLooping => m_IsLooping;
    public float DefaultDelay => m_IsFTUX ? m_FTUXInactivityTime : m_InactivityTime;
    public bool IsFTUX { get => m_IsFTUX; set => m_IsFTUX = value; }
    public Vector3 CenteredOffset { get => m_CenteredOffset; set => m_CenteredOffset = value; }
    public OnStart? OnStartDelegate { get => m_OnStart; set => m_OnStart = value; }
    public OnUpdate? OnUpdateDelegate { get => m_OnUpdate; set => m_OnUpdate = value; }
    public OnDoneCallback? OnDoneDelegate { get => OnDone; set => OnDone = value; }

    protected override void OnCreated()
    {
        m_Animation = Node.Find<AnimationPlayer>(includeInactive: true);
        if (m_Animation == null && Resources.Load<Node>(HINT_PREFAB_PATH) is { } template)
        {
            var hand = Copy(template, Node);
            (hand.LocalPosition, hand.LocalAngles, hand.LocalScale) = (Vector3.Zero, Vector3.Zero, Vector3.One);
            m_Animation = hand.Find<AnimationPlayer>(includeInactive: true);
        }
        m_HandHint = m_Animation?.Node ?? new Node("HandHint", Node);
        m_ParticleTrail = m_HandHint.Find<Particles>(includeInactive: true);
        (m_StartPosition, m_StartScale) = (m_HandHint.LocalPosition, m_HandHint.LocalScale);
        m_HandHint.Active = false;
    }

    protected override void OnFirstFrame()
    {
        if (m_PlayOnStart) StartHint();
    }

    [Pausable] protected override void OnFrame() => m_HintTimer?.Update();

    /// <summary>Starts after the inactivity delay. A touch does not restart the delay; call this again. "immediate" only applies in the tutorial.</summary>
    public void StartHint(bool immediate)
    {
        float delay = !m_IsFTUX ? m_InactivityTime : immediate ? 0 : m_FTUXInactivityTime;
        StopHint();
        if (delay > 0) StartTimer(delay, StartHint);
        else StartHint();
    }

    public virtual void StartHint()
    {
        Begin();
        OnHintStarted();
    }

    protected void Begin()
    {
        ResetTimer();
        m_IsPlaying = true;
        NormalizeScale();
        (m_HandHint.LocalPosition, m_HandHint.LocalScale) = (m_StartPosition, m_StartScale);
        m_HandHint.Active = true;
        Hint();
    }

    public virtual void StartHint(Dictionary<string, object?> parameters) { }

    public virtual void StopHint()
    {
        ResetTimer();
        m_Animation?.Stop();
        Tween.KillAll(m_HandHint);
        m_HandHint.Active = false;
        StopTrail();
        m_IsPlaying = false;
    }

    public virtual void Hint()
    {
        PlayAnimation(ANIM_NAME_CLICK);
        m_IsPlaying = m_IsLooping;
        if (m_IsLooping) LoopHint();
    }

    public virtual void OnHintStarted() => m_OnStart?.Invoke();
    public virtual void OnHintUpdated() => m_OnUpdate?.Invoke(m_HandHint.Position);

    public virtual void OnHintDone()
    {
        StopTrail();
        OnDone?.Invoke();
    }

    public virtual void LoopHint() => StartTimer(m_LoopingFrequency, Hint);

    public void ResetTimer()
    {
        m_HintTimer?.Stop();
        m_HintTimer = null;
    }

    /// <summary>All steps share one timer, so the last one requested wins.</summary>
    protected void StartTimer(float seconds, Action step)
    {
        m_HintTimer = new(seconds) { OnDone = step };
        m_HintTimer.Start();
    }

    protected void PlayAnimation(string clip, string? nextClip = null)
    {
        if (m_Animation == null) return;
        m_Animation.Play(clip);
        if (nextClip != null) m_Animation.Queue(nextClip);
    }

    protected void Press() => PlayAnimation(ANIM_NAME_TOUCH_START, ANIM_NAME_TOUCHING);
    protected void Release() => PlayAnimation(ANIM_NAME_TOUCH_END, ANIM_NAME_IDLE);

    protected void NormalizeScale()
    {
        var scale = Node.WorldScale;
        Node.SetLossyScale(new(scale.X < 0 ? -1 : 1, scale.Y < 0 ? -1 : 1, 1));
    }

    protected void PlayTrail()
    {
        if (m_ParticleTrail is { IsPlaying: false }) m_ParticleTrail.Play();
    }

    protected void StopTrail() => m_ParticleTrail?.Stop();

    /// <summary>Accumulates the ratio as a float, as the demonstrations were timed that way.</summary>
    protected static List<Vector3> Sample(Vorel.Curves.BezierPath path, float step)
    {
        var points = new List<Vector3>();
        for (float ratio = 0; ratio < 1; ratio += step) points.Add(path.GetPointOnPath(ratio));
        return points;
    }
}
