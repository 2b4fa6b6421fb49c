namespace Velmora.Stage;

/// <summary>Trees. Pivot at the ground; each kind also in a coarse form for those that never come near.</summary>
static class Trees
{
    public static readonly Vector3 Bark = Hex(0x7A5A4E), BarkTop = Hex(0xB08A6A);

    public enum Crown { Round, Tall, Flat }

    /// <summary>A bent trunk with roots, and a crown of melting balls: light above, deep colour below. A plain one is for where no leaves can be painted
    /// on.</summary>
    public static Shape Leafy(int seed, int top, int low, Crown crown = Crown.Round, bool isFar = false, int trunk = 0x9C6E54, bool isPlain = false)
    {
        float R(int i) => Hash(seed * 131 + i) - 0.5f;
        Vector3 high = Hex(top), deep = Hex(low), wood = Hex(trunk);
        float h = 4.3f + R(1) * 1.2f;
        var shape = new Shape { Gloss = 0 };
        Vector3[] stem = [V(0, -0.4f, 0), V(R(2) * 0.5f, h * 0.35f, R(3) * 0.4f),
            V(R(2) * 0.9f + R(4) * 0.4f, h * 0.75f, R(3) * 0.8f), V(R(4) * 1.2f, h + 0.6f, R(5))];
        shape.Loft(stem, u => 0.44f * (1 - u * 0.55f) + 0.30f * MathF.Exp(-u * 9), u => Mix(wood * 0.8f, wood * 1.25f, u), isFar ? 2 : 4, isFar ? 4 : 6);
        if (!isFar)
            for (int i = 0; i < 3; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 2.1f + R(6) * 2);
                var away = V(sin, 0, cos);
                Vector3 Beside(float up, float aside) => Vector3.Lerp(stem[0], stem[1], up) + away * aside;
                shape.Loft([Beside(0.7f, 0.33f), Beside(0.35f, 0.5f), away * 1.15f - V(0, 0.15f, 0)],
                    u => 0.18f * (1.1f - MathF.Abs(2 * u - 1)), _ => wood * 0.72f, 2, 4);      // thin where it leaves the trunk, or it is a plank
            }
        var middle = stem[3] + V(0, 0.4f, 0);
        if (isFar && crown == Crown.Flat)      // too thin for coarse clay
            return shape.Join(new Shape { Gloss = 0 }.Lathe(middle,
                [(0.3f, -0.5f, deep * 0.7f), (2.4f, -0.65f, deep * 0.85f), (3.2f, -0.15f, Mix(deep, high, 0.2f)),
                    (3.0f, 0.6f, Mix(deep, high, 0.65f)), (1.8f, 1.3f, high), (0, 1.6f, high)], 9, 0.08f).Leafy(0.32f));
        var clay = new Clay { Blend = crown == Crown.Tall ? 0.30f : 0.52f, Gloss = 0, Sway = 0.15f, Ink = high,
            Bump = p => 0.09f * MathF.Sin(p.X * 2.7f + seed) * MathF.Sin(p.Y * 3.1f) * MathF.Sin(p.Z * 2.9f) };
        Mass(clay, crown, middle, R);
        float foot = middle.Y - 1.3f, tip = middle.Y + (crown == Crown.Tall ? 3.3f : 1.9f);
        var form = isFar && crown == Crown.Round      // rounder than coarse clay, and for less
            ? new Shape { Gloss = 0 }.Lathe(middle + V(0, 0.1f, 0), [(0.9f, -1.15f, high), (2.35f, -0.75f, high), (2.75f, 0.15f, high),
                (2.15f, 1.35f, high), (1.0f, 2.25f, high), (0, 2.45f, high)], 9, 0.05f).Skyward(0.1f)
            : isFar && crown == Crown.Tall      // its balls are skirts from afar
            ? new Shape { Gloss = 0 }.Lathe(middle, [(1.3f, -1.5f, high), (2.05f, -0.9f, high), (1.5f, 0.25f, high),
                (1.54f, 0.47f, high), (1.05f, 1.4f, high), (1.09f, 1.62f, high), (0.8f, 2.7f, high), (0, 3.6f, high)], 7).Skyward(0.15f)
            : crown == Crown.Round && !isPlain ? clay.Wrap(middle + V(0, 0.45f, 0), 24, 12, 1, 0.40f)
            : crown == Crown.Flat ? clay.Wrap(middle + V(0, 0.2f, 0), 21, 10, 1, 0.40f)
            : clay.Build(isPlain ? 0.42f : 0.58f, 1, 0.40f);
        if (crown == Crown.Tall && !isFar)      // coarse clay ends in a stump: its top is drawn out to a point
            form.Each((ref Corner c) =>
            {
                float up = Smooth(middle.Y + 2.2f, middle.Y + 3.7f, c.Place.Y);
                var stalk = middle + V(R(3) * 0.4f, c.Place.Y - middle.Y + up * 0.8f, R(7) * 0.4f);
                c.Place = Vector3.Lerp(c.Place with { Y = stalk.Y }, stalk, up * 0.95f);
            });
        var leaves = Clumps(form, deep, high, foot, tip, crown == Crown.Flat ? 0.32f : 0.60f);
        if (!isPlain)      // the rider sees their shaded side: blossom would be ash there
            leaves.Skyward(0.40f).Each((ref Corner c) => c.Open = 0.60f + 0.40f * c.Open);
        if (!isFar && !isPlain) leaves.Fluff(60, 0.36f, 1.08f, seed, 0, 0.50f, lowest: -0.15f);
        return shape.Join(leaves);
    }

    static void Mass(Clay clay, Crown crown, Vector3 middle, Func<int, float> R)
    {
        switch (crown)
        {
            case Crown.Round:
                clay.Egg(middle + V(0, 0.5f, 0), V(1.7f, 1.35f, 1.7f));
                for (int i = 0; i < 5; i++)
                {
                    float angle = i * 1.257f + R(7) * 3, reach = 1.74f + R(i + 8) * 0.3f;
                    clay.Egg(middle + V(MathF.Sin(angle) * reach, -0.1f + i % 2 * 0.55f + R(i + 20) * 0.4f, MathF.Cos(angle) * reach),
                        new Vector3(1.10f + R(i + 30) * 0.3f) * V(1, 0.92f, 1));
                }
                for (int i = 0; i < 3; i++) clay.Ball(middle + V(MathF.Sin(i * 2.1f) * 0.95f, 1.65f + R(40 + i) * 0.5f, MathF.Cos(i * 2.1f) * 0.95f), 0.95f);
                break;
            case Crown.Tall:
                for (int i = 0; i < 4; i++) clay.Egg(middle + V(R(i) * 0.4f, -0.6f + i * 1.15f, R(i + 4) * 0.4f), V(1.9f - i * 0.42f, 0.95f, 1.9f - i * 0.42f));
                break;
            default:
                clay.Egg(middle + V(0, 0.45f, 0), V(2.3f, 1.15f, 2.3f));
                for (int i = 0; i < 6; i++)
                {
                    float angle = i * 1.05f + R(9);
                    clay.Egg(middle + V(MathF.Sin(angle) * 1.9f, 0.1f + R(i) * 0.4f, MathF.Cos(angle) * 1.9f), V(1.4f, 0.75f, 1.4f));
                }
                break;
        }
    }

    /// <summary>A giant among the far hills: a wide crown on a bent trunk, and heaps of blossom below it on boughs of their own.</summary>
    public static Shape Old(int seed, int top, int low)
    {
        Vector3 high = Hex(top), deep = Hex(low), wood = Hex(0x8A5A5C);
        var shape = new Shape { Gloss = 0 };
        Vector3[] stem = [V(0, -0.4f, 0), V(0.3f, 1.4f, 0), V(-0.1f, 3.1f, 0.1f), V(0.1f, 4.9f, 0)];
        shape.Loft(stem, u => 0.58f * (1 - u * 0.5f) + 0.40f * MathF.Exp(-u * 9), u => wood * (0.75f + 0.35f * u), 6, 7);
        Heap(V(0.1f, 6.0f, 0), 2.6f, 24, 11, 7, 80);
        for (int i = 0; i < 3; i++)
        {
            float angle = 1.35f + i * 2.1f + 0.5f * Hash(seed + i), reach = 2.4f + 0.4f * Hash(seed + i + 5);
            Vector3 from = Bend(stem, 0.52f + 0.08f * i), at = V(MathF.Sin(angle) * reach, 4.1f + 0.5f * i, -MathF.Cos(angle) * reach);
            shape.Loft([from, Vector3.Lerp(from, at, 0.55f) - V(0, 0.15f, 0), at], u => 0.24f * (1.2f - u), _ => wood * 0.95f, 3, 4);
            Heap(at, 1.2f, 12, 6, 4, 16);
        }
        return shape;

        void Heap(Vector3 at, float size, int sides, int rows, int balls, int tips)
        {
            var clay = new Clay { Blend = 0.35f * size, Gloss = 0, Ink = high };
            clay.Egg(at, V(1, 0.60f, 1) * size);
            for (int i = 0; i < balls; i++)
            {
                float angle = (i + 0.4f * Hash(seed + i)) * MathF.Tau / balls, reach = 0.74f * size;
                clay.Egg(at + V(MathF.Sin(angle) * reach, (i % 2 * 0.34f - 0.16f) * size, MathF.Cos(angle) * reach), V(0.50f, 0.42f, 0.50f) * size);
            }
            clay.Egg(at + V(0.14f, 0.40f, -0.1f) * size, V(0.62f, 0.42f, 0.62f) * size);
            var heap = Clumps(clay.Wrap(at, sides, rows, 1, 0.40f), deep, high * 1.04f, at.Y - 0.5f * size, at.Y + 0.7f * size, 0.5f);
            shape.Join(heap.Each((ref Corner c) => c.Ink *= 0.7f + 0.3f * c.Open).Skyward(0.4f).Fluff(tips, 0.36f, 1.05f, seed, 0, 0.5f, lowest: -0.15f).Dressed());
        }
    }

    // Every clump gets its own light top and deep foot, and painted leaves.
    static Shape Clumps(Shape crown, Vector3 deep, Vector3 high, float foot, float tip, float leaf) => crown.Each((ref Corner c) =>
    {
        float t = 0.52f * Smooth(-0.75f, 0.85f, c.Normal.Y) + 0.48f * Smooth(foot, tip, c.Place.Y);
        c.Ink = Mix(deep * 0.86f, high, t * (0.30f + 0.70f * c.Open)) * (0.95f + 0.10f * Noise(c.Place.X * 1.6f, c.Place.Y * 1.6f, c.Place.Z * 1.6f))
            + V(0.05f, 0.03f, -0.02f) * Smooth(0.55f, 0.95f, t);
        c.Open = 0.35f + 0.65f * c.Open;
        c.Normal = Vector3.Normalize(c.Normal + V(0, 0.25f, 0));
    }).Leafy(leaf);

    /// <summary>Skirts of boughs, laden with snow: every second point hangs lower and reaches farther.</summary>
    public static Shape Fir(int seed, int needle, int snow, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0, Sway = 0.05f };
        Vector3 green = Hex(needle), white = Hex(snow);
        float h = 6.4f + Hash(seed) * 2;
        const int skirts = 5;
        for (int i = 0; i < skirts; i++)
        {
            int sides = isFar ? 6 : 14 - 2 * i;      // the lower ones pass close to the eye
            float f = i / (float)skirts, y = 1.0f + f * (h - 1.3f), r = 1.95f * MathF.Pow(1 - f, 0.85f) + 0.28f,
                rise = h / skirts * 1.5f, turn = Hash(seed + i) * 6;
            var middle = V((Hash(seed + i) - 0.5f) * 0.2f, y, (Hash(seed + i + 9) - 0.5f) * 0.2f);
            (float reach, float up, Vector3 ink, float facing)[] rings = isFar
                ? [(1.04f, -0.28f, green * 1.15f - new Vector3(0.10f), 0.3f), (0.68f, rise * 0.26f, white, 0.8f), (0, rise, white, 0.8f)]
                : [(1, -0.26f, green * 0.9f, 0.2f),      // open below: half of a lid between such points turns its back, the rest hung there in dark splinters
                    (0.93f, -0.06f, green * 1.25f, 0.5f), (0.74f, rise * 0.20f, white, 0.8f), (0, rise, white, 0.8f)];
            int first = shape.Corners.Count;
            foreach (var (reach, up, ink, facing) in rings)
                for (int k = 0; k <= sides; k++)
                {
                    bool isPlain = reach < 0.6f, isLow = k % 2 == 0;
                    float z = r * reach * (isPlain ? 1 : isLow ? 1.08f : 0.86f), dip = isPlain ? 0 : isLow ? -0.13f : 0.10f;
                    var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides + turn);
                    shape.Uv = new(k * 7f / sides, (up - reach) * 0.9f);
                    shape.Add(middle + V(sin * z, up + dip, cos * z), Vector3.Normalize(V(sin, facing, cos)), ink);
                }
            for (int ring = 0; ring < rings.Length - 1; ring++)
                for (int k = 0; k < sides; k++)
                {
                    int a = first + ring * (sides + 1) + k, b = a + sides + 1;
                    if (ring < rings.Length - 2) shape.Quad(a, b, b + 1, a + 1);
                    else shape.Triangle(a, b, a + 1);
                }
        }
        shape.Each((ref Corner c) => c.Leaf = c.Ink == white ? 0 : 1);
        shape.Uv = default;
        return shape.Lathe(V(0, -0.3f, 0), [(0.32f, 0, Bark * 0.7f), (0.24f, 1.7f, Bark)], isFar ? 4 : 6);
    }

    public static Shape Palm(int seed, int frond, int tip, bool isFar = false)
    {
        var shape = new Shape { Gloss = 0 };
        float h = 6 + Hash(seed) * 2.4f, lean = Hash(seed + 1) * 1.6f - 0.8f;
        Vector3 green = Hex(frond), light = Hex(tip);
        Vector3[] stem = [V(0, -0.4f, 0), V(lean * 0.3f, h * 0.4f, 0), V(lean, h * 0.8f, 0.2f), V(lean * 1.5f, h, 0.3f)];
        shape.Loft(stem, u => 0.34f * (1 - u * 0.5f) + 0.035f * MathF.Sin(u * 60),
            u => Mix(Bark, BarkTop, 0.3f + 0.5f * Frac(u * 9)), isFar ? 2 : 8, isFar ? 4 : 5);
        int count = isFar ? 6 : 11;
        for (int i = 0; i < count; i++)
        {
            float length = 3.1f + Hash(seed + i + 20), up = i % 2 == 0 ? 1.1f : 0.4f;
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count + Hash(seed + i) * 0.4f);
            var away = V(sin, 0, cos);
            shape.Leaf([stem[3], stem[3] + away * length * 0.45f + V(0, up, 0),
                stem[3] + away * length * 0.85f + V(0, up * 0.3f - 0.5f, 0), stem[3] + away * length + V(0, -1.5f, 0)],
                V(cos, 0, -sin), u => 0.62f * MathF.Sin(MathF.PI * (0.08f + u * 0.90f)), u => Mix(green, light, u), isFar ? 2 : 4, -0.45f, 0.1f, 0.5f);
        }
        return shape;
    }

    /// <summary>A giant of the jungle: a pillar on roots like walls; its crown is somewhere above the picture.</summary>
    public static Shape Giant(int seed, int trunk, int moss, bool isFar = false)
    {
        Vector3 wood = Hex(trunk), green = Hex(moss);
        var shape = new Shape { Gloss = 0 };
        Vector3 Ink(float u) => Mix(Mix(wood * 1.1f, green * 1.2f, 0.7f * Smooth(0.16f, 0, u)), wood * 1.25f, u);
        float Thick(float u) => 1.15f * (1 - u * 0.35f) + 0.9f * MathF.Exp(-u * 14);
        shape.Loft([V(0, -0.5f, 0), V(0.2f, 8, 0), V(0.1f, 18, 0.3f), V(0.5f, 27, 0)], Thick, Ink, isFar ? 3 : 7, isFar ? 5 : 10, open0: 0.85f);
        if (!isFar)
        {
            shape.Each((ref Corner c) =>      // bark in folds, with moss between them
            {
                float fold = MathF.Cos(MathF.Atan2(c.Normal.X, c.Normal.Z) * 5);
                float moss = Smooth(0.45f, 0.75f, Noise(c.Place.X * 0.9f, c.Place.Y * 0.3f, c.Place.Z * 0.9f + seed));
                c.Ink = Mix(c.Ink * (1 + 0.20f * fold), green, 0.55f * moss);
            });
            for (int k = 0; k < 2; k++)      // creepers wind around it
            {
                Vector3 Round(float turn, float y)
                {
                    var (sin, cos) = MathF.SinCos(turn + k * 2.6f);
                    return V(sin * (Thick(y / 27) + 0.02f) + 0.15f, y, cos * (Thick(y / 27) + 0.02f));
                }
                shape.Loft([.. Enumerable.Range(0, 12).Select(i => Round(i * (k == 0 ? 0.75f : -0.6f), i * 1.25f - 0.2f))],
                    t => 0.18f * (1.15f - t), t => Mix(green * 0.8f, green * 1.35f, t), 16, 3, open0: 1);
            }
        }
        var light = green * 1.25f;
        shape.Join(new Shape { Gloss = 0 }.Lathe(V(0.4f, 22.5f, 0),
            [(0.9f, 1.6f, green * 0.5f), (5.0f, -0.9f, green * 0.55f), (6.6f, 0.3f, green * 0.9f),
                (5.9f, 2.4f, light), (3.2f, 4.5f, light * 1.05f), (0, 5.2f, light * 1.05f)],
            8, 0.16f, 0.85f).Leafy(0.6f));                      // above the picture once one is near
        if (isFar) return shape;
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.26f + Hash(seed + i));
            shape.Loft([V(sin * 0.3f, 2.6f, cos * 0.3f), V(sin * 1.4f, 0.9f, cos * 1.4f), V(sin * 3.0f, -0.3f, cos * 3.0f)],
                u => 0.50f * (1.15f - u), u => Mix(wood, green, 0.55f * u), 3, 5);
        }
        return shape;
    }
}
