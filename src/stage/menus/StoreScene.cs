using VelMora.Extensions;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Popup to meet a horse and unlock it with embers. Each horse is rendered to a texture in a studio far from everything.</summary>
sealed class StoreScene : StageModule
{
    const string AtlasPath = "Atlases/Store";
    const int Width = 380, Height = 420, SlideDistance = 760;

    public override void Register(AssetRegistry registry)
    {
        AtlasMaker.Register(registry, AtlasPath, atlas =>
        {
            atlas.Add("Panel", 860, 640, canvas => Panels.Panel(canvas, -390, -280, 780, 560));
            atlas.Add("Ribbon", 480, 100, canvas => Panels.Ribbon(canvas, 0, -8, 340, 0x4FB0A0));
        });
        foreach (var horse in Herd.All)
            registry.AddTemplate(string.Format(StoreView.CHARACTER_PACK_NAME, horse.Asset), () => Pack(horse));
        registry.AddScene("StorePopup", () =>
        {
            var root = new Node("StorePopup");
            var view = root.Add<StoreView>();
            var blocker = view.m_TouchBlocker = new Node("Blocker", root) { LocalPosition = V(0, 0, -60) };
            blocker.Add<BoxCollider>().Size = V(3000, 1600, 1);
            blocker.Add<TouchBlocker>();
            view.m_BackgroundCloseButton = PayoffUi.AddOutsideButton(root, "Beside");

            var card = new Node("Card", root) { LocalPosition = V(0, -24 - SlideDistance, -10) };
            var panel = Ui.SlidingPanel<UIPanel>(card, V(0, -SlideDistance, 0), 0.3f);
            panel.IsHiddenAtStart = true;
            view.m_Panels = [panel];
            var frame = Ui.Sprite(card, "Frame", "Panel", 0, 0, 0, AtlasPath).Node;
            var pageCollider = frame.Add<BoxCollider>();
            (pageCollider.Center, pageCollider.Size) = (V(0, 17, 0), V(780, 594, 1));     // includes the ribbon on the upper edge
            frame.Add<TouchBlocker>().Priority = TouchPriority.Interface4;                // touching the page does not close it
            Ui.Sprite(card, "Ribbon", "Ribbon", 0, 268, -2, AtlasPath);
            view.m_ContentAnchor = new Node("Window", card) { LocalPosition = V(-164, -6, -1) };
            Ui.Sprite(card, "Border", "Window", -164, -6, -4, MenuAtlas.Path);

            var buy = view.m_StoreEmberButton = new Node("Buy", card) { LocalPosition = V(206, -66, -4) }.Add<StoreEmberButton>();
            var halo = Ui.Sprite(buy.Node, "Halo", "Halo", 0, 0, 1);
            MainMenuScene.AddPulse(halo.Node, 1.56f, 1.68f);
            buy.m_BuyButton = Ui.Button(buy.Node, "BuyButton", "Heart", 0, 0, 0, size: 150, priority: TouchPriority.Interface1);
            var tag = new Node("Price", buy.Node) { LocalPosition = V(0, -122, 0) };
            Ui.Sprite(tag, "Tag", "Tag", 0, 0, 0, MenuAtlas.Path);
            buy.m_AdjustVisuals = MainMenuScene.Price(tag, 0);
            buy.m_EmberText = tag.Find<WorldText>(includeInactive: true)!;
            var hint = buy.Node.Add<StoreAffordabilityHint>();
            hint.Button = buy;
            hint.Halo = halo.Node;

            view.m_CloseButton = Ui.CornerButton(root, "CloseButton", "Close", -12);
            view.m_EmberUIController = Ui.Embers(root, -12);
            PayoffUi.AddTouchFeedback(view.m_EmberUIController);
            hint.Counter = view.m_EmberUIController.Node;
            new Node("Voices", root).Add<StoreVoiceoverEventHandler>().SubjectsList = [view, buy];
            hint.CloseHalo = PayoffUi.Halo(view.m_CloseButton.Node);
            view.m_PurchaseJingle = Sounds.Music("VlM_Jingle_Purchase");
            Ui.Finish(root);
        });
    }

    static Node Pack(Breed horse)
    {
        var root = new Node(horse.Asset + "Pack");
        var picture = Ui.Quad(new("Picture", root) { LocalScale = V(Width, Height, 1) }, "Velmora/Horse Portrait");
        picture.SharedMaterial!.Set("_Aspect", Width / (float)Height);
        picture.SharedMaterial.Set("_BackgroundColor", ToColor(Mix(horse.HairTipColor, Hex(0xBFEFF4), 0.55f)));
        var coin = Ui.Quad(new("PowerCoin", root) { LocalPosition = V(370, 132, -3), LocalScale = V(112, 112, 1) }, "sprite",
            string.Format(PowerupItemGenerator.POWER_UP_TEXTURE_PATH, horse.Asset));
        TouchFeedback.Make(root, coin.Node.LocalPosition + V(0, 0, -3), 130, coin.Node, "Stable_EmberTap_2");
        var preview = root.Add<HorsePreview>();
        preview.Horse = horse.Id;
        preview.Picture = picture;
        preview.Petting = Petting.Make(root, V(0, 0, -6), Width, Height, TouchPriority.Interface3, swallowsTouches: true);
        UiEffects.OutlinedText(Ui.LocalizedLabel(root, "Name", string.Format(StableScoreboard.LOCALIZATION_KEY_CHARACTER_NAME, horse.Id), 164, 280, 320,
            50, 28, 0xFFFFFF, z: -3).Node);
        Ui.Finish(root);
        return root;
    }
}

/// <summary>Glows if there are enough embers. If not, it is gray, a tap shakes it and the counter, and the close button glows: no urging.</summary>
sealed class StoreAffordabilityHint : Component
{
    [Stored] public StoreEmberButton Button = null!;
    [Stored] public Node Halo = null!, Counter = null!, CloseHalo = null!;

    bool isGray;
    Tween? hop;

    protected override void OnFirstFrame() => Button.m_BuyButton.ButtonFiredResponse += Shake;

    protected override void OnFrame()
    {
        CloseHalo.Active = isGray;
        if (isGray == !Button.IsAffordable) return;
        isGray = !isGray;
        Halo.Active = !isGray;
        var button = Button.m_BuyButton;
        (button.ButtonUpSpriteName, button.ButtonDownSpriteName) = isGray ? ("HeartGrey", "HeartGrey") : ("Heart", "HeartDown");
        button.SwitchSprite(button.ButtonUpSpriteName);
    }

    void Shake()
    {
        if (Button.IsAffordable || hop is { IsOver: false }) return;                      // a second punch would start from a distorted scale
        Tween.Punch(Button.Node, V(12, 0, 0), 0.4f, scale: false);
        hop = Tween.Punch(Counter, new(0.16f), 0.5f, scale: true, swings: 5);
    }

    protected override void OnDestroyed() => Button.m_BuyButton.ButtonFiredResponse -= Shake;
}

/// <summary>Renders a horse that turns slightly to and fro while its picture is shown.</summary>
sealed class HorsePreview : Component
{
    static readonly Vector3 studioPosition = V(4000, 0, 4000);

    [Stored] public string Horse = "";
    [Stored] public MeshRenderer Picture = null!;
    [Stored] public Petting Petting = null!;
    Node? studio, horse;
    RenderTexture? renderTexture;

    protected override void OnFirstFrame()
    {
        var breed = Herd.Get(Horse);
        studio = new Node("Studio") { Position = studioPosition };
        var camera = new Node("Camera", studio) { LocalPosition = V(0, 1.1f, -6.8f) }.Add<Camera>();
        camera.FieldOfView = 20;
        camera.Near = 0.3f;
        camera.Far = 30;
        camera.Mask = Layers.Mask("Character");
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = default;
        camera.Target = renderTexture = new(760, 840);
        camera.Aspect = 760 / 840f;
        horse = Copy(Resources.LoadRequired<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID, breed.Asset))!, studio);
        horse.LocalPosition = default;
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(breed.Id);
        horse.Get<CharacterBehaviour>()!.Initialize(breed.Id, data);
        Petting.HorseRoot = horse;
        studio.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        // includes antlers and flames, and the nose when the horse turns to the side
        float height = (horse.FindTransform("Bip001 Head")?.Position.Y ?? 2) + 0.72f * breed.Stature.Size;
        float nose = (horse.FindTransform("Bip001 Jaw")?.Position.Z ?? studioPosition.Z + 1) - studioPosition.Z + 0.32f * breed.Stature.Size;
        camera.Node.LocalPosition = V(0.24f, height / 2 - 0.05f, -6.8f);
        camera.FieldOfView = 2 * MathF.Atan(MathF.Max(MathF.Max(height * 0.57f, 1.36f), nose * 1.1f - 0.1f) / 6.8f) * 180 / MathF.PI;
        Picture.SharedMaterial!.Texture = renderTexture;
    }

    protected override void OnLateFrame()
    {
        Picture.SharedMaterial!.Set("_RayAngle", Time.Now * 0.5f);
        horse?.LocalAngles = V(0, 132 + 16 * MathF.Sin(Time.Now * 0.5f), 0);
    }

    protected override void OnDestroyed()
    {
        Destroy(studio);
        Destroy(renderTexture);
    }
}
