namespace Velmora.Stage;

/// <summary>One line of distant hills. Height and Roughness: in hundredths of the distance; Frequency: how many hills; Profile: what stands on them;
/// Haze: how much air is in front of them.</summary>
sealed record Ridge(float Height, float Roughness, float Frequency, Ridge.Kind Profile, int Color, float Haze)
{
    public enum Kind { Crowns, Firs, Hills, Tables }
}

/// <summary>Distant hills as bands around the rider. They never come nearer.</summary>
static class Horizon
{
    const float Near = 300, Spacing = 14;
    const int Steps = 190;

    public static MeshBuilder Make(Ridge[] ridges)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int k = 0; k < ridges.Length; k++)
        {
            var ridge = ridges[k];
            float distance = Near + (ridges.Length - k) * Spacing;
            var color = Hex(ridge.Color);
            int first = mesh.Vertices.Count;
            for (int i = 0; i <= Steps; i++)
            {
                float t = i / (float)Steps * 2 - 1, angle = MathF.PI * t * (0.62f + 0.38f * t * t);                  // all around, finest ahead
                var (sin, cos) = MathF.SinCos(angle);
                float top = MathF.Max(0.5f, HeightAt(ridge, angle, k) * distance / 100 * SmoothStep(MathF.PI, 2.5f, MathF.Abs(angle)));
                foreach (var (height, haze) in ((float, float)[])[(top, ridge.Haze), (top * 0.45f, Mix(ridge.Haze, 1, 0.45f)), (-14, 1)])
                    mesh.AddVertex(V(sin * distance, height, cos * distance), Vector3.Normalize(V(-sin * 0.3f, 1, -cos * 0.3f)), color, haze);
            }
            for (int i = 0; i < Steps; i++)
                for (int row = 0; row < 2; row++)
                {
                    int a = first + i * 3 + row;
                    mesh.AddQuad(a, a + 3, a + 4, a + 1);
                }
        }
        return mesh;
    }

    static float HeightAt(Ridge ridge, float angle, int line)
    {
        float x = (angle + 7) * 14 * ridge.Frequency, fine = (angle + 7) * 9 * ridge.Frequency + line * 3.7f, wave = Frac(fine) * 2 - 1;
        float height = ridge.Height * (0.45f + 1.1f * Fbm(x * 0.35f + line * 17, line * 5.3f, 0, 3)), random = Hash((int)MathF.Floor(fine) + line * 91);
        return height + ridge.Profile switch
        {
            Ridge.Kind.Crowns => ridge.Roughness * (0.3f + random) * MathF.Sqrt(MathF.Max(0, 1 - wave * wave)),
            Ridge.Kind.Firs => ridge.Roughness * (0.6f + random) * (1 - MathF.Abs(wave)),
            Ridge.Kind.Tables => ridge.Height * 1.3f * SmoothStep(0.50f, 0.54f, Fbm(x * 0.23f + line * 9, 2, 0, 2)),
            _ => 0,
        };
    }
}

/// <summary>Keeps its node around the rider, at the height of the ground.</summary>
sealed class FollowsRide : Component
{
    protected override void OnLateFrame() =>
        Node.Position = FrameUpdateVariables.CenteredPosition with { Y = FrameUpdateVariables.CenteredWorldElevation };
}
