using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>A place of the shelf as keys find it. Those beyond its ends are reached from their neighbours, and roll in.</summary>
public class ShelfPlace : KeyThing
{
    ItemContainer? Place => Node.Get<ItemContainer>();

    public override bool IsThere => Place is { ScrollDataItem: not null, ScrollController: StableScrollItemController { IsShown: true } } && base.IsThere;
    /// <summary>While the shelf rolls in, nothing on it stays where it is.</summary>
    public override bool CanComeFrom(BaseTouchable? other) =>
        other is ShelfPlace || IsSeen && Place?.ScrollController is not ScrollItemController { IsScrolling: true };

    public bool IsSeen => Place?.ScrollController is { BeginClippingPoint: { } begin, EndClippingPoint: { } end } && Node.Position.X > begin.Position.X
        && Node.Position.X < end.Position.X;

    public override void OnReached()
    {
        if (!IsSeen && Place is { ItemID: { } id, ScrollController: StableScrollItemController tray }) tray.ScrollTo(tray.ScrollVelocity, id, true, false);
    }
}
