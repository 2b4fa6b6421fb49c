using Vorel.Extensions;

namespace Velmora.Stage;

/// <summary>The ridden horse looks out of a round window, alive: it blinks, nods and smiles.</summary>
sealed class HorsePortrait : Component
{
    const int Pixels = 320;
    static int places;

    [Stored] public MeshRenderer m_Window = null!;
    [Stored] public Petting? m_Petting;

    RenderTexture[] pictures = [];
    Texture? first;
    int turn;
    Camera? eye;
    Node? place;

    static HorsePortrait() => Statics.OnReset(() => places = 0);

    public static HorsePortrait Make(Node parent, float x, float y, float radius, float z = -1)
    {
        var node = new Node("Horse", parent) { LocalPosition = V(x, y, z) };
        var it = node.Add<HorsePortrait>();
        it.m_Window = PayoffPieces.Round(node, "Window", "Velmora/Portrait", 2 * radius, 0);
        Ui.Picture(node, "Ring", "PortraitRing", z: -0.5f, atlas: PayoffAtlas.Path).Node.LocalScale = V(radius / 97, radius / 97, 1);
        return it;
    }

    static eCharacterId Horse => PayoffController.PayoffCharacter ?? eCharacterId.LILY;
    static Node? Template => Resources.Need<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID,
        Horse.Value.EnumToAssetName()));

    protected override void Foresee() => Foresee(Template);

    protected override void OnFirstFrame()
    {
        var horse = Horse;
        if (Template is not { } template) return;
        place = new Node("Portrait") { Position = V(0, -4000 - 40 * (places++ % 8), 0) };          // where no other camera looks
        m_Petting?.m_Stand = place;
        var model = Copy(template, place);
        if (model.Get<MainMenuCharacterBehaviour>() is { } menu)
        {
            var behaviour = model.Add<RideEndCharacterBehaviour>();
            behaviour.CopyCharacterComponents(menu, true);
            behaviour.Initialize(horse, PayoffController.PayoffCharacterData);
            Destroy(menu);
        }
        model.LocalAngles = V(0, 152, 0);
        var breed = Array.Find(Herd.All, it => it.Id == horse);
        eye = Studio.Eye(place, model, V(0.05f, 0.07f, 0), Ink(Mix(breed?.Mark ?? Vector3.One, Vector3.One, 0.45f)));
        pictures = [new(Pixels, Pixels), new(Pixels, Pixels), new(Pixels, Pixels)];
    }

    // The window shows what was filmed two frames ago. To use what it may still be drawing, a software renderer would first finish the whole world.
    protected override void OnLateFrame()
    {
        if (eye == null) return;
        if (turn == 0) first = Studio.Take(eye, Pixels);
        eye.Target = pictures[turn++ % pictures.Length];
        Studio.Film(eye);
        m_Window.Material.Picture = turn < pictures.Length ? first : pictures[turn % pictures.Length];
    }

    protected override void OnDestroyed()
    {
        Destroy(place);
        Destroy(first);
        foreach (var picture in pictures) Destroy(picture);
    }
}
