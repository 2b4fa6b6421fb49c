namespace Velmora.Stage;

/// <summary>Makes the meshes of the horses one by one. A horse is sculpted once for all its meshes that are asked for in a row.</summary>
static class HorseShapes
{
    public const string Body = "Body", Mane = "Mane", Tail = "Tail", Tuft = "Tuft", Wings = "Wings";

    static HorseModel? latest;
    static readonly Dictionary<string, Matrix4x4[]> rests = [];

    static HorseShapes() => Statics.OnReset(() =>
    {
        latest = null;
        rests.Clear();
    });

    public static string PathOf(Breed horse, Detail detail, string part) => $"Shapes/Horses/{horse.Asset}/{detail.Name}{part}";
    public static string ArmourPart(eArmourId.eEnhancement kind, int part) => $"Armour{kind}{part}";

    public static void Register(Catalogue c, Breed horse, Detail detail)
    {
        void Add(string part, Func<HorseModel, Shape> shape) => c.Shape(PathOf(horse, detail, part), () => ToSkin(Sculpt(horse, detail).Make(), shape));
        Add(Body, h => h.Skin);
        Add(Mane, h => h.Mane);
        Add(Tail, h => h.Tail);
        if (horse.TuftName != null) Add(Tuft, h => h.Tuft);
        Add(Wings, h => h.MakeWings());
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
            for (int part = 0; part < 3; part++)
            {
                int p = part;
                Add(ArmourPart(kind, p), h => h.MakeArmour(p, kind));
            }
    }

    /// <summary>With its forms only; the surfaces come when a mesh is asked for.</summary>
    public static HorseModel Sculpt(Breed horse, Detail detail) =>
        latest is { } it && ReferenceEquals(it.Breed, horse) && it.Detail == detail ? it : latest = new HorseModel(horse, detail);

    static Mesh ToSkin(HorseModel model, Func<HorseModel, Shape> shape)
    {
        var it = shape(model);
        var mesh = (model.Detail.IsNear ? it : it.Spare(0.004f)).ToMesh(isSkin: true);
        mesh.Rest = RestOf(model);
        return mesh;
    }

    /// <summary>One table for all meshes of a horse: what they share is sent only once.</summary>
    public static Matrix4x4[] RestOf(HorseModel model)
    {
        if (!rests.TryGetValue(model.Breed.Id, out var rest)) rests[model.Breed.Id] = rest = new HorseRig(new Node("Rest"), model).Rest;
        return rest;
    }
}

/// <summary>Brings a mesh when its node is shown for the first time: most pieces of armour never are.</summary>
sealed class LateMesh : Component
{
    [Stored] public string m_Path = "";

    protected override void OnCreated()
    {
        if (Node.Get<MeshRenderer>() is { Mesh: null } renderer) renderer.Mesh = Resources.Need<Mesh>(m_Path);
    }
}
