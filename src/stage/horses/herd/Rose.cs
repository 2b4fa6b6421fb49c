namespace Velmora.Stage;

public static partial class Herd
{
    // Romantic, tells stories: a curled mane and a crown of roses.
    static Breed Rose => new("ROSE", "Rose", 0xF6A6B2, 0xFFF0EE, 0xD93A66, 0xFF8FA6, 0x9A5A62, 0xB23A6A, 0xFF6F92)
    {
        ManeName = "Rose_mane",
        Power = "TRANSFORM",
        Face = new()
        {
            Long = 0.84f, Wide = 0.92f, Deep = 0.96f, Nose = -0.5f, Cheek = 1.16f,
            Eye = 1.12f, Slant = 0.04f, Lid = 0.22f, Stern = -0.20f, Cheer = 0.55f, Brow = 0.5f,
            Ear = 0.80f, EarWide = 0.95f, EarOut = 0.22f, EarTip = 0.5f, Lip = 1.7f, Nostril = 0.85f, Lashes = 3,
        },
        Stature = new() { Legs = 0.94f, Neck = 0.98f, Arch = 0.06f, Nod = 0.10f,
            Long = 0.95f, Size = 0.97f, Belly = 1.06f, Croup = 1.12f, Limb = 0.94f, Throat = 0.95f },
        Length = 1.1f, Width = 1.15f, Locks = 8, Curl = 0.75f, Wave = 0.07f, Feather = 0.3f,
        Coating = Dapple(0xFFE4E6, 0.7f),
        Extra = h =>
        {
            for (int i = 0; i < 5; i++)
            {
                float turn = (i - 2) * 0.62f;
                var at = h.OnHead(MathF.Sin(turn) * 0.155f, 0.285f - 0.02f * Math.Abs(i - 2), 0.08f + 0.03f * MathF.Cos(turn));
                var n = Vector3.Normalize(V(MathF.Sin(turn) * 0.8f, 1, 0.5f));
                var ink = i % 2 == 0 ? Hex(0xE8325E) : Hex(0xFFC4CE);
                (h.Face.Hold, h.Face.Gloss) = (Bone.Head, 0.15f);
                h.Blossom(h.Face, at, n, 0.075f, 5, ink * 0.8f, ink, ink, 0.25f, 0.55f);
                h.Blossom(h.Face, at + n * 0.016f, n, 0.046f, 4, ink * 0.7f, Mix(ink, Vector3.One, 0.2f), ink * 0.75f, 1.2f, 0.6f, 0.5f);
                h.Sprig(Bone.Head, at, V(MathF.Cos(turn) * (i - 2.2f), 0.1f, -0.5f), 0.10f, 0.026f, Leaf, LeafTip);
            }
        },
    };
}
