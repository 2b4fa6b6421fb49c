namespace Velmora.Stage;

/// <summary>Smooths the ride camera. Its parent node follows the rider exactly: a lane change would throw the whole view aside, and a jump
/// would only move the road.
/// This node follows its turns softly and stays low during a jump, so that the rider is seen to lean out or leap.
/// On a climb it tilts down far enough to show the hooves; where the widescreen bars leave less height, it moves back to show as much.</summary>
sealed class CameraStabilizer : Component
{
    const float SmoothingRate = 17, CutThreshold = 0.9f;  // per second, applied twice; a turn beyond this cosine is a cut
    const float JumpLagRatio = 0.75f, JumpLagSpeed = 12;  // share of the jump's height by which it stays low; meters per second at most
    const float Clearance = 1.6f, SinkRate = 3.5f;  // least height above the road below the camera; per second, how quickly it sinks back

    const float BottomMargin = 0.05f;            // below the hooves, as a share of half the screen
    const float HindHoofDistance = 0.4f, TailDrop = 1.1f;  // from the saddle to the hind hooves, and to the tail, which hangs lower on a climb

    [Stored] public PlayerController Player = null!;
    [Stored] public WidescreenBars? Bars;
    [Stored] public Camera Camera = null!;

    Quaternion firstRotation = Quaternion.Identity, secondRotation = Quaternion.Identity;
    Vector3 lastPosition, firstOffset, secondOffset;
    float jumpLag, climbOffset, pullBack;
    float sideBlend;                             // 1 when the camera sets out for the rider's side, or back, and 0 a second later
    bool isSideView;

    protected override void OnLateFrame()
    {
        // a fall in the side view is shown from there until the screen is dark: on its way back behind the rider the camera would pass through the companions
        if (isSideView && Player.IsRespawning)
        {
            (Node.Position, Node.Rotation) = (lastPosition, secondRotation);
            return;
        }
        Vector3 rider = Player.MovementAnchorPosition, offset = Node.Parent!.Position - rider;
        if (isSideView != Player.IsSideMode) (sideBlend, firstOffset, secondOffset) = (1, offset, offset);
        isSideView = Player.IsSideMode;
        var targetRotation = TiltToHooves(Node.Parent!.Rotation, Node.Parent.Position);
        if (Vector3.Dot(Vector3.Transform(Vector3.UnitZ, targetRotation), Vector3.Transform(Vector3.UnitZ, secondRotation)) < CutThreshold)
            firstRotation = secondRotation = targetRotation;
        float blend = 1 - MathF.Exp(-SmoothingRate * Time.Delta);
        firstRotation = Quaternion.Slerp(firstRotation, targetRotation, blend);
        secondRotation = Quaternion.Slerp(secondRotation, firstRotation, blend);
        Node.Rotation = secondRotation;
        firstOffset = Vector3.Lerp(firstOffset, offset, blend);
        secondOffset = Vector3.Lerp(secondOffset, firstOffset, blend);
        offset = Vector3.Lerp(offset, secondOffset with { Y = offset.Y }, sideBlend);
        sideBlend = Maths.Towards(sideBlend, 0, Time.Delta);
        Node.Position = lastPosition = rider + offset + V(0, HeightOffset(Node.Parent.Position), 0) - Vector3.Transform(Vector3.UnitZ, secondRotation) * pullBack;
    }

    // Does not follow a rider who falls into a gap.
    Quaternion TiltToHooves(Quaternion view, Vector3 eye)
    {
        if (Player.IsRespawning) return view;
        Vector3 hooves = Player.MovementAnchorPosition - Player.MovementAnchor.Forward * HindHoofDistance;
        if (FrameUpdateVariables.PathPoints.Count > 0) hooves.Y = MathF.Max(hooves.Y, FrameUpdateVariables.FindPathPointAtDepth(hooves.Z).Y);
        hooves.Y -= TailDrop * MathF.Max(0, Player.m_InclineAnchor.Forward.Y);
        Vector3 offset = Vector3.Transform(hooves - eye, Quaternion.Conjugate(view));
        float visibleHeight = 1 - 2 * (Bars?.CoveredHeightRatio ?? 0), edge = (visibleHeight - BottomMargin) * MathF.Tan(Camera.FieldOfView * MathF.PI / 360);
        pullBack = offset.Z * (1 / visibleHeight - 1);
        float missing = MathF.Atan2(-offset.Y, offset.Z + pullBack) - MathF.Atan(edge);
        return missing > 0 ? view * Quaternion.CreateFromAxisAngle(Vector3.UnitX, missing) : view;
    }

    // How far the camera stands above the position that follows the rider; negative during a jump.
    float HeightOffset(Vector3 eye)
    {
        float jumpHeight = Player.IsJumping ? MathF.Min(Player.Node.Position.Y - Player.StartHeight, Player.CurrentHeightAboveGround) : 0;
        jumpLag = Maths.Towards(jumpLag, JumpLagRatio * MathF.Max(0, jumpHeight), JumpLagSpeed * Time.Delta);
        float missing = FrameUpdateVariables.PathPoints.Count > 0 ? FrameUpdateVariables.FindPathPointAtDepth(eye.Z).Y + Clearance - (eye.Y - jumpLag) : 0;
        climbOffset = MathF.Max(missing, climbOffset * MathF.Exp(-SinkRate * Time.Delta));
        return climbOffset - jumpLag;
    }
}
