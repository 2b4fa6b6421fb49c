namespace Engine;

/// <summary>Shows a video right in front of a camera, or behind everything that it sees.</summary>
sealed class VideoPlane
{
    MeshRenderer? quad;

    public void Show(VideoPlayer player)
    {
        if (player.TargetCamera.IfExists() is not { } camera || player.Texture is not { } texture)
        {
            Hide();
            return;
        }
        if (quad is not { Exists: true })
        {
            quad = new Node("VideoPlane", camera.Node).Add<MeshRenderer>();
            (quad.Mesh, quad.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!));
        }
        if (quad.Node.Parent != camera.Node) quad.Node.SetParent(camera.Node);
        quad.Node.Active = true;
        quad.Node.Layer = Math.Min(31, BitOperations.TrailingZeroCount(camera.Mask));
        quad.SharedMaterial!.Texture = texture;
        quad.SharedMaterial.Tint = new(1, 1, 1, player.TargetAlpha);

        float distance = player.VideoOutput == VideoOutput.CameraFar ? camera.Far * 0.99f : camera.Near * 1.01f + 0.001f;
        float height = 2 * (camera.IsOrthographic ? camera.Size : distance * MathF.Tan(camera.FieldOfView * MathF.PI / 360));
        var frameSize = new Vector2(height * camera.Aspect, height);
        var size = FitSize(player.Fit, new(texture.Width, texture.Height), frameSize);
        quad.Node.LocalPosition = new(0, 0, distance);
        quad.Node.LocalScale = new(size, 1);
    }

    static Vector2 FitSize(VideoFit fit, Vector2 picture, Vector2 frameSize)
    {
        Vector2 scale = frameSize / picture;
        return fit switch
        {
            VideoFit.None => picture * (frameSize.Y / Math.Max(1, Host.Height)),           // pixel for pixel
            VideoFit.Height => picture * scale.Y,
            VideoFit.Width => picture * scale.X,
            VideoFit.Inside => picture * MathF.Min(scale.X, scale.Y),
            VideoFit.Outside => picture * MathF.Max(scale.X, scale.Y),
            _ => frameSize,
        };
    }

    public void Hide()
    {
        if (quad.IfExists() is { } it) it.Node.Active = false;
    }
}
