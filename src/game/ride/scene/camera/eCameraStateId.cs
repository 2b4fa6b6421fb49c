using Vorel.Types;

namespace Velmora;

/// <summary>Framings of the ride camera.</summary>
public sealed class eCameraStateId : TypeSafeEnum
{
    public static readonly eCameraStateId BASE_STATE = new();
    public static readonly eCameraStateId HILLSLIDE_INTRO_STATE = new();
    public static readonly eCameraStateId HILLSLIDE_CHECK_STATE = new();
    public static readonly eCameraStateId HILLSLIDE_LOOP_STATE = new();
    public static readonly eCameraStateId HILLSLIDE_FLYING_STATE = new();
    public static readonly eCameraStateId HILLSLIDE_NOSLIDE_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_INTRO_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_CHECK_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_JUMP_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_JUMP_END_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_FALL_STATE = new();
    public static readonly eCameraStateId LEAP_OF_FAITH_FALL_END_STATE = new();
    public static readonly eCameraStateId CHASM_CHECK_STATE = new();
    public static readonly eCameraStateId CHASM_STATE = new();
    public static readonly eCameraStateId SPEED_BURST_IN = new();
    public static readonly eCameraStateId SPEED_BURST_OUT = new();
    public static readonly eCameraStateId SLOWDOWN_STATE = new();
    public static readonly eCameraStateId SIDE_STATE = new();

    static eCameraStateId() { }

    public static implicit operator eCameraStateId(string value) => CastedImplicitOperator<eCameraStateId>(value);
}
