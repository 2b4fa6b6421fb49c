using Vorel.ResourceLoader;

namespace Velmora.Stage;

/// Three templates for each of the ten horses: "Prefabs/Characters/InGame/LilyInGame" and so on.
sealed class HorseTemplates : StageModule
{
    public override void Register(Catalogue c)
    {
        foreach (var horse in Herd.All)
        {
            HorseShapes.Register(c, horse, Detail.Ride);
            HorseMaterials.Register(c, horse);
            Template(c, horse, CharacterBehaviour.IN_GAME_ID, Ride);
        }
        HorseMaterials.Register(c);
    }

    static void Template(Catalogue c, Breed horse, string form, Func<Breed, Node, Node> make) =>
        c.Template(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, form, horse.Asset), () => make(horse, new Node(horse.Asset + form)));

    static Node Ride(Breed horse, Node root)
    {
        root.Add<Animator>().Machine = Resources.Load<Machine>($"Animations/Horses/{horse.Asset}Ride");
        root.Add<Body>();      // what the box on the spine meets is told here
        var look = new HorseLook(root, horse, Detail.Ride);
        AddComponents(root, look, hasDust: false);
        look.AddWings();
        root.Add<CharacterWings>();
        look.AddLife(root);

        var loader = root.Add<Loader>();      // its first entry is the horse's power-up
        loader.AssetPathList = [new(horse.Power, "Prefabs/Powerups/" + horse.Power)];
        root.Add<InGameCharacterHair>().m_RandomAcceleration = new(0.3f);
        var behaviour = root.Add<InGameCharacterBehaviour>();
        (behaviour.m_ColliderCenter, behaviour.m_ColliderSize) = (V(0, -0.05f, 0.05f), V(0.6f, 1.25f, 1.3f));
        behaviour.EditorSetup(horse.Id);
        return root;
    }

    /// The parts of a horse that follow its care and equipment.
    static void AddComponents(Node root, HorseLook look, bool hasDust)
    {
        var home = new Node("Components", root);
        var armour = home.Add<CharacterArmour>();
        armour.m_ArmourGroups = look.AddArmour();
        armour.m_CharacterArmourDependencies = home.Add<CharacterArmourDependencies>();

        var dirt = home.Add<CharacterDirtControllerComponent>();
        (dirt.m_BodyAnchor, dirt.m_UseDirtClouds) = (look.Horse.Body, hasDust);
        dirt.m_DirtPattern = Resources.Load<Texture>("Textures/HorseDirt");

        var trail = home.Add<CharacterBrushTrail>();
        trail.m_TrailParentTransform = Bone.Names[Bone.Pelvis];
        trail.m_VisibilityTiers = [new(0.3f, 0.4f), new(0.6f, 0.7f), new(0.9f, 1)];
        look.AddShadow(home.Add<CharacterShadow>());
    }
}
