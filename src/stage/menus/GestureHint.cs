using Vorel.Curves;

namespace Velmora.Stage;

/// <summary>A hand that shows a gesture when nobody has touched the screen for a while: twice, then it pauses.</summary>
abstract class GestureHint : Component
{
    const float GestureTime = 1.1f, RepeatDelay = 1.2f, PauseDelay = 7, Size = 1.7f;

    [Stored] public SinglePathHint Hand = null!;
    [Stored] public float Delay = 6;
    float idleTime;
    int gestureCount;

    protected static T Make<T>(Node parent, float delay) where T : GestureHint, new()
    {
        var node = new Node(typeof(T).Name, parent);
        var it = node.Add<T>();
        var path = new Node("Way", node);
        (it.Hand, it.Delay) = (path.Add<SinglePathHint>(), delay);
        it.Hand.m_Bezier = path.Add<BezierPath>();
        return it;
    }

    /// <summary>Start and end of the gesture in screen units; null while none is needed.</summary>
    protected abstract (Vector3 from, Vector3 to)? Gesture { get; }

    /// <summary>Replaces the current gesture at once.</summary>
    protected void ShowNow()
    {
        Hand.StopHint();
        (idleTime, gestureCount) = (Delay, 0);
    }

    protected override void OnFrame()
    {
        bool isBusy = !Input.IsIdle || Gesture is null;
        if (isBusy) (idleTime, gestureCount) = (0, 0);
        if (isBusy && Hand.IsPlaying) Hand.StopHint();
        if (isBusy || Hand.IsPlaying) return;
        idleTime += Time.Delta;
        if (idleTime < Delay || Gesture is not var (from, to)) return;
        idleTime = Delay - (++gestureCount % 2 == 0 ? PauseDelay : RepeatDelay);
        Vector3 rise = V(0, 50, 0);
        Hand.m_Bezier!.Points = [from, Vector3.Lerp(from, to, 0.33f) + rise, Vector3.Lerp(from, to, 0.67f) + rise, to];
        Hand.m_Bezier.UpdateLength();
        Hand.m_MovementSpeed = Hand.m_Bezier.Length * Hand.m_BezierRatio / GestureTime;
        foreach (var hand in Hand.Node.Children) hand.LocalScale = new(Size);
        Hand.Node.SetLayer(Node.Layer, includeChildren: true);       // the hand is created later than the scene
        Hand.StartHint();
    }
}
