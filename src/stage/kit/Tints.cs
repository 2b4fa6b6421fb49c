namespace Velmora.Stage;

/// <summary>The colours of particles: each has one of its own between two inks, comes and goes.</summary>
static class Tints
{
    public static void Tint(this Particles it, int low, int high, float alpha = 1) => it.Tint(Hex(low), Hex(high), alpha);

    public static void Tint(this Particles it, Vector3 low, Vector3 high, float alpha = 1) =>
        (it.ColorLow, it.ColorHigh) = (new((0, Ink(low, alpha))), new((0, Ink(high, alpha))));

    /// <summary>There at once; from this part of its life on each one fades.</summary>
    public static void Fade(this Particles it, float from) => it.ColorOverLife = new((0, new(1, 1, 1)), (from, new(1, 1, 1)), (1, new(1, 1, 1, 0)));

    /// <summary>Appears until the one part of its life, and fades from the other on.</summary>
    public static void Fade(this Particles it, float until, float from) =>
        it.ColorOverLife = new((0, new(1, 1, 1, 0)), (until, new(1, 1, 1)), (from, new(1, 1, 1)), (1, new(1, 1, 1, 0)));
}
