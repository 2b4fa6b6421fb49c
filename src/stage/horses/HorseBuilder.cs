namespace Velmora.Stage;

/// <summary>Builds a horse: skeleton, skin and hair, then armor, wings and shadow, side by side below "Root", where the game looks for them.</summary>
sealed class HorseBuilder
{
    public readonly Breed Breed;
    public readonly Detail Detail;
    public readonly HorseModel Model;
    public readonly Node Root;
    public readonly HorseRig Rig;
    public readonly List<Renderer> Renderers = [];
    public readonly List<Hair> Hair = [];

    public HorseBuilder(Node horse, Breed breed, Detail detail)
    {
        (Breed, Detail) = (breed, detail);
        Model = HorseMeshes.ModelOf(breed, detail);
        Root = new Node(CharacterArmour.CHARACTER_ROOT_TRANSFORM, horse);
        Rig = new HorseRig(Root, Model);

        Add(breed.BodyName, HorseMeshes.Body, Resources.LoadRequired<Material>($"Materials/Horses/{breed.Asset}Skin"));
        var hair = Resources.LoadRequired<Material>($"Materials/Horses/{breed.Asset}Hair");
        if (breed.ForelockName != null) AddHair(breed.ForelockName, HorseMeshes.Forelock, hair);
        AddHair(breed.TailName, HorseMeshes.Tail, hair);
        AddHair(breed.ManeName, HorseMeshes.Mane, hair);      // last: the lookup of the hair that shows dirt takes the last match
    }

    SkinRenderer Add(string name, string part, Material? material, bool isLazy = false)
    {
        var renderer = new Node(name, Root).Add<SkinRenderer>();
        string path = HorseMeshes.PathOf(Breed, Detail, part);
        if (isLazy) renderer.Node.Add<LazyMesh>().Path = path;
        else renderer.Mesh = Resources.LoadRequired<Mesh>(path);
        renderer.Bones = Rig.SkinBones;
        renderer.RootBone = Rig.Joints[Bone.Root];
        renderer.SharedMaterial = material;
        if (material != null) Renderers.Add(renderer);
        return renderer;
    }

    // The bones carry the hair. Vertices in its lower half may drift from them, the tips most.
    void AddHair(string name, string part, Material? material)
    {
        var renderer = Add(name, part, material);
        var hair = renderer.Node.Add<Hair>();
        hair.Coefficients = [.. (renderer.Mesh?.GetUv(2) ?? []).Select(uv => (MaxTipDistance * MathF.Pow(MathF.Max(0, uv.X * 2 - 1), 1.3f), 0.03f))];
        Hair.Add(hair);
    }

    const float MaxTipDistance = 0.10f;

    /// <summary>Four sets of three pieces; hidden until worn.</summary>
    public List<CharacterArmour.ArmourGroup> AddArmour()
    {
        var groups = new List<CharacterArmour.ArmourGroup>();
        var material = Resources.LoadRequired<Material>("Materials/Horses/Armour");
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
        {
            for (int part = 0; part < 3; part++) Add(NameOf(part), HorseMeshes.ArmourPart(kind, part), material, isLazy: true).Node.Active = false;
            groups.Add(new() { m_Enhancement = kind, m_HeadMeshes = [NameOf(0)], m_BodyMeshes = [NameOf(1)], m_LegMeshes = [NameOf(2)] });

            string NameOf(int part) => $"{kind} {part switch { 0 => "Head", 1 => "Body", _ => "Legs" }}";
        }
        return groups;
    }

    public void AddWings()
    {
        var wings = Add(CharacterWings.DEFAULT_WING_BONE_NAME, HorseMeshes.Wings, Resources.LoadRequired<Material>("Materials/Horses/Wings"), isLazy: true);
        wings.Node.Add<WingBeat>().Joints = Rig.Joints[Bone.WingL..(Bone.WingL + 6)];
        wings.Node.Active = false;
        Renderers.Remove(wings);
    }

    public void AddShadow(CharacterShadow component)
    {
        var shadow = new Node("Shadow", Root).Add<MeshRenderer>();
        (shadow.Mesh, shadow.SharedMaterial) = (Resources.LoadRequired<Mesh>("Shapes/Horses/Shadow"), Resources.LoadRequired<Material>("Materials/Horses/Shadow"));
        shadow.Node.Add<HorseShadow>().SetRig(Rig, Breed.Stature.Size);
        component.m_Shadow = shadow.Node;
        component.m_TransformParentName = Root.Name;
    }

    /// <summary>Breathing, glances, swinging hair, and the ghost look after a hit.</summary>
    public void AddProceduralMotion(Node horse)
    {
        var face = horse.Add<HorseFace>();
        face.Lids = [Rig.Joints[Bone.LidL], Rig.Joints[Bone.LidR]];
        face.Eyes = [Rig.Joints[Bone.EyeL], Rig.Joints[Bone.EyeR]];
        face.Head = Rig.Joints[Bone.Head];
        face.Ears = [Rig.Joints[Bone.EarL], Rig.Joints[Bone.EarR]];
        face.Ribs = [Rig.SkinBones[Bone.Belly], Rig.SkinBones[Bone.Chest]];

        var springs = horse.Add<HairSpringBones>();
        springs.Horse = horse;
        springs.Pieces = [.. Hair];
        springs.Bones = Rig.Joints[Bone.Tail..Bone.WingL];
        springs.RestDirections = new Vector3[springs.Bones.Length];
        springs.Stiffness = new float[springs.Bones.Length];
        for (int i = 0; i < springs.Bones.Length; i++)
        {
            int bone = Bone.Tail + i, next = bone + 1;
            bool isTail = bone < Bone.Mane, hasNext = next < Bone.WingL && BaseSkeleton.RestPose[next].parent == bone;
            springs.RestDirections[i] = hasNext
                ? Vector3.Normalize(BaseSkeleton.RestPose[next].position - BaseSkeleton.RestPose[bone].position) : V(0, -0.995f, -0.1f);
            springs.Stiffness[i] = isTail ? 26 - i * 4 : 29 - (i & 1) * 12;
        }
        horse.Add<HorseOpacity>().Parts = [.. Renderers];
    }
}
