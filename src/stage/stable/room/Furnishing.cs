using Vorel.Gameplay.Stickers;
using Vorel.UI.Scrollers;
using static Velmora.DecorationStickerOnStageManager;

namespace Velmora.Stage;

/// <summary>The things of the room as they stand in it: where each belongs, and its sound.</summary>
sealed class Furnishing : StageModule
{
    public const string Things = "Prefabs/Scenes/Stable/Decorations";

    // Where a tap puts each of the eight kinds. The fairy rests before the wall on the right.
    static readonly (eStickerType depth, float x, float y, float size)[] places =
    [
        (eStickerType.MIDDLE, -20, -205, 2.2f), (eStickerType.BACK, -300, 190, 1.0f), (eStickerType.FRONT, 276, -142, 0.95f),
        (eStickerType.FRONT, -142, -178, 0.85f),
        (eStickerType.BACK, 250, 212, 0.85f), (eStickerType.BACK, -396, 60, 0.95f), (eStickerType.MIDDLE, -236, -40, 1.05f),
        (eStickerType.MIDDLE, 186, -54, 0.9f),
    ];

    public override void Register(Catalogue c)
    {
        foreach (var horse in Herd.All)
            for (int i = 1; i <= Decorations.Kinds; i++)
            {
                int kind = i;
                c.Template($"{Things}/{horse.Id}_{kind:00}", () => Make(horse, kind));
            }
    }

    static Node Make(Breed horse, int kind)
    {
        var root = new Node($"{horse.Id}_{kind:00}");
        var thing = new Node(root.Name, root);
        thing.Add<BoxCollider>().Size = V(HorseThings.DecorationSize * 0.86f, HorseThings.DecorationSize * (kind == 1 ? 0.32f : 0.86f), 1);
        var it = thing.Add<DecorationTransformableController>();
        thing.Add<Vorel.UI.Components.KeyThing>().IsCarried = true;
        var (depth, x, y, size) = places[kind - 1];
        it.m_StickerType = depth;
        it.m_TapPosition = new(x, y);
        it.m_TapScale = V(size, size, 1);
        it.MinScaleRatio = 0.5f;
        it.MaxScaleRatio = MathF.Max(1.8f, size * 1.2f);
        it.SfxTouchBegin = Sounds.Of("UI_PickUp");
        it.SfxTouchEnd = Sounds.Of("UI_Drop");
        if (kind == 3) it.m_DecorationSFX = Sounds.Of("Decor_" + Home.Of(horse).Friend.Name);
        else if (kind is 4 or 5)
            (it.m_DecorationSFXStart, it.m_DecorationSFX) = (Sounds.Of(Answer.Sound(horse, kind)), Sounds.Of(Answer.Song(horse, kind)));
        ThingAnswer.Make(it, horse, kind, HorseThings.DecorationSize * 0.96f);
        return root;
    }

    /// <summary>Those who keep the room, and the bin that shows while something is held.</summary>
    public static DecorationStickerOnStageManager Keep(Node scene, Node behindHorse, params Node[] buttons)
    {
        new Node("ScrollItemAssetManager", scene).Add<ScrollItemAssetManager>().PrefabPath = Things;
        var room = new Node("Room", scene);
        var it = room.Add<DecorationStickerOnStageManager>();
        it.MaxNbSticker = Decorations.Kinds;
        it.DropItemDepthOffset = 1;
        it.m_BackMiddleStickerParent = behindHorse;
        foreach (float z in (float[])[300, 150, 40]) it.m_StickerDefaultDepth.Add(new Node("Depth", room) { LocalPosition = V(0, 0, z) });
        (it.m_LeftLimit, it.m_RightLimit) = (new("Left", room) { LocalPosition = V(-470, -300, 0) }, new("Right", room) { LocalPosition = V(470, 330, 0) });
        Ui.Follow(it.m_LeftLimit, Edge.Left);
        Ui.Follow(it.m_RightLimit, Edge.Right);
        it.m_DecorationSceneBounds = new Node("Bounds", room) { LocalPosition = V(0, 15, 0) }.Add<FlatCollider>();
        it.m_RevealParticles = Sparkles.Cloud(room, "Puff", 80);
        it.m_ItemInSFX = Sounds.Of("Stable_ItemIn");

        var game = new Node("Game", scene).Add<StickerGameManager>();
        game.DeleteButton = Ui.Button<HighlightableButton>(game.Node, "Bin", "Bin", 430, 190, -20, StableAtlas.Path, 92, Vorel.TouchInput.TouchPriority.Lowest);
        // one drops things into it; keys pass it by
        game.DeleteButton.IsEnabled = false;
        game.DeleteButton.ButtonDisableSpriteName = "Bin";
        Ui.Follow(game.DeleteButton.Node, Edge.Right);
        it.m_BehindWheel = WheelArea(scene);
        game.DeletionAreaColliders = [.. buttons.Append(game.DeleteButton.Node).Select(button => button.Get<BoxCollider>()!), ShelfArea(scene), it.m_BehindWheel];
        game.DeleteButton.Node.Add<WhileHeld>();
        return it;
    }

    // What is dropped on the shelf or below it goes back into it: behind it nobody would find it again.
    static BoxCollider ShelfArea(Node scene)
    {
        const float Top = StableAtlas.TrayHeight / 2 - 10, Bottom = -1000;                        // also of a tall window
        var it = new Node("BackToShelf", scene) { LocalPosition = ShelfEdge.Middle with { Z = 60 } }.Add<BoxCollider>();
        (it.Size, it.Center) = (V(StableAtlas.TrayWidth, Top - Bottom, 1), V(0, (Top + Bottom) / 2, 0));
        return it;
    }

    // So does what is dropped on the wheel, or between it and the window's corner.
    static BoxCollider WheelArea(Node scene)
    {
        const float Right = StableAtlas.WheelSize * 0.4f, Left = -250;
        var it = new Node("BehindWheel", scene) { LocalPosition = Wheel.Middle with { Z = 60 } }.Add<BoxCollider>();
        (it.Size, it.Center) = (V(Right - Left, Right - Left, 1), V((Right + Left) / 2, (Right + Left) / 2, 0));
        Ui.Follow(it.Node, Edge.Left);
        return it;
    }
}

/// <summary>There only while a thing of the room is in the child's hand.</summary>
sealed class WhileHeld : Component
{
    StickerGameManager? game;

    protected override void OnFirstFrame()
    {
        Node.LocalScale = default;
        game = StickerGameManager.Instance;
        if (game == null) return;
        game.OnBeginStickerDrag += Come;
        game.OnEndStickerDrag += Go;
    }

    protected override void OnDestroyed()
    {
        if (game is not { Exists: true }) return;
        game.OnBeginStickerDrag -= Come;
        game.OnEndStickerDrag -= Go;
    }

    void Come() => Grow(Vector3.One, 0.25f, Ease.OutBack);
    void Go(Node thing) => Grow(default, 0.2f, Ease.InQuad);

    // After a quick tap it is still on its way.
    void Grow(Vector3 size, float time, Ease ease)
    {
        Tween.KillAll(Node);
        Tween.Scale(Node, size, time).With(ease);
    }
}
