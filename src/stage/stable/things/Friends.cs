namespace Velmora.Stage;

/// <summary>A small friend for each horse: round, with a wide smile, and known at once by ears, beak or wings.</summary>
static class Friends
{
    sealed record Look(int Ink, int Belly, bool HasBeak = false, float Ears = 0, bool HasFeelers = false, int Wings = 0, int Tail = 0);

    static readonly Dictionary<string, Look> looks = new()
    {
        ["Frog"] = new(0x7CC65A, 0xE8F6B0), ["Fox"] = new(0xF08A42, 0xFFF0DC, Ears: 1, Tail: 0xF08A42),
        ["Squirrel"] = new(0xC07A4A, 0xFFE6C8, Ears: 0.7f, Tail: 0xB0683A),
        ["Owl"] = new(0xA8805A, 0xF6E2BE, HasBeak: true, Ears: 0.55f, Wings: 0x8A6444),
        ["Ladybird"] = new(0x5A3A50, 0xFFE0D0, HasFeelers: true, Wings: 0xF0453A),
        ["Firefly"] = new(0x6A5AA0, 0xFFF08A, HasFeelers: true, Wings: 0xE8F4FF),
        ["Hedgehog"] = new(0xD8B08A, 0xFFF0DC, Ears: 0.35f), ["Moth"] = new(0xC8B0E8, 0xF8F0FF, HasFeelers: true, Wings: 0xE0C8FF),
        ["Penguin"] = new(0x4A5A8A, 0xFFFFFF, HasBeak: true, Wings: 0x4A5A8A),
        ["Parrot"] = new(0x4AC08A, 0xFFE27A, HasBeak: true, Wings: 0xF0586A, Tail: 0x5A9AF0),
    };

    static readonly Vector3 cream = Hex(0xFFF0D6), dark = Hex(0x2A1530);

    public static Shape Make(string friend)
    {
        var look = looks[friend];
        bool isFrog = friend == "Frog";
        var clay = new Clay { Gloss = 0.3f, Blend = 0.06f, Ink = Hex(look.Ink) };
        clay.Egg(V(0, -0.16f, 0), V(0.30f, 0.26f, 0.25f)).Egg(V(0, 0.12f, -0.05f), V(0.29f, 0.23f, 0.23f));
        for (int side = -1; side <= 1; side += 2)
        {
            clay.Limb(V(0.13f * side, -0.30f, -0.12f), V(0.15f * side, -0.39f, -0.22f), 0.075f, 0.06f);
            if (isFrog) clay.Ball(V(0.16f * side, 0.30f, -0.08f), 0.095f);
            else if (look.Ears > 0) clay.Limb(V(0.17f * side, 0.26f, 0), V(0.24f * side, 0.30f + 0.17f * look.Ears, 0.02f), 0.085f, 0.02f);
        }
        if (look.Tail != 0)
        {
            clay.Ink = Hex(look.Tail);
            clay.Limb(V(0.22f, -0.26f, 0.14f), V(0.42f, 0.08f, 0.16f), 0.09f, 0.13f);
            clay.Ink = Hex(look.Ink);
        }
        clay.Patch(V(0, -0.15f, -0.25f), V(0.19f, 0.21f, 0.12f), Hex(look.Belly), 0.4f);
        if (!isFrog) clay.Patch(V(0, 0.06f, -0.27f), V(0.20f, 0.13f, 0.13f), Hex(look.Belly), 0.4f);
        var it = clay.Build(0.026f, 0.9f, 0.04f);
        for (int side = -1; side <= 1; side += 2) Eye(it, isFrog ? V(0.165f * side, 0.305f, -0.165f) : V(0.115f * side, 0.17f, -0.262f));
        if (look.HasBeak) it.Loft([V(0, 0.10f, -0.26f), V(0, 0.07f, -0.33f), V(0, 0.03f, -0.35f)], t => 0.055f * (1 - t * 0.9f), _ => Hex(0xFFA83A), 6, 8);
        else Smile(it, isFrog ? 1 : 0.55f);
        if (look.HasFeelers) Feelers(it);
        if (look.Wings != 0) Wings(it, Hex(look.Wings), friend is "Moth" or "Firefly" ? 0.36f : 0.30f);
        if (friend == "Hedgehog") Spines(it);
        return it;
    }

    static void Eye(Shape on, Vector3 at)
    {
        on.Gloss = 0.9f;
        on.Dome(at, V(0.050f, 0, 0), V(0, 0.060f, 0), 0.02f, [(1, dark, Hex(0x5A3A60))], 14);
        on.Glow = 1;
        on.Dome(at + V(-0.016f, 0.022f, -0.028f), V(0.016f, 0, 0), V(0, 0.019f, 0), 0.004f, [(1, cream, cream)], 8);
        on.Glow = 0;
    }

    static void Smile(Shape on, float wide) =>
        on.Loft([V(-0.17f * wide, 0.09f, -0.255f), V(-0.07f * wide, 0.035f, -0.29f),
            V(0.07f * wide, 0.035f, -0.29f), V(0.17f * wide, 0.09f, -0.255f)], _ => 0.009f, _ => Hex(0x5A2A40), 10, 5, open0: 1);

    static void Feelers(Shape on)
    {
        for (int side = -1; side <= 1; side += 2)
        {
            on.Loft([V(0.08f * side, 0.30f, -0.05f), V(0.12f * side, 0.42f, -0.06f), V(0.20f * side, 0.47f, -0.08f)], _ => 0.012f, _ => dark, 8, 5);
            on.Lathe(V(0.20f * side, 0.45f, -0.08f), [(0, 0, cream), (0.035f, 0.03f, Hex(0xFFE27A)), (0, 0.065f, Hex(0xFFE27A))], 8);
        }
    }

    static void Wings(Shape on, Vector3 ink, float length)
    {
        on.Gloss = 0.4f;
        for (int side = -1; side <= 1; side += 2)
            for (int i = 0; i < 2; i++)
            {
                var way = V(side * 0.9f, i == 0 ? 0.45f : -0.30f, 0.1f) * length;
                var at = V(0.20f * side, -0.02f, 0.06f);
                on.Leaf([at, at + way * 0.5f, at + way], V(way.Y, -way.X, 0.15f),
                    t => length * 0.42f * MathF.Sin(MathF.PI * (0.12f + t * 0.80f)), t => Mix(ink * 0.9f, Mix(ink, Vector3.One, 0.35f), t), 6, 0.12f);
            }
    }

    static void Spines(Shape on)
    {
        on.Gloss = 0.1f;
        for (int i = 0; i < 130; i++)
        {
            float up = Hash(i) * 1.5f - 0.35f, round = (Hash(i + 200) - 0.5f) * 4.4f;
            var way = Vector3.Normalize(V(MathF.Sin(round) * MathF.Cos(up), MathF.Sin(up), 0.15f + MathF.Cos(round) * MathF.Cos(up)));
            if (way.Z < -0.15f) continue;
            var from = V(0, 0.02f, 0.02f) + way * V(0.27f, 0.30f, 0.22f);
            on.Loft([from, from + way * 0.14f], t => 0.022f * (1.05f - t), t => Mix(Hex(0x6A4A3A), Hex(0xE8C8A0), t), 2, 5);
        }
    }
}
