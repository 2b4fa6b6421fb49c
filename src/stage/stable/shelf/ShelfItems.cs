namespace Velmora.Stage;

/// <summary>An item on the shelf: its sprite in a hollow, with its price or a mark that it is in use.</summary>
static class ShelfItems
{
    const float Width = 100, Height = 120;

    public static T Make<T>(Node list, string name, string id, string atlas, string spriteName, float size, bool isFood = false)
        where T : StableBaseTrayItem, new()
    {
        var it = new Node(name, list).Add<T>();
        it.ItemID = id;
        it.SfxDown = Sounds.Effect("UI_Down");
        (it.SfxTouchBegin, it.SfxTouchEnded) = (Sounds.Effect("UI_PickUp"), Sounds.Effect("UI_Drop"));  // taps use the sound of the tray
        var displayed = new Node("Thing", it.Node);
        displayed.Add<BoxCollider>().Size = V(Width, Height, 1);
        var item = isFood ? displayed.Add<FoodStableItem>() : displayed.Add<StableItem>();
        var edge = displayed.Add<ShrinkAtShelfEdge>().ScaledNode = new Node("Edge", displayed);
        var scaled = item.m_ScaledItems = new Node("Face", edge);
        var small = new Node("Small", scaled) { LocalPosition = V(0, 4, 0), LocalScale = V(size, size, 1) };
        var sprite = Ui.Sprite(small, "Picture", spriteName, atlas: atlas);
        (item.m_Item, item.m_ItemSprites, item.m_ItemRenderers) = (sprite.Node, [], [sprite.Node.GetOrAdd<MeshRenderer>()]);
        sprite.Node.Add<FlatCollider>().Size = new(110, 90);

        var nonDragged = item.m_NonDraggedItems = new Node("Rest", scaled) { LocalPosition = V(0, 0, -1) };
        item.m_EmberAmount = new Node("Price", nonDragged) { LocalPosition = V(0, -44, 0) };
        Ui.Sprite(item.m_EmberAmount, "Plate", "Price", atlas: StableAtlas.Path);
        Ui.Label(item.m_EmberAmount, "Amount", "0", 11, 0, 50, 26, 17);
        item.m_CheckMark = Ui.Sprite(nonDragged, "Taken", "Taken", 30, -30, atlas: StableAtlas.Path).Node;
        item.m_CheckMark.Active = false;
        item.m_DragScaleIphone = item.m_ScaleAmount = V(1.15f, 1.15f, 1);

        it.ToBeDisplayed = displayed;
        it.m_StableItem = item;
        it.m_ItemAsset = sprite.Node;
        displayed.Active = false;
        return it;
    }

    public static T AddList<T>(Node? parent, string name, ActivityScrollableObject.eActivity activity) where T : StableScrollData, new()
    {
        var it = new Node(name, parent).Add<T>();
        it.m_Activity = activity;
        return it;
    }
}

/// <summary>Shrinks items away where the shelf ends.</summary>
sealed class ShrinkAtShelfEdge : Component
{
    const float ShrinkStart = 192, ShrinkEnd = 244, Height = 90;

    public static readonly Vector3 ShelfCenter = V(64, -300, 0);

    [Stored] public Node ScaledNode = null!;

    protected override void OnEnabled() => OnLateFrame();           // else it would show for a moment beyond the shelf

    protected override void OnLateFrame()
    {
        var offset = Node.Position - ShelfCenter;
        float size = MathF.Abs(offset.Y) > Height ? 1 : 1 - SmoothStep(ShrinkStart, ShrinkEnd, MathF.Abs(offset.X));
        ScaledNode.LocalScale = new(MathF.Max(size, 0.001f));
    }
}

/// <summary>Shelf items that only one horse has: its armor and its decorations.</summary>
sealed class HorseShelfTemplates : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        foreach (var horse in Herd.All)
        {
            registry.AddTemplate(Path(ActivityScrollableObject.eActivity.ARMOR, horse), () => Armour(horse));
            registry.AddTemplate(Path(ActivityScrollableObject.eActivity.DECOR, horse), () => Decorations(horse));
        }
    }

    static string Path(ActivityScrollableObject.eActivity activity, Breed horse) => string.Format(StableScrollItemController.ITEM_PATH, activity, horse.Asset);

    static Node Armour(Breed horse)
    {
        var list = ShelfItems.AddList<StableScrollData>(null, "Armour", ActivityScrollableObject.eActivity.ARMOR);
        int number = 0;
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            for (int part = 0; part < 3; part++)
                ShelfItems.Make<StableBaseTrayItem>(list.Node, $"{number++:00}",
                    $"{horse.Id}_{kind}_{PartName(part)}", HorseAtlases.AtlasOf(horse), HorseAtlases.ArmourSprite(part, kind), 109f / HorseAtlases.ArmourSize);
        Ui.Finish(list.Node);
        return list.Node;
    }

    static string PartName(int part) => part switch { 0 => "HEAD", 1 => "BODY", _ => "LEGS" };

    static Node Decorations(Breed horse)
    {
        var list = ShelfItems.AddList<StableScrollData>(null, "Decorations", ActivityScrollableObject.eActivity.DECOR);
        // a music box is shown open, because its dancer is the reason to buy it
        for (int i = 1; i <= Stage.Decorations.KindCount; i++)
            ShelfItems.Make<UniqueTrayDataItem>(list.Node, $"{i:00}",
                $"{horse.Id}_{i:00}", HorseAtlases.AtlasOf(horse), HorseAtlases.DecorationSprite(i, i == 4), 0.50f);
        Ui.Finish(list.Node);
        return list.Node;
    }
}
