namespace Velmora.Stage;

/// <summary>Dresses a skeleton: skin, hair, armour, wings and shadow side by side below "Root", where the game looks for them.</summary>
sealed class HorseLook
{
    public readonly Breed Horse;
    public readonly Detail Detail;
    public readonly HorseModel Model;
    public readonly Node Root;
    public readonly HorseRig Rig;
    public readonly List<Renderer> Parts = [];
    public readonly List<Hair> Hair = [];

    public HorseLook(Node horse, Breed breed, Detail detail)
    {
        (Horse, Detail) = (breed, detail);
        Model = HorseShapes.Sculpt(breed, detail);
        Root = new Node(CharacterArmour.CHARACTER_ROOT_TRANSFORM, horse);
        Rig = new HorseRig(Root, Model);

        Add(breed.Body, HorseShapes.Body, Resources.Need<Material>($"Materials/Horses/{breed.Asset}Skin"));
        var hair = Resources.Need<Material>($"Materials/Horses/{breed.Asset}Hair");
        if (breed.TuftName != null) AddHair(breed.TuftName, HorseShapes.Tuft, hair);
        AddHair(breed.TailName, HorseShapes.Tail, hair);
        AddHair(breed.ManeName, HorseShapes.Mane, hair);      // last: the search for the hair that shows dirt takes the last match
    }

    SkinRenderer Add(string name, string part, Material? material, bool isLate = false)
    {
        var renderer = new Node(name, Root).Add<SkinRenderer>();
        string path = HorseShapes.PathOf(Horse, Detail, part);
        if (isLate) renderer.Node.Add<LateMesh>().m_Path = path;
        else renderer.Mesh = Resources.Need<Mesh>(path);
        renderer.Bones = Rig.Skin;
        renderer.RootBone = Rig.Posed[Bone.Root];
        renderer.SharedMaterial = material;
        if (material != null) Parts.Add(renderer);
        return renderer;
    }

    // The bones carry the hair; its lower half may stray from them, the tips most.
    void AddHair(string name, string part, Material? material)
    {
        var renderer = Add(name, part, material);
        var hair = renderer.Node.Add<Hair>();
        hair.Coefficients = [.. (renderer.Mesh?.Uv(2) ?? []).Select(uv => (TipReach * MathF.Pow(MathF.Max(0, uv.X * 2 - 1), 1.3f), 0.03f))];
        Hair.Add(hair);
    }

    const float TipReach = 0.10f;

    /// <summary>Four sets of three pieces; hidden until worn.</summary>
    public List<CharacterArmour.ArmourGroup> AddArmour()
    {
        var groups = new List<CharacterArmour.ArmourGroup>();
        var material = Resources.Need<Material>("Materials/Horses/Armour");
        foreach (var kind in Enum.GetValues<eArmourId.eEnhancement>())
        {
            for (int part = 0; part < 3; part++) Add(NameOf(part), HorseShapes.ArmourPart(kind, part), material, isLate: true).Node.Active = false;
            groups.Add(new() { m_Enhancement = kind, m_HeadMeshes = [NameOf(0)], m_BodyMeshes = [NameOf(1)], m_LegMeshes = [NameOf(2)] });

            string NameOf(int part) => $"{kind} {part switch { 0 => "Head", 1 => "Body", _ => "Legs" }}";
        }
        return groups;
    }

    public void AddWings()
    {
        var wings = Add(CharacterWings.DEFAULT_WING_BONE_NAME, HorseShapes.Wings, Resources.Need<Material>("Materials/Horses/Wings"), isLate: true);
        wings.Node.Add<WingBeat>().m_Joints = Rig.Posed[Bone.WingL..(Bone.WingL + 6)];
        wings.Node.Active = false;
        Parts.Remove(wings);
    }

    public void AddShadow(CharacterShadow component)
    {
        var shadow = new Node("Shadow", Root).Add<MeshRenderer>();
        (shadow.Mesh, shadow.SharedMaterial) = (Mesh.Quad, Resources.Need<Material>("Materials/Horses/Shadow"));
        shadow.Node.Add<HorseShade>().Follow(Rig, Horse.Stature.Size);
        component.m_Shadow = shadow.Node;
        component.m_TransformParentName = Root.Name;
    }

    /// <summary>Breath, glances, swinging hair, the ghost after a hit.</summary>
    public void AddLife(Node horse)
    {
        var face = horse.Add<HorseFace>();
        face.m_Lids = [Rig.Posed[Bone.LidL], Rig.Posed[Bone.LidR]];
        face.m_Eyes = [Rig.Posed[Bone.EyeL], Rig.Posed[Bone.EyeR]];
        face.m_Head = Rig.Posed[Bone.Head];
        face.m_Ears = [Rig.Posed[Bone.EarL], Rig.Posed[Bone.EarR]];
        face.m_Ribs = [Rig.Skin[Bone.Belly], Rig.Skin[Bone.Chest]];

        var swing = horse.Add<HorseSwing>();
        swing.m_Horse = horse;
        swing.m_Pieces = [.. Hair];
        swing.m_Bones = Rig.Posed[Bone.Tail..Bone.WingL];
        swing.m_Along = new Vector3[swing.m_Bones.Length];
        swing.m_Stiffness = new float[swing.m_Bones.Length];
        for (int i = 0; i < swing.m_Bones.Length; i++)
        {
            int bone = Bone.Tail + i, next = bone + 1;
            bool isTail = bone < Bone.Mane, hasNext = next < Bone.WingL && CommonBody.Rest[next].parent == bone;
            swing.m_Along[i] = hasNext ? Vector3.Normalize(CommonBody.Rest[next].at - CommonBody.Rest[bone].at) : V(0, -0.995f, -0.1f);
            swing.m_Stiffness[i] = isTail ? 26 - i * 4 : 29 - (i & 1) * 12;
        }
        horse.Add<HorseVeil>().m_Parts = [.. Parts];
    }
}
