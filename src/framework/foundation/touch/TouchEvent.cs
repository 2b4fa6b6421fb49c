namespace Vorel.TouchInput;

/// <summary>What a finger did in one frame. Positions are in pixels from the bottom left.</summary>
public record struct TouchEvent
{
    public int FingerId { get; set; }
    public Vector2 Position { get; set; }
    public Vector2 DeltaPosition { get; set; }
    public float DeltaTime { get; set; }
    public int TapCount { get; set; }
    public TouchPhase Phase { get; set; }
}

/// <summary>The smallest value is offered a finger first.</summary>
public enum TouchPriority
{
    Critical, Interface1, Interface2, Interface3, Interface4, Interface5, Interface6, High, High2, Medium, Low, Low2, Lowest,
}

public interface ITouchHandler
{
    bool FingerBegin(TouchEvent touch);                                                   // true claims the finger
    void FingerCancel(TouchEvent touch);
    void FingerEnd(TouchEvent touch);
    void FingerMove(TouchEvent touch);
    Node? Owner { get; }                                                                  // its colliders belong to this handler
}

/// <summary>One collider under one finger.</summary>
public readonly struct TouchHit(Node colliderTransform, float distance, int fingerId, TouchPriority touchPriority) : IComparable<TouchHit>
{
    public Node ColliderTransform { get; } = colliderTransform;
    public float Distance { get; } = distance;
    public int FingerId { get; } = fingerId;
    public TouchPriority TouchPriority { get; } = touchPriority;

    public int CompareTo(TouchHit other)
    {
        int byPriority = TouchPriority.CompareTo(other.TouchPriority);
        return byPriority != 0 ? byPriority : Distance.CompareTo(other.Distance);
    }

    public override string ToString() => $"[sTouchHit: CT={ColliderTransform}, D={Distance}, FId={FingerId}]";
}
