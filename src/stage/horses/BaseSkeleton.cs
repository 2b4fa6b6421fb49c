namespace Velmora.Stage;

/// <summary>Rest pose of the common body that all ten horses are built on. 2.4 long, back at 1.5, top of the head at 2.3; +z is forward.</summary>
public static class BaseSkeleton
{
    public static readonly Vector3 HeadPosition = V(0, 1.88f, 0.84f);

    /// <summary>Line along the neck from which the mane grows.</summary>
    public static readonly Vector3[] NeckCrest = [V(0, 1.47f, 0.26f), V(0, 1.70f, 0.46f), V(0, 1.98f, 0.60f), V(0, 2.20f, 0.74f)];

    public static readonly (int parent, Vector3 position)[] RestPose = MakeRestPose();

    static (int, Vector3)[] MakeRestPose()
    {
        var rest = new (int, Vector3)[Bone.Count];
        rest[Bone.Root] = (-1, V(0, 1.12f, 0));
        rest[Bone.Pelvis] = (Bone.Root, V(0, 1.22f, -0.36f));
        rest[Bone.Belly] = (Bone.Root, V(0, 1.18f, 0));
        rest[Bone.Chest] = (Bone.Belly, V(0, 1.2f, 0.32f));
        rest[Bone.Neck] = (Bone.Chest, V(0, 1.34f, 0.46f));
        rest[Bone.Neck1] = (Bone.Neck, V(0, 1.62f, 0.66f));
        rest[Bone.Head] = (Bone.Neck1, HeadPosition);
        rest[Bone.Jaw] = (Bone.Head, HeadPosition + V(0, -0.08f, 0.16f));
        for (int i = 0; i < 2; i++)
        {
            float s = i * 2 - 1;
            rest[Bone.EarL + i] = (Bone.Head, HeadPosition + V(0.11f * s, 0.26f, 0.03f));
            rest[Bone.LidL + i] = rest[Bone.EyeL + i] = (Bone.Head, HeadPosition);
            Chain(Bone.ForeL + i * 3, Bone.Chest, V(0.17f * s, 1.0f, 0.40f), V(0.17f * s, 0.56f, 0.42f), V(0.17f * s, 0.20f, 0.40f));
            Chain(Bone.HindL + i * 3, Bone.Pelvis, V(0.17f * s, 1.08f, -0.40f), V(0.17f * s, 0.58f, -0.58f), V(0.17f * s, 0.20f, -0.50f));
            Chain(Bone.WingL + i * 3, Bone.Chest, V(0.10f * s, 1.40f, 0.20f), V(0.56f * s, 1.62f, 0.16f), V(1.04f * s, 1.72f, 0.06f));
        }
        Chain(Bone.Tail, Bone.Pelvis, V(0, 1.40f, -0.70f), V(0, 1.30f, -0.92f), V(0, 1.02f, -1.05f), V(0, 0.72f, -1.10f));
        for (int i = 0; i < Bone.ManeChains; i++)
        {
            int level = i / 2;
            var root = CatmullRom(NeckCrest, (level + 0.3f) / 3.4f);
            Chain(Bone.Mane + i * 2, level == 0 ? Bone.Neck : level < 3 ? Bone.Neck1 : Bone.Head, root, root + V(i % 2 == 0 ? 0.16f : -0.16f, -0.18f, -0.02f));
        }
        Chain(Bone.Forelock, Bone.Head, HeadPosition + V(0, 0.30f, 0.10f), HeadPosition + V(0.04f, 0.22f, 0.27f));
        return rest;

        void Chain(int first, int parent, params Vector3[] positions)
        {
            for (int i = 0; i < positions.Length; i++) rest[first + i] = (i == 0 ? parent : first + i - 1, positions[i]);
        }
    }
}
