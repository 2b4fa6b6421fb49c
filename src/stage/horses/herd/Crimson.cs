namespace Velmora.Stage;

public static partial class Herd
{
    // Brave and hot-headed: a mane of flames.
    static Breed Crimson => new("CRIMSON", "Crimson", 0xC8372F, 0xF6B98A, 0xFF7A2A, 0xFFD24A, 0x5A2A2A, 0xF2A93B, 0xFFC23D)
    {
        TuftName = "Crimson_HairFront",
        Power = "FIRE",
        Crest = new(0.45f, -0.33f),
        Face = new()
        {
            Long = 1.06f, Wide = 1.08f, Deep = 1.12f, Nose = 0.5f, Cheek = 1.04f, Eye = 0.92f, Slant = 0.20f, Lid = 0.34f, Stern = 0.55f, Brow = 1.5f,
            Ear = 0.95f, EarWide = 0.95f, EarOut = -0.12f, Lip = 1.1f, Nostril = 1.35f, Chin = 1.1f,
        },
        Stature = new() { Legs = 1.04f, Arch = 0.10f, Nod = 0.22f, Size = 1.03f, Chest = 1.14f, Belly = 0.96f, Croup = 1.08f, Limb = 1.06f, Throat = 1.20f },
        Rise = 0.80f, Shine = 0.34f, Carry = 0.7f, Length = 1.30f, Width = 1.05f, Locks = 9, Feather = 0.55f, Wave = 0.06f,
        Coating = Dip(0x7A1F2E, 0.62f),
    };
}
