using Vorel.Patterns.GameEvents;

namespace Velmora.Stage;

/// <summary>Gives a horse on the road weight: stretched as it leaves the ground, nose up on the way up and down on the way down, pressed flat with a puff of
/// dust as it comes down, thrown up by what it runs into. With wings it leaves the ground gently, and sets down as its legs come out.
/// In a leap and down a hill it leans into a new lane; while it runs, its clips do that.</summary>
sealed class HorseBounce : Component
{
    const float Stiffness = 260, Damping = 15;                          // of the spring that the body is
    const float TakeOff = 1.5f, Landing = -4.2f, Bump = -2.4f;          // how hard it is pulled or pressed
    const float HopTime = 0.42f, HopHeight = 0.95f;
    const float Wings = 20, SoftLanding = -2, Near = 1.1f;              // how quickly it follows them; where its legs come out
    const float Pitch = 0.035f, Steepest = 0.34f, Pliancy = 16;         // for each unit a second, in radians; a second
    const float Turn = 0.035f, Sharpest = 0.3f;

    [Stored] public Particles? m_Dust;

    static readonly Vector3 middle = new(0, 1.2f, 0);

    IRunner? runner;
    float stretch, speed, hop = HopTime, pitch, height, flight, climb, turn, aside;
    bool wasInAir, wasFlying, setsDown;

    protected override void OnCreated()
    {
        runner = Node.FindUp<IRunner>();
        if (runner is PlayerController) GameEvents.Register(CustomGameEvent.OnObstacleHit, this);
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnObstacleHit, this);

    public void OnObstacleHit(object sender, object[] args) => (speed, hop) = (speed + Bump, 0);

    protected override void OnLateFrame()
    {
        if (runner is not Component { Exists: true } horse) return;
        float lift = 0;
        if (runner is PlayerController { Behaviour: { } it } rider)
        {
            Steer(rider);
            lift = Soar(it.FlightOffset);
            bool isNear = climb < 0 && flight < Near;
            if (isNear != setsDown) it.Node.Find<Animator>()?.Set(HorseMachines.SetsDown, setsDown = isNear);
        }
        bool isFlying = flight > 0, isInAir = runner.IsInAir || isFlying;
        if (isInAir != wasInAir)
        {
            speed += isInAir ? TakeOff : wasFlying ? SoftLanding : Landing;
            if (!isInAir) m_Dust.IfExists()?.Play();
        }
        (wasInAir, wasFlying) = (isInAir, isFlying);
        Lean(horse.Node.Position.Y, isInAir);
        if (speed == 0 && stretch == 0 && hop >= HopTime && !isFlying) return;

        float step = MathF.Min(Time.Delta, 1 / 30f);                   // stiff springs dislike long frames
        speed += (-Stiffness * stretch - Damping * speed) * step;
        stretch += speed * step;
        if (MathF.Abs(speed) < 0.01f && MathF.Abs(stretch) < 0.001f) speed = stretch = 0;
        hop = MathF.Min(HopTime, hop + Time.Delta);
        Node.LocalScale = V(1 - stretch * 0.5f, 1 + stretch, 1 - stretch * 0.5f);
        Node.LocalPosition = V(0, HopHeight * MathF.Sin(MathF.PI * hop / HopTime) + lift, 0) + AroundMiddle;
    }

    // How far it is above or below the height that its wings have.
    float Soar(float wings)
    {
        if (wings == 0 && flight == 0) return 0;
        float step = MathF.Min(Time.Delta, 1 / 30f);
        climb += ((wings - flight) * Wings - 2 * climb) * Wings * step;
        flight = MathF.Max(0, flight + climb * step);
        if (wings == 0 && flight < 0.03f) flight = climb = 0;
        return flight - wings;
    }

    void Steer(PlayerController rider)
    {
        float before = aside, wish = 0;
        aside = rider.MovementAnchor.LocalPosition.X;
        if (Time.Delta > 0 && (rider.IsJumping || rider.IsFalling || rider.IsSliding))
            wish = Math.Clamp((aside - before) / Time.Delta * Turn, -Sharpest, Sharpest);
        turn += (wish - turn) * (1 - MathF.Exp(-Pliancy * Time.Delta));
    }

    // Turned about its feet, the body would reach into what it jumps over.
    Vector3 AroundMiddle => middle - Vector3.Transform(middle, Node.LocalRotation);

    void Lean(float now, bool isInAir)
    {
        float before = height;
        height = now;
        float rise = (isInAir && Time.Delta > 0 ? (height - before) / Time.Delta : 0) + climb;
        if (rise == 0 && pitch == 0 && turn == 0) return;
        pitch += (Math.Clamp(rise * Pitch, -Steepest, Steepest) - pitch) * (1 - MathF.Exp(-Pliancy * Time.Delta));
        if (!isInAir && MathF.Abs(pitch) < 0.002f) pitch = 0;
        if (MathF.Abs(turn) < 0.002f) turn = 0;
        Node.LocalRotation = Quaternion.CreateFromYawPitchRoll(turn, -pitch, -turn);
        Node.LocalPosition = AroundMiddle;
    }
}
