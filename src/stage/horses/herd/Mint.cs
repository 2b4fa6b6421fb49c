namespace Velmora.Stage;

public static partial class Herd
{
    // The youngest, shy and curious: a foal's big head, a sprig of mint.
    static Breed Mint => new("MINT", "Mint", 0xA9E4CB, 0xF4FFF8, 0xF4FFFA, 0x5CC9B0, 0x6FA796, 0x2E8FA0, 0x9CFFE0)
    {
        Power = "FREEZE",
        Face = new()
        {
            Long = 0.62f, Wide = 0.92f, Deep = 0.92f, Nose = -0.3f, Cheek = 1.04f,
            Skull = 1.10f, Eye = 1.07f, Tall = 1.02f, Lid = 0.08f, Stern = -0.40f, Cheer = 0.4f,
            Brow = 0.55f, Ear = 1.22f, EarWide = 1.16f, EarOut = 0.80f, Lip = 0.7f, Nostril = 0.7f, Chin = 0.85f,
        },
        Stature = new()
        {
            Legs = 1.10f, Neck = 0.84f, Arch = 0.08f, Nod = -0.06f, Long = 0.82f,
            Size = 0.84f, Chest = 0.88f, Belly = 0.86f, Croup = 0.86f, Limb = 0.92f, Throat = 0.86f,
        },
        Head = 1.36f, Carry = 0.6f, Length = 0.72f, Width = 1.15f, Rise = 0.12f, Locks = 9, Wave = 0.03f, Feather = 0.7f,
        Extra = h =>
        {
            for (int i = 0; i < 5; i++)
                h.Sprig(Bone.Tuft, h.OnHead(0.02f, 0.34f, 0.08f), V(MathF.Sin(i * 1.26f) * 0.8f, 1.0f, MathF.Cos(i * 1.26f) * 0.8f - 0.2f), 0.17f, 0.042f,
                    Hex(0x2FA36B), Hex(0x9DE8A8));
        },
    };
}
