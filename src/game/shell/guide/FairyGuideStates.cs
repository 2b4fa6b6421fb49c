// The fairy's states: one for each gesture, and one for flying.
using Vorel.Patterns.States;
using Vorel.Utilities;

namespace Velmora;

public abstract class FairyGuideState : State
{
    [Stored] public string m_FairyGuideStateId = "";

    public override string StateId { get => m_FairyGuideStateId; set => m_FairyGuideStateId = value; }
    protected FairyGuideContext? m_FairyGuideContext => CurrentContext as FairyGuideContext;
    protected FairyGuideContext? Guide => m_FairyGuideContext;

    /// <summary>Starts the gesture. Ends at once if there is no fairy.</summary>
    protected void Begin(Action<FairyGuide> gesture)
    {
        base.OnBegin();
        if (Guide?.FairyGuide is { } fairy) gesture(fairy);
        else IsDone = true;
    }
}

public class FairyGuideFollowPathState : FairyGuideState
{
    public const float BEZIER_RATIO = 0.05f, ROTATION_SPEED = 5;
    Vector3 m_LastPosition;

    public override void OnBegin() => Begin(fairy =>
    {
        fairy.PlayFlightAnimation();
        MoveAlongPath();
    });

    public virtual void MoveAlongPath()
    {
        if (Guide is not { FairyGuide.Node: { } model } guide) return;
        m_LastPosition = model.Position;
        guide.Path.PreCalculatePoints();
        int steps = (int)MathF.Round(1 / BEZIER_RATIO);
        var points = new Vector3[steps + 1];
        float length = 0;
        for (int i = 0; i <= steps; i++)
        {
            points[i] = guide.Path.GetPointOnPath(i / (float)steps, guide.PathSpace);
            if (i > 0) length += Vector3.Distance(points[i - 1], points[i]);
        }
        Tween.KillAll(model);
        Tween.FollowPath(model, points, length / guide.FlightSpeed).With(Ease.InOutQuad).OnUpdate(LookTowardsPath).OnComplete(OnMoveComplete);
    }

    public virtual void OnMoveComplete() => IsDone = true;

    void LookTowardsPath()
    {
        if (Guide is not { FairyGuide.Node: { } model } guide) return;
        if (guide.LookAtTransform != null) guide.LookAt();
        else if (!model.Position.AlmostEquals(m_LastPosition))
        {
            FairyGuideContext.TurnTowards(model, m_LastPosition - model.Position, ROTATION_SPEED);
            m_LastPosition = model.Position;
        }
    }
}

/// <summary>Only looks at her target; her current gesture continues.</summary>
public class FairyGuideLookAtState : FairyGuideState
{
    public override void UpdateState() => Guide?.LookAt();
}

public class FairyGuideIdleState : FairyGuideLookAtState
{
    public override void OnBegin() => Begin(it => it.PlayIdleAnimation());
}

public class FairyGuideTapMeState : FairyGuideLookAtState
{
    public override void OnBegin() => Begin(it =>
    {
        if (Guide!.PointDirection == FairyGuideContext.ePointDirection.LEFT) it.PlayPointLeftAnimation();
        else it.PlayPointRightAnimation();
    });
}

public class FairyGuideWheelState : FairyGuideLookAtState
{
    public override void OnBegin() => Begin(it => it.PlayWheelAnimation());
}

public class FairyGuideBrushState : FairyGuideLookAtState
{
    public override void OnBegin() => Begin(it => it.PlayBrushAnimation());
}

public class FairyGuideFlyingLookAtState : FairyGuideLookAtState
{
    public override void OnBegin()
    {
        IsDone = false;
        Guide?.FairyGuide?.PlayFlightAnimation();
    }
}

public class FairyGuideGigglingState : FairyGuideLookAtState
{
    public const float ANIM_TIME = 2.2f;
    readonly Timer m_AnimTimer = new(ANIM_TIME);

    public override void OnBegin() => Begin(it =>
    {
        it.PlayGigglingAnimation();
        m_AnimTimer.OnDone = () => IsDone = true;
        m_AnimTimer.Restart();
    });

    public override void UpdateState()
    {
        if (Time.IsPaused) return;
        base.UpdateState();
        m_AnimTimer.Update();
    }
}
