namespace Velmora.Stage;

/// <summary>Structures: fences, a toadstool with a door, a mill, a gate of ice, an old temple.</summary>
static class Buildings
{
    /// <summary>One length of fence along x, as long as a row of the ground.</summary>
    public static MeshBuilder Fence(int color)
    {
        var c = Hex(color);
        return new MeshBuilder { Gloss = 0 }.Box(V(0.1f, 0.5f, 0), V(0.09f, 0.62f, 0.09f), c).Box(V(0.1f, 1.14f, 0), V(0.12f, 0.05f, 0.12f), c * 0.92f)
            .Box(V(2, 0.86f, 0), V(2, 0.075f, 0.035f), c * 0.96f)
            .Box(V(2, 0.46f, 0), V(2, 0.075f, 0.035f), c * 0.92f).BendNormalsUp(0.7f);
    }

    /// <summary>Where a fence begins: a stout post with a bowl of flowers.</summary>
    public static MeshBuilder FencePost(int color, float offset)
    {
        var c = Hex(color);
        return new MeshBuilder { Gloss = 0 }.Box(V(offset, 0.7f, 0), V(0.17f, 0.85f, 0.17f), c).Box(V(offset, 1.6f, 0), V(0.24f, 0.08f, 0.24f), c * 0.9f)
            .Merge(Plants.Flowers(2, 0xFF4F6A, 0xFFE27A, 7, 0.3f, 0.22f, 0.03f), Matrix4x4.CreateTranslation(offset, 1.6f, 0));
    }

    public static MeshBuilder ToadstoolHouse()
    {
        Vector3 wall = Hex(0xFFEBCB), red = Hex(0xE9524F), wood = Hex(0x9A6238);
        var mesh = new MeshBuilder { Gloss = 0 };
        mesh.Lathe(V(0, -0.4f, 0), [(1.25f, 0, wall * 0.8f), (1.08f, 0.9f, wall), (0.95f, 1.8f, wall), (1, 2.7f, wall * 0.85f)], 14);
        mesh.Lathe(V(0, 1.9f, 0), [(0.9f, 0.25f, wall * 0.6f), (2, -0.10f, wall * 0.8f),
            (2.2f, 0.02f, red * 0.75f), (2.1f, 0.45f, red), (1.6f, 1.15f, red), (0.8f, 1.65f, red * 1.05f), (0, 1.8f, red * 1.08f)], 18);
        foreach (var (angle, h, r) in ((float, float, float)[])[(3.3f, 0.55f, 0.34f),
            (2.5f, 0.95f, 0.26f), (3.9f, 1.05f, 0.30f), (3.1f, 1.35f, 0.22f), (4.7f, 0.6f, 0.3f), (1.8f, 0.5f, 0.32f)])
        {
            float reach = 2.16f * MathF.Sqrt(MathF.Max(0, 1 - h * h / 3.3f));
            var (sin, cos) = MathF.SinCos(angle);
            var facing = Vector3.Normalize(V(sin, h * 0.75f, cos));
            var up = Vector3.Normalize(Vector3.UnitY - facing * facing.Y);
            mesh.Dome(V(sin * reach, 1.9f + h, cos * reach), Vector3.Cross(facing, up) * r, up * r, 0.06f, [(1, Hex(0xFFF6E6), Hex(0xFFE9D0))], 10);
        }
        mesh.Dome(V(0, 0.62f, -1.04f), V(0.46f, 0, 0), V(0, 0.80f, 0), 0.14f, [(0.80f, wood * 1.15f, wood * 0.8f), (1, wood * 0.55f, wood * 0.55f)], 16);
        mesh.Glow = 1;
        foreach (int side in (int[])[-1, 1])
            mesh.Dome(V(side * 0.70f, 1.35f, -0.72f), Vector3.Normalize(V(1, 0, side)) * 0.21f,
                V(0, 0.24f, 0), 0.06f, [(0.78f, Hex(0xFFE58A), Hex(0xFFC24A)), (1, wood * 0.6f, wood * 0.6f)], 10);
        mesh.Glow = 0;
        return mesh.Lathe(V(0.9f, 2.9f, 0.2f),
            [(0.2f, 0, wood * 0.8f), (0.2f, 0.9f, wood), (0.28f, 0.95f, wood * 0.7f), (0.24f, 1.1f, wood * 0.7f), (0, 1.1f, wood * 0.3f)], 8);
    }

    /// <summary>The point around which the sails of a mill turn.</summary>
    public static readonly Vector3 Hub = V(0, 5.7f, -2.05f);

    /// <summary>A windmill of the flower fields, without its sails.</summary>
    public static MeshBuilder Mill()
    {
        Vector3 wall = Hex(0xFFF2DC), roof = Hex(0xE0607A), wood = Hex(0x9A6A48);
        var mesh = new MeshBuilder { Gloss = 0 };
        mesh.Lathe(V(0, -0.6f, 0),
            [(2.3f, 0, wall * 0.75f), (1.9f, 2.4f, wall), (1.5f, 6.2f, wall), (1.75f, 6.3f, roof * 0.7f), (1.5f, 6.9f, roof), (0, 8.6f, roof * 1.1f)], 12);
        mesh.Dome(V(0, 0.9f, -2.05f), V(0.6f, 0, 0), V(0, 1.1f, 0), 0.15f, [(0.82f, wood * 1.1f, wood * 0.8f), (1, wood * 0.55f, wood * 0.55f)], 12);
        mesh.Glow = 1;
        mesh.Dome(V(0, 4.0f, -1.62f), V(0.34f, 0, 0), V(0, 0.4f, 0), 0.1f, [(0.78f, Hex(0xFFE58A), Hex(0xFFC24A)), (1, wood * 0.6f, wood * 0.6f)], 10);
        mesh.Glow = 0;
        return mesh;
    }

    public static MeshBuilder Sails()
    {
        Vector3 wood = Hex(0x9A6A48), sail = Hex(0xFFF8EE);
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int i = 0; i < 4; i++)
        {
            float angle = i * MathF.PI / 2 + 0.5f;
            var along = V(MathF.Sin(angle), MathF.Cos(angle), 0);
            var across = V(along.Y, -along.X, 0);
            mesh.Box(along * 2.2f, V(0.07f, 2.2f, 0.07f), wood, Euler(0, 0, -angle));
            mesh.Leaf([along * 0.8f + across * 0.45f, along * 2.4f + across * 0.5f, along * 4.2f + across * 0.45f],
                across, _ => 0.42f, t => Mix(sail * 0.92f, sail, t), 2, 0.05f);
        }
        return mesh;
    }

    /// <summary>A gate of old ice, with a core of light.</summary>
    public static MeshBuilder IceGate()
    {
        var mesh = new MeshBuilder { Gloss = 0, Glow = 0.25f };
        Vector3 deep = Hex(0x4A7AE0), pale = Hex(0xD8F6FF);
        foreach (int side in (int[])[-1, 1])
        {
            mesh.Loft([V(side * 4.6f, -1, 0), V(side * 4.9f, 4, 0.2f), V(side * 3.4f, 8, 0), V(0, 10.2f, 0)],
                t => 1.5f * (1 - t * 0.55f), t => Mix(deep, pale, t), 6, 5);
            for (int i = 0; i < 4; i++)
            {
                var at = V(side * (5.4f + i * 0.5f), -0.5f, -0.6f + i * 0.7f);
                mesh.Loft([at, at + V(side * 0.6f, 2.4f + i * 0.7f, 0), at + V(side * 1.2f, 4.4f + i * 0.9f, 0)],
                    t => 0.7f * (1.02f - t), t => Mix(deep, pale, t * 0.9f), 2, 5);
            }
        }
        mesh.Glow = 1;
        return mesh.Dome(V(0, 9.6f, -1.1f), V(0.7f, 0, 0), V(0, 0.9f, 0), 0.3f, [(0.5f, Vector3.One, Hex(0xE0FFFF)), (1, Hex(0x9AF0FF), Hex(0x6AB8FF))], 8);
    }

    /// <summary>Steps, pillars and a roof, long overgrown.</summary>
    public static MeshBuilder Temple()
    {
        Vector3 stone = Hex(0xB8C4A4), moss = Hex(0x6FAE4A);
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int i = 0; i < 4; i++) mesh.Box(V(0, i * 0.9f - 0.4f, 0), V(6 - i * 1.1f, 0.5f, 4.6f - i * 0.9f), Mix(stone * 0.8f, moss, 0.12f * i));
        foreach (int side in (int[])[-1, 1])
            foreach (int row in (int[])[-1, 1])
                mesh.Lathe(V(side * 1.9f, 2.7f, row * 1.1f),
                    [(0.42f, 0, stone * 0.8f), (0.34f, 0.4f, stone), (0.34f, 2.3f, stone), (0.48f, 2.6f, stone * 0.9f)], 7);
        mesh.Box(V(0, 5.6f, 0), V(2.8f, 0.34f, 2.0f), stone * 0.95f).Box(V(0, 6.2f, 0), V(2.0f, 0.34f, 1.4f), Mix(stone, moss, 0.5f))
            .Box(V(0, 6.8f, 0), V(1.1f, 0.34f, 0.8f), Mix(stone, moss, 0.8f));
        mesh.Glow = 1;
        mesh.Dome(V(0, 4.0f, -1.3f), V(0.5f, 0, 0), V(0, 0.6f, 0), 0.2f, [(0.5f, Hex(0xFFFFE0), Hex(0xFFF2A0)), (1, Hex(0x9AF0C0), Hex(0x5AC8A0))], 10);
        mesh.Glow = 0;
        for (int i = 0; i < 7; i++)
        {
            var at = V(-2.6f + i * 0.86f, 5.5f, -2.0f);
            mesh.Loft([at, at + V(0.1f, -0.8f, -0.15f), at + V(0.05f, -1.4f - Hash(i) * 1.2f, -0.1f)],
                t => 0.07f * (1.1f - t), t => Mix(moss * 0.7f, moss * 1.2f, t), 3, 3);
        }
        return mesh;
    }
}
