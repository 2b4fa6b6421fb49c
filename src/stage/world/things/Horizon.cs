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
    const float Near = 300, Between = 14;
    const int Steps = 190;

    public static MeshBuilder Make(Ridge[] ridges)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        for (int k = 0; k < ridges.Length; k++)
        {
            var ridge = ridges[k];
            float away = Near + (ridges.Length - k) * Between;
            var color = Hex(ridge.Color);
            int first = mesh.Vertices.Count;
            for (int i = 0; i <= Steps; i++)
            {
                float turn = i / (float)Steps * 2 - 1, angle = MathF.PI * turn * (0.62f + 0.38f * turn * turn);      // all around, finest ahead
                var (sin, cos) = MathF.SinCos(angle);
                float top = MathF.Max(0.5f, Top(ridge, angle, k) * away / 100 * SmoothStep(MathF.PI, 2.5f, MathF.Abs(angle)));
                foreach (var (up, air) in ((float, float)[])[(top, ridge.Haze), (top * 0.45f, Mix(ridge.Haze, 1, 0.45f)), (-14, 1)])
                    mesh.AddVertex(V(sin * away, up, cos * away), Vector3.Normalize(V(-sin * 0.3f, 1, -cos * 0.3f)), color, air);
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

    static float Top(Ridge ridge, float angle, int line)
    {
        float x = (angle + 7) * 14 * ridge.Frequency, fine = (angle + 7) * 9 * ridge.Frequency + line * 3.7f, wave = Frac(fine) * 2 - 1;
        float high = ridge.Height * (0.45f + 1.1f * Fbm(x * 0.35f + line * 17, line * 5.3f, 0, 3)), one = Hash((int)MathF.Floor(fine) + line * 91);
        return high + ridge.Profile switch
        {
            Ridge.Kind.Crowns => ridge.Roughness * (0.3f + one) * MathF.Sqrt(MathF.Max(0, 1 - wave * wave)),
            Ridge.Kind.Firs => ridge.Roughness * (0.6f + one) * (1 - MathF.Abs(wave)),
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
