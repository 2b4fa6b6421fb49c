using Vorel.Types;

namespace Velmora;

/// <summary>The ten powers. Each horse brings one.</summary>
public sealed class ePowerupId : TypeSafeEnum
{
    public static readonly ePowerupId MAGNET = new(), PETAL_BURST = new(), TRANSFORM = new(), FIRE = new(), SHIELD = new(),
        WINGS = new(), STARFALL = new(), CHARGE = new(), FREEZE = new(), EMBER_BURST = new();

    static ePowerupId() { }

    public static implicit operator ePowerupId(string value) => CastedImplicitOperator<ePowerupId>(value);
}

public sealed class ePowerupStateId : TypeSafeEnum
{
    public static readonly ePowerupStateId NOPOWERUP_STATE = new(), BEGIN_STATE = new(), LOOP_STATE = new(), END_STATE = new();

    static ePowerupStateId() { }

    public static implicit operator ePowerupStateId(string value) => CastedImplicitOperator<ePowerupStateId>(value);
}
