namespace Velmora.Stage;

/// <summary>Bone indices, the same for every horse, and the names that the game looks up.</summary>
public static class Bone
{
    public const int Root = 0, Pelvis = 1, Belly = 2, Chest = 3, Neck = 4, Neck1 = 5, Head = 6, Jaw = 7, EarL = 8, EarR = 9, LidL = 10, LidR = 11,
        ForeL = 12, ForeR = 15, HindL = 18, HindR = 21, Tail = 24, Mane = 28, Forelock = 44, WingL = 46, WingR = 49, EyeL = 52, EyeR = 53, Count = 54;

    /// <summary>Eight chains of two bones on the neck, on alternating sides.</summary>
    public const int ManeChains = 8;

    public static readonly string[] Names = MakeNames();

    static string[] MakeNames()
    {
        var names = new List<string>
        {
            "Bip001", "Bip001 Pelvis", "Bip001 Spine1", "Bip001 Spine2", "Bip001 Neck", "Bip001 Neck1", "Bip001 Head", "Bip001 Jaw",
            "Bip001 L Ear", "Bip001 R Ear", "Bip001 L Lid", "Bip001 R Lid",
            "Bip001 L UpperArm", "Bip001 L Forearm", "Bip001 L Hand", "Bip001 R UpperArm", "Bip001 R Forearm", "Bip001 R Hand",
            "Bip001 L Thigh", "Bip001 L Calf", "Bip001 L Foot", "Bip001 R Thigh", "Bip001 R Calf", "Bip001 R Foot",
            "Bip001 Tail", "Bip001 Tail1", "Bip001 Tail2", "Bip001 Tail3",
        };
        for (int i = 0; i < ManeChains; i++) names.AddRange([$"Lock {i}", $"Lock {i} Tip"]);
        names.AddRange(["Tuft", "Tuft Tip", "L Wing", "L Wing1", "L Wing2", "R Wing", "R Wing1", "R Wing2", "Bip001 L Eye", "Bip001 R Eye"]);
        return [.. names];
    }
}
