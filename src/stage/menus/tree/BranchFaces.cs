namespace Velmora.Stage;

/// <summary>At the end of each branch a horse looks out of a round window. One is filmed after the other, once in a run of the game.</summary>
sealed class BranchFaces : Component
{
    const int Pixels = 160;
    static readonly Dictionary<string, Texture> pictures = [];
    static readonly Vector3 studio = V(0, -4000, 900), unseen = new(0.001f);              // where no other camera looks

    [Stored] public List<MeshRenderer> m_Windows = [];              // in the order of the herd
    Node? place;

    static BranchFaces() => Statics.OnReset(pictures.Clear);

    public Node Hang(Node branch, Vector3 at, float radius)
    {
        var home = new Node("Face", branch) { LocalPosition = at };
        m_Windows.Add(PayoffPieces.Round(home, "Window", "Velmora/Portrait", 2 * radius, 0));
        Ui.Picture(home, "Ring", "PortraitRing", z: -0.02f, atlas: PayoffAtlas.Path).Node.LocalScale = V(radius / 97, radius / 97, 1);
        home.LocalScale = unseen;                                  // not hidden: so its pictures come with the tree's
        return home;
    }

    protected override void OnFirstFrame() => Run(Film());

    System.Collections.IEnumerator Film()
    {
        for (int i = 0; i < m_Windows.Count; i++)
        {
            var horse = Herd.All[i];
            if (!pictures.TryGetValue(horse.Id, out var picture) || !picture.Exists)
            {
                var eye = Pose(horse);
                yield return null;                                  // it takes its stand
                do yield return null;
                while (Resources.IsRehearsing);                     // behind a cover, what still waits for its colours is left out
                pictures[horse.Id] = picture = Studio.Take(eye, Pixels);
                Destroy(place);
                yield return null;                                  // to film one and to pose the next takes too long for one picture
            }
            m_Windows[i].Material.Picture = picture;
            Tween.Scale(m_Windows[i].Node.Parent!, Vector3.One, 0.35f).With(Ease.OutBack);
        }
    }

    Camera Pose(Breed horse)
    {
        place = new Node("Studio") { Position = studio };
        var model = Copy(Resources.Need<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID, horse.Asset))!, place);
        model.LocalPosition = default;
        model.LocalAngles = V(0, 148, 0);
        var data = new CharacterData { m_CleanlinessHead = 1, m_CleanlinessBody = 1, m_CleanlinessLegs = 1 };
        data.Initialize(horse.Id);
        model.Get<CharacterBehaviour>()!.Initialize(horse.Id, data);
        return Studio.Eye(place, model, V(0.04f, 0.08f, 0), Ink(Mix(horse.Mark, Vector3.One, 0.45f)));
    }

    protected override void OnDestroyed() => Destroy(place);
}
