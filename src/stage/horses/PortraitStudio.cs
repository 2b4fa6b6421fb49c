using VelMora.Extensions;

namespace Velmora.Stage;

/// <summary>Renders portraits in one soft light, whatever the hour and weather: a horse is recognized by its color.</summary>
static class PortraitStudio
{
    /// <summary>Creates a camera in front of the face of a horse that stands at `node`. It renders only on request.</summary>
    public static Camera CreateCamera(Node node, Node horse, Vector3 offset, Color backgroundColor)
    {
        node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        var camera = new Node("Eye", node).Add<Camera>();
        Vector3 head = (horse.FindTransform("Bip001 Head")?.Position ?? node.Position + V(0, 1.9f, 0)) - node.Position + offset;
        camera.Node.LocalPosition = head + V(0.1f, 0.08f, -4.4f);
        camera.Node.LookAt(node.Position + head);
        (camera.FieldOfView, camera.Near, camera.Far, camera.Aspect) = (14.5f, 0.5f, 12, 1);
        camera.Mask = Layers.Mask("Character");
        (camera.Enabled, camera.ClearMode, camera.ClearColor) = (false, ClearMode.Color, backgroundColor);
        return camera;
    }

    /// <summary>Returns a texture that can be shown at once; a render target would make a software renderer finish the whole scene first.</summary>
    public static Texture Capture(Camera camera, int size)
    {
        var target = camera.Target = new(size, size);
        Render(camera);
        var texture = new Texture(size, size);
        target.Pixels.CopyTo(texture.Pixels, 0);
        texture.MarkDirty();
        camera.Target = null;
        EngineObject.Destroy(target);
        return texture;
    }

    public static void Render(Camera camera)
    {
        var previous = SceneEnvironment.Current;
        SceneEnvironment.HasFog = false;
        SceneEnvironment.SunDirection = V(-0.5f, 0.75f, -0.6f);
        SceneEnvironment.SunLight = ToColor(Hex(0xFFF4E0));
        SceneEnvironment.AmbientLight = ToColor(Hex(0x8A7CC8) * 0.7f);
        SceneEnvironment.SkyLight = ToColor(Hex(0xA8D8F0) * 0.25f);
        SceneEnvironment.RimLight = ToColor(Hex(0xFFE0A8) * 0.8f);
        SceneEnvironment.Wetness = SceneEnvironment.Snow = 0;
        camera.Render();
        SceneEnvironment.Current = previous;
    }
}
