using System.Numerics;
using Engine;

namespace Velmora.Tests.Pictures;

public class RoadWallTests
{
    /// A wet road mirrors the sky. One that climbs would look like a lake, and the wall of a gap like a pane of glass.
    [Fact]
    public void Rain_leaves_earth_on_a_hill_and_the_wall_of_a_gap_as_dark_as_earth()
    {
        using var photo = new Photo();
        var wall = Photo.Quad("Velmora/Road", new(1, 1, 1));
        wall.SharedMaterial!.Set("_MainTex", Texture.Painted(2, 2, canvas => canvas.Clear(SkiaSharp.SKColors.Black)));      // only what is mirrored is left
        var mesh = wall.Mesh = EngineObject.Copy(Mesh.Quad);
        mesh.SetUv(0, [.. mesh.Points.Select(_ => new Vector2(5 / 9f, 0))]);
        mesh.SetUv(1, [.. mesh.Points.Select(_ => Vector2.Zero)]);
        (Surroundings.Wet, Surroundings.FogColor) = (1, new(1, 1, 1));
        int Light(byte kind)
        {
            mesh.Colors = [.. mesh.Points.Select(_ => new Color32(255, 255, 255, kind))];
            mesh.Changed(MeshPart.Colors);
            return Photo.At(photo.Take(), 0, 0).G;
        }
        const byte Road = 96, Cliff = 255;
        Assert.InRange(Light(Road), 80, 150);
        Assert.InRange(Light(Cliff), 1, 100);
    }
}
