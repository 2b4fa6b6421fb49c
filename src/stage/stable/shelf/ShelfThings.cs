namespace Velmora.Stage;

/// <summary>One thing on the shelf: its picture in a hollow, its price or a mark that it is in use.</summary>
static class ShelfThings
{
    const float Width = 100, Height = 120;

    public static T Make<T>(Node list, string name, string id, string atlas, string picture, float size, bool isFood = false)
        where T : StableBaseTrayItem, new()
    {
        var it = new Node(name, list).Add<T>();
        it.ItemID = id;
        it.SfxDown = Sounds.Of("UI_Down");
        (it.SfxTouchBegin, it.SfxTouchEnded) = (Sounds.Of("UI_PickUp"), Sounds.Of("UI_Drop"));       // a tap has the sound of its tray
        var shown = new Node("Thing", it.Node);
        shown.Add<BoxCollider>().Size = V(Width, Height, 1);
        var look = isFood ? shown.Add<FoodStableItem>() : shown.Add<StableItem>();
        var edge = shown.Add<ShelfEdge>().m_Face = new Node("Edge", shown);
        var face = look.m_ScaledItems = new Node("Face", edge);
        var small = new Node("Small", face) { LocalPosition = V(0, 4, 0), LocalScale = V(size, size, 1) };
        var sprite = Ui.Picture(small, "Picture", picture, atlas: atlas);
        (look.m_Item, look.m_ItemSprites, look.m_ItemRenderers) = (sprite.Node, [], [sprite.Node.GetOrAdd<MeshRenderer>()]);
        sprite.Node.Add<FlatCollider>().Size = new(110, 90);

        var rest = look.m_NonDraggedItems = new Node("Rest", face) { LocalPosition = V(0, 0, -1) };
        look.m_EmberAmount = new Node("Price", rest) { LocalPosition = V(0, -44, 0) };
        Ui.Picture(look.m_EmberAmount, "Plate", "Price", atlas: StableAtlas.Path);
        Ui.Label(look.m_EmberAmount, "Amount", "0", 11, 0, 50, 26, 17);
        look.m_CheckMark = Ui.Picture(rest, "Taken", "Taken", 30, -30, atlas: StableAtlas.Path).Node;
        look.m_CheckMark.Active = false;
        look.m_DragScaleIphone = look.m_ScaleAmount = V(1.15f, 1.15f, 1);

        it.ToBeDisplayed = shown;
        it.m_StableItem = look;
        it.m_ItemAsset = sprite.Node;
        shown.Active = false;
        return it;
    }

    public static T List<T>(Node? parent, string name, ActivityScrollableObject.eActivity activity) where T : StableScrollData, new()
    {
        var it = new Node(name, parent).Add<T>();
        it.m_Activity = activity;
        return it;
    }
}

/// <summary>Things shrink away where the shelf ends.</summary>
sealed class ShelfEdge : Component
{
    const float Full = 192, Gone = 244, Height = 90;

    public static readonly Vector3 Middle = V(64, -300, 0);

    [Stored] public Node m_Face = null!;

    protected override void OnEnabled() => OnLateFrame();           // else it is seen for a moment where none can be

    protected override void OnLateFrame()
    {
        var way = Node.Position - Middle;
        float size = MathF.Abs(way.Y) > Height ? 1 : 1 - Smooth(Full, Gone, MathF.Abs(way.X));
        m_Face.LocalScale = new(MathF.Max(size, 0.001f));
    }
}

/// <summary>What lies on the shelf for one horse only: its armour and the things of its room.</summary>
sealed class HorseLists : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (var horse in Herd.All)
        {
            c.Template(Path(ActivityScrollableObject.eActivity.ARMOR, horse), () => Armour(horse));
            c.Template(Path(ActivityScrollableObject.eActivity.DECOR, horse), () => Decorations(horse));
        }
    }

    static string Path(ActivityScrollableObject.eActivity activity, Breed horse) => string.Format(StableScrollItemController.ITEM_PATH, activity, horse.Asset);

    static Node Armour(Breed horse)
    {
        var list = ShelfThings.List<StableScrollData>(null, "Armour", ActivityScrollableObject.eActivity.ARMOR);
        int number = 0;
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            for (int part = 0; part < 3; part++)
                ShelfThings.Make<StableBaseTrayItem>(list.Node, $"{number++:00}",
                    $"{horse.Id}_{kind}_{Part(part)}", HorseThings.AtlasOf(horse), HorseThings.ArmourPicture(part, kind), 109f / HorseThings.ArmourSize);
        Ui.Finish(list.Node);
        return list.Node;
    }

    static string Part(int part) => part switch { 0 => "HEAD", 1 => "BODY", _ => "LEGS" };

    static Node Decorations(Breed horse)
    {
        var list = ShelfThings.List<StableScrollData>(null, "Decorations", ActivityScrollableObject.eActivity.DECOR);
        // a music box stands open: one buys it for who dances in it
        for (int i = 1; i <= Stage.Decorations.Kinds; i++)
            ShelfThings.Make<UniqueTrayDataItem>(list.Node, $"{i:00}",
                $"{horse.Id}_{i:00}", HorseThings.AtlasOf(horse), HorseThings.DecorationPicture(i, i == 4), 0.50f);
        Ui.Finish(list.Node);
        return list.Node;
    }
}
