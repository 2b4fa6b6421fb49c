namespace Velmora.Stage;

/// <summary>The ten guardians, one file each: colours, a few numbers, one thing that shapes the outline, and all that its stable has of its
/// own.</summary>
static partial class Herd
{
    public static readonly Breed[] All = [Lily, Crimson, Maple, Oakheart, Rose, StarFlower, Thorn, Violet, Mint, Orchid];

    public static Breed Get(string id) => Array.Find(All, breed => breed.Id == id) ?? throw new ArgumentException("no horse " + id);

    static Vector3 Leaf => Hex(0x6FB34A);
    static Vector3 LeafTip => Hex(0xB6DB6A);
    static Vector3 Gold => Hex(0xFFD35A);

    // Darker toward the hooves, above the socks.
    static Action<Clay> Dip(int ink, float strength) =>
        clay => clay.Paint((p, old) => p.Y > 0.45f ? Mix(old, Hex(ink), strength * Smooth(0.95f, 0.55f, p.Y)) : old);

    // Soft round spots on croup and flanks, the same on both sides.
    static Action<Clay> Dapple(int ink, float strength = 0.6f, int count = 14) => clay =>
    {
        for (int i = 0; i < count; i++)
        {
            float r = 0.035f + 0.035f * Hash(i + 40);
            clay.Patch(V(0, 1.04f + 0.42f * Hash(i * 3 + count), -0.68f + 0.62f * Frac(i * 0.381f)), V(1, r, r), Mix(clay.Ink, Hex(ink), strength), 0.45f);
        }
    };
}
