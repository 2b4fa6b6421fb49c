namespace Engine;

/// <summary>A film shown right before a camera, or behind all that it sees.</summary>
sealed class VideoPlane
{
    MeshRenderer? sheet;

    public void Show(VideoPlayer player)
    {
        if (player.TargetCamera.IfExists() is not { } camera || player.Picture is not { } picture)
        {
            Hide();
            return;
        }
        if (sheet is not { Exists: true })
        {
            sheet = new Node("VideoPlane", camera.Node).Add<MeshRenderer>();
            (sheet.Mesh, sheet.SharedMaterial) = (Mesh.Quad, new Material(Shader.Find("sprite")!));
        }
        if (sheet.Node.Parent != camera.Node) sheet.Node.SetParent(camera.Node);
        sheet.Node.Active = true;
        sheet.Node.Layer = Math.Min(31, BitOperations.TrailingZeroCount(camera.Mask));
        sheet.SharedMaterial!.Picture = picture;
        sheet.SharedMaterial.Tint = new(1, 1, 1, player.TargetAlpha);

        float far = player.Place == VideoPlace.CameraFar ? camera.Far * 0.99f : camera.Near * 1.01f + 0.001f;
        float high = 2 * (camera.IsFlat ? camera.Size : far * MathF.Tan(camera.FieldOfView * MathF.PI / 360));
        var place = new Vector2(high * camera.Aspect, high);
        var size = Lay(player.Fit, new(picture.Width, picture.Height), place);
        sheet.Node.LocalPosition = new(0, 0, far);
        sheet.Node.LocalScale = new(size, 1);
    }

    static Vector2 Lay(VideoFit fit, Vector2 picture, Vector2 place)
    {
        Vector2 by = place / picture;
        return fit switch
        {
            VideoFit.None => picture * (place.Y / Math.Max(1, Host.Height)),              // a pixel for a pixel
            VideoFit.Height => picture * by.Y,
            VideoFit.Width => picture * by.X,
            VideoFit.Inside => picture * MathF.Min(by.X, by.Y),
            VideoFit.Outside => picture * MathF.Max(by.X, by.Y),
            _ => place,
        };
    }

    public void Hide()
    {
        if (sheet.IfExists() is { } it) it.Node.Active = false;
    }
}
