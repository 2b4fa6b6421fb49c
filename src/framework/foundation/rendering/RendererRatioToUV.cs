namespace Vorel.Utilities;

/// <summary>Keeps a texture's aspect ratio on a stretched surface.</summary>
public class RendererRatioToUV : Component
{
    [Stored] public string TexturePropertyName = "_MainTex";
    [Stored] public bool UseScaleInsteadOfBounds;

    protected override void OnCreated() => ApplyTiling();

    public void ApplyTiling()
    {
        if (string.IsNullOrEmpty(TexturePropertyName) || Node.Get<Renderer>() is not { } renderer) return;
        var size = UseScaleInsteadOfBounds ? Node.WorldScale : renderer.Bounds.Size;
        var tiling = size.X > size.Y ? new Vector2(1, size.Y / size.X) : new Vector2(size.X / size.Y, 1);
        if (renderer.Material is { } material) material.SetTiling(TexturePropertyName, tiling, material.GetTextureOffset(TexturePropertyName));
    }
}
