namespace Velmora.Stage;

/// <summary>The ten guardians, one file each: colors, a few numbers, one feature that shapes the silhouette,
/// and everything that its stable has of its own.</summary>
static partial class Herd
{
    public static readonly Breed[] All = [Lily, Crimson, Maple, Oakheart, Rose, StarFlower, Thorn, Violet, Mint, Orchid];

    public static Breed Get(string id) => Array.Find(All, breed => breed.Id == id) ?? throw new ArgumentException($"There is no horse \"{id}\"");

    static Vector3 Leaf => Hex(0x6FB34A);
    static Vector3 LeafTip => Hex(0xB6DB6A);
    static Vector3 Gold => Hex(0xFFD35A);

    // Darker toward the hooves, above the socks.
    static Action<SdfModel> DarkLegs(int color, float strength) =>
        model => model.Paint((p, old) => p.Y > 0.45f ? Mix(old, Hex(color), strength * SmoothStep(0.95f, 0.55f, p.Y)) : old);

    // Soft round spots on croup and flanks, the same on both sides.
    static Action<SdfModel> Dapple(int color, float strength = 0.6f, int count = 14) => model =>
    {
        for (int i = 0; i < count; i++)
        {
            float r = 0.035f + 0.035f * Hash(i + 40);
            model.Patch(V(0, 1.04f + 0.42f * Hash(i * 3 + count), -0.68f + 0.62f * Frac(i * 0.381f)), V(1, r, r), Mix(model.Color, Hex(color), strength), 0.45f);
        }
    };
}
