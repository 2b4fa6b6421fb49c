using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>The ride camera: the node that follows, the picture that trembles below it, and a framing for everything that happens.</summary>
sealed class RideEye
{
    public readonly RideCamera Ride;
    public readonly Camera Camera;
    readonly Node framings;
    readonly SteadyView steady;

    public RideEye(Node root)
    {
        var node = new Node("RideCamera", root) { LocalPosition = V(0, 4, -6) };
        Ride = node.Add<RideCamera>();
        var steady = new Node("Steady", node);
        this.steady = steady.Add<SteadyView>();
        var picture = new Node("Eye", steady);
        Camera = picture.Add<Camera>();
        (Camera.FieldOfView, Camera.Near, Camera.Far) = (52, 0.3f, 900);
        Camera.Mask = ~Layers.Mask("GUI", "UI", "Render", "StartUp");
        picture.Add<ManagedCamera>().CameraName = "PerspectiveCamera";
        SoftBehind.Make(Camera, "INSERT_COINS", "DOUBLE_EMBERS");
        Ride.m_Camera = Camera;
        Ride.m_ShakeEffect = picture.Add<CameraShake>();
        Ride.m_ShakeEffect.m_Amplitutde = 0.9f;
        Ride.m_ShakeEffect.m_Recovery = 2.2f;
        Ride.m_BlackScreen = Black(picture);
        (Ride.m_FadeInTime, Ride.m_PauseTime, Ride.m_FadeOutTime) = (0.35f, 0.15f, 0.5f);       // a child does not like to wait in the dark
        Ride.m_HeavyLandingSFX = Sounds.Of("Ride_HeavyLanding");
        Ride.m_BigAirSFXStart = Sounds.Of("Ride_BigAir_Start");
        Ride.m_BigAirSFXLoop = Sounds.Of("Ride_BigAir_Loop");
        Ride.m_BigAirSFXEnd = Sounds.Of("Ride_BigAir_End");

        framings = new Node("Framings", node);
        Frame<RideCameraState>(eCameraStateId.BASE_STATE);
        var slow = Frame<RideCameraSlowdownState>(eCameraStateId.SLOWDOWN_STATE);
        slow.m_SlowdownSpeed = 60;
        var side = Frame<SideCameraState>(eCameraStateId.SIDE_STATE, -6.9f, 1.2f, 1.1f, 50);
        // half from behind, and the rider to the left: what comes is seen in time to jump
        (side.m_CameraOffset, side.m_MaxSpeedCameraOffset) = (V(0, 1.5f, -4.7f), V(0, 1.6f, -5.2f));
        (side.m_GlobalOffset, side.m_MaxSpeedGlobalOffset) = (V(1.5f, 1, 2.8f), V(1.7f, 1.1f, 3.2f));
        Hills();
        Leaps();
    }

    // Behind the saddle: near and low at rest, further and wider the faster it goes.
    T Frame<T>(eCameraStateId id, float distance = -5.1f, float tilt = 0.75f, float height = 2.75f, float fov = 50) where T : RideCameraState, new()
    {
        var it = new Node(id.Value, framings).Add<T>();
        it.m_CameraStateId = id.Value;
        (it.m_LookAtDistance, it.m_MaxSpeedLookAtDistance) = (9, 13);
        (it.m_CameraDistance, it.m_MaxSpeedCameraDistance) = (distance, distance - 1.0f);
        (it.m_CameraOffset, it.m_MaxSpeedCameraOffset) = (V(0, tilt, 0), V(0, tilt + 0.05f, 0));
        (it.m_GlobalOffset, it.m_MaxSpeedGlobalOffset) = (V(0, height, 0), V(0, height + 0.1f, 0));
        (it.m_Fov, it.m_MaxSpeedFov) = (new(fov, fov + 9), fov + 14);
        (it.m_CameraLerpWeight, it.m_DirectionLerpWeight, it.m_LookAtLerpWeight) = (5, 3, 3);
        (it.m_GlobalOffsetLerpWeight, it.m_FovLerpWeight) = (3, 2.5f);
        Ride.States.Add(it);
        return it;
    }

    void Hills()
    {
        var intro = Frame<RideCameraSlowmoState>(eCameraStateId.HILLSLIDE_INTRO_STATE, -6.2f, 1.3f, 2.6f, 54);
        intro.m_NextCameraState = eCameraStateId.HILLSLIDE_CHECK_STATE;
        intro.m_SlowTimeScale = 0.7f;
        var check = Frame<RideCameraSlidingCheckState>(eCameraStateId.HILLSLIDE_CHECK_STATE, -6.2f, 1.3f, 2.6f, 54);
        (check.m_SlidingStateId, check.m_FlyingStateId) = (eCameraStateId.HILLSLIDE_LOOP_STATE, eCameraStateId.HILLSLIDE_FLYING_STATE);
        Frame<RideCameraHillslideLoopState>(eCameraStateId.HILLSLIDE_LOOP_STATE, -5.4f, 1.1f, 2.4f, 55).m_State =
            RideCameraHillslideLoopState.eHillslideState.SLIDING;
        Frame<RideCameraHillslideLoopState>(eCameraStateId.HILLSLIDE_NOSLIDE_STATE, -5.6f, 1.1f, 2.5f, 52).m_State =
            RideCameraHillslideLoopState.eHillslideState.NONE;
        Frame<RideCameraHillslideAirborneState>(eCameraStateId.HILLSLIDE_FLYING_STATE, -7, 1.3f, 2.6f, 60);
    }

    void Leaps()
    {
        var intro = Frame<RideCameraSlowmoState>(eCameraStateId.LEAP_OF_FAITH_INTRO_STATE, -7.5f, 1.8f, 2.4f, 56);
        intro.m_NextCameraState = eCameraStateId.LEAP_OF_FAITH_CHECK_STATE;
        intro.m_SlowTimeScale = 0.6f;
        intro.m_PlaySFX = true;
        Check(eCameraStateId.LEAP_OF_FAITH_CHECK_STATE, eCameraStateId.LEAP_OF_FAITH_JUMP_STATE, eCameraStateId.LEAP_OF_FAITH_FALL_STATE);
        var jump = Frame<RideCameraSlowmoState>(eCameraStateId.LEAP_OF_FAITH_JUMP_STATE, -8, 1.6f, 2.2f, 58);
        jump.m_NextCameraState = eCameraStateId.LEAP_OF_FAITH_JUMP_END_STATE;
        jump.m_SlowTimeScale = 0.5f;
        jump.m_PlaySFX = true;
        Frame<RideCameraLeapEndState>(eCameraStateId.LEAP_OF_FAITH_JUMP_END_STATE, -7, 1.4f, 2.6f, 56);
        Frame<RideCameraLeapFallState>(eCameraStateId.LEAP_OF_FAITH_FALL_STATE, -8, 2.2f, 2.4f, 60).m_EndStateHeight = 2.5f;
        Frame<RideCameraLeapEndState>(eCameraStateId.LEAP_OF_FAITH_FALL_END_STATE, -7, 1.4f, 2.6f, 56);
        Check(eCameraStateId.CHASM_CHECK_STATE, eCameraStateId.CHASM_STATE, eCameraStateId.BASE_STATE);
        var chasm = Frame<RideCameraSlowmoState>(eCameraStateId.CHASM_STATE, -6.4f, 1.1f, 2.6f, 58);
        chasm.m_NextCameraState = eCameraStateId.BASE_STATE;
        chasm.m_SlowTimeScale = 0.75f;
        chasm.m_AllowCameraTriggers = true;

        void Check(eCameraStateId id, eCameraStateId jumps, eCameraStateId falls)
        {
            var it = Frame<RideCameraJumpCheckState>(id);
            (it.m_StateIfJump, it.m_StateIfFall) = (jumps, falls);
        }
    }

    /// <summary>What it looks at, and the burst that has framings of its own.</summary>
    public void Bind(PlayerController player, SpeedBurstContext burst)
    {
        (steady.m_Player, steady.m_Bars, steady.m_Camera) = (player, burst.m_WidescreenBars, Camera);
        Frame<RideCameraSpeedBurstState>(eCameraStateId.SPEED_BURST_IN, -4.9f, 0.5f, 1.6f, 42).m_SpeedBurst = burst;
        Frame<RideCameraSpeedBurstState>(eCameraStateId.SPEED_BURST_OUT, -8, 0.9f, 2.9f, 66).m_SpeedBurst = burst;
    }

    static Renderer Black(Node eye)
    {
        var quad = Ui.Quad(new("Black", eye) { LocalPosition = V(0, 0, 3.6f), LocalScale = V(29, 15, 1) }, "Velmora/Darkness");
        quad.SharedMaterial!.Queue = 3990;
        quad.Order = 1000;
        quad.SharedMaterial.Tint = Ink(Hex(0x140A1C), 0);                              // the night of the bars, not a hole
        return quad;
    }
}
