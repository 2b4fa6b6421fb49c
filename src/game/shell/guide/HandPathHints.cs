// Hands that move: along one path, along several, or in a flick toward something.
using Vorel.Curves;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The duration is the mean distance between samples, not the whole length, divided by the speed; so the speed must be set much lower.</summary>
public class SinglePathHint : HandHint
{
    public const string PARAM_NODES = "nodeList", PARAM_ISLOCAL = "islocal", PARAM_IMMEDIATE = "immediate";

    [Stored] public float m_MovementSpeed = 300, m_BezierRatio = 0.01f, m_ArcApex = 180;
    [Stored] public BezierPath? m_Bezier;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (m_Bezier == null) m_Bezier = Node.Find<BezierPath>();
    }

    public override void StartHint()
    {
        StopHint();
        m_IsPlaying = true;
        NormalizeScale();
        Hint();
    }

    public override void StartHint(Dictionary<string, object?> parameters)
    {
        var position = Node.Position;
        m_CenteredOffset.Z = position.Z;
        Node.Position = default;
        if (m_Bezier != null && parameters.GetValueOrDefault(PARAM_NODES) is List<Vector3> nodes && !TrySetPath(m_Bezier, nodes)) return;
        Node.Position = parameters.GetValueOrDefault(PARAM_ISLOCAL) is true ? position : new(m_CenteredOffset.X, m_CenteredOffset.Y, position.Z);
        StartHint(parameters.GetValueOrDefault(PARAM_IMMEDIATE) is true);
    }

    bool TrySetPath(BezierPath path, List<Vector3> nodes)
    {
        if (nodes.Count < 2) return false;
        while (path.Points.Count > 6 && path.Points.Count > nodes.Count) path.Reduce();
        for (int i = 0; i < nodes.Count; i++)
        {
            if (i < path.Points.Count) path.Points[i] = nodes[i];
            else path.Points.Add(nodes[i]);
        }
        if (nodes.Count <= 3) GenericFunctions.GenerateFourPointBezier(path, nodes, m_ArcApex, Space.Self);
        else path.UpdateLength();
        return true;
    }

    public override void Hint()
    {
        if (m_Bezier == null) return;
        m_Bezier.PreCalculatePoints();
        m_HandHint.Position = m_Bezier.GetPointOnPath(0);
        m_HandHint.Active = true;
        Press();
        StartTimer(m_TimerTime, OnHintStarted);
    }

    public override void OnHintStarted()
    {
        m_OnStart?.Invoke();
        PlayTrail();
        var points = Sample(m_Bezier!, m_BezierRatio);
        float length = 0;
        for (int i = 1; i < points.Count; i++) length += Vector3.Distance(points[i - 1], points[i]);
        float mean = length / Math.Max(1, points.Count - 1);
        Tween.FollowPath(m_HandHint, points, mean / m_MovementSpeed).With(Ease.Linear).OnUpdate(OnHintUpdated).OnComplete(OnHintDone);
    }

    public override void OnHintDone()
    {
        Release();
        StopTrail();
        StartTimer(m_TimerTime, LoopHint);
    }

    public override void LoopHint()
    {
        m_HandHint.Active = false;
        base.OnHintDone();
        if (m_IsLooping) base.LoopHint();
        else StopHint();
    }
}

public class MultiPathHint : HandHint
{
    public enum eType { CLICK_DRAG, RELEASE_MOVE }

    [Stored] public eType m_MovementType;
    [Stored] public float m_MovementSpeed = 300, m_BezierRatio = 0.01f, m_TimeBetweenPaths = 0.2f;
    [Stored] public Node? m_PathsAnchor;
    [Stored] public bool m_RandomizePath, m_HideBetweenPaths;
    BezierPath[] m_HintPaths = [];
    int m_CurrentPath = -1;

    bool IsLast => m_CurrentPath == m_HintPaths.Length - 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        FindPaths();
    }

    void FindPaths()
    {
        if (m_PathsAnchor != null) m_HintPaths = m_PathsAnchor.FindAll<BezierPath>(includeInactive: true);
    }

    public override void StartHint()
    {
        if (m_HintPaths.Length == 0) FindPaths();
        if (m_HintPaths.Length == 0)
        {
            Log.Warning("Cannot start hint; no paths have been defined.");
            return;
        }
        StopHint();
        m_IsPlaying = true;
        NormalizeScale();
        m_CurrentPath = -1;
        Hint();
    }

    public override void Hint()
    {
        m_CurrentPath = m_RandomizePath ? Rng.Range(0, m_HintPaths.Length) : (m_CurrentPath + 1) % m_HintPaths.Length;
        var path = m_HintPaths[m_CurrentPath];
        path.PreCalculatePoints();
        if (m_RandomizePath || m_CurrentPath == 0)                                         // later paths start at the hand's position
        {
            m_HandHint.Position = path.GetPointOnPath(0);
            m_HandHint.Active = true;
        }
        if (m_MovementType == eType.CLICK_DRAG) Press();
        else PlayAnimation(ANIM_NAME_CLICK, ANIM_NAME_IDLE);
        StartTimer(m_TimerTime, OnHintStarted);
    }

    public override void OnHintStarted()
    {
        m_OnStart?.Invoke();
        PlayTrail();
        var points = Sample(m_HintPaths[m_CurrentPath], m_BezierRatio);
        Tween.FollowPath(m_HandHint, points, Vector3.Distance(points[0], points[^1]) / m_MovementSpeed).With(Ease.Linear).OnComplete(OnHintDone);
    }

    public override void OnHintDone()
    {
        StopTrail();
        if (m_MovementType == eType.CLICK_DRAG) Release();
        StartTimer(m_TimeBetweenPaths, m_MovementType == eType.RELEASE_MOVE && IsLast ? FinalClick : LoopHint);
    }

    public virtual void FinalClick()
    {
        PlayAnimation(ANIM_NAME_CLICK, ANIM_NAME_IDLE);
        StartTimer(m_TimerTime, LoopHint);
    }

    public override void LoopHint()
    {
        bool isOver = m_RandomizePath || IsLast;
        if (isOver || m_HideBetweenPaths) m_HandHint.Active = false;
        if (!isOver)
        {
            Hint();
            return;
        }
        base.OnHintDone();
        if (m_IsLooping) base.LoopHint();
        else StopHint();
    }
}

public class FlickHandHint : HandHint
{
    public const string PARAM_ORIGIN = "origin", PARAM_TARGET = "target", PARAM_IMMEDIATE = "immediate";

    [Stored] public Vector3 m_EndPosition;
    [Stored] public float m_HintTweenTime = 0.5f, m_FlickCompletionRatio = 0.5f, m_FlickDistance = 60;
    Vector3 m_Target;
    readonly Timer m_RatioTimer = new();

    protected override void OnFrame()
    {
        base.OnFrame();
        m_RatioTimer.Update();
    }

    public override void StartHint()
    {
        StopHint();
        m_RatioTimer.OnDone = FlickHand;
        m_IsPlaying = true;
        NormalizeScale();
        Hint();
    }

    public override void StartHint(Dictionary<string, object?> parameters)
    {
        var origin = parameters.GetValueOrDefault(PARAM_ORIGIN) is Node from ? from.Position : default;
        if (parameters.GetValueOrDefault(PARAM_TARGET) is Node to) m_Target = to.Position;
        m_StartPosition = origin + m_CenteredOffset;
        m_EndPosition = m_StartPosition + (m_Target - origin).Normalized() * m_FlickDistance;
        StartHint(parameters.GetValueOrDefault(PARAM_IMMEDIATE) is true);
    }

    public override void Hint()
    {
        m_HandHint.Position = m_StartPosition;
        m_HandHint.Active = true;
        Press();
        StartTimer(m_TimerTime, OnHintStarted);
    }

    public override void OnHintStarted()
    {
        base.OnHintStarted();
        PlayTrail();
        Tween.Move(m_HandHint, m_EndPosition, m_HintTweenTime, local: true).With(Ease.Linear).OnComplete(OnHintDone);
        m_RatioTimer.Start(m_HintTweenTime * Math.Clamp(m_FlickCompletionRatio, 0, 1));
    }

    public virtual void FlickHand() => PlayAnimation(ANIM_NAME_TOUCH_END);

    public override void OnHintDone()
    {
        OnHintUpdated();
        m_Animation?.Queue(ANIM_NAME_IDLE);
        StartTimer(m_TimerTime, LoopHint);
        StopTrail();
    }

    public override void LoopHint()
    {
        m_HandHint.Active = false;
        if (m_IsLooping)
        {
            base.LoopHint();
            return;
        }
        StopHint();
        base.OnHintDone();
    }
}
