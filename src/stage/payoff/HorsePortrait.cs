using Vorel.Extensions;

namespace Velmora.Stage;

/// <summary>A live portrait of the ridden horse in a round window: it blinks, nods and smiles.</summary>
sealed class HorsePortrait : Component
{
    const int TextureSize = 320;
    static int instanceCount;

    [Stored] public MeshRenderer Window = null!;
    [Stored] public Petting? Petting;

    RenderTexture[] targets = [];
    Texture? firstCapture;
    int frameIndex;
    Camera? camera;
    Node? studioRoot;

    static HorsePortrait() => Statics.OnReset(() => instanceCount = 0);

    public static HorsePortrait Make(Node parent, float x, float y, float radius, float z = -1)
    {
        var node = new Node("Horse", parent) { LocalPosition = V(x, y, z) };
        var it = node.Add<HorsePortrait>();
        it.Window = PayoffUi.ShaderQuad(node, "Window", "Velmora/Portrait", 2 * radius, 0);
        Ui.Sprite(node, "Ring", "PortraitRing", z: -0.5f, atlas: PayoffAtlas.Path).Node.LocalScale = V(radius / 97, radius / 97, 1);
        return it;
    }

    static eCharacterId Horse => PayoffController.PayoffCharacter ?? eCharacterId.LILY;
    static Node? Template => Resources.LoadRequired<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID,
        Horse.Value.EnumToAssetName()));

    protected override void Preload() => Preload(Template);

    protected override void OnFirstFrame()
    {
        var horse = Horse;
        if (Template is not { } template) return;
        studioRoot = new Node("Portrait") { Position = V(0, -4000 - 40 * (instanceCount++ % 8), 0) };  // out of view of all other cameras
        Petting?.HorseRoot = studioRoot;
        var model = Copy(template, studioRoot);
        if (model.Get<MainMenuCharacterBehaviour>() is { } menu)
        {
            var behaviour = model.Add<RideEndCharacterBehaviour>();
            behaviour.CopyCharacterComponents(menu, true);
            behaviour.Initialize(horse, PayoffController.PayoffCharacterData);
            Destroy(menu);
        }
        model.LocalAngles = V(0, 152, 0);
        var breed = Array.Find(Herd.All, it => it.Id == horse);
        camera = PortraitStudio.CreateCamera(studioRoot, model, V(0.05f, 0.07f, 0), ToColor(Mix(breed?.MarkColor ?? Vector3.One, Vector3.One, 0.45f)));
        targets = [new(TextureSize, TextureSize), new(TextureSize, TextureSize), new(TextureSize, TextureSize)];
    }

    // Shows the texture rendered two frames ago: using one that may still be drawing makes a software renderer finish the whole frame first.
    protected override void OnLateFrame()
    {
        if (camera == null) return;
        if (frameIndex == 0) firstCapture = PortraitStudio.Capture(camera, TextureSize);
        camera.Target = targets[frameIndex++ % targets.Length];
        PortraitStudio.Render(camera);
        Window.Material.Texture = frameIndex < targets.Length ? firstCapture : targets[frameIndex % targets.Length];
    }

    protected override void OnDestroyed()
    {
        Destroy(studioRoot);
        Destroy(firstCapture);
        foreach (var texture in targets) Destroy(texture);
    }
}
