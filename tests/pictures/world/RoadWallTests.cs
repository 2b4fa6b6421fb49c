using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

public class RoadWallTests
{
    /// A wet road reflects the sky. A climbing one would look like a lake, and the wall of a gap like a pane of glass.
    [Fact]
    public void Wet_slopes_and_gap_walls_do_not_reflect_the_sky()
    {
        using var fixture = new RenderFixture();
        var wall = RenderFixture.Quad("Velmora/Road", new(1, 1, 1));
        wall.SharedMaterial!.Set("_MainTex", Texture.Paint(2, 2, canvas => canvas.Clear(SkiaSharp.SKColors.Black)));        // leaves only the reflections
        var mesh = wall.Mesh = EngineObject.Copy(Mesh.Quad);
        mesh.SetUv(0, [.. mesh.Positions.Select(_ => new Vector2(5 / 9f, 0))]);
        mesh.SetUv(1, [.. mesh.Positions.Select(_ => Vector2.Zero)]);
        (SceneEnvironment.Wetness, SceneEnvironment.FogColor) = (1, new(1, 1, 1));
        int MeasureBrightness(byte alpha)
        {
            mesh.Colors = [.. mesh.Positions.Select(_ => new Color32(255, 255, 255, alpha))];
            mesh.MarkDirty(MeshAttributes.Colors);
            return RenderFixture.Pixel(fixture.Capture(), 0, 0).G;
        }
        const byte Road = 96, Cliff = 255;
        Assert.InRange(MeasureBrightness(Road), 80, 150);
        Assert.InRange(MeasureBrightness(Cliff), 1, 100);
    }
}
