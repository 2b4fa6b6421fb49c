using Vorel.Curves;

namespace Velmora.Stage;

/// <summary>A hand that shows the way of a finger when nobody has touched anything for a while: twice, then there is time to think.</summary>
abstract class ShowingHand : Component
{
    const float WayTime = 1.1f, Again = 1.2f, Rest = 7, Size = 1.7f;

    [Stored] public SinglePathHint m_Hand = null!;
    [Stored] public float m_Patience = 6;
    float idle;
    int passes;

    protected static T Make<T>(Node parent, float patience) where T : ShowingHand, new()
    {
        var node = new Node(typeof(T).Name, parent);
        var it = node.Add<T>();
        var way = new Node("Way", node);
        (it.m_Hand, it.m_Patience) = (way.Add<SinglePathHint>(), patience);
        it.m_Hand.m_Bezier = way.Add<BezierPath>();
        return it;
    }

    /// <summary>Where the gesture begins and ends, in units of the screen; nothing while none is wanted.</summary>
    protected abstract (Vector3 from, Vector3 to)? Way { get; }

    /// <summary>Now, instead of what it was showing.</summary>
    protected void ShowAtOnce()
    {
        m_Hand.StopHint();
        (idle, passes) = (m_Patience, 0);
    }

    protected override void OnFrame()
    {
        bool isBusy = !Input.IsIdle || Way is null;
        if (isBusy) (idle, passes) = (0, 0);
        if (isBusy && m_Hand.IsPlaying) m_Hand.StopHint();
        if (isBusy || m_Hand.IsPlaying) return;
        idle += Time.Delta;
        if (idle < m_Patience || Way is not var (from, to)) return;
        idle = m_Patience - (++passes % 2 == 0 ? Rest : Again);
        Vector3 rise = V(0, 50, 0);
        m_Hand.m_Bezier!.Points = [from, Vector3.Lerp(from, to, 0.33f) + rise, Vector3.Lerp(from, to, 0.67f) + rise, to];
        m_Hand.m_Bezier.UpdateLength();
        m_Hand.m_MovementSpeed = m_Hand.m_Bezier.Length * m_Hand.m_BezierRatio / WayTime;
        foreach (var hand in m_Hand.Node.Children) hand.LocalScale = new(Size);
        m_Hand.Node.SetLayer(Node.Layer, below: true);               // the hand is newer than the scene
        m_Hand.StartHint();
    }
}
