namespace Velmora.Stage;

/// <summary>The five biomes as templates, with their things, grounds and roads.</summary>
sealed class BiomeTemplates : StageModule
{
    const float GroundTiles = 400 / 7f, RoadTiles = 400 / 15f;      // the ground is 400 long; a picture covers 7 units of it, one of the road 15

    public override void Register(Catalogue c)
    {
        c.Picture("Pictures/Ride/Grass", GroundPictures.Size, GroundPictures.Size, GroundPictures.Grass);
        c.Picture("Pictures/Ride/Sand", GroundPictures.Size, GroundPictures.Size, GroundPictures.Sand);
        c.Picture("Pictures/Ride/Snow", GroundPictures.Size, GroundPictures.Size, GroundPictures.Snow);
        c.Picture("Pictures/Ride/Litter", GroundPictures.Size, GroundPictures.Size, GroundPictures.Litter);
        c.Picture("Pictures/Ride/Leaves", 256, 256, GroundPictures.Leaves);
        c.Shape("Shapes/Ride/Aurora", Aurora.Curtains);
        c.Shape("Shapes/Ride/Shafts", Shafts.Row);
        c.Shape("Shapes/Ride/Sails", () => InAir(Buildings.Sails(), 0.42f).ToSceneryMesh(isWhole: true));
        foreach (var look in BiomeLook.All) Register(c, look);
    }

    static void Register(Catalogue c, BiomeLook look)
    {
        c.Picture($"Pictures/Ride/{look.Asset}Road", RoadPicture.Wide, RoadPicture.Size, canvas => RoadPicture.Paint(canvas, look));
        c.Asset(look.MaterialOf("Ground"), () => Ground(look));
        c.Asset(look.MaterialOf("Road"), () => Road(look));
        c.Asset(look.MaterialOf("Far"), () => new Material(Shader.Find("VelMora/Scenery/Monuments")!) { Name = look.Asset + "Far" });
        c.Asset(look.MaterialOf("Wonder"), () => Monument(look, "Wonder"));
        c.Asset(look.MaterialOf("Beside"), () =>
        {
            var it = Monument(look, "Beside");
            it.Set("_Beside", 1);
            return it;
        });
        foreach (var cloth in Enum.GetValues<Cloth>()) c.Asset(look.MaterialOf(cloth.ToString()), () => Plants(look, cloth));
        foreach (var thing in look.Things)
        {
            string shape = $"Shapes/Ride/{look.Asset}/{thing.Name}";
            c.Shape(shape, () => thing.Make().ToSceneryMesh(isWhole: true));
            if (thing.Far is { } far) c.Shape(shape + "Far", () => far().ToSceneryMesh(isWhole: true));
            c.Template(look.PathOf(thing.Name), () => Template(look, thing, shape));
            if (thing.Stands == Thing.Kind.Anywhere) c.Template(look.PathOf(thing.Name) + "AtEdge", () => AtEdge(look, thing, shape));
        }
        c.Shape($"Shapes/Ride/{look.Asset}/Horizon", () =>
        {
            var hills = Horizon.Make(look.Horizon).Spare(0.35f).ToSceneryMesh(isWhole: true);
            hills.Gather();                                           // most of them lie behind the rider
            return hills;
        });
        c.Shape($"Shapes/Ride/{look.Asset}/Wonder", () => InAir(look.Wonder.make(), 0.42f).Spare(0.25f / look.Wonder.size).ToSceneryMesh(isWhole: true));
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var (make, size) = look.Monuments[i];
            c.Shape($"Shapes/Ride/{look.Asset}/Monument{i}", () => InAir(make(), 0.4f).Spare(0.06f / size).ToSceneryMesh(isWhole: true));
        }
        c.Template($"Prefabs/Scenes/GameScene/Biomes/{look.Asset}", () => Biome(look));
    }

    // Far things have air before them where near ones have the dark of their corners.
    static Shape InAir(Shape shape, float air)
    {
        foreach (ref var corner in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(shape.Corners)) corner.Open = air;
        return shape;
    }

    static Texture Repeating(string path)
    {
        var picture = Resources.Need<Texture>(path)!;
        picture.Repeats = true;
        return picture;
    }

    static Material Plants(BiomeLook look, Cloth cloth)
    {
        var it = new Material(Shader.Find("Velmora/Plants")!) { Name = look.Asset + cloth };
        if (cloth == Cloth.Leafy) return Leafy(it);
        it.SetKeyword("NEEDLES", look.HasNeedles);
        return it;
    }

    // Where trees bear leaves, giants do too.
    static Material Monument(BiomeLook look, string name)
    {
        var it = new Material(Resources.Need<Material>(look.MaterialOf("Far"))!) { Name = look.Asset + name };
        return look.Things.Any(thing => thing.Cloth == Cloth.Leafy) ? Leafy(it) : it;
    }

    static Material Leafy(Material it)
    {
        it.SetKeyword("LEAFY", true);
        it.Picture = Repeating("Pictures/Ride/Leaves");
        return it;
    }

    static Material Ground(BiomeLook look)
    {
        var it = new Material(Shader.Find("Velmora/Ground")!) { Name = look.Asset + "Ground" };
        it.Picture = Repeating("Pictures/Ride/" + look.Tile);
        it.PictureScale = new(GroundTiles, GroundTiles);
        it.Set("_Low", Ink(Hex(look.Low)));
        it.Set("_High", Ink(Hex(look.High)));
        it.Set("_Cliff", Ink(Hex(look.Cliff)));
        it.Set("_Earth", Ink(Hex(look.Road.Dark) * 0.85f));
        it.Set("_Strata", look.Strata);
        it.Set("_Dapple", look.Dapple);
        it.Set("_Fields", look.Fields);
        it.Set("_Bloom", Ink(Hex(look.Blooms.one), look.Blooms.many));
        it.Set("_OtherBloom", Ink(Hex(look.Blooms.other)));
        return it;
    }

    static Material Road(BiomeLook look)
    {
        var it = new Material(Shader.Find("Velmora/Road")!) { Name = look.Asset + "Road" };
        it.Picture = Repeating($"Pictures/Ride/{look.Asset}Road");
        it.PictureScale = new(1, RoadTiles);
        it.Set("_Brown", IsBrown(look) ? 1 : 0);
        it.Set("_Fringe", look.Road.Grows ? 90 : 0);      // tufts along the rim of a bank; snow and sand end softly
        return it;
    }

    // Earth or sand, not snow.
    static bool IsBrown(BiomeLook look) => Hex(look.Road.Dark) is { X: var red, Z: var blue } && red > blue;

    static Node Template(BiomeLook look, Thing thing, string shape)
    {
        var root = new Node(thing.Name);
        PropAssetManager manager = thing.Stands switch
        {
            Thing.Kind.AlongTheEdge => root.Add<WallPropAssetManager>(),
            Thing.Kind.InRows => root.Add<MultiPropAssetManager>(),
            Thing.Kind.Hanging => root.Add<HangingPropAssetManager>(),
            _ => root.Add<PropAssetManager>(),
        };
        if (manager is HangingPropAssetManager hanging) hanging.m_VerticalOffset = thing.Hangs;
        if (manager is MultiPropAssetManager rows) rows.m_SideDensity = 2;
        if (thing.Stands == Thing.Kind.AlongTheEdge) manager.m_HorizontalOffsetRange = manager.m_DepthOffsetRange = 0;
        manager.m_ShadeRadius = thing.Shade / thing.Size;
        manager.m_Apart = thing.Apart;
        manager.m_SteepnessThreshold = thing.Steep;
        if (thing.Far != null) manager.m_FarMesh = Resources.Need<Mesh>(shape + "Far");
        var form = new Node("Look", root) { LocalScale = new(thing.Size) }.Add<MeshRenderer>();
        form.Mesh = Resources.Need<Mesh>(shape);
        form.SharedMaterial = Resources.Need<Material>(look.MaterialOf(thing.Cloth.ToString()));
        return root;
    }

    // The same thing for the road's edge, where cells are as wide as a lane.
    static Node AtEdge(BiomeLook look, Thing thing, string shape)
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
        biome.m_TerrainMat = Resources.Need<Material>(look.MaterialOf("Ground"));
        // lighter than the road that it rises from
        Vector3 low = Mix(Hex(look.Dust.low), Vector3.One, 0.4f), high = Mix(Hex(look.Dust.high), Vector3.One, 0.4f);
        biome.m_PathDustColorMin = new((0, Ink(low, 0.7f)), (1, Ink(low, 0.5f)));
        biome.m_PathDustColorMax = new((0, Ink(high, 0.9f)), (1, Ink(high, 0.6f)));

        var bed = new Node("Bed", root);
        bed.Add<MeshRenderer>().SharedMaterial = Resources.Need<Material>(look.MaterialOf("Road"));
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

        look.Grow(new(look, root, biome));

        var horizon = Far(look, "Horizon", "Far", root, 1);
        horizon.Add<FollowsRide>();
        if (look.HasAurora) Aurora.Hang(horizon);
        if (look.Shafts > 0) Shafts.Hang(root, look.Shafts);
        biome.m_MonumentAnchor = new("Wonder", root);
        var wonder = Far(look, "Wonder", "Wonder", biome.m_MonumentAnchor, look.Wonder.size);
        wonder.LocalPosition = new(-70, -2, 262);
        if (look.Wonder.make == Buildings.Mill) Sails(wonder);
        wonder.Add<MonumentFogController>();
        for (int i = 0; i < look.Monuments.Length; i++)
        {
            var monument = Far(look, $"Monument{i}", "Beside", root, look.Monuments[i].size, inFrame: true);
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
        (renderer.Mesh, renderer.SharedMaterial) = (Resources.Need<Mesh>("Shapes/Ride/Sails"), mill.Get<MeshRenderer>()!.SharedMaterial);
        it.Add<ApplyConstantRotation>().m_Speed = 24;
    }

    // A large thing far away. In a frame, its own size stays free to grow.
    static Node Far(BiomeLook look, string name, string material, Node parent, float size, bool inFrame = false)
    {
        var frame = new Node(name, parent);
        var it = inFrame ? new Node("Look", frame) : frame;
        it.LocalScale = new(size);
        var renderer = it.Add<MeshRenderer>();
        renderer.Mesh = Resources.Need<Mesh>($"Shapes/Ride/{look.Asset}/{name}");
        renderer.SharedMaterial = Resources.Need<Material>(look.MaterialOf(material));
        return frame;
    }
}
