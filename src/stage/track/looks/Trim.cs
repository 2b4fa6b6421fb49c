/*
 * Recolours and decorates a Shape in place and hands it back, so that calls can be chained. Cover
 * and Foliage walk over corners with Each and rewrite their ink; the drawing methods add domes,
 * lofts and posies. Call the recolouring ones once the corners they should reach exist, and add
 * parts that keep their own ink afterwards. Glow and Sway act as brush settings on the shape: they
 * are set just before the parts they are meant for.
 */
namespace Velmora.Stage;

/// <summary>What every thing on the road is finished with: moss, snow or sand on top, blossoms, faces, leaves.</summary>
static class Trim
{
    /// <summary>Lies on all that looks up, with a torn edge.</summary>
    public static Shape Cover(this Shape shape, int ink, float from = 0.42f, float to = 0.72f, int first = 0)
    {
        var cover = Hex(ink);
        // Noise shifts the threshold by up to 0.175 either way if it runs from 0 to 1, which tears
        // the edge. By default a flat top scores at least 0.825, above 0.72, and is fully covered;
        // an upright wall scores at most 0.175, below 0.42, and stays bare.
        return shape.Each((ref Corner c) =>
            c.Ink = Mix(c.Ink, cover * (0.92f + 0.12f * Noise(c.Place.X * 5, c.Place.Z * 5)),
                Smooth(from, to, c.Normal.Y + 0.35f * (Noise(c.Place.X * 3.1f, c.Place.Y * 3, c.Place.Z * 3.1f) - 0.5f))), first);
    }

    /// <summary>Light tops and deep feet, for leaves that are one mass.</summary>
    public static Shape Foliage(this Shape shape, int low, int top, float foot, float tip)
    {
        Vector3 deep = Hex(low), high = Hex(top);
        return shape.Each((ref Corner c) =>
        {
            // Half the lightness comes from facing up, half from height between foot and tip.
            float t = 0.5f * Smooth(-0.7f, 0.85f, c.Normal.Y) + 0.5f * Smooth(foot, tip, c.Place.Y);
            // A corner with Open 0 gets at most halfway to the top colour, so hollows stay deep.
            c.Ink = Mix(deep, high, t * (0.5f + 0.5f * c.Open)) * (0.94f + 0.12f * Noise(c.Place.X * 3, c.Place.Y * 3, c.Place.Z * 3));
            // Comes after the ink, which needs the unlifted value. 0 becomes 0.4 and 1 stays 1, so
            // a second call would lift it again.
            c.Open = 0.4f + 0.6f * c.Open;
        });
    }

    /// <summary>An open blossom that looks at the rider, a little upward.</summary>
    public static Shape Blossom(this Shape shape, Vector3 at, float size, int petal, int heart, int petals = 5, float glow = 0.25f, Vector3? facing = null)
    {
        Vector3 ink = Hex(petal), ahead = facing ?? V(0, 0.55f, -1);
        bool comesNear = size > 0.28f;
        float before = shape.Glow;
        shape.Glow = glow;
        // The turn follows from the size, so blossoms of different sizes are rotated differently
        // without a further argument.
        shape.Posy(at, ahead, size, petals, comesNear ? 6 : 4, ink * 0.78f, ink, Mix(ink, Vector3.One, 0.35f), Hex(heart), comesNear ? 9 : 6, turn: size * 40);
        shape.Glow = before;
        return shape;
    }

    /// <summary>Two friendly eyes toward the rider; sleepy ones are two soft lines.</summary>
    public static Shape Eyes(this Shape shape, Vector3 at, float apart, float size, bool isAsleep = false)
    {
        Vector3 white = Hex(0xFFFBF0), dark = Hex(0x3A2048);
        foreach (int side in (int[])[-1, 1])
        {
            var eye = at + V(side * apart, 0, 0);
            if (isAsleep)
            {
                // The cap keeps open eyes apart: with apart 0.2 and size 0.15, 0.255 is cut to
                // 0.192, short of the middle.
                Wide(shape, eye, side, MathF.Min(size * 1.7f, apart * 0.96f));
                shape.Loft([eye + V(-size, 0.1f * size, 0), eye + V(0, -0.55f * size, -0.05f), eye + V(size, 0.1f * size, 0)],
                    _ => size * 0.17f, _ => dark, 4, 4, open0: 1);
                continue;
            }
            shape.Dome(eye, V(size, 0, 0), V(0, size * 1.15f, 0), size * 0.5f, [(1, white, white)], 10);
            // Pupils shift inward, mirrored by side, and sit nearer the rider than the white.
            shape.Dome(eye + V(-side * size * 0.14f, -size * 0.04f, -size * 0.36f),
                V(size * 0.60f, 0, 0), V(0, size * 0.74f, 0), size * 0.2f, [(1, dark, dark)], 9);
            shape.Glow = 1;
            // The extra 0.18 to the left is not mirrored, so both glints look lit by one lamp.
            shape.Dome(eye + V(-side * size * 0.14f - size * 0.18f, size * 0.26f, -size * 0.60f),
                V(size * 0.17f, 0, 0), V(0, size * 0.17f, 0), 0.01f, [(1, Vector3.One, Vector3.One)], 6);
            shape.Glow = 0;
        }
        return shape;
    }

    // What one sees once it has woken up.
    static void Wide(Shape shape, Vector3 eye, int side, float size)
    {
        Vector3 white = Hex(0xFFFEF8), dark = Hex(0x2E1840);
        float before = shape.Sway;
        shape.Sway = -0.4f;
        shape.Dome(eye + V(0, 0, -0.04f), V(size, 0, 0), V(0, size * 1.15f, 0), size * 0.5f, [(1, white, white)], 8);
        shape.Dome(eye + V(-side * size * 0.1f, 0, -0.04f - size * 0.42f), V(size * 0.42f, 0, 0), V(0, size * 0.5f, 0), size * 0.16f, [(1, dark, dark)], 6);
        shape.Sway = before;
    }

    /// <summary>
    /// The line is 0.06 of wide at the corners and 0.22 in the middle, where the sine peaks.
    /// </summary>
    public static Shape Smile(this Shape shape, Vector3 at, float wide, int ink = 0x3A2048) =>
        shape.Loft([at + V(-wide, 0.3f * wide, 0), at + V(-wide * 0.5f, -0.25f * wide, -0.03f), at + V(wide * 0.5f, -0.25f * wide, -0.03f),
            at + V(wide, 0.3f * wide, 0)], t => wide * (0.06f + 0.16f * MathF.Sin(t * MathF.PI)), _ => Hex(ink), 6, 4, open0: 1);

    /// <summary>A limb or plank: full in the middle, a little lighter at its top end.</summary>
    public static Shape Stick(this Shape shape, Vector3 from, Vector3 to,
        float r, int ink, float end = 0.75f, int sides = 7, float bow = 0.02f, bool hasEnds = true)
    {
        var wood = Hex(ink);
        var middle = (from + to) / 2 + V(0, bow * (to - from).Length(), 0);
        shape.Loft([from, middle, to], t => r * Mix(1, end, t), t => wood * (0.86f + 0.22f * t), 4, sides, open0: 0.85f);
        if (!hasEnds) return shape;
        // The cap radii repeat the loft's ends, r here and r * end at the other, so change them
        // together. With caps, from and to must differ, or normalizing gives NaN.
        Cap(from, from - to, r, wood * 1.25f);
        return Cap(to, to - from, r * end, wood * 1.4f);

        Shape Cap(Vector3 at, Vector3 way, float size, Vector3 cut)
        {
            var ahead = Vector3.Normalize(way);
            // Crossing with Y fails for an upright limb, so steep ones cross with X instead.
            var side = Vector3.Normalize(MathF.Abs(ahead.Y) > 0.8f ? Vector3.Cross(ahead, Vector3.UnitX) : Vector3.Cross(Vector3.UnitY, ahead));
            return shape.Dome(at, side * size, Vector3.Cross(ahead, side) * size, size * 0.18f, [(0.55f, cut, cut), (1, cut * 0.82f, cut * 0.82f)], sides);
        }
    }

    /// <summary>
    /// Scale and turn (in radians) come before the move, so they act about the mesh's own origin
    /// and leave x, y, z untouched.
    /// </summary>
    public static Matrix4x4 At(float x, float y, float z, float size = 1, float turn = 0) =>
        Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(x, y, z);
}
