using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Gameplay.Stickers;
using Vorel.Hardware.Services;
using Vorel.Permissions;
using Vorel.Sprites;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Game;

/// Components that screens attach to their pictures, titles and buttons.
public sealed class ScreenPartsTests : StageModule, IDisposable
{
    readonly Headless game;

    public ScreenPartsTests()
    {
        game = Headless.Start(options => options.Stage = [this]);
        CameraManager.Init();
        game.Frame(2);
    }

    public void Dispose() => game.Dispose();

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => { });
        foreach (string path in (string[])[CameraManager.MainCameraPath, CameraManager.GUICameraPath])
            registry.AddTemplate(path, () => new Node(Path.GetFileName(path)).Add<Camera>().Node);
    }

    static T CreateComponent<T>(Action<T> set, Node? existingNode = null) where T : Component, new()
    {
        var node = existingNode ?? new Node(typeof(T).Name);
        node.Active = false;
        var it = node.Add<T>();
        set(it);
        node.Active = true;
        return it;
    }

    static WorldText CreateText(string text)
    {
        var it = new Node("Words").Add<WorldText>();
        it.Text = text;
        return it;
    }

    [Fact]
    public void Nodes_are_positioned_for_each_aspect_ratio()
    {
        var shifted = CreateComponent<RepositionToAspectRatio>(it => it.m_RepositionInfo =
            [new() { ScreenSize = new(16, 9), Offset = new(5, 0, 0) }, new() { ScreenSize = new(4, 3), Offset = new(1, 0, 0) }]);
        var sized = CreateComponent<ScaleToDevice>(it => (it.m_ScaleRatio, it.m_DeviceTypes) = (2, [DeviceType.Other]));
        var camera = new Node("Eye").Add<Camera>();
        CameraManager.Instance.RegisterCamera("Eye", camera);
        var follower = CreateComponent<FollowCamera>(it => (it.m_CameraName, it.m_CameraOffset) = ("Eye", 10));
        camera.Node.Position = new(0, 3, 0);
        camera.Node.Forward = Vector3.UnitX;
        game.Frame(2);
        Assert.Equal((new Vector3(1, 0, 0), new Vector3(2)), (shifted.Node.Position, sized.Node.LocalScale));
        Assert.Equal(0, Vector3.Distance(new(10, 3, 0), follower.Node.Position), 1e-4f);
    }

    [Fact]
    public void Particles_may_be_in_the_layer_of_a_2D_screen()
    {
        var sparks = new Node("Sparks") { Position = new(0, 0, -30) }.Add<Particles>();
        sparks.SharedMaterial = new(Shader.Find("particles")!);
        CreateComponent<FlattenParticleWorldDepth>(_ => { }, sparks.Node);
        Assert.Equal((FlattenParticleWorldDepth.SHADER, -30), (sparks.Material.Shader.Name, sparks.Material.GetFloat("_WorldDepth")));
    }

    [Fact]
    public void An_underline_is_as_long_as_its_title()
    {
        var label = CreateText("Lily");
        var line = label.Node.Add<Line>();
        label.Node.Add<UnderlineText>().m_SpaceBetweenLineAndText = 2;
        float Length() => line.Points[1].X - line.Points[0].X;
        game.Frame(2);
        float before = Length();
        Assert.Equal(label.Bounds.Size.X, before, 0.01f);
        label.Text = "Lily and Crimson";
        game.Frame(2);
        Assert.True(Length() > before * 2);
    }

    [Fact]
    public void A_title_has_its_outline_behind_it()
    {
        var label = CreateText("Well done");
        var quad = new Node("Edge").Add<MeshRenderer>();
        (quad.Mesh, quad.SharedMaterial) = (Mesh.Quad, new(Shader.Find("sprite")!));
        var outline = CreateComponent<TextOutline>(it => (it.m_TextMesh, it.m_OutlineRenderer, it.m_Padding) = (label, quad, new(4, 4, 0)));
        outline.m_OutlineCamera = new Node("Eye").Add<Camera>();
        outline.TakeOutline();
        Assert.Equal(label.Bounds.Size.X + 4, quad.Node.LocalScale.X, 0.01f);
        Assert.Same(outline.m_OutlineCamera.Target, quad.Material.GetTexture("_MainTex"));
    }

    [Theory]
    [InlineData(96, 1)]
    [InlineData(264, 2)]
    public void High_DPI_screens_have_sharper_text_of_the_same_size(float dpi, int factor)
    {
        CoreServices.Set<IHardwareService>(new HardwareService(new PermissionsService()));
        Host.Dpi = dpi;
        var label = CreateText("Lily");
        var (scale, fontSize) = (label.Scale, label.FontSize);
        new Node("Fine").Add<HDDynamicFont>().m_TextMeshes = [label];
        game.Frame(2);
        Host.Dpi = 96;
        Assert.Equal((scale / factor, fontSize * factor), (label.Scale, label.FontSize));
    }

    [Fact]
    public void Dialog_text_shrinks_to_fit()
    {
        var label = CreateText("");
        var bounded = label.Node.Add<BoundedText>();
        var dialog = CreateComponent<ExtendedDialogView>(_ => { });
        dialog.SetText(label, "Are you sure?");
        Assert.Equal("Are you sure?", bounded.CurrentText);
    }

    static VorelSprite AddSprite(Node parent)
    {
        var it = new Node("Picture", parent).Add<VorelSprite>();
        var atlas = new Node("Atlas").Add<VorelSpriteAtlasData>();
        atlas.Sprites = ["up", "down"];
        it.SwitchCollectionAndSprite(atlas, "up");
        return it;
    }

    [Fact]
    public void All_sprites_of_a_button_show_its_state()
    {
        var buttonNode = new Node("Button");
        VorelSprite[] sprites = [AddSprite(buttonNode), AddSprite(buttonNode)];
        var button = CreateComponent<MultiSpriteButton>(it => it.m_Sprites =
            [.. sprites.Select(sprite => new MultiSpriteButton.sDownStateSpriteData { m_Sprite = sprite, m_ButtonUpName = "up",
                m_ButtonDownName = "down" })], buttonNode);
        game.Frame();
        button.OnButtonDown();
        Assert.All(sprites, it => Assert.Equal("down", it.CurrentSprite));
        button.OnButtonCancel();
        Assert.All(sprites, it => Assert.Equal("up", it.CurrentSprite));

        var icon = AddSprite(new Node("Icon"));
        var own = CreateComponent<CustomIconSpriteUIButton>(it => (it.IconSprite, it.ButtonDownSpriteName) = (icon, "down"));
        game.Frame();
        own.OnButtonDown();
        Assert.Equal("down", icon.CurrentSprite);
    }

    [Fact]
    public void Parts_of_a_scene_take_the_colors_of_their_stage()
    {
        var tree = new Node("Tree");
        var leaf = new Node("Leaf1", tree).Add<MeshRenderer>();
        var shared = leaf.SharedMaterial = new(Shader.Find("sprite")!);
        Texture[] ramps = [new(1, 1), new(1, 1)];
        var colorRamp = CreateComponent<ApplyColorRamp>(it => (it.m_BaseTransform, it.m_TransformNames, it.m_ColorBalanceValues) = (tree, ["Leaf"], [.. ramps]));
        colorRamp.Initialize(0);
        Assert.NotSame(shared, leaf.SharedMaterial);
        Assert.Equal((ApplyColorRamp.COLOR_BALANCE_SHADER, ramps[0]), (leaf.SharedMaterial!.Shader.Name, leaf.SharedMaterial.GetTexture("_RampTex")));
        colorRamp.ResetState(1);
        Assert.Same(ramps[1], leaf.SharedMaterial.GetTexture("_RampTex"));
    }

    /// Also without a picture. When all slots are taken, the oldest creation is replaced.
    [Fact]
    public void Creations_are_loaded_from_disk()
    {
        for (int i = 0; i <= CreationPersistencyManager.MaximumCreations; i++)
        {
            StickerGameCreationData.CreationAsXML = $"<stage number=\"{i}\"/>";
            Assert.True(StickerGameCreationData.SaveDataInFirstEmptyCreationSlot(true));
            game.Frame(3);
        }
        Assert.False(StickerGameCreationData.SaveDataInFirstEmptyCreationSlot(false));
        StickerGameCreationData.CreationAsXML = "";
        Assert.True(StickerGameCreationData.LoadDataFromLastCreationSlot());
        Assert.Contains("12", StickerGameCreationData.CreationAsXML);
        Assert.Contains("\"1\"", CreationPersistencyManager.GetCreationXML(0));
        Assert.Empty(Node.FindEverywhere<CreationPersistencyManager>());
    }
}
