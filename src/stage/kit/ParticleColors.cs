namespace Velmora.Stage;

/// <summary>Colors of particles: each gets its own between two colors, and fades in and out.</summary>
static class ParticleColors
{
    public static void Tint(this Particles it, int minColor, int maxColor, float alpha = 1) => it.Tint(Hex(minColor), Hex(maxColor), alpha);

    public static void Tint(this Particles it, Vector3 minColor, Vector3 maxColor, float alpha = 1) =>
        (it.StartColorMin, it.StartColorMax) = (new((0, ToColor(minColor, alpha))), new((0, ToColor(maxColor, alpha))));

    /// <summary>Visible at once; fades out from this part of its life on.</summary>
    public static void Fade(this Particles it, float from) => it.ColorOverLifetime = new((0, new(1, 1, 1)), (from, new(1, 1, 1)), (1, new(1, 1, 1, 0)));

    /// <summary>Fades in until the one part of its life, and out from the other on.</summary>
    public static void Fade(this Particles it, float until, float from) =>
        it.ColorOverLifetime = new((0, new(1, 1, 1, 0)), (until, new(1, 1, 1)), (from, new(1, 1, 1)), (1, new(1, 1, 1, 0)));
}
