using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>The ride camera: a node that follows the rider, a child node that shakes, and a camera state for everything that happens.</summary>
sealed class RideCameraRig
{
    public readonly RideCamera RideCamera;
    public readonly Camera Camera;
    readonly Node stateRoot;
    readonly CameraStabilizer stabilizer;

    public RideCameraRig(Node root)
    {
        var node = new Node("RideCamera", root) { LocalPosition = V(0, 4, -6) };
        RideCamera = node.Add<RideCamera>();
        var stabilizerNode = new Node("Steady", node);
        this.stabilizer = stabilizerNode.Add<CameraStabilizer>();
        var cameraNode = new Node("Eye", stabilizerNode);
        Camera = cameraNode.Add<Camera>();
        (Camera.FieldOfView, Camera.Near, Camera.Far) = (52, 0.3f, 900);
        Camera.Mask = ~Layers.Mask("GUI", "UI", "Render", "StartUp");
        cameraNode.Add<ManagedCamera>().CameraName = "PerspectiveCamera";
        BlurBehindPopups.Make(Camera, "INSERT_COINS", "DOUBLE_EMBERS");
        RideCamera.m_Camera = Camera;
        RideCamera.m_ShakeEffect = cameraNode.Add<CameraShake>();
        RideCamera.m_ShakeEffect.m_Amplitutde = 0.9f;
        RideCamera.m_ShakeEffect.m_Recovery = 2.2f;
        RideCamera.m_BlackScreen = CreateBlackScreen(cameraNode);
        (RideCamera.m_FadeInTime, RideCamera.m_PauseTime, RideCamera.m_FadeOutTime) = (0.35f, 0.15f, 0.5f);  // children dislike waiting in the dark
        RideCamera.m_HeavyLandingSFX = Sounds.Effect("Ride_HeavyLanding");
        RideCamera.m_BigAirSFXStart = Sounds.Effect("Ride_BigAir_Start");
        RideCamera.m_BigAirSFXLoop = Sounds.Effect("Ride_BigAir_Loop");
        RideCamera.m_BigAirSFXEnd = Sounds.Effect("Ride_BigAir_End");

        stateRoot = new Node("Framings", node);
        AddState<RideCameraState>(eCameraStateId.BASE_STATE);
        var slow = AddState<RideCameraSlowdownState>(eCameraStateId.SLOWDOWN_STATE);
        slow.m_SlowdownSpeed = 60;
        var side = AddState<SideCameraState>(eCameraStateId.SIDE_STATE, -6.9f, 1.2f, 1.1f, 50);
        // half from behind, with the rider on the left, so that obstacles are seen in time to jump
        (side.m_CameraOffset, side.m_MaxSpeedCameraOffset) = (V(0, 1.5f, -4.7f), V(0, 1.6f, -5.2f));
        (side.m_GlobalOffset, side.m_MaxSpeedGlobalOffset) = (V(1.5f, 1, 2.8f), V(1.7f, 1.1f, 3.2f));
        AddHillStates();
        AddLeapStates();
    }

    // Behind the saddle: near and low at rest, farther away and wider the faster the horse runs.
    T AddState<T>(eCameraStateId id, float distance = -5.1f, float tilt = 0.75f, float height = 2.75f, float fov = 50) where T : RideCameraState, new()
    {
        var it = new Node(id.Value, stateRoot).Add<T>();
        it.m_CameraStateId = id.Value;
        (it.m_LookAtDistance, it.m_MaxSpeedLookAtDistance) = (9, 13);
        (it.m_CameraDistance, it.m_MaxSpeedCameraDistance) = (distance, distance - 1.0f);
        (it.m_CameraOffset, it.m_MaxSpeedCameraOffset) = (V(0, tilt, 0), V(0, tilt + 0.05f, 0));
        (it.m_GlobalOffset, it.m_MaxSpeedGlobalOffset) = (V(0, height, 0), V(0, height + 0.1f, 0));
        (it.m_Fov, it.m_MaxSpeedFov) = (new(fov, fov + 9), fov + 14);
        (it.m_CameraLerpWeight, it.m_DirectionLerpWeight, it.m_LookAtLerpWeight) = (5, 3, 3);
        (it.m_GlobalOffsetLerpWeight, it.m_FovLerpWeight) = (3, 2.5f);
        RideCamera.States.Add(it);
        return it;
    }

    void AddHillStates()
    {
        var intro = AddState<RideCameraSlowmoState>(eCameraStateId.HILLSLIDE_INTRO_STATE, -6.2f, 1.3f, 2.6f, 54);
        intro.m_NextCameraState = eCameraStateId.HILLSLIDE_CHECK_STATE;
        intro.m_SlowTimeScale = 0.7f;
        var check = AddState<RideCameraSlidingCheckState>(eCameraStateId.HILLSLIDE_CHECK_STATE, -6.2f, 1.3f, 2.6f, 54);
        (check.m_SlidingStateId, check.m_FlyingStateId) = (eCameraStateId.HILLSLIDE_LOOP_STATE, eCameraStateId.HILLSLIDE_FLYING_STATE);
        AddState<RideCameraHillslideLoopState>(eCameraStateId.HILLSLIDE_LOOP_STATE, -5.4f, 1.1f, 2.4f, 55).m_State =
            RideCameraHillslideLoopState.eHillslideState.SLIDING;
        AddState<RideCameraHillslideLoopState>(eCameraStateId.HILLSLIDE_NOSLIDE_STATE, -5.6f, 1.1f, 2.5f, 52).m_State =
            RideCameraHillslideLoopState.eHillslideState.NONE;
        AddState<RideCameraHillslideAirborneState>(eCameraStateId.HILLSLIDE_FLYING_STATE, -7, 1.3f, 2.6f, 60);
    }

    void AddLeapStates()
    {
        var intro = AddState<RideCameraSlowmoState>(eCameraStateId.LEAP_OF_FAITH_INTRO_STATE, -7.5f, 1.8f, 2.4f, 56);
        intro.m_NextCameraState = eCameraStateId.LEAP_OF_FAITH_CHECK_STATE;
        intro.m_SlowTimeScale = 0.6f;
        intro.m_PlaySFX = true;
        AddJumpCheck(eCameraStateId.LEAP_OF_FAITH_CHECK_STATE, eCameraStateId.LEAP_OF_FAITH_JUMP_STATE, eCameraStateId.LEAP_OF_FAITH_FALL_STATE);
        var jump = AddState<RideCameraSlowmoState>(eCameraStateId.LEAP_OF_FAITH_JUMP_STATE, -8, 1.6f, 2.2f, 58);
        jump.m_NextCameraState = eCameraStateId.LEAP_OF_FAITH_JUMP_END_STATE;
        jump.m_SlowTimeScale = 0.5f;
        jump.m_PlaySFX = true;
        AddState<RideCameraLeapEndState>(eCameraStateId.LEAP_OF_FAITH_JUMP_END_STATE, -7, 1.4f, 2.6f, 56);
        AddState<RideCameraLeapFallState>(eCameraStateId.LEAP_OF_FAITH_FALL_STATE, -8, 2.2f, 2.4f, 60).m_EndStateHeight = 2.5f;
        AddState<RideCameraLeapEndState>(eCameraStateId.LEAP_OF_FAITH_FALL_END_STATE, -7, 1.4f, 2.6f, 56);
        AddJumpCheck(eCameraStateId.CHASM_CHECK_STATE, eCameraStateId.CHASM_STATE, eCameraStateId.BASE_STATE);
        var chasm = AddState<RideCameraSlowmoState>(eCameraStateId.CHASM_STATE, -6.4f, 1.1f, 2.6f, 58);
        chasm.m_NextCameraState = eCameraStateId.BASE_STATE;
        chasm.m_SlowTimeScale = 0.75f;
        chasm.m_AllowCameraTriggers = true;

        void AddJumpCheck(eCameraStateId id, eCameraStateId ifJump, eCameraStateId ifFall)
        {
            var it = AddState<RideCameraJumpCheckState>(id);
            (it.m_StateIfJump, it.m_StateIfFall) = (ifJump, ifFall);
        }
    }

    /// <summary>Sets what the camera looks at, and adds the camera states of the speed burst.</summary>
    public void Bind(PlayerController player, SpeedBurstContext burst)
    {
        (stabilizer.Player, stabilizer.Bars, stabilizer.Camera) = (player, burst.m_WidescreenBars, Camera);
        AddState<RideCameraSpeedBurstState>(eCameraStateId.SPEED_BURST_IN, -4.9f, 0.5f, 1.6f, 42).m_SpeedBurst = burst;
        AddState<RideCameraSpeedBurstState>(eCameraStateId.SPEED_BURST_OUT, -8, 0.9f, 2.9f, 66).m_SpeedBurst = burst;
    }

    static Renderer CreateBlackScreen(Node eye)
    {
        var quad = Ui.Quad(new("Black", eye) { LocalPosition = V(0, 0, 3.6f), LocalScale = V(29, 15, 1) }, "Velmora/Sprite On Top");
        quad.SharedMaterial!.Queue = 3990;
        quad.Order = 1000;
        quad.SharedMaterial.Tint = ToColor(Hex(0x140A1C), 0);                          // dark purple like the bars, not black
        return quad;
    }
}
