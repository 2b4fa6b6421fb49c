namespace Velmora.Stage;

/// <summary>Look of the great tree: one row while it is young, then one for each of TreetopProgressionThresholds; a new threshold needs a new row.
/// Mist: in front of the stables. GlowAlpha, RayAlpha: weakest and strongest light. BirdDelay: shortest and longest time until the next birds.</summary>
sealed record TreeStage(GreatTree.LeafStyle Leaves, (int minColor, int maxColor) Falling, (int minColor, int maxColor) Mist,
    (int color, float intensity) SunLight, (int color, float intensity) AmbientLight, (int color, float density) Fog, (int top, int middle, int horizon) Sky,
    Vector2 GlowAlpha = default, Vector2 RayAlpha = default, int RayCount = 0, Vector2 BirdDelay = default)
{
    /// <summary>Flowering: first stage with blossoms and songbirds. Full: first stage that also has lanterns.</summary>
    public const int Flowering = 3, Full = 4;

    public static readonly TreeStage[] All =
    [
        new(new(0.84f, 0x5CB488, 0xE4F4A0, 0x5C9C90), default, (0x8C78B4, 0xD0C2EC),                    // a rosy dawn
            (0xFFE0C4, 1.02f), (0x9A80CC, 0.64f), (0xFFDCE4, 0.011f), (0x86A8F0, 0xE6BCEC, 0xFFD6C0)),
        new(new(0.90f, 0x5DB064, 0xE2F296, 0x4E9A7E), (0x8CD060, 0xE8F8A0), (0xA8C8F0, 0xF0F6FF),
            (0xFFF2D4, 1.00f), (0x8A7CC8, 0.62f), (0xFFE6DC, 0.010f), (0x7FBCE8, 0xC0DCF4, 0xFFE8E0),
            new(0.10f, 0.22f), new(0.05f, 0.16f), 2, new(12, 20)),
        new(GreatTree.Summer, (0x6CC860, 0xD8F48C), (0xB8D4F0, 0xFFF0F6),
            (0xFFF0C0, 1.10f), (0x9A84C8, 0.66f), (0xFFF0D0, 0.007f), (0x5FB4F4, 0xBFE6FA, 0xFFF4DC),
            new(0.16f, 0.34f), new(0.10f, 0.26f), 4, new(9, 16)),
        new(new(1.04f, 0x4FB06A, 0xD2F07C, 0x3F9474), (0xFFD0E4, 0xFFFFFF), (0xFF9CC8, 0xFFC8DE),
            (0xFFF0C8, 1.12f), (0x9A88D0, 0.68f), (0xFFF0DC, 0.006f), (0x4FB0F8, 0xB4E4FC, 0xFFE8EC),
            new(0.20f, 0.42f), new(0.14f, 0.34f), 4, new(5, 10)),
        new(new(1.06f, 0x5CB868, 0xE0F286, 0x4A9A78), (0xFF8CC4, 0xFFE07A), (0xFFB088, 0xFFDCC0),       // a golden evening; the lanterns shine, too
            (0xFFE8B4, 1.14f), (0xA888D4, 0.72f), (0xFFE8C8, 0.005f), (0x7C9CF4, 0xF4C4EC, 0xFFE9B0),
            new(0.20f, 0.42f), new(0.14f, 0.34f), 2, new(5, 10)),
    ];
}
