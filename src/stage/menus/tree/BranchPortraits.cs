namespace Velmora.Stage;

/// <summary>Shows a horse in a round window at the end of each branch. Portraits are rendered one after the other, once per launch.</summary>
sealed class BranchPortraits : Component
{
    const int TextureSize = 160;
    static readonly Dictionary<string, Texture> portraits = [];
    static readonly Vector3 studioPosition = V(0, -4000, 900), hiddenScale = new(0.001f);  // where no other camera looks

    [Stored] public List<MeshRenderer> Windows = [];                // in the order of Herd.All
    Node? studioRoot;

    static BranchPortraits() => Statics.OnReset(portraits.Clear);

    public Node AddPortrait(Node branch, Vector3 position, float radius)
    {
        var portrait = new Node("Face", branch) { LocalPosition = position };
        Windows.Add(PayoffUi.ShaderQuad(portrait, "Window", "Velmora/Portrait", 2 * radius, 0));
        Ui.Sprite(portrait, "Ring", "PortraitRing", z: -0.02f, atlas: PayoffAtlas.Path).Node.LocalScale = V(radius / 97, radius / 97, 1);
        portrait.LocalScale = hiddenScale;                         // tiny, not inactive, so that its textures load with the tree's
        return portrait;
    }

    protected override void OnFirstFrame() => Run(RenderPortraits());

    System.Collections.IEnumerator RenderPortraits()
    {
        for (int i = 0; i < Windows.Count; i++)
        {
            var horse = Herd.All[i];
            if (!portraits.TryGetValue(horse.Id, out var texture) || !texture.Exists)
            {
                var camera = SetUpPortrait(horse);
                yield return null;                                  // lets the horse take its pose
                do yield return null;
                while (Resources.IsWarmingUp);                      // behind a loading screen, objects without a ready shader are not drawn
                portraits[horse.Id] = texture = PortraitStudio.Capture(camera, TextureSize);
                Destroy(studioRoot);
                yield return null;                                  // rendering one and posing the next takes too long for one frame
            }
            Windows[i].Material.Texture = texture;
            Tween.Scale(Windows[i].Node.Parent!, Vector3.One, 0.35f).With(Ease.OutBack);
        }
    }

    Camera SetUpPortrait(Breed horse)
    {
        studioRoot = new Node("Studio") { Position = studioPosition };
        var model = Copy(Resources.LoadRequired<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID,
            horse.Asset))!, studioRoot);
        model.LocalPosition = default;
        model.LocalAngles = V(0, 148, 0);
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(horse.Id);
        model.Get<CharacterBehaviour>()!.Initialize(horse.Id, data);
        return PortraitStudio.CreateCamera(studioRoot, model, V(0.04f, 0.08f, 0), ToColor(Mix(horse.MarkColor, Vector3.One, 0.45f)));
    }

    protected override void OnDestroyed() => Destroy(studioRoot);
}
