using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>The shelf between wheel and play button, and the four managers of its items.</summary>
sealed class Shelf
{
    const float SlideDistance = 180, SlideTime = 0.2f, HalfWidth = 2 * StableAtlas.SlotSpacing;  // shelf and items slide in together

    public readonly Node Root;
    public readonly StableScrollItemController Tray;
    public readonly BrushItemManager Brushes;
    public readonly FoodItemManager Food;
    public readonly DecorationItemManager Decorations;
    public readonly ArmourItemManager Armour;
    public readonly BrushScollData BrushList;
    public readonly StableScrollData FoodList;
    public readonly BoxCollider ReturnArea;

    public Shelf(Node scene, CameraScreenshot screenshot)
    {
        Root = new Node("Tray", scene);
        var wood = new Node("Shelf", Root) { LocalPosition = ShrinkAtShelfEdge.ShelfCenter with { Z = 20 } };
        Ui.Sprite(wood, "Wood", "Shelf", atlas: StableAtlas.Path);
        for (int i = 0; i < 4; i++) Ui.Sprite(wood, "Hollow", "Hollow", (i - 1.5f) * StableAtlas.SlotSpacing, 2, -1, StableAtlas.Path);
        ReturnArea = wood.Add<BoxCollider>();
        const float Below = 1000;                                    // items are easily dragged too far when brought back, also in a tall window
        (ReturnArea.Size, ReturnArea.Center) = (V(StableAtlas.TrayWidth, StableAtlas.TrayHeight + Below, 1), V(0, -Below / 2, 0));

        var items = new Node("Things", Root);
        Tray = items.Add<StableScrollItemController>();
        Tray.m_BasePanel = Ui.SlidingPanel<UIPanel>(wood, V(0, -SlideDistance, 0), SlideTime);
        Tray.m_DataPanel = Ui.SlidingPanel<StableTrayPanel>(items, V(0, -SlideDistance, 0), SlideTime);
        Tray.ItemContainersManager = new Node("Places", items) { LocalPosition = ShrinkAtShelfEdge.ShelfCenter }.Add<StableItemContainerManager>();
        (Tray.BeginClippingPoint, Tray.EndClippingPoint) = (Point("Begin", -HalfWidth), Point("End", HalfWidth));
        Tray.NbItemContainer = 6;
        Tray.SFXSelectionItems = Sounds.All("UI_Scroll");
        Tray.HandleTouchesOutOfBounds = false;                       // hidden items beyond its ends lie under the play button
        Tray._fixedColliderSize = new(StableAtlas.SlotSpacing, 120);
        Tray._fixedPadding = 0;                                      // the wood between two items can be touched, too
        Tray._scrollBehaviourType = ScrollItemBehaviour.Momentum;
        Tray.ItemDragDeltaTolerance = new(Input.TouchSlop, Input.TouchSlop);  // the same tolerance as for a tap
        Tray._velocityThreshold = 400;
        Tray._scrollVelocity = 1400;
        Tray._decceleration = 2600;
        Tray._ignoreTapOnScrollingMomentum = true;                   // or a finger that stops the shelf would open a purchase page
        Tray._snapItems = true;                                      // items come to rest in the hollows
        Tray._snapSpeed = 600;
        Tray.CenterPoint = Point("SecondHollow", -StableAtlas.SlotSpacing / 2);
        Tray.m_OffScreenAnchor = new Node("Lists", scene) { LocalPosition = V(0, -1400, 0) };

        var touchArea = new Node("Finger", items) { LocalPosition = ShrinkAtShelfEdge.ShelfCenter with { Z = -6 } };
        touchArea.Add<BoxCollider>().Size = V(StableAtlas.TrayWidth - 20, StableAtlas.TrayHeight, 1);
        var touchController = touchArea.Add<ScrollTouchController>();
        (touchController.ScrollItemController, touchController.DragDeltaTolerance) = (Tray, Tray.ItemDragDeltaTolerance);
        var blocker = new Node("Blocker", wood) { LocalPosition = V(0, 0, -40) };           // slides away with the shelf: the rug is behind it
        blocker.Add<BoxCollider>().Size = V(StableAtlas.TrayWidth, StableAtlas.TrayHeight, 1);
        Tray.m_TouchBlocker = blocker.Add<TouchBlocker>();

        BrushList = ShelfItems.AddList<BrushScollData>(Tray.m_OffScreenAnchor, "Brushes", eActivity.BRUSH);
        FoodList = ShelfItems.AddList<StableScrollData>(Tray.m_OffScreenAnchor, "Food", eActivity.FOOD);
        for (int i = 0; i < BrushMeshes.All.Length; i++)
            ShelfItems.Make<BrushTrayDataItem>(BrushList.Node, $"{i:00}", BrushMeshes.All[i].id, StableAtlas.Path, "Brush_" + BrushMeshes.All[i].id, 0.5f);
        for (int i = 0; i < Fruits.All.Length; i++)
            ShelfItems.Make<FoodTrayDataItem>(FoodList.Node, $"{i:00}", Fruits.All[i].id, StableAtlas.Path, Fruits.All[i].spriteName, 0.62f, isFood: true);
        (Tray.m_BrushData, Tray.m_FoodData) = (BrushList, FoodList);

        (Brushes, Food) = (Manager<BrushItemManager>(eActivity.BRUSH), Manager<FoodItemManager>(eActivity.FOOD));
        (Decorations, Armour) = (Manager<DecorationItemManager>(eActivity.DECOR), Manager<ArmourItemManager>(eActivity.ARMOR));
        Armour.m_ArmorEquiped = Sounds.Effect("Stable_ArmorOn");
        Tray.m_ScrollItemManagers = [Brushes, Food, Decorations, Armour];

        Node Point(string name, float x) => new(name, items) { LocalPosition = ShrinkAtShelfEdge.ShelfCenter + V(x, 0, 0) };

        T Manager<T>(eActivity activity) where T : StableItemManager, new()
        {
            var it = new Node(activity.ToString(), Root).Add<T>();
            it.m_Activity = activity;
            it.m_Screenshot = screenshot;
            it.m_TrayItemUsedSFX = Sounds.Effect("Stable_TrayItemUsed");
            return it;
        }
    }
}
