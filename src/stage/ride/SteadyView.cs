namespace Velmora.Stage;

/// <summary>The ride camera follows the rider to the inch, so a change of lane would throw the whole picture aside, and a jump would only move the road.
/// This node below it turns after it, softly, and stays behind on the ground: what it carries sees the rider lean out, or leap, and the road follow.
/// Where the road climbs, it looks down far enough to see the hooves; where bars leave a smaller picture, it steps back, to hold the same in it.</summary>
sealed class SteadyView : Component
{
    const float Quickness = 17, Cut = 0.9f;      // a second, twice in a row; a turn beyond this cosine is a new framing
    const float Kept = 0.75f, Settling = 12;     // of a jump's height; a second, where the ground has changed meanwhile
    const float Clearance = 1.6f, Sinking = 3.5f;  // above the road that it has not left yet; a second, once it has

    const float Rim = 0.05f;                     // below the hooves, of half the picture
    const float Behind = 0.4f, Tail = 1.1f;      // from the saddle to the hind hooves, and to the tail, which hangs lower on a climb

    [Stored] public PlayerController m_Player = null!;
    [Stored] public WidescreenBars? m_Bars;
    [Stored] public Camera m_Camera = null!;

    Quaternion first = Quaternion.Identity, second = Quaternion.Identity;
    Vector3 place, near, nearer;
    float below, above, back;
    float swing;                                 // 1 when the eye sets out for the rider's side, or back, and 0 a second later
    bool isBeside;

    protected override void OnLateFrame()
    {
        // a fall in the side view is seen from there until it is dark: the way behind the rider leads through its companions
        if (isBeside && m_Player.IsRespawning)
        {
            (Node.Position, Node.Rotation) = (place, second);
            return;
        }
        Vector3 rider = m_Player.MovementAnchorPosition, way = Node.Parent!.Position - rider;
        if (isBeside != m_Player.IsSideMode) (swing, near, nearer) = (1, way, way);
        isBeside = m_Player.IsSideMode;
        var wanted = Lowered(Node.Parent!.Rotation, Node.Parent.Position);
        if (Vector3.Dot(Vector3.Transform(Vector3.UnitZ, wanted), Vector3.Transform(Vector3.UnitZ, second)) < Cut) first = second = wanted;
        float part = 1 - MathF.Exp(-Quickness * Time.Delta);
        first = Quaternion.Slerp(first, wanted, part);
        second = Quaternion.Slerp(second, first, part);
        Node.Rotation = second;
        near = Vector3.Lerp(near, way, part);
        nearer = Vector3.Lerp(nearer, near, part);
        way = Vector3.Lerp(way, nearer with { Y = way.Y }, swing);
        swing = Maths.Towards(swing, 0, Time.Delta);
        Node.Position = place = rider + way + V(0, Rise(Node.Parent.Position), 0) - Vector3.Transform(Vector3.UnitZ, second) * back;
    }

    // Who falls into a gap is not looked after.
    Quaternion Lowered(Quaternion view, Vector3 eye)
    {
        if (m_Player.IsRespawning) return view;
        Vector3 hooves = m_Player.MovementAnchorPosition - m_Player.MovementAnchor.Forward * Behind;
        if (FrameUpdateVariables.PathPoints.Count > 0) hooves.Y = MathF.Max(hooves.Y, FrameUpdateVariables.FindPathPointAtDepth(hooves.Z).Y);
        hooves.Y -= Tail * MathF.Max(0, m_Player.m_InclineAnchor.Forward.Y);
        Vector3 way = Vector3.Transform(hooves - eye, Quaternion.Conjugate(view));
        float left = 1 - 2 * (m_Bars?.Covered ?? 0), edge = (left - Rim) * MathF.Tan(m_Camera.FieldOfView * MathF.PI / 360);
        back = way.Z * (1 / left - 1);
        float missing = MathF.Atan2(-way.Y, way.Z + back) - MathF.Atan(edge);
        return missing > 0 ? view * Quaternion.CreateFromAxisAngle(Vector3.UnitX, missing) : view;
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
