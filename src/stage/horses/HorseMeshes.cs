namespace Velmora.Stage;

/// <summary>Builds the horses' meshes one by one. Keeps the latest model, so that consecutive requests for one horse sculpt it only once.</summary>
static class HorseMeshes
{
    public const string Body = "Body", Mane = "Mane", Tail = "Tail", Forelock = "Tuft", Wings = "Wings";

    static HorseModel? latest;
    static readonly Dictionary<string, Matrix4x4[]> inverseBindPoses = [];

    static HorseMeshes() => Statics.OnReset(() =>
    {
        latest = null;
        inverseBindPoses.Clear();
    });

    public static string PathOf(Breed horse, Detail detail, string part) => $"Shapes/Horses/{horse.Asset}/{detail.Name}{part}";
    public static string ArmourPart(eArmourId.eEnhancement kind, int part) => $"Armour{kind}{part}";

    public static void Register(AssetRegistry registry, Breed horse, Detail detail)
    {
        void Add(string part, Func<HorseModel, MeshBuilder> shape) =>
            registry.AddMesh(PathOf(horse, detail, part), () => ToSkinnedMesh(ModelOf(horse, detail).Make(), shape));
        Add(Body, h => h.BodyMesh);
        Add(Mane, h => h.Mane);
        Add(Tail, h => h.Tail);
        if (horse.ForelockName != null) Add(Forelock, h => h.Forelock);
        if (detail == Detail.Ride) Add(Wings, h => h.MakeWings());
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            for (int part = 0; part < 3; part++)
            {
                int p = part;
                Add(ArmourPart(kind, p), h => h.MakeArmour(p, kind));
            }
    }

    /// <summary>Has only its volumes at first; Make builds the surfaces when a mesh is requested.</summary>
    public static HorseModel ModelOf(Breed horse, Detail detail) =>
        latest is { } it && ReferenceEquals(it.Breed, horse) && it.Detail == detail ? it : latest = new HorseModel(horse, detail);

    static Mesh ToSkinnedMesh(HorseModel model, Func<HorseModel, MeshBuilder> shape)
    {
        var it = shape(model);
        var mesh = (model.Detail.IsNear ? it : it.Simplify(0.004f)).ToMesh(isSkinned: true);
        mesh.InverseBindPoses = InverseBindPosesOf(model);
        return mesh;
    }

    /// <summary>One array for all meshes of a horse, so that they share one upload of bone matrices.</summary>
    public static Matrix4x4[] InverseBindPosesOf(HorseModel model)
    {
        if (!inverseBindPoses.TryGetValue(model.Breed.Id, out var poses))
            inverseBindPoses[model.Breed.Id] = poses = new HorseRig(new Node("Rest"), model).InverseBindPoses;
        return poses;
    }
}

/// <summary>Loads a mesh when its node is first shown; most pieces of armor never are.</summary>
sealed class LazyMesh : Component
{
    [Stored] public string Path = "";

    protected override void OnCreated()
    {
        if (Node.Get<MeshRenderer>() is { Mesh: null } renderer) renderer.Mesh = Resources.LoadRequired<Mesh>(Path);
    }
}
