using Vorel.Gameplay.Stickers;
using Vorel.UI.Scrollers;
using static Velmora.DecorationStickerOnStageManager;

namespace Velmora.Stage;

/// <summary>The decorations as they stand in the stable: where each belongs, and its sound.</summary>
sealed class DecorationTemplates : StageModule
{
    public const string Folder = "Prefabs/Scenes/Stable/Decorations";

    // Where a tap places each of the eight kinds. The fairy rests in front of the wall on the right.
    static readonly (eStickerType depth, float x, float y, float size)[] placements =
    [
        (eStickerType.MIDDLE, -20, -205, 2.2f), (eStickerType.BACK, -300, 190, 1.0f), (eStickerType.FRONT, 276, -142, 0.95f),
        (eStickerType.FRONT, -142, -178, 0.85f),
        (eStickerType.BACK, 250, 212, 0.85f), (eStickerType.BACK, -396, 60, 0.95f), (eStickerType.MIDDLE, -236, -40, 1.05f),
        (eStickerType.MIDDLE, 186, -54, 0.9f),
    ];

    public override void Register(AssetRegistry registry)
    {
        foreach (var horse in Herd.All)
            for (int i = 1; i <= Decorations.KindCount; i++)
            {
                int kind = i;
                registry.AddTemplate($"{Folder}/{horse.Id}_{kind:00}", () => Make(horse, kind));
            }
    }

    static Node Make(Breed horse, int kind)
    {
        var root = new Node($"{horse.Id}_{kind:00}");
        var node = new Node(root.Name, root);
        node.Add<BoxCollider>().Size = V(HorseAtlases.DecorationSize * 0.86f, HorseAtlases.DecorationSize * (kind == 1 ? 0.32f : 0.86f), 1);
        var it = node.Add<DecorationTransformableController>();
        node.Add<Vorel.UI.Components.FocusableItem>().IsDraggable = true;
        var (depth, x, y, size) = placements[kind - 1];
        it.m_StickerType = depth;
        it.m_TapPosition = new(x, y);
        it.m_TapScale = V(size, size, 1);
        it.MinScaleRatio = 0.5f;
        it.MaxScaleRatio = MathF.Max(1.8f, size * 1.2f);
        if (kind == 3) it.m_DecorationSFX = Sounds.Effect("Decor_" + Home.Of(horse).Friend.Name);
        else if (kind is 4 or 5)
        {
            string start = TouchMotion.Sound(horse, kind);
            (it.m_DecorationSFXStart, it.m_DecorationSFX) = (Sounds.Effect(start), Sounds.Effect(TouchMotion.Song(horse, kind)));
            it.m_DecorationSFXEnd = Sounds.Effect(start.Replace("_Start", "_End", StringComparison.Ordinal));
        }
        DecorationFeedback.Make(it, horse, kind, HorseAtlases.DecorationSize * 0.96f);
        return root;
    }

    /// <summary>Adds the managers of the decorations, and the bin that appears while one is dragged.</summary>
    public static DecorationStickerOnStageManager AddManagers(Node scene, Node behindHorse, params Node[] buttons)
    {
        new Node("ScrollItemAssetManager", scene).Add<ScrollItemAssetManager>().PrefabPath = Folder;
        var room = new Node("Room", scene);
        var it = room.Add<DecorationStickerOnStageManager>();
        it.MaxNbSticker = Decorations.KindCount;
        it.DropItemDepthOffset = 1;
        it.m_BackMiddleStickerParent = behindHorse;
        foreach (float z in (float[])[300, 150, 40]) it.m_StickerDefaultDepth.Add(new Node("Depth", room) { LocalPosition = V(0, 0, z) });
        (it.m_LeftLimit, it.m_RightLimit) = (new("Left", room) { LocalPosition = V(-470, -300, 0) }, new("Right", room) { LocalPosition = V(470, 330, 0) });
        Ui.AnchorTo(it.m_LeftLimit, Edge.Left);
        Ui.AnchorTo(it.m_RightLimit, Edge.Right);
        it.m_DecorationSceneBounds = new Node("Bounds", room) { LocalPosition = V(0, 15, 0) }.Add<FlatCollider>();
        it.m_RevealParticles = Sparkles.Cloud(room, "Puff", 80);
        it.m_ItemInSFX = Sounds.Effect("Stable_ItemIn");

        var game = new Node("Game", scene).Add<StickerGameManager>();
        // in front of what is held over it, which would hide that it lights up
        game.DeleteButton = Ui.Button<HighlightableButton>(game.Node, "Bin", "Bin", 430, 190, -280, StableAtlas.Path, 92, Vorel.TouchInput.TouchPriority.Lowest);
        // a drop target, not a button: keyboard focus skips it
        game.DeleteButton.IsEnabled = false;
        game.DeleteButton.ButtonDisableSpriteName = "Bin";
        Ui.AnchorTo(game.DeleteButton.Node, Edge.Right);
        it.m_BehindWheel = WheelArea(scene);
        game.DeletionAreaColliders = [.. buttons.Append(game.DeleteButton.Node).Select(button => button.Get<BoxCollider>()!), ShelfArea(scene), it.m_BehindWheel];
        game.DeleteButton.Node.Add<ShowWhileDragging>();
        return it;
    }

    // What is dropped on the shelf or below it goes back onto the shelf: behind it, nobody would find it again.
    static BoxCollider ShelfArea(Node scene)
    {
        const float Top = StableAtlas.TrayHeight / 2 - 10, Bottom = -1000;                        // covers tall windows, too
        var it = new Node("BackToShelf", scene) { LocalPosition = ShrinkAtShelfEdge.ShelfCenter with { Z = 60 } }.Add<BoxCollider>();
        (it.Size, it.Center) = (V(StableAtlas.TrayWidth, Top - Bottom, 1), V(0, (Top + Bottom) / 2, 0));
        return it;
    }

    // The same for the wheel, and for the space between it and the corner of the window.
    static BoxCollider WheelArea(Node scene)
    {
        const float Right = StableAtlas.WheelSize * 0.4f, Left = -250;
        var it = new Node("BehindWheel", scene) { LocalPosition = ActivityWheel.Center with { Z = 60 } }.Add<BoxCollider>();
        (it.Size, it.Center) = (V(Right - Left, Right - Left, 1), V((Right + Left) / 2, (Right + Left) / 2, 0));
        Ui.AnchorTo(it.Node, Edge.Left);
        return it;
    }
}

/// <summary>Shows its node only while a decoration is dragged.</summary>
sealed class ShowWhileDragging : Component
{
    StickerGameManager? game;

    protected override void OnFirstFrame()
    {
        Node.LocalScale = default;
        game = StickerGameManager.Instance;
        if (game == null) return;
        game.OnBeginStickerDrag += Show;
        game.OnEndStickerDrag += Hide;
    }

    protected override void OnDestroyed()
    {
        if (game is not { Exists: true }) return;
        game.OnBeginStickerDrag -= Show;
        game.OnEndStickerDrag -= Hide;
    }

    void Show() => ScaleTo(Vector3.One, 0.25f, Ease.OutBack);
    void Hide(Node sticker) => ScaleTo(default, 0.2f, Ease.InQuad);

    // After a quick tap, the previous animation is still running.
    void ScaleTo(Vector3 size, float time, Ease ease)
    {
        Tween.KillAll(Node);
        Tween.Scale(Node, size, time).With(ease);
    }
}
