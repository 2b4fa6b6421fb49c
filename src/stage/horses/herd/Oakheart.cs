namespace Velmora.Stage;

public static partial class Herd
{
    // Old and calm, carries everyone: twig antlers, great feathered feet.
    static Breed Oakheart => new("OAKHEART", "Oakheart", 0x6E4A33, 0xD9B98C, 0x5F7F3A, 0xA9C25A, 0x3A2A22, 0xB07A2E, 0xC8F06A)
    {
        Power = "CHARGE",
        Face = new()
        {
            Long = 1.22f, Wide = 1.30f, Deep = 1.24f, Drop = 0.025f, Nose = 1.0f,
            Cheek = 1.06f, Eye = 0.80f, Slant = -0.14f, Lid = 0.52f, Stern = -0.10f, Cheer = 0.45f,
            Brow = 2.1f, Ear = 0.98f, EarWide = 1.12f, EarOut = 0.95f, Lip = 1.3f, Nostril = 1.2f, Chin = 1.3f,
        },
        Stature = new()
        {
            Legs = 0.94f, Neck = 0.94f, Arch = -0.22f, Nod = 0.10f, Long = 1.08f,
            Size = 1.08f, Chest = 1.12f, Belly = 1.08f, Croup = 1.08f, Limb = 1.20f, Throat = 1.30f,
        },
        Bulk = 1.06f, Head = 1.1f, Length = 1.15f, Width = 1.3f, Locks = 8, Feather = 1.35f, Sock = 0.42f,
        Coating = Dapple(0xB58A5A, 0.55f, 15),
        Extra = h =>
        {
            Vector3 bark = Hex(0x8A6242), top = Hex(0xC79A62);
            for (int s = -1; s <= 1; s += 2)
            {
                (h.Face.Hold, h.Face.Gloss) = (Bone.Head, 0.1f);
                Vector3 a = h.OnHead(0.06f * s, 0.27f, 0.06f), b = h.OnHead(0.15f * s, 0.42f, -0.03f),
                    c = h.OnHead(0.23f * s, 0.55f, 0), d = h.OnHead(0.215f * s, 0.69f, 0.06f);
                Vector3 front = h.OnHead(0.30f * s, 0.53f, 0.07f), back = h.OnHead(0.335f * s, 0.70f, -0.05f);
                Twig([a, b, c, d], 0.030f, 7, 6);
                Twig([b, h.OnHead(0.25f * s, 0.455f, 0.03f), front], 0.020f, 4, 5);
                Twig([c, h.OnHead(0.30f * s, 0.62f, -0.04f), back], 0.017f, 4, 5);
                foreach (var tip in new[] { d, front, back, c })
                    for (int i = 0; i < 3; i++)
                        h.Sprig(Bone.Head, tip, V(s * 0.6f + MathF.Sin(i * 2.1f), 0.9f, MathF.Cos(i * 2.1f)), 0.12f, 0.035f, Leaf, LeafTip);
            }

            void Twig(Vector3[] path, float radius, int segments, int sides) =>
                h.Face.Loft(path, t => radius * (1.13f - t), t => Mix(bark, top, t), segments, sides);
        },
    };
}
