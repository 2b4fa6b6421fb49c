// A gradient as a small texture, and the component that assigns it to a material.

namespace Vorel.Colors;

public class ColorRampResource : DataAsset
{
    [Stored] public Gradient? _gradient;
    [Stored] public int _textureWidth = 256;
    [Stored] public int _textureHeight = 1;
    Texture? _texture;

    public Gradient? Gradient { get => _gradient; set => _gradient = value; }
    public int Width { get => _textureWidth; set => _textureWidth = value; }
    public int Height { get => _textureHeight; set => _textureHeight = value; }
    public Texture? Texture => GetTexture();

    /// <summary>Refills the texture on every call, and creates a new one if the size has changed.</summary>
    public Texture? GetTexture()
    {
        if (_gradient is null) return null;
        if (_texture == null || _texture.Width != Width || _texture.Height != Height) _texture = new Texture(Width, Height);
        var row = new Color32[Width];
        for (float t = 0; t < 1; t += 1f / Width) row[Math.Clamp((int)MathF.Round(t * Width), 0, Width - 1)] = _gradient.Evaluate(t);
        for (int y = 0; y < Height; y++) row.CopyTo(_texture.Pixels, y * Width);
        _texture.MarkDirty();
        return _texture;
    }
}

public class DynamicColorRamp : Component
{
    [Stored] public ColorRampResource? _resource;
    [Stored] public string _texturePropertyName = "_RampTex";
    [Stored] public Renderer? _renderer;
    Material? _sourceMaterial, _newMaterial;

    public ColorRampResource? Resource => _resource;
    public Texture? Texture => GetTexture(_resource);

    public static Texture? GetTexture(ColorRampResource? resource) => resource?.GetTexture();

    protected override void OnCreated()
    {
        if (_renderer == null) _renderer = Node.Get<Renderer>();
    }

    protected override void OnEnabled() => UpdateMaterial();

    /// <summary>Call it after changing the settings.</summary>
    public void UpdateMaterial()
    {
        if (!Enabled || _renderer == null || string.IsNullOrEmpty(_texturePropertyName)) return;
        var texture = Texture;
        if (_newMaterial == null)
        {
            _sourceMaterial = _renderer.Material;
            _renderer.Material = new Material(_sourceMaterial);
            _newMaterial = _renderer.Material;                                            // its own copy, which a fade changes, too
        }
        if (_newMaterial.Has(_texturePropertyName)) _newMaterial.Set(_texturePropertyName, texture);
    }

    protected override void OnDisabled()
    {
        if (_renderer == null || _sourceMaterial == null || _renderer.Material == _sourceMaterial) return;
        _renderer.Material = _sourceMaterial;
        (_sourceMaterial, _newMaterial) = (null, null);
    }
}
