using Vorel.Types;

namespace Velmora;

/// <summary>What the player is doing in the stable, as seen by the tutorial. Dragging and buying are also sent as notifications,
/// which have no listener here: the tutorial checks itself what is held.</summary>
public sealed class eStableFtuxStateId : TypeSafeEnum
{
    public static readonly eStableFtuxStateId
        ITEM_IN_TRAY = new(), TEACH_ACTIVITY = new(), PURCHASE_ITEM = new(), RETURN_FROM_PURCHASE_NO_ITEM = new(), DRAGGING_ITEM = new(),
        FORCE_FINISH_ACTIVITY_FTUX = new(), ACTIVITY_COMPLETE = new(), EXPLAIN_HAPPINESS_METER = new(), HAPPINESS_METER_FILLED = new();

    static eStableFtuxStateId() { }

    public static implicit operator eStableFtuxStateId(string value) => CastedImplicitOperator<eStableFtuxStateId>(value);
}
