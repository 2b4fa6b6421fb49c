using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>The shelf between wheel and play button, and the four who look after what lies on it.</summary>
sealed class Shelf
{
    const float Away = 180, Rise = 0.2f, Half = 2 * StableAtlas.TrayStep;       // wood and things rise as one

    public readonly Node Root;
    public readonly StableScrollItemController Tray;
    public readonly BrushItemManager Brushes;
    public readonly FoodItemManager Food;
    public readonly DecorationItemManager Decorations;
    public readonly ArmourItemManager Armour;
    public readonly BrushScollData BrushList;
    public readonly StableScrollData FoodList;
    public readonly BoxCollider Area;

    public Shelf(Node scene, CameraScreenshot screenshot)
    {
        Root = new Node("Tray", scene);
        var wood = new Node("Shelf", Root) { LocalPosition = ShelfEdge.Middle with { Z = 20 } };
        Ui.Picture(wood, "Wood", "Shelf", atlas: StableAtlas.Path);
        for (int i = 0; i < 4; i++) Ui.Picture(wood, "Hollow", "Hollow", (i - 1.5f) * StableAtlas.TrayStep, 2, -1, StableAtlas.Path);
        Area = wood.Add<BoxCollider>();
        const float Below = 1000;                                    // a hand that brings something back easily goes too far, also in a tall window
        (Area.Size, Area.Center) = (V(StableAtlas.TrayWidth, StableAtlas.TrayHeight + Below, 1), V(0, -Below / 2, 0));

        var things = new Node("Things", Root);
        Tray = things.Add<StableScrollItemController>();
        Tray.m_BasePanel = Ui.Sliding<UIPanel>(wood, V(0, -Away, 0), Rise);
        Tray.m_DataPanel = Ui.Sliding<StableTrayPanel>(things, V(0, -Away, 0), Rise);
        Tray.ItemContainersManager = new Node("Places", things) { LocalPosition = ShelfEdge.Middle }.Add<StableItemContainerManager>();
        (Tray.BeginClippingPoint, Tray.EndClippingPoint) = (Point("Begin", -Half), Point("End", Half));
        Tray.NbItemContainer = 6;
        Tray.SFXSelectionItems = Sounds.All("UI_Scroll");
        Tray.HandleTouchesOutOfBounds = false;                       // beyond its ends, things wait unseen beneath the button that rides away
        Tray._fixedColliderSize = new(StableAtlas.TrayStep, 120);
        Tray._fixedPadding = 0;                                      // the wood between two things answers, too
        Tray._scrollBehaviourType = ScrollItemBehaviour.Momentum;
        Tray.ItemDragDeltaTolerance = new(Input.TapSlip, Input.TapSlip);      // it trembles as much when it pulls
        Tray._velocityThreshold = 400;
        Tray._scrollVelocity = 1400;
        Tray._decceleration = 2600;
        Tray._snapItems = true;                                      // things come to rest in the hollows
        Tray._snapSpeed = 600;
        Tray.CenterPoint = Point("SecondHollow", -StableAtlas.TrayStep / 2);
        Tray.m_OffScreenAnchor = new Node("Lists", scene) { LocalPosition = V(0, -1400, 0) };

        var finger = new Node("Finger", things) { LocalPosition = ShelfEdge.Middle with { Z = -6 } };
        finger.Add<BoxCollider>().Size = V(StableAtlas.TrayWidth - 20, StableAtlas.TrayHeight, 1);
        var surface = finger.Add<ScrollTouchController>();
        (surface.ScrollItemController, surface.DragDeltaTolerance) = (Tray, Tray.ItemDragDeltaTolerance);
        var blocker = new Node("Blocker", wood) { LocalPosition = V(0, 0, -40) };           // away with the shelf: the rug lies there
        blocker.Add<BoxCollider>().Size = V(StableAtlas.TrayWidth, StableAtlas.TrayHeight, 1);
        Tray.m_TouchBlocker = blocker.Add<TouchBlocker>();

        BrushList = ShelfThings.List<BrushScollData>(Tray.m_OffScreenAnchor, "Brushes", eActivity.BRUSH);
        FoodList = ShelfThings.List<StableScrollData>(Tray.m_OffScreenAnchor, "Food", eActivity.FOOD);
        for (int i = 0; i < BrushThing.All.Length; i++)
            ShelfThings.Make<BrushTrayDataItem>(BrushList.Node, $"{i:00}", BrushThing.All[i].id, StableAtlas.Path, "Brush_" + BrushThing.All[i].id, 0.5f);
        for (int i = 0; i < Fruits.All.Length; i++)
            ShelfThings.Make<FoodTrayDataItem>(FoodList.Node, $"{i:00}", Fruits.All[i].id, StableAtlas.Path, Fruits.All[i].picture, 0.62f, isFood: true);
        (Tray.m_BrushData, Tray.m_FoodData) = (BrushList, FoodList);

        (Brushes, Food) = (Manager<BrushItemManager>(eActivity.BRUSH), Manager<FoodItemManager>(eActivity.FOOD));
        (Decorations, Armour) = (Manager<DecorationItemManager>(eActivity.DECOR), Manager<ArmourItemManager>(eActivity.ARMOR));
        Armour.m_ArmorEquiped = Sounds.Of("Stable_ArmorOn");
        Tray.m_ScrollItemManagers = [Brushes, Food, Decorations, Armour];

        Node Point(string name, float x) => new(name, things) { LocalPosition = ShelfEdge.Middle + V(x, 0, 0) };

        T Manager<T>(eActivity activity) where T : StableItemManager, new()
        {
            var it = new Node(activity.ToString(), Root).Add<T>();
            it.m_Activity = activity;
            it.m_Screenshot = screenshot;
            it.m_TrayItemUsedSFX = Sounds.Of("Stable_TrayItemUsed");
            return it;
        }
    }
}
