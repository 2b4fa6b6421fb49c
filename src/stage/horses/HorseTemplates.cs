using Vorel.ResourceLoader;

namespace Velmora.Stage;

/// <summary>Three templates for each of the ten horses: "Prefabs/Characters/InGame/LilyInGame" and so on.</summary>
sealed class HorseTemplates : StageModule
{
    public override void Register(AssetRegistry registry)
    {
        foreach (var horse in Herd.All)
        {
            foreach (var detail in new[] { Detail.Ride, Detail.Menu, Detail.Stable }) HorseMeshes.Register(registry, horse, detail);
            HorseMaterials.Register(registry, horse);
            RegisterTemplate(registry, horse, CharacterBehaviour.IN_GAME_ID, Ride);
            RegisterTemplate(registry, horse, CharacterBehaviour.MAIN_MENU_ID, Menu);
            RegisterTemplate(registry, horse, CharacterBehaviour.STABLE_ID, Stable);
        }
        HorseMaterials.Register(registry);
    }

    static void RegisterTemplate(AssetRegistry registry, Breed horse, string form, Func<Breed, Node, Node> make) =>
        registry.AddTemplate(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, form, horse.Asset), () =>
        {
            var root = make(horse, new Node(horse.Asset + form));
            var behaviour = root.Get<CharacterBehaviour>()!;
            behaviour.m_Voices = Sounds.All("Horse_" + horse.Asset);
            behaviour.EditorSetup(horse.Id);
            return root;
        });

    static Node Ride(Breed horse, Node root)
    {
        root.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>($"Animations/Horses/{horse.Asset}Ride");
        root.Add<KinematicBody>();  // receives the contacts of the collider on the spine
        var builder = new HorseBuilder(root, horse, Detail.Ride);
        AddComponents(root, builder);
        builder.AddWings();
        root.Add<CharacterWings>();
        builder.AddProceduralMotion(root);

        var loader = root.Add<Loader>();      // its first entry is the horse's power-up
        loader.AssetPathList = [new(horse.Power, "Prefabs/Powerups/" + horse.Power)];
        root.Add<InGameCharacterHair>().m_RandomAcceleration = new(0.3f);
        var behaviour = root.Add<InGameCharacterBehaviour>();
        // The collider hangs on the spine and moves with it. It reaches down to every horse's shins, so that long legs lift nobody over a bush.
        float top = 0.575f, shins = 0.3f - horse.Stature.Deform(BaseSkeleton.RestPose[Bone.Belly].position).Y;
        (behaviour.m_ColliderCenter, behaviour.m_ColliderSize) = (V(0, (top + shins) / 2, 0.05f), V(0.6f, top - shins, 1.3f));
        return root;
    }

    static Node Menu(Breed horse, Node root)
    {
        root.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>($"Animations/Horses/{horse.Asset}Menu");
        var builder = new HorseBuilder(root, horse, Detail.Menu);
        AddComponents(root, builder);
        builder.AddProceduralMotion(root);
        var hair = root.Add<MainMenuCharacterHair>();
        (hair.m_ExternalAcceleration, hair.m_RandomAcceleration) = (V(0.5f, 0, 0), V(2, 1, 1));
        var behaviour = root.Add<MainMenuCharacterBehaviour>();
        behaviour.m_UniqueAnimationDelay = new(3, 6);
        behaviour.m_ForwardSFX = Sounds.Effect("VlM_MM_HorseForward_" + horse.Asset);
        return root;
    }

    static Node Stable(Breed horse, Node root)
    {
        root.Add<Animator>().StateMachine = Resources.LoadRequired<StateMachine>($"Animations/Horses/{horse.Asset}Stable");
        var builder = new HorseBuilder(root, horse, Detail.Stable);
        var head = AddComponents(root, builder, isStable: true).Add<CharacterHeadFollow>();
        (head.m_DisctanceInFrontOfCharacter, head.m_FollowSnapSpeed, head.m_UnFollowSnapSpeed) = (2, 4, 2.2f);       // a neck bends slowly, not far
        builder.AddProceduralMotion(root);
        root.Add<TurnInPlace>();
        root.Add<StableCharacterHair>();
        var behaviour = root.Add<StableCharacterBehaviour>();
        // in the head's axes: up points along the muzzle
        (behaviour.m_HeadBoxCenter, behaviour.m_HeadBoxSize) = (V(0, 0.14f, 0), V(0.62f, 0.72f, 0.55f));
        (behaviour.m_BodyBoxCenter, behaviour.m_BodyBoxSize) = (V(0, -0.02f, -0.45f), V(0.68f, 0.75f, 1.5f));
        (behaviour.m_LegsBoxCenter, behaviour.m_LegsBoxSize) = (V(0, -0.66f, 0.36f), V(0.62f, 1.04f, 1.35f));
        return root;
    }

    // Components for armor, dirt, brush trail and shadow.
    static Node AddComponents(Node root, HorseBuilder builder, bool isStable = false)
    {
        var components = new Node("Components", root);
        var armour = components.Add<CharacterArmour>();
        armour.m_ArmourGroups = builder.AddArmour();
        armour.m_CharacterArmourDependencies = components.Add<CharacterArmourDependencies>();

        var dirt = components.Add<CharacterDirtControllerComponent>();
        dirt.m_BodyAnchor = builder.Breed.BodyName;
        dirt.m_UseDirtClouds = isStable;
        dirt.m_DirtPattern = Resources.LoadRequired<Texture>("Textures/HorseDirt")!;
        dirt.m_DirtPattern.Repeats = true;

        var trail = isStable ? components.Add<StableCharacterBrushTrail>() : components.Add<CharacterBrushTrail>();
        trail.m_TrailParentTransform = Bone.Names[Bone.Pelvis];
        trail.m_VisibilityTiers = isStable ? [new(1, 1)] : [new(0, 0.7f), new(0.9f, 1)];   // brushing ends in sparkles
        builder.AddShadow(components.Add<CharacterShadow>());
        return components;
    }
}
