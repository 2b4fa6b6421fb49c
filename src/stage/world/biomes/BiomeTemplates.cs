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
        registry.AddMesh("Shapes/Ride/Sails", () => WithHaze(Buildings.Sails(), 0.42f).ToSceneryMesh(withoutLods: true));
        foreach (var look in BiomeLook.All) Register(registry, look);
    }

    static void Register(AssetRegistry registry, BiomeLook look)
    {
        registry.AddTexture($"Pictures/Ride/{look.Asset}Road", RoadTexture.Width, RoadTexture.Size, canvas => RoadTexture.Paint(canvas, look));
        registry.AddAsset(look.MaterialPathOf("Ground"), () => GroundMaterial(look));
        registry.AddAsset(look.MaterialPathOf("Road"), () => RoadMaterial(look));
        registry.AddAsset(look.MaterialPathOf("Far"), () => new Material(Shader.Find("VelMora/Scenery/Monuments")!) { Name = look.Asset + "Far" });
        registry.AddAsset(look.MaterialPathOf("Wonder"), () => MonumentMaterial(look, "Wonder"));
        registry.AddAsset(look.MaterialPathOf("Beside"), () =>
        {
            var it = MonumentMaterial(look, "Beside");
            it.Set("_Roadside", 1);
            return it;
        });
        foreach (var kind in Enum.GetValues<SceneryMaterial>()) registry.AddAsset(look.MaterialPathOf(kind.ToString()), () => PlantMaterial(look, kind));
        foreach (var prop in look.Props)
        {
            string meshPath = $"Shapes/Ride/{look.Asset}/{prop.Name}";
            registry.AddMesh(meshPath, () => prop.Make().ToSceneryMesh(withoutLods: true));
            if (prop.Lod is { } lod) registry.AddMesh(meshPath + "Far", () => lod().ToSceneryMesh(withoutLods: true));
            registry.AddTemplate(look.PropPathOf(prop.Name), () => PropTemplate(look, prop, meshPath));
            if (prop.Placement == SceneryProp.PlacementKind.Anywhere)
                registry.AddTemplate(look.PropPathOf(prop.Name) + "AtEdge", () => EdgePropTemplate(look, prop, meshPath));
        }
        registry.AddMesh($"Shapes/Ride/{look.Asset}/Horizon", () =>
        {
            var hills = Horizon.Make(look.Horizon).Simplify(0.35f).ToSceneryMesh(withoutLods: true);
            hills.BuildClusters();                                    // most hills are behind the rider, and can be culled
            return hills;
        });
        registry.AddMesh($"Shapes/Ride/{look.Asset}/Wonder",
            () => WithHaze(look.Wonder.make(), 0.42f).Simplify(0.25f / look.Wonder.size).ToSceneryMesh(withoutLods: true));
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var (make, size) = look.Monuments[i];
            registry.AddMesh($"Shapes/Ride/{look.Asset}/Monument{i}", () => WithHaze(make(), 0.4f).Simplify(0.06f / size).ToSceneryMesh(withoutLods: true));
        }
        registry.AddTemplate($"Prefabs/Scenes/GameScene/Biomes/{look.Asset}", () => BiomeTemplate(look));
    }

    // For distant objects, the occlusion channel holds the haze in front of them.
    static MeshBuilder WithHaze(MeshBuilder mesh, float haze)
    {
        foreach (ref var vertex in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(mesh.Vertices)) vertex.Occlusion = haze;
        return mesh;
    }

    static Texture Repeating(string path)
    {
        var texture = Resources.LoadRequired<Texture>(path)!;
        texture.Repeats = true;
        return texture;
    }

    static Material PlantMaterial(BiomeLook look, SceneryMaterial kind)
    {
        var material = new Material(Shader.Find("Velmora/Plants")!) { Name = look.Asset + kind };
        if (kind == SceneryMaterial.Leafy) return AddLeafTexture(material);
        material.SetKeyword("NEEDLES", look.HasNeedles);
        return material;
    }

    // Monuments have leaves in biomes with leafy trees.
    static Material MonumentMaterial(BiomeLook look, string name)
    {
        var material = new Material(Resources.LoadRequired<Material>(look.MaterialPathOf("Far"))!) { Name = look.Asset + name };
        return look.Props.Any(prop => prop.Material == SceneryMaterial.Leafy) ? AddLeafTexture(material) : material;
    }

    static Material AddLeafTexture(Material material)
    {
        material.SetKeyword("LEAFY", true);
        material.Texture = Repeating("Pictures/Ride/Leaves");
        return material;
    }

    static Material GroundMaterial(BiomeLook look)
    {
        var material = new Material(Shader.Find("Velmora/Ground")!) { Name = look.Asset + "Ground" };
        material.Texture = Repeating("Pictures/Ride/" + look.GroundTexture);
        material.TextureScale = new(GroundTiles, GroundTiles);
        material.Set("_Low", ToColor(Hex(look.LowColor)));
        material.Set("_High", ToColor(Hex(look.HighColor)));
        material.Set("_Cliff", ToColor(Hex(look.CliffColor)));
        material.Set("_Earth", ToColor(Hex(look.Road.Dark) * 0.85f));
        material.Set("_Strata", look.StrataStrength);
        material.Set("_Dapple", look.DappleStrength);
        material.Set("_Fields", look.FlowerFieldStrength);
        material.Set("_Bloom", ToColor(Hex(look.Blooms.color), look.Blooms.density));
        material.Set("_Bloom2", ToColor(Hex(look.Blooms.otherColor)));
        return material;
    }

    static Material RoadMaterial(BiomeLook look)
    {
        var material = new Material(Shader.Find("Velmora/Road")!) { Name = look.Asset + "Road" };
        material.Texture = Repeating($"Pictures/Ride/{look.Asset}Road");
        material.TextureScale = new(1, RoadTiles);
        material.Set("_Brown", IsBrown(look) ? 1 : 0);
        material.Set("_TuftFrequency", look.Road.HasGrass ? 90 : 0);  // tufts along the rim of a bank; snow and sand end softly
        return material;
    }

    // Earth or sand, not snow.
    static bool IsBrown(BiomeLook look) => Hex(look.Road.Dark) is { X: var red, Z: var blue } && red > blue;

    static Node PropTemplate(BiomeLook look, SceneryProp prop, string meshPath)
    {
        var root = new Node(prop.Name);
        PropAssetManager manager = prop.Placement switch
        {
            SceneryProp.PlacementKind.AlongTheEdge => root.Add<WallPropAssetManager>(),
            SceneryProp.PlacementKind.InRows => root.Add<MultiPropAssetManager>(),
            SceneryProp.PlacementKind.Hanging => root.Add<HangingPropAssetManager>(),
            _ => root.Add<PropAssetManager>(),
        };
        if (manager is HangingPropAssetManager hanging) hanging.m_VerticalOffset = prop.HangHeight;
        if (manager is MultiPropAssetManager rows) rows.m_SideDensity = 2;
        if (prop.Placement == SceneryProp.PlacementKind.AlongTheEdge) manager.m_HorizontalOffsetRange = manager.m_DepthOffsetRange = 0;
        manager.m_ShadowRadius = prop.ShadowRadius / prop.Size;
        manager.m_Spacing = prop.Spacing;
        manager.m_SteepnessThreshold = prop.MaxSlope;
        if (prop.Lod != null) manager.m_LodMesh = Resources.LoadRequired<Mesh>(meshPath + "Far");
        var renderer = new Node("Look", root) { LocalScale = new(prop.Size) }.Add<MeshRenderer>();
        renderer.Mesh = Resources.LoadRequired<Mesh>(meshPath);
        renderer.SharedMaterial = Resources.LoadRequired<Material>(look.MaterialPathOf(prop.Material.ToString()));
        return root;
    }

    // The same prop for the edge of the road, where cells are as wide as a lane.
    static Node EdgePropTemplate(BiomeLook look, SceneryProp prop, string meshPath)
    {
        var root = PropTemplate(look, prop, meshPath);
        var manager = root.Get<PropAssetManager>()!;
        manager.m_IsPathProp = true;
        manager.m_HorizontalOffsetRange = 0.4f;
        return root;
    }

    static Node BiomeTemplate(BiomeLook look)
    {
        var root = new Node(look.Asset);
        var biome = root.Add<Biome>();
        biome.m_BiomeId = look.Id.Value;
        biome.m_TerrainMat = Resources.LoadRequired<Material>(look.MaterialPathOf("Ground"));
        // lighter than the road that it rises from
        Vector3 low = Mix(Hex(look.DustColors.minColor), Vector3.One, 0.4f), high = Mix(Hex(look.DustColors.maxColor), Vector3.One, 0.4f);
        biome.m_PathDustColorMin = new((0, ToColor(low, 0.7f)), (1, ToColor(low, 0.5f)));
        biome.m_PathDustColorMax = new((0, ToColor(high, 0.9f)), (1, ToColor(high, 0.6f)));

        var bed = new Node("Bed", root);
        bed.Add<MeshRenderer>().SharedMaterial = Resources.LoadRequired<Material>(look.MaterialPathOf("Road"));
        if (look.SlopeHeight > 0)
        {
            var slopes = bed.Add<ExtendedTerrainSculptor>();
            slopes.m_ForcedElevation = look.SlopeHeight;
            slopes.m_UseRange = true;
            slopes.m_OffsetRangeFromPath = new(4, 17);
        }
        else bed.Add<TerrainSculptor>();
        var road = bed.Add<PathMeshGenerator>();
        road.m_MeshName = "Road";
        road.m_VertexRepositioningRatio = 0.25f;
        road.m_DropOffColor = IsBrown(look) ? new(106, 82, 72) : new(70, 81, 108);
        road.m_TintsRaisedLanes = true;
        road.m_RaisedColor = new(143, 142, 137);

        look.BuildScenery(new(look, root, biome));

        var horizon = AddDistantObject(look, "Horizon", "Far", root, 1);
        horizon.Add<FollowsRide>();
        horizon.Add<MonumentFogController>();
        if (look.HasAurora) Aurora.AddTo(horizon);
        if (look.ShaftColor > 0) LightShafts.AddTo(root, look.ShaftColor);
        biome.m_MonumentAnchor = new("Wonder", root);
        var wonder = AddDistantObject(look, "Wonder", "Wonder", biome.m_MonumentAnchor, look.Wonder.size);
        wonder.LocalPosition = new(-70, -2, 262);
        if (look.Wonder.make == Buildings.Mill) AddSails(wonder);
        wonder.Add<MonumentFogController>();
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var monument = AddDistantObject(look, $"Monument{i}", "Beside", root, look.Monuments[i].size, withParent: true);
            if (look.Monuments[i].make == Buildings.Mill) AddSails(monument.Children[0]);
            monument.Add<MonumentFogController>();
            monument.Active = false;
            (i % 2 == 0 ? biome.m_LeftMonuments : biome.m_RightMonuments).m_Monuments.Add(monument);
        }
        if (look.SlopeHeight > 0) biome.m_LeftMonuments.m_RoadDistance = biome.m_RightMonuments.m_RoadDistance = 58;
        return root;
    }

    static void AddSails(Node mill)
    {
        var node = new Node("Sails", mill) { LocalPosition = Buildings.Hub };
        var renderer = node.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (Resources.LoadRequired<Mesh>("Shapes/Ride/Sails"), mill.Get<MeshRenderer>()!.SharedMaterial);
        node.Add<ApplyConstantRotation>().m_Speed = 24;
    }

    // A large, distant object. withParent: adds a parent node, whose own scale stays free for animation.
    static Node AddDistantObject(BiomeLook look, string name, string material, Node parent, float size, bool withParent = false)
    {
        var outer = new Node(name, parent);
        var inner = withParent ? new Node("Look", outer) : outer;
        inner.LocalScale = new(size);
        var renderer = inner.Add<MeshRenderer>();
        renderer.Mesh = Resources.LoadRequired<Mesh>($"Shapes/Ride/{look.Asset}/{name}");
        renderer.SharedMaterial = Resources.LoadRequired<Material>(look.MaterialPathOf(material));
        return outer;
    }
}
