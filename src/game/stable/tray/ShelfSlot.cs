using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>A shelf position that keys can focus. Those beyond its ends are reached from their neighbors, and scroll into view.</summary>
public class ShelfSlot : FocusableItem
{
    ItemContainer? Container => Node.Get<ItemContainer>();

    public override bool CanFocus => Container is { ScrollDataItem: not null, ScrollController: StableScrollItemController { IsShown: true } } && base.CanFocus;
    /// <summary>Keys cannot enter the shelf while it scrolls, as no item stays in place.</summary>
    public override bool CanFocusFrom(BaseTouchable? other) =>
        other is ShelfSlot || IsInView && Container?.ScrollController is not ScrollItemController { IsScrolling: true };

    public bool IsInView => Container?.ScrollController is { BeginClippingPoint: { } begin, EndClippingPoint: { } end } && Node.Position.X > begin.Position.X
        && Node.Position.X < end.Position.X;

    public override void OnFocusReceived()
    {
        if (!IsInView && Container is { ItemID: { } id, ScrollController: StableScrollItemController tray }) tray.ScrollTo(tray.ScrollVelocity, id, true, false);
    }
}
