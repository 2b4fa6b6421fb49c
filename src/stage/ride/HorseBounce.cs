using Vorel.Patterns.GameEvents;

namespace Velmora.Stage;

/// <summary>Gives a horse on the road weight: it stretches as it takes off, pitches up and then down in a jump, lands squashed in a puff
/// of dust, and is thrown up by obstacles. With wings it takes off gently, and touches down as its legs come out.
/// It leans into a new lane while jumping or going downhill; while it runs, its clips do that.</summary>
sealed class HorseBounce : Component
{
    const float Stiffness = 260, Damping = 15;                          // of the spring that models the body
    const float TakeOffImpulse = 1.5f, LandingImpulse = -4.2f, HitImpulse = -2.4f;  // positive stretches the body, negative squashes it
    const float HopTime = 0.42f, HopHeight = 0.95f;
    const float FlightResponse = 20, SoftLandingImpulse = -2, LegsOutHeight = 1.1f;  // how quickly it follows its wings; height at which its legs come out
    const float PitchPerSpeed = 0.035f, MaxPitch = 0.34f, SmoothingRate = 16;  // radians for each unit per second; radians; per second
    const float YawPerSpeed = 0.035f, MaxYaw = 0.3f;

    [Stored] public Particles? Dust;

    static readonly Vector3 pivot = new(0, 1.2f, 0);

    IRunner? runner;
    float stretch, stretchSpeed, hopElapsed = HopTime, pitch, lastY, flightHeight, climbSpeed, yaw, lastX;
    bool wasInAir, wasFlying, isLanding;

    protected override void OnCreated()
    {
        runner = Node.FindUp<IRunner>();
        if (runner is PlayerController) GameEvents.Register(CustomGameEvent.OnObstacleHit, this);
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnObstacleHit, this);

    public void OnObstacleHit(object sender, object[] args) => (stretchSpeed, hopElapsed) = (stretchSpeed + HitImpulse, 0);

    protected override void OnLateFrame()
    {
        if (runner is not Component { Exists: true } horse) return;
        float lift = 0;
        if (runner is PlayerController { Behaviour: { } it } rider)
        {
            UpdateYaw(rider);
            lift = UpdateFlight(it.FlightOffset);
            bool isNear = climbSpeed < 0 && flightHeight < LegsOutHeight;
            if (isNear != isLanding) it.Node.Find<Animator>()?.Set(HorseStateMachines.SetsDown, isLanding = isNear);
        }
        bool isFlying = flightHeight > 0, isInAir = runner.IsJumpingOrFalling || isFlying;
        if (isInAir != wasInAir)
        {
            stretchSpeed += isInAir ? TakeOffImpulse : wasFlying ? SoftLandingImpulse : LandingImpulse;
            if (!isInAir) Dust.IfExists()?.Play();
        }
        (wasInAir, wasFlying) = (isInAir, isFlying);
        UpdateRotation(horse.Node.Position.Y, isInAir);
        if (stretchSpeed == 0 && stretch == 0 && hopElapsed >= HopTime && !isFlying) return;

        float step = MathF.Min(Time.Delta, 1 / 30f);                   // a stiff spring is unstable with long frames
        stretchSpeed += (-Stiffness * stretch - Damping * stretchSpeed) * step;
        stretch += stretchSpeed * step;
        if (MathF.Abs(stretchSpeed) < 0.01f && MathF.Abs(stretch) < 0.001f) stretchSpeed = stretch = 0;
        hopElapsed = MathF.Min(HopTime, hopElapsed + Time.Delta);
        Node.LocalScale = V(1 - stretch * 0.5f, 1 + stretch, 1 - stretch * 0.5f);
        Node.LocalPosition = V(0, HopHeight * MathF.Sin(MathF.PI * hopElapsed / HopTime) + lift, 0) + PivotOffset;
    }

    // How far the horse is above or below the height that its wings ask for.
    float UpdateFlight(float targetHeight)
    {
        if (targetHeight == 0 && flightHeight == 0) return 0;
        float step = MathF.Min(Time.Delta, 1 / 30f);
        climbSpeed += ((targetHeight - flightHeight) * FlightResponse - 2 * climbSpeed) * FlightResponse * step;
        flightHeight = MathF.Max(0, flightHeight + climbSpeed * step);
        if (targetHeight == 0 && flightHeight < 0.03f) flightHeight = climbSpeed = 0;
        return flightHeight - targetHeight;
    }

    void UpdateYaw(PlayerController rider)
    {
        float previousX = lastX, targetYaw = 0;
        lastX = rider.MovementAnchor.LocalPosition.X;
        if (Time.Delta > 0 && (rider.IsJumping || rider.IsFalling || rider.IsSliding))
            targetYaw = Math.Clamp((lastX - previousX) / Time.Delta * YawPerSpeed, -MaxYaw, MaxYaw);
        yaw += (targetYaw - yaw) * (1 - MathF.Exp(-SmoothingRate * Time.Delta));
    }

    // Turns the body around its middle. Around its feet, it would clip into what it jumps over.
    Vector3 PivotOffset => pivot - Vector3.Transform(pivot, Node.LocalRotation);

    void UpdateRotation(float y, bool isInAir)
    {
        float previousY = lastY;
        lastY = y;
        float verticalSpeed = (isInAir && Time.Delta > 0 ? (lastY - previousY) / Time.Delta : 0) + climbSpeed;
        if (verticalSpeed == 0 && pitch == 0 && yaw == 0) return;
        pitch += (Math.Clamp(verticalSpeed * PitchPerSpeed, -MaxPitch, MaxPitch) - pitch) * (1 - MathF.Exp(-SmoothingRate * Time.Delta));
        if (!isInAir && MathF.Abs(pitch) < 0.002f) pitch = 0;
        if (MathF.Abs(yaw) < 0.002f) yaw = 0;
        Node.LocalRotation = Quaternion.CreateFromYawPitchRoll(yaw, -pitch, -yaw);
        Node.LocalPosition = PivotOffset;
    }
}
