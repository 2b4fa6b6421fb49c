namespace Vorel.Sprites.AtlasBuilder;

/// <summary>A size to build, and the result.</summary>
[Record]
public class AtlasBuilderResolution : AssetResolution
{
    [Stored] public List<AtlasBuilderResolutionAtlas> _atlases = [];
    [Stored] public float _reuse;

    public List<AtlasBuilderResolutionAtlas> Atlases => _atlases;
    public List<string> Textures { get; } = [];
    public List<List<string>> TextureGroups { get; } = [];
    public float Reuse { get => float.IsNaN(_reuse) ? 0 : _reuse; set => _reuse = value; }
    public bool IsFoldout { get; set; }
}

[Record]
public class AtlasBuilderResolutionAtlas
{
    [Stored] public float _wastage;
    [Stored] public int _width, _height;

    public AtlasBuilderResolutionAtlas() { }
    public AtlasBuilderResolutionAtlas(float wastage, int width, int height) => (_wastage, _width, _height) = (wastage, width, height);

    /// <summary>In percent.</summary>
    public float Wastage => _wastage;
    public int Width => _width;
    public int Height => _height;
    public override string ToString() => $"{_width} x {_height}, {_wastage:F2}% of wastage";
}
