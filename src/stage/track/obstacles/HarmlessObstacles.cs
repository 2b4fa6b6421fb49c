/*
 * Builds obstacle meshes from code, a new MeshBuilder per call. Soft masses are ellipsoids merged
 * by an SdfModel, built and then tinted vertex by vertex from normal, height or occlusion; crisp
 * things are put together from lofts, leaves, domes and lathes. Variation comes from Hash of loop
 * indices, so changing an index or a loop count reshapes the mesh. Gloss and Glow belong to the
 * builder and are set before the parts they are meant for, which makes the order of calls matter.
 */
using static Velmora.Stage.MeshDetails;

namespace Velmora.Stage;

/// <summary>Meshes of harmless obstacles. Piles and flocks burst with joy when the horse runs into them, bushes slow it. Lanterns announce a gap, clouds soften
/// the fall.</summary>
static class HarmlessObstacles
{
    /// <summary>Slows the horse: low plants of the biome, or snow in the tundra, as long as one row of the track.</summary>
    public static MeshBuilder Bush(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        if (colors == TrackColors.Tundra)
        {
            var model = new SdfModel { Blend = 0.18f, Gloss = 0, Color = Vector3.One };
            // The centres run from z -1.2 to 1.2 in steps of 0.48, about half of an ellipsoid's
            // length of 0.92, so the snow closes into one bank.
            for (int i = 0; i < 6; i++) model.Ellipsoid(V((Hash(i) - 0.5f) * 1.1f, 0.01f, -1.2f + i * 0.48f), V(0.66f, 0.26f + 0.08f * Hash(i + 4), 0.46f));
            return model.Build(0.27f, 0.8f, 0.2f)
                .ForEach((ref Vertex vertex) => vertex.Color = Mix(Hex(0xB4C6F6), Hex(0xFFFFFF), SmoothStep(-0.1f, 0.9f, vertex.Normal.Y)));
        }
        for (int i = 0; i < 8; i++)
        {
            // The first factor is -1 for even i and 1 for odd, so plants alternate left and right
            // while z runs from -1.3 to 1.29. The gap of 0.28 keeps their roots off the middle
            // line.
            float x = (i % 2 * 2 - 1) * (0.28f + 0.42f * Hash(i)), z = -1.3f + i * 0.37f, size = 0.42f + 0.16f * Hash(i + 9);
            if (colors == TrackColors.Desert) mesh.Merge(Plants.Grass(i * 5, 0xB88A3E, 0xFFE08A, 0.50f, 9, 0.05f), MatrixAt(x, 0, z, 1, i));
            else mesh.Merge(Plants.Fern(i + 3, colors.DarkLeaf, colors.LightLeaf, colors == TrackColors.Jungle ? size * 1.15f : size, 6, 0.22f),
                MatrixAt(x, 0, z, 1, i));
        }
        // Even i takes the biome's petal colour, odd i cream: three of one and two of the other.
        for (int i = 0; i < 5; i++) mesh.Blossom(V((Hash(i * 3) - 0.5f) * 1.5f, 0.30f, -1.2f + i * 0.55f), 0.12f,
            i % 2 == 0 ? colors.Petal : 0xFFF6EE, colors.BlossomCenter);
        // Comes last, so that the merged plants and the blossoms are there when the normals are
        // bent.
        return mesh.BendNormalsUp(0.5f);
    }

    public static MeshBuilder LeafPile(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.16f, Gloss = 0, Color = Hex(0xF09A3A) };
        model.Ellipsoid(V(0, -0.10f, 0), V(1.0f, 0.52f, 0.58f)).Ellipsoid(V(-0.25f, 0.18f, 0), V(0.46f, 0.30f, 0.34f))
            .Ellipsoid(V(0.35f, 0.12f, 0.05f), V(0.40f, 0.24f, 0.3f));
        var mesh = model.Build(0.24f, 0.8f, 0.2f);
        // Replaces the model's single orange by height: dark at 0 and below, bright from 0.5 up.
        // It has to precede the leaves, which bring their own colours.
        mesh.ForEach((ref Vertex vertex) => vertex.Color = Mix(Hex(0xB8501A), Hex(0xFF9A2C), SmoothStep(0, 0.5f, vertex.Position.Y)));
        var roots = new List<Vertex>();
        // none behind
        foreach (var vertex in mesh.Vertices.Where(vertex => vertex.Position.Y > 0.10f && vertex.Normal.Z < 0.6f).OrderByDescending(vertex => vertex.Position.Y))
            if (roots.TrueForAll(other => Vector3.Distance(other.Position, vertex.Position) > 0.125f)) roots.Add(vertex);
        for (int i = 0; i < roots.Count; i++)             // their tips point down, so that they overlap without intersecting
        {
            var (at, up) = (roots[i].Position, roots[i].Normal);
            // Hash has to stay below 1 for the index to fit: 0.5 gives 2.5, cut to 2, the third
            // colour.
            var color = Hex(new[] { 0xFF7A1C, 0xFFA02C, 0xFF8A2C, 0xFFC83C, 0xE8602A }[(int)(Hash(i * 7) * 5)]);
            var along = V(at.X + 0.5f * Hash(i) - 0.25f, -0.2f, at.Z * 1.7f + 0.4f * Hash(i + 50) - 0.3f);
            // Takes away the part of the direction that points along the normal, so the leaf
            // follows the surface instead of piercing it.
            along = Vector3.Normalize(along - up * Vector3.Dot(along, up));
            // The leaf starts behind its root, 0.01 above the surface, and rises to 0.08, which
            // lets its tip lie over the start of the next one down. Its width factor goes from
            // about 0.04 through 0.115 to 0.01 at the tip.
            mesh.Leaf([at - along * 0.10f + up * 0.01f, at + along * 0.06f + up * 0.07f, at + along * 0.24f + up * 0.08f],
                Vector3.Cross(up, along), t => 0.115f * MathF.Sin(MathF.PI * (0.12f + 0.85f * t)), t => color * (0.80f + 0.3f * t), 4, 0.12f, 0, 0.2f);
        }
        return mesh;
    }

    public static MeshBuilder SnowPile(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.03f, Gloss = 0.1f, Color = Vector3.One };
        // Three balls below and two above the gaps between them. Neighbours in the lower row
        // overlap slightly, 0.65 apart with radii adding up to 0.70, and the small Blend keeps
        // them recognisable as balls.
        foreach (var (x, y, z, r) in ((float, float, float, float)[])[(-0.64f, 0.18f, 0, 0.34f), (0, 0.20f, -0.12f, 0.36f), (0.64f, 0.18f, 0, 0.34f),
            (-0.31f, 0.60f, 0.04f, 0.30f), (0.32f, 0.58f, 0.04f, 0.29f)])
            model.Ellipsoid(V(x, y, z), new(r));
        // Occlusion 0 leaves a top at 40 percent of the way to white, so the creases between the
        // balls stay blue.
        return model.Build(0.13f, 0.9f, 0.15f)        // blue below, to stand out against the snow
            .ForEach((ref Vertex vertex) =>
                vertex.Color = Mix(Hex(0x7E9CFA), Vector3.One, SmoothStep(-0.5f, 0.55f, vertex.Normal.Y) * (0.4f + 0.6f * vertex.Occlusion)));
    }

    public static MeshBuilder Tumbleweed(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int i = 0; i < 15; i++)
        {
            var axis = Vector3.Normalize(V(Hash(i) - 0.5f, Hash(i + 20) - 0.5f, Hash(i + 40) - 0.5f));
            // u and w are unit vectors at right angles to the axis and to each other, so they span
            // the plane of one hoop.
            var u = Vector3.Normalize(Vector3.Cross(axis, V(0.3f, 1, 0.2f)));
            var w = Vector3.Cross(axis, u);
            float r = 0.60f + 0.09f * Hash(i + 3);
            var path = new Vector3[7];
            for (int k = 0; k < 7; k++)
            {
                // Six steps of 0.85 make 5.1 radians, about 292 degrees, so the hoop stays open.
                // The radius shrinks to 82 percent on the way, which curls the loose end inward.
                var (sin, cos) = MathF.SinCos(k * 0.85f);
                path[k] = V(0, 0.67f, 0) + (u * cos + w * sin) * r * (1 - 0.03f * k);
            }
            var color = Mix(Hex(0xB8803E), Hex(0xFFDC94), Hash(i + 7));
            mesh.Loft(path, t => 0.036f * (1.2f - t), t => color * (0.8f + 0.3f * t), 9, 3, rootOcclusion: 1);
        }
        // About 0.69 from the ball's centre on the rider's side, level with the outermost twigs,
        // so they do not bury it.
        return mesh.Blossom(V(0.15f, 0.92f, -0.62f), 0.19f, colors.Petal, colors.BlossomCenter, 6);
    }

    /// <summary>One butterfly. Its wings extend along x, so that a beat only changes the width.</summary>
    public static MeshBuilder Butterfly(int color, int edgeColor)
    {
        var mesh = new MeshBuilder { Gloss = 0.1f, Glow = 0.35f };
        Vector3 wing = Hex(color), rim = Hex(edgeColor);
        mesh.Loft([V(0, -0.10f, 0), V(0, 0, -0.01f), V(0, 0.12f, 0)], t => 0.022f * (1.2f - t * 0.5f), _ => Hex(0x4A2A4A), 3, 5);
        foreach (int side in (int[])[-1, 1])
        {
            // The sine starts at 0.5 and ends at 2.6, short of pi, so the wing stays broad at both
            // ends instead of running to a point.
            mesh.Leaf([V(0, 0.02f, 0), V(side * 0.15f, 0.15f, -0.05f), V(side * 0.27f, 0.19f, -0.04f)],
                V(0.2f * side, 1, 0), t => 0.11f * MathF.Sin(0.5f + t * 2.1f), t => Mix(wing, rim, SmoothStep(0.5f, 1, t)), 3, 0.05f);
            mesh.Leaf([V(0, -0.01f, 0), V(side * 0.11f, -0.09f, -0.04f), V(side * 0.17f, -0.16f, -0.03f)],
                V(1, 0.4f * side, 0), t => 0.075f * MathF.Sin(0.5f + t * 2.2f), t => Mix(wing * 0.92f, rim, SmoothStep(0.4f, 1, t)), 3, 0.05f);
        }
        return mesh;
    }

    public static MeshBuilder Macaw(int body, int wing)
    {
        Vector3 bodyColor = Hex(body), wingColor = Hex(wing), gold = Hex(0xFFD23C);
        var mesh = new MeshBuilder { Gloss = 0.12f, Glow = 0.12f };
        // The beak end is at negative z, the tail at positive. The added 0.012 keeps the tail from
        // thinning out to nothing.
        mesh.Loft([V(0, 0.12f, -0.22f), V(0, 0.08f, -0.05f), V(0, 0, 0.16f), V(0, -0.06f, 0.52f)],
            t => 0.10f * MathF.Sin(0.7f + t * 2.3f) + 0.012f, t => Mix(bodyColor, t > 0.7f ? wingColor : bodyColor * 0.9f, SmoothStep(0.6f, 0.9f, t)), 7, 8);
        mesh.Loft([V(0, 0.13f, -0.26f), V(0, 0.12f, -0.33f), V(0, 0.06f, -0.35f)], t => 0.045f * (1.1f - t), _ => Hex(0x4A3A48), 3, 5);
        foreach (int side in (int[])[-1, 1])
        {
            // The sign of side turns the first axis round, so that the cross product of both axes
            // points away from the head on either side.
            mesh.Dome(V(side * 0.062f, 0.15f, -0.24f), V(0, 0, -side * 0.035f),
                V(0, 0.035f, 0), 0.015f, [(0.5f, Hex(0x3A2048), Hex(0x3A2048)), (1, Vector3.One, Vector3.One)], 8);
            // Three feathers per wing, each further back and 0.10 shorter: they reach 0.60, 0.50
            // and 0.40. The colour formula switches at 0.45, where both halves are pure gold, so
            // no seam shows.
            for (int k = 0; k < 3; k++)
                mesh.Leaf([V(side * 0.05f, 0.08f, -0.08f + k * 0.07f), V(side * (0.32f - k * 0.04f), 0.14f, -0.06f + k * 0.10f),
                    V(side * (0.60f - k * 0.10f), 0.08f, 0.02f + k * 0.13f)], Vector3.UnitZ,
                    t => 0.085f * MathF.Sin(0.6f + t * 2.1f),
                    t => t < 0.45f ? Mix(bodyColor, gold, SmoothStep(0.2f, 0.42f, t)) : Mix(gold, wingColor, SmoothStep(0.5f, 0.7f, t)), 4, 0.1f);
        }
        return mesh;
    }

    /// <summary>A bubble with a bright highlight.</summary>
    public static MeshBuilder Bubble(int color)
    {
        Vector3 c = Hex(color), light = Vector3.One;
        var mesh = new MeshBuilder { Gloss = 1, Glow = 0.4f };
        // Radius and height follow a half circle of radius 0.5 in steps of 30 degrees, for example
        // 0.25 and 0.067 at the first. Starting at y -0.5 puts the centre at the origin.
        mesh.Lathe(V(0, -0.5f, 0), [(0, 0, c * 0.8f), (0.25f, 0.067f, c * 0.85f), (0.433f, 0.25f, c), (0.5f, 0.5f, Mix(c, light, 0.2f)),
            (0.433f, 0.75f, Mix(c, light, 0.4f)), (0.25f, 0.933f, Mix(c, light, 0.6f)), (0, 1, light)], 18);
        mesh.Glow = 1;
        // The highlight's centre is about 0.51 from the origin, just outside the bubble, so the
        // surface does not swallow it.
        return mesh.Dome(V(-0.17f, 0.19f, -0.44f), V(0.10f, 0.03f, 0), V(-0.02f, 0.13f, 0.04f), 0.01f, [(1, light, light)], 8);
    }

    /// <summary>A bed of clouds deep in a gap, for a soft fall.</summary>
    public static MeshBuilder Cloud()
    {
        var model = new SdfModel { Blend = 0.3f, Gloss = 0, Color = Vector3.One };
        // x advances by 0.35 while z cycles through -0.85, 0 and 0.85. With radii of 0.62 and
        // more, the puffs merge into one bed.
        for (int i = 0; i < 7; i++)
            model.Ellipsoid(V(-1.05f + i * 0.35f, 0.1f + 0.16f * Hash(i), (i % 3 - 1) * 0.85f), V(0.62f + 0.2f * Hash(i + 3), 0.40f + 0.12f * Hash(i), 0.85f));
        return model.Build(0.32f, 0.8f, 0.3f).ForEach((ref Vertex vertex) =>
        {
            vertex.Color = Mix(Hex(0xA088E0), Hex(0xFFE4F2), SmoothStep(-0.3f, 0.95f, vertex.Normal.Y) * (0.6f + 0.4f * vertex.Occlusion));
            vertex.Glow = 0.12f;
        });
    }

    /// <summary>A lantern beside the road, on a post that bends over it, to announce a jump.</summary>
    public static MeshBuilder WarningLantern(int side)
    {
        var mesh = new MeshBuilder { Gloss = 0.1f };
        // Side is a factor of -1 or 1 that mirrors the post; the values below scale x, so the bend
        // leans toward the road on both sides.
        float x = side * 1.02f;
        mesh.Loft([V(x, -0.2f, 0), V(x * 1.04f, 0.8f, 0), V(x * 0.98f, 1.5f, 0), V(x * 0.62f, 1.72f, 0)],
            t => 0.085f * (1.1f - 0.45f * t), t => Hex(0x8A5A3C) * (0.8f + 0.4f * t), 8, 6);
        // Shares its x with the post's tip. The roof ends at 1.69, just under the tip at 1.72, so
        // the lantern appears to hang there; move both together.
        var at = V(x * 0.62f, 1.35f, 0);
        Vector3 gold = Hex(0xFFCF69), frame = Hex(0xB8702E);
        mesh.Lathe(at - V(0, 0.22f, 0), [(0.08f, -0.02f, frame), (0.17f, 0.02f, frame), (0.17f, 0.05f, gold)], 8);
        mesh.Lathe(at + V(0, 0.12f, 0), [(0.20f, 0, frame), (0.19f, 0.04f, gold), (0.07f, 0.14f, frame), (0.02f, 0.22f, gold)], 8);
        mesh.Glow = 1;
        // Fills the space between base and roof: it starts where the base ends, 0.17 below the
        // centre, and ends 0.01 inside the roof.
        mesh.Lathe(at - V(0, 0.17f, 0),
            [(0.12f, 0, Hex(0xFFB03C)), (0.16f, 0.10f, Hex(0xFFE88A)), (0.15f, 0.22f, Hex(0xFFF6C0)), (0.1f, 0.30f, Hex(0xFFC85A))], 8);
        // an arrow of light that points up
        for (int k = 0; k < 2; k++)
        {
            // The post is at most 0.0935 thick in radius, so z -0.10 just keeps the arrow in front
            // of it. A thicker post needs a larger offset.
            float y = 0.46f + k * 0.26f, z = -0.10f;
            int a = mesh.AddVertex(V(x, y + 0.26f, z), -Vector3.UnitZ, Hex(0xFFF6C8)),
                b = mesh.AddVertex(V(x - 0.24f, y + 0.02f, z), -Vector3.UnitZ, Hex(0xFFC04A)),
                c = mesh.AddVertex(V(x - 0.24f, y - 0.13f, z), -Vector3.UnitZ, Hex(0xFFA83C));
            int d = mesh.AddVertex(V(x, y + 0.11f, z), -Vector3.UnitZ, Hex(0xFFE08A)),
                e = mesh.AddVertex(V(x + 0.24f, y - 0.13f, z), -Vector3.UnitZ, Hex(0xFFA83C)),
                f = mesh.AddVertex(V(x + 0.24f, y + 0.02f, z), -Vector3.UnitZ, Hex(0xFFC04A));
            // Both halves of the chevron share the edge from tip a to notch d and run the same way
            // round, so they face the same side. Keep the corner order.
            mesh.AddQuad(a, b, c, d);
            mesh.AddQuad(a, d, e, f);
        }
        mesh.Glow = 0;
        return mesh;
    }
}
