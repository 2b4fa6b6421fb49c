namespace Velmora.Stage;

/// <summary>The five biomes as templates, with their props, grounds and roads.</summary>
sealed class BiomeTemplates : StageModule
{
    const float GroundTiles = 400 / 7f, RoadTiles = 400 / 15f;      // the ground is 400 long; its texture covers 7 units, that of the road 15

    public override void Register(AssetRegistry registry)
    {
        registry.AddTexture("Pictures/Ride/Grass", GroundTextures.Size, GroundTextures.Size, GroundTextures.Grass);
        registry.AddTexture("Pictures/Ride/Sand", GroundTextures.Size, GroundTextures.Size, GroundTextures.Sand);
        registry.AddTexture("Pictures/Ride/Snow", GroundTextures.Size, GroundTextures.Size, GroundTextures.Snow);
        registry.AddTexture("Pictures/Ride/Litter", GroundTextures.Size, GroundTextures.Size, GroundTextures.Litter);
        registry.AddTexture("Pictures/Ride/Leaves", 256, 256, GroundTextures.Leaves);
        registry.AddMesh("Shapes/Ride/Aurora", Aurora.Curtains);
        registry.AddMesh("Shapes/Ride/Shafts", LightShafts.Row);
        registry.AddMesh("Shapes/Ride/Sails", () => WithHaze(Buildings.Sails(), 0.42f).ToSceneryMesh(isWhole: true));
        foreach (var look in BiomeLook.All) Register(registry, look);
    }

    static void Register(AssetRegistry registry, BiomeLook look)
    {
        registry.AddTexture($"Pictures/Ride/{look.Asset}Road", RoadTexture.Width, RoadTexture.Size, canvas => RoadTexture.Paint(canvas, look));
        registry.AddAsset(look.MaterialOf("Ground"), () => Ground(look));
        registry.AddAsset(look.MaterialOf("Road"), () => Road(look));
        registry.AddAsset(look.MaterialOf("Far"), () => new Material(Shader.Find("VelMora/Scenery/Monuments")!) { Name = look.Asset + "Far" });
        registry.AddAsset(look.MaterialOf("Wonder"), () => Monument(look, "Wonder"));
        registry.AddAsset(look.MaterialOf("Beside"), () =>
        {
            var it = Monument(look, "Beside");
            it.Set("_Roadside", 1);
            return it;
        });
        foreach (var cloth in Enum.GetValues<SceneryMaterial>()) registry.AddAsset(look.MaterialOf(cloth.ToString()), () => Plants(look, cloth));
        foreach (var thing in look.Props)
        {
            string shape = $"Shapes/Ride/{look.Asset}/{thing.Name}";
            registry.AddMesh(shape, () => thing.Make().ToSceneryMesh(isWhole: true));
            if (thing.Lod is { } far) registry.AddMesh(shape + "Far", () => far().ToSceneryMesh(isWhole: true));
            registry.AddTemplate(look.PathOf(thing.Name), () => Template(look, thing, shape));
            if (thing.Placement == SceneryProp.PlacementKind.Anywhere) registry.AddTemplate(look.PathOf(thing.Name) + "AtEdge", () => AtEdge(look, thing, shape));
        }
        registry.AddMesh($"Shapes/Ride/{look.Asset}/Horizon", () =>
        {
            var hills = Horizon.Make(look.Horizon).Simplify(0.35f).ToSceneryMesh(isWhole: true);
            hills.BuildClusters();                                    // most hills are behind the rider, and can be culled
            return hills;
        });
        registry.AddMesh($"Shapes/Ride/{look.Asset}/Wonder", () => WithHaze(look.Wonder.make(), 0.42f).Simplify(0.25f / look.Wonder.size).ToSceneryMesh(isWhole: true));
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var (make, size) = look.Monuments[i];
            registry.AddMesh($"Shapes/Ride/{look.Asset}/Monument{i}", () => WithHaze(make(), 0.4f).Simplify(0.06f / size).ToSceneryMesh(isWhole: true));
        }
        registry.AddTemplate($"Prefabs/Scenes/GameScene/Biomes/{look.Asset}", () => Biome(look));
    }

    // For distant objects, the occlusion channel holds the haze in front of them.
    static MeshBuilder WithHaze(MeshBuilder mesh, float air)
    {
        foreach (ref var vertex in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(mesh.Vertices)) vertex.Occlusion = air;
        return mesh;
    }

    static Texture Repeating(string path)
    {
        var texture = Resources.LoadRequired<Texture>(path)!;
        texture.Repeats = true;
        return texture;
    }

    static Material Plants(BiomeLook look, SceneryMaterial cloth)
    {
        var it = new Material(Shader.Find("Velmora/Plants")!) { Name = look.Asset + cloth };
        if (cloth == SceneryMaterial.Leafy) return Leafy(it);
        it.SetKeyword("NEEDLES", look.HasNeedles);
        return it;
    }

    // Monuments have leaves in biomes with leafy trees.
    static Material Monument(BiomeLook look, string name)
    {
        var it = new Material(Resources.LoadRequired<Material>(look.MaterialOf("Far"))!) { Name = look.Asset + name };
        return look.Props.Any(thing => thing.Material == SceneryMaterial.Leafy) ? Leafy(it) : it;
    }

    static Material Leafy(Material it)
    {
        it.SetKeyword("LEAFY", true);
        it.Texture = Repeating("Pictures/Ride/Leaves");
        return it;
    }

    static Material Ground(BiomeLook look)
    {
        var it = new Material(Shader.Find("Velmora/Ground")!) { Name = look.Asset + "Ground" };
        it.Texture = Repeating("Pictures/Ride/" + look.GroundTexture);
        it.TextureScale = new(GroundTiles, GroundTiles);
        it.Set("_Low", ToColor(Hex(look.LowColor)));
        it.Set("_High", ToColor(Hex(look.HighColor)));
        it.Set("_Cliff", ToColor(Hex(look.CliffColor)));
        it.Set("_Earth", ToColor(Hex(look.Road.Dark) * 0.85f));
        it.Set("_Strata", look.Strata);
        it.Set("_Dapple", look.Dapple);
        it.Set("_Fields", look.Fields);
        it.Set("_Bloom", ToColor(Hex(look.Blooms.one), look.Blooms.many));
        it.Set("_Bloom2", ToColor(Hex(look.Blooms.other)));
        return it;
    }

    static Material Road(BiomeLook look)
    {
        var it = new Material(Shader.Find("Velmora/Road")!) { Name = look.Asset + "Road" };
        it.Texture = Repeating($"Pictures/Ride/{look.Asset}Road");
        it.TextureScale = new(1, RoadTiles);
        it.Set("_Brown", IsBrown(look) ? 1 : 0);
        it.Set("_TuftFrequency", look.Road.Grows ? 90 : 0);      // tufts along the rim of a bank; snow and sand end softly
        return it;
    }

    // Earth or sand, not snow.
    static bool IsBrown(BiomeLook look) => Hex(look.Road.Dark) is { X: var red, Z: var blue } && red > blue;

    static Node Template(BiomeLook look, SceneryProp thing, string shape)
    {
        var root = new Node(thing.Name);
        PropAssetManager manager = thing.Placement switch
        {
            SceneryProp.PlacementKind.AlongTheEdge => root.Add<WallPropAssetManager>(),
            SceneryProp.PlacementKind.InRows => root.Add<MultiPropAssetManager>(),
            SceneryProp.PlacementKind.Hanging => root.Add<HangingPropAssetManager>(),
            _ => root.Add<PropAssetManager>(),
        };
        if (manager is HangingPropAssetManager hanging) hanging.m_VerticalOffset = thing.HangHeight;
        if (manager is MultiPropAssetManager rows) rows.m_SideDensity = 2;
        if (thing.Placement == SceneryProp.PlacementKind.AlongTheEdge) manager.m_HorizontalOffsetRange = manager.m_DepthOffsetRange = 0;
        manager.m_ShadowRadius = thing.ShadowRadius / thing.Size;
        manager.m_Spacing = thing.Spacing;
        manager.m_SteepnessThreshold = thing.MaxSlope;
        if (thing.Lod != null) manager.m_LodMesh = Resources.LoadRequired<Mesh>(shape + "Far");
        var form = new Node("Look", root) { LocalScale = new(thing.Size) }.Add<MeshRenderer>();
        form.Mesh = Resources.LoadRequired<Mesh>(shape);
        form.SharedMaterial = Resources.LoadRequired<Material>(look.MaterialOf(thing.Material.ToString()));
        return root;
    }

    // The same prop for the edge of the road, where cells are as wide as a lane.
    static Node AtEdge(BiomeLook look, SceneryProp thing, string shape)
    {
        var root = Template(look, thing, shape);
        var manager = root.Get<PropAssetManager>()!;
        manager.m_IsPathProp = true;
        manager.m_HorizontalOffsetRange = 0.4f;
        return root;
    }

    static Node Biome(BiomeLook look)
    {
        var root = new Node(look.Asset);
        var biome = root.Add<Biome>();
        biome.m_BiomeId = look.Id.Value;
        biome.m_TerrainMat = Resources.LoadRequired<Material>(look.MaterialOf("Ground"));
        // lighter than the road that it rises from
        Vector3 low = Mix(Hex(look.Dust.low), Vector3.One, 0.4f), high = Mix(Hex(look.Dust.high), Vector3.One, 0.4f);
        biome.m_PathDustColorMin = new((0, ToColor(low, 0.7f)), (1, ToColor(low, 0.5f)));
        biome.m_PathDustColorMax = new((0, ToColor(high, 0.9f)), (1, ToColor(high, 0.6f)));

        var bed = new Node("Bed", root);
        bed.Add<MeshRenderer>().SharedMaterial = Resources.LoadRequired<Material>(look.MaterialOf("Road"));
        if (look.Slopes > 0)
        {
            var slopes = bed.Add<ExtendedTerrainSculptor>();
            slopes.m_ForcedElevation = look.Slopes;
            slopes.m_UseRange = true;
            slopes.m_OffsetRangeFromPath = new(4, 17);
        }
        else bed.Add<TerrainSculptor>();
        var road = bed.Add<PathMeshGenerator>();
        road.m_MeshName = "Road";
        road.m_VertexRepositioningRatio = 0.25f;
        road.m_DropOffColor = IsBrown(look) ? new(106, 82, 72) : new(70, 81, 108);
        road.m_ShowsSteps = true;
        road.m_RaisedColor = new(143, 142, 137);

        look.BuildScenery(new(look, root, biome));

        var horizon = AddDistantObject(look, "Horizon", "Far", root, 1);
        horizon.Add<FollowsRide>();
        if (look.HasAurora) Aurora.AddTo(horizon);
        if (look.Shafts > 0) LightShafts.AddTo(root, look.Shafts);
        biome.m_MonumentAnchor = new("Wonder", root);
        var wonder = AddDistantObject(look, "Wonder", "Wonder", biome.m_MonumentAnchor, look.Wonder.size);
        wonder.LocalPosition = new(-70, -2, 262);
        if (look.Wonder.make == Buildings.Mill) Sails(wonder);
        wonder.Add<MonumentFogController>();
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var monument = AddDistantObject(look, $"Monument{i}", "Beside", root, look.Monuments[i].size, inFrame: true);
            if (look.Monuments[i].make == Buildings.Mill) Sails(monument.Children[0]);
            monument.Add<MonumentFogController>();
            monument.Active = false;
            (i % 2 == 0 ? biome.m_LeftMonuments : biome.m_RightMonuments).m_Monuments.Add(monument);
        }
        return root;
    }

    static void Sails(Node mill)
    {
        var it = new Node("Sails", mill) { LocalPosition = Buildings.Hub };
        var renderer = it.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (Resources.LoadRequired<Mesh>("Shapes/Ride/Sails"), mill.Get<MeshRenderer>()!.SharedMaterial);
        it.Add<ApplyConstantRotation>().m_Speed = 24;
    }

    // A large, distant object. withParent: adds a parent node, whose own scale stays free for animation.
    static Node AddDistantObject(BiomeLook look, string name, string material, Node parent, float size, bool inFrame = false)
    {
        var frame = new Node(name, parent);
        var it = inFrame ? new Node("Look", frame) : frame;
        it.LocalScale = new(size);
        var renderer = it.Add<MeshRenderer>();
        renderer.Mesh = Resources.LoadRequired<Mesh>($"Shapes/Ride/{look.Asset}/{name}");
        renderer.SharedMaterial = Resources.LoadRequired<Material>(look.MaterialOf(material));
        return frame;
    }
}
