namespace Velmora.Tests.Engine;

public class CameraTests
{
    static Camera Eye(bool flat, Area? part = null)
    {
        var camera = new Node("Eye").Add<Camera>();
        camera.IsFlat = flat;
        camera.Size = 384;
        camera.FieldOfView = 50;
        camera.Node.Position = new(3, 2, -10);
        camera.Node.Angles = new(10, 20, 5);
        if (part is { } area) camera.Viewport = area;
        return camera;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_place_on_the_screen_leads_back_to_the_place_in_the_world(bool flat)
    {
        using var game = Headless.Start();
        var camera = Eye(flat, new(0.25f, 0, 0.5f, 1));
        Vector3 place = camera.Node.ToWorld(new(1.5f, -0.7f, 12)), seen = camera.ToScreen(place);

        Assert.Equal(12, seen.Z, 3);
        Assert.True(Vector3.Distance(place, camera.FromScreen(seen)) < 0.01f);
        var ray = camera.RayAt(new(seen.X, seen.Y));
        var away = place - ray.From;
        Assert.True((away - ray.Direction * Vector3.Dot(away, ray.Direction)).Length() < 0.01f);
    }

    [Fact]
    public void The_screen_begins_at_the_bottom_left()
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        camera.IsFlat = true;
        camera.Size = 384;

        Assert.True(Vector3.Distance(new(512, 384, 5), camera.ToScreen(new(0, 0, 5))) < 0.01f);
        Assert.True(Vector3.Distance(new(0, 0, 5), camera.ToScreen(new(-512, -384, 5))) < 0.01f);
    }

    [Fact]
    public void A_shape_once_set_stays_until_it_is_freed()
    {
        using var game = Headless.Start();
        var camera = new Node("Eye").Add<Camera>();
        Assert.Equal(4 / 3f, camera.Aspect, 4);
        camera.Target = new RenderTexture(100, 100);
        Assert.Equal(4 / 3f, camera.Aspect, 4);
        camera.Aspect = 2;
        camera.Viewport = new(0, 0, 0.5f, 1);
        Assert.Equal(2, camera.Aspect, 4);
        camera.FreeAspect();
        Assert.Equal(2 / 3f, camera.Aspect, 4);
    }
}
