namespace Velmora.Stage;

/// <summary>The ride camera follows the rider to the inch, so a change of lane would throw the whole picture aside, and a jump would only move the road.
/// This node below it turns after it, softly, and stays behind on the ground: what it carries sees the rider lean out, or leap, and the road follow.</summary>
sealed class SteadyView : Component
{
    const float Quickness = 17, Cut = 0.9f;      // a second, twice in a row; a turn beyond this cosine is a new framing
    const float Kept = 0.75f, Settling = 12;     // of a jump's height; a second, where the ground has changed meanwhile
    const float Clearance = 1.6f, Sinking = 3.5f;  // above the road that it has not left yet; a second, once it has

    [Stored] public PlayerController m_Player = null!;

    Quaternion first = Quaternion.Identity, second = Quaternion.Identity;
    Vector3 place;
    float below, above;
    bool isBeside;

    protected override void OnLateFrame()
    {
        // a fall in the side view is seen from there until it is dark: the way behind the rider leads through its companions
        if (isBeside && m_Player.IsRespawning)
        {
            (Node.Position, Node.Rotation) = (place, second);
            return;
        }
        isBeside = m_Player.IsSideMode;
        var wanted = Node.Parent!.Rotation;
        if (Vector3.Dot(Vector3.Transform(Vector3.UnitZ, wanted), Vector3.Transform(Vector3.UnitZ, second)) < Cut) first = second = wanted;
        float part = 1 - MathF.Exp(-Quickness * Time.Delta);
        first = Quaternion.Slerp(first, wanted, part);
        second = Quaternion.Slerp(second, first, part);
        Node.Rotation = second;
        Node.Position = place = Node.Parent.Position + V(0, Rise(Node.Parent.Position), 0);
    }

    // How far the eye stands above the place that follows the rider; below it during a jump.
    float Rise(Vector3 eye)
    {
        float leap = m_Player.IsJumping ? MathF.Min(m_Player.Node.Position.Y - m_Player.StartHeight, m_Player.CurrentHeightAboveGround) : 0;
        below = Maths.Towards(below, Kept * MathF.Max(0, leap), Settling * Time.Delta);
        float missing = FrameUpdateVariables.PathPoints.Count > 0 ? FrameUpdateVariables.FindPathPointAtDepth(eye.Z).Y + Clearance - (eye.Y - below) : 0;
        above = MathF.Max(missing, above * MathF.Exp(-Sinking * Time.Delta));
        return above - below;
    }
}
