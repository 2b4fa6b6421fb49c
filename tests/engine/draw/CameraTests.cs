namespace Velmora.Tests.Engine;

public class CameraTests
{
    static Camera CreateCamera(bool isOrthographic, Rect? viewport = null)
    {
        var camera = new Node("Eye").Add<Camera>();
        camera.IsOrthographic = isOrthographic;
        camera.Size = 384;
        camera.FieldOfView = 50;
        camera.Node.Position = new(3, 2, -10);
        camera.Node.Angles = new(10, 20, 5);
        if (viewport is { } area) camera.Viewport = area;
        return camera;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Screen_positions_convert_back_to_world_positions(bool isOrthographic)
    {
        using var game = Headless.Start();
        var camera = CreateCamera(isOrthographic, new(0.25f, 0, 0.5f, 1));
        Vector3 position = camera.Node.ToWorld(new(1.5f, -0.7f, 12)), screen = camera.WorldToScreen(position);

        Assert.Equal(12, screen.Z, 3);
        Assert.True(Vector3.Distance(position, camera.ScreenToWorld(screen)) < 0.01f);
        var ray = camera.ScreenToRay(new(screen.X, screen.Y));
        var offset = position - ray.Origin;
        Assert.True((offset - ray.Direction * Vector3.Dot(offset, ray.Direction)).Length() < 0.01f);
    }

    [Fact]
    public void Screen_coordinates_start_at_the_bottom_left()
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;

        Assert.True(Vector3.Distance(new(512, 384, 5), camera.WorldToScreen(new(0, 0, 5))) < 0.01f);
        Assert.True(Vector3.Distance(new(0, 0, 5), camera.WorldToScreen(new(-512, -384, 5))) < 0.01f);
    }

    [Fact]
    public void An_aspect_ratio_stays_until_it_is_reset()
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        Assert.Equal(4 / 3f, camera.Aspect, 4);
        camera.Target = new RenderTexture(100, 100);
        Assert.Equal(4 / 3f, camera.Aspect, 4);
        camera.Aspect = 2;
        camera.Viewport = new(0, 0, 0.5f, 1);
        Assert.Equal(2, camera.Aspect, 4);
        camera.Aspect = 0;
        Assert.Equal(2 / 3f, camera.Aspect, 4);
    }
}
