using System.Collections;
using Vorel.Utilities;

namespace Scroller.Rotation;

/// <summary>Moves the wheel: with momentum, by turning to an element, or by jumping there.</summary>
public partial class RotationScroller
{
    protected bool m_IsUnderMomentum, m_IsAutoScrolling, m_IsSnappedToItem, m_IsTurningTo;
    protected float m_Momentum, m_TotalLerpTime, m_CurrentLerpTime, m_StartingTurnToAngle, m_TargetTurnToAngle;
    protected OnTurnCompleteDelegate? m_OnTurnComplete;

    public virtual float Momentum { get => m_Momentum; set => m_Momentum = MathF.Abs(value) <= SMALL_EPSILON ? 0 : value; }
    public virtual float MaxAbsMomentum { get => m_MaxAbsMomentum; set => m_MaxAbsMomentum = value; }
    public virtual bool IsUnderMomentum { get => m_IsUnderMomentum; set => m_IsUnderMomentum = value; }
    public bool IsAutoScrolling => m_IsAutoScrolling;
    public bool IsTurningTo => m_IsTurningTo;

    [Pausable] protected override void OnFrame()
    {
        if (m_IsAutoScrolling) return;
        ApplyMomentum();
        if (m_RadiusInitialized) EnforceRadius();
    }

    protected virtual void ApplyMomentum()
    {
        if (m_IsUnderMomentum && MathF.Abs(m_Momentum) > SMALL_EPSILON) Momentum = Math.Clamp(m_Momentum, -m_MaxAbsMomentum, m_MaxAbsMomentum);
        if ((!m_IsUnderMomentum && m_AutoScrollSpeed == 0) || !m_ScrollingEnabled) return;
        RotateAround(m_Momentum + m_AutoScrollSpeed * Time.Delta);
        if (!m_IsUnderMomentum) return;
        if (MathF.Abs(m_Momentum) <= SMALL_EPSILON)
        {
            StopMomentum();
            foreach (var other in m_ParallaxRotationScrollers) other.Scroller!.IsUnderMomentum = m_IsUnderMomentum;
            return;
        }
        float loss = Time.Delta * m_MomentumDeceleration;
        Momentum = MathF.Abs(m_Momentum) <= loss ? 0 : m_Momentum - loss * MathF.Sign(m_Momentum);
        ApplyMomentumToParallaxedScrollers();
    }

    protected virtual void ApplyMomentumToParallaxedScrollers()
    {
        if (!m_IsUnderMomentum || !m_ScrollingEnabled) return;
        foreach (var other in m_ParallaxRotationScrollers) other.Scroller!.ApplyParallaxMomentum(m_IsUnderMomentum, m_Momentum * other.Influence);
    }

    public virtual void ApplyParallaxMomentum(bool isUnderMomentum, float influencedMomentum) => Momentum = influencedMomentum;

    public virtual void StopMomentum()
    {
        IsUnderMomentum = false;
        Momentum = 0;
    }

    protected virtual void RotateAround(float angle)
    {
        m_CenterPoint!.Rotate(new(0, 0, angle));
        UpdateAnchors();
    }

    protected virtual void OnRotated(float rotationDelta) { }

    // Keeps the anchors on the rim, facing outward.
    void EnforceRadius()
    {
        var center = m_CenterPoint!.Position;
        for (int i = 0; i < m_Anchors.Count; i++)
        {
            var direction = (m_Anchors[i].Node.Position - center).Normalized();
            m_Anchors[i].Node.Position = center + direction * m_Radius;
            m_Anchors[i].Node.Angles = new(0, 0, MathF.Atan2(direction.Y, direction.X) * 180 / MathF.PI - 90);
        }
    }

    public void TurnTo(int index) => StartTurn(index, null, DEFAULT_TURN_SPEED);
    public void TurnTo(int index, OnTurnCompleteDelegate? onTurnComplete) => StartTurn(index, onTurnComplete, DEFAULT_TURN_SPEED);
    public void TurnTo(int index, float rotationSpeed) => StartTurn(index, null, rotationSpeed);
    public void TurnTo(int index, OnTurnCompleteDelegate? onTurnComplete, float rotationSpeed) => StartTurn(index, onTurnComplete, rotationSpeed);
    public void TurnTo(ScrollableObject target) => TurnTo(GetIndexOf(target));
    public void TurnTo(ScrollableObject target, OnTurnCompleteDelegate? onTurnComplete) => TurnTo(GetIndexOf(target), onTurnComplete);
    public void TurnTo(ScrollableObject target, float rotationSpeed) => TurnTo(GetIndexOf(target), rotationSpeed);
    public void TurnTo(ScrollableObject target, OnTurnCompleteDelegate? onTurnComplete, float rotationSpeed) =>
        TurnTo(GetIndexOf(target), onTurnComplete, rotationSpeed);
    public void Recenter() => TurnTo(m_ElementIndex);
    public void Recenter(float rotationSpeed) => TurnTo(m_ElementIndex, rotationSpeed);
    public void Recenter(OnTurnCompleteDelegate? onComplete) => TurnTo(m_ElementIndex, onComplete);
    public void Recenter(float rotationSpeed, OnTurnCompleteDelegate? onComplete) => TurnTo(m_ElementIndex, onComplete, rotationSpeed);
    public void TurnToNext() => TurnTo(m_ElementIndex + 1);
    public void TurnToPrevious() => TurnTo(m_ElementIndex - 1);
    public void TurnToRandom() => TurnTo(Rng.Range(0, ElementCount));

    protected virtual int GetDelta(int fromIndex, int toIndex) =>
        m_ScrollableItems.GetDeltaIndexBetweenElements(m_ScrollableItems.GetLoopedIndex(fromIndex), m_ScrollableItems.GetLoopedIndex(toIndex));

    protected virtual void StartTurn(int index, OnTurnCompleteDelegate? onTurnComplete, float rotationSpeed)
    {
        if (rotationSpeed < float.Epsilon)
        {
            Log.Warning("You asked to rotate to a point but put a negetive or zero speed. Only positive values are supported direction is chosen based on the shortest path");
            rotationSpeed = -rotationSpeed;
        }
        m_OnTurnComplete += onTurnComplete;
        float spacing = m_AngleBetweenElements, distance = spacing * GetDelta(m_ElementIndex, index), startAngle = m_CenterPoint!.Angles.Z;
        float offset = (distance + startAngle) % spacing;                                   // from the nearest resting position
        if (spacing - MathF.Abs(offset) < MINIMUM_TURN_TO_ANGLE_DIFFERENCE) offset = 0;
        else if (MathF.Abs(offset) > spacing / 2) offset -= spacing * MathF.Sign(offset);
        float time = MathF.Abs((distance - offset) / rotationSpeed);
        if (time < float.Epsilon)
        {
            EndTurnTo();                                                                    // completes without moving
            CompleteTurn(m_ScrollableItems[index]);
            return;
        }
        m_TotalLerpTime = time;
        m_CurrentLerpTime = 0;
        m_StartingTurnToAngle = startAngle;
        m_TargetTurnToAngle = startAngle + distance - offset;
        if (m_IsTurningTo || !Enabled) return;
        UpdateRunner.Create();
        UpdateRunner.UpdateCallback += TurnUpdate;
        m_IsTurningTo = true;
    }

    void CompleteTurn(ScrollableObject? target) => Pending.Take(ref m_OnTurnComplete)?.Invoke(target);

    void TurnUpdate()
    {
        if (m_CenterPoint == null)
        {
            EndTurnTo();
            return;
        }
        float before = m_CenterPoint.Angles.Z, angle = Maths.Lerp(m_StartingTurnToAngle, m_TargetTurnToAngle, m_CurrentLerpTime / m_TotalLerpTime);
        m_CenterPoint.Angles = m_CenterPoint.Angles with { Z = angle };
        OnRotated(angle - before);
        UpdateAnchors();
        if (m_CurrentLerpTime >= m_TotalLerpTime)
        {
            EndTurnTo();
            CompleteTurn(GetClosestElement());                                              // the callback may start another turn
            foreach (var anchor in m_Anchors) anchor.KeepVisible = false;
            UpdateAnchors();
        }
        m_CurrentLerpTime += Time.Delta;
    }

    /// <summary>Stops the turn. Its callback runs at the end of the next one.</summary>
    protected void EndTurnTo()
    {
        UpdateRunner.UpdateCallback -= TurnUpdate;
        m_IsTurningTo = false;
    }

    protected override void OnDisabled()
    {
        EndTurnTo();
        m_IsSnappedToItem = false;
    }

    public void JumpTo(int index) => DoJumpTo(m_ScrollableItems[index], null);
    public void JumpTo(int index, OnJumpToComplete? onComplete) => DoJumpTo(m_ScrollableItems[index], onComplete);
    public virtual void JumpTo(ScrollableObject target) => DoJumpTo(target, null);
    public void JumpTo(ScrollableObject target, OnJumpToComplete? onComplete) => DoJumpTo(target, onComplete);
    public void JumpToRandom() => JumpTo(m_ElementIndex + Rng.Range(0, ElementCount - 1));

    protected virtual void DoJumpTo(ScrollableObject target, OnJumpToComplete? onComplete)
    {
        m_CenterPoint!.Angles = new(0, 0, 0.0001f);
        foreach (var anchor in m_Anchors) anchor.OnItemBecameInvisible();
        OnJumpToTargetLoadRequested(target);
        OnJumpToNeighboursLoadRequested(GetIndexOf(target));
        m_Momentum = 0;
        m_IsUnderMomentum = m_IsAutoScrolling = false;
        Run(WaitForJumpToElementsToLoad(onComplete));
    }

    protected virtual void OnJumpToTargetLoadRequested(ScrollableObject target) => m_Anchors[STARTING_ANCHOR_INDEX].OnItemBecameVisible(target);

    protected virtual void OnJumpToNeighboursLoadRequested(int itemIndex)
    {
        foreach (int direction in (int[])[CLOCKWISE, COUNTER_CLOCKWISE])
            for (int k = 1; k <= m_Anchors.Count; k++)
            {
                var anchor = m_Anchors[STARTING_ANCHOR_INDEX + k * direction];
                var element = m_ScrollableItems[itemIndex + k * direction];
                if (!anchor.CalculateVisiablity() || element.IsVisible) break;
                anchor.OnItemBecameVisible(element);
            }
    }

    IEnumerator WaitForJumpToElementsToLoad(OnJumpToComplete? onComplete)
    {
        foreach (var anchor in m_Anchors.ToArray())
            if (anchor.ScrollableObject is { } element) yield return element;
        onComplete?.Invoke();
    }
}
