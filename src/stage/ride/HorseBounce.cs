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

    [Stored] public Particles? m_Dust;

    static readonly Vector3 pivot = new(0, 1.2f, 0);

    IRunner? runner;
    float stretch, speed, hopElapsed = HopTime, pitch, height, flightHeight, climbSpeed, yaw, lastX;
    bool wasInAir, wasFlying, isLanding;

    protected override void OnCreated()
    {
        runner = Node.FindUp<IRunner>();
        if (runner is PlayerController) GameEvents.Register(CustomGameEvent.OnObstacleHit, this);
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnObstacleHit, this);

    public void OnObstacleHit(object sender, object[] args) => (speed, hopElapsed) = (speed + HitImpulse, 0);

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
        bool isFlying = flightHeight > 0, isInAir = runner.IsInAir || isFlying;
        if (isInAir != wasInAir)
        {
            speed += isInAir ? TakeOffImpulse : wasFlying ? SoftLandingImpulse : LandingImpulse;
            if (!isInAir) m_Dust.IfExists()?.Play();
        }
        (wasInAir, wasFlying) = (isInAir, isFlying);
        UpdateRotation(horse.Node.Position.Y, isInAir);
        if (speed == 0 && stretch == 0 && hopElapsed >= HopTime && !isFlying) return;

        float step = MathF.Min(Time.Delta, 1 / 30f);                   // a stiff spring is unstable with long frames
        speed += (-Stiffness * stretch - Damping * speed) * step;
        stretch += speed * step;
        if (MathF.Abs(speed) < 0.01f && MathF.Abs(stretch) < 0.001f) speed = stretch = 0;
        hopElapsed = MathF.Min(HopTime, hopElapsed + Time.Delta);
        Node.LocalScale = V(1 - stretch * 0.5f, 1 + stretch, 1 - stretch * 0.5f);
        Node.LocalPosition = V(0, HopHeight * MathF.Sin(MathF.PI * hopElapsed / HopTime) + lift, 0) + PivotOffset;
    }

    // How far the horse is above or below the height that its wings ask for.
    float UpdateFlight(float wings)
    {
        if (wings == 0 && flightHeight == 0) return 0;
        float step = MathF.Min(Time.Delta, 1 / 30f);
        climbSpeed += ((wings - flightHeight) * FlightResponse - 2 * climbSpeed) * FlightResponse * step;
        flightHeight = MathF.Max(0, flightHeight + climbSpeed * step);
        if (wings == 0 && flightHeight < 0.03f) flightHeight = climbSpeed = 0;
        return flightHeight - wings;
    }

    void UpdateYaw(PlayerController rider)
    {
        float before = lastX, preferred = 0;
        lastX = rider.MovementAnchor.LocalPosition.X;
        if (Time.Delta > 0 && (rider.IsJumping || rider.IsFalling || rider.IsSliding))
            preferred = Math.Clamp((lastX - before) / Time.Delta * YawPerSpeed, -MaxYaw, MaxYaw);
        yaw += (preferred - yaw) * (1 - MathF.Exp(-SmoothingRate * Time.Delta));
    }

    // Turns the body around its middle. Around its feet, it would clip into what it jumps over.
    Vector3 PivotOffset => pivot - Vector3.Transform(pivot, Node.LocalRotation);

    void UpdateRotation(float now, bool isInAir)
    {
        float before = height;
        height = now;
        float rise = (isInAir && Time.Delta > 0 ? (height - before) / Time.Delta : 0) + climbSpeed;
        if (rise == 0 && pitch == 0 && yaw == 0) return;
        pitch += (Math.Clamp(rise * PitchPerSpeed, -MaxPitch, MaxPitch) - pitch) * (1 - MathF.Exp(-SmoothingRate * Time.Delta));
        if (!isInAir && MathF.Abs(pitch) < 0.002f) pitch = 0;
        if (MathF.Abs(yaw) < 0.002f) yaw = 0;
        Node.LocalRotation = Quaternion.CreateFromYawPitchRoll(yaw, -pitch, -yaw);
        Node.LocalPosition = PivotOffset;
    }
}
