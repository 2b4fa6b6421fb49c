namespace Vorel.Sprites;

/// <summary>A size in which an atlas is built. Sorts from large to small.</summary>
[Record]
public abstract class AssetResolution : IComparable<AssetResolution>
{
    public const int DefaultTextureMaximumSize = 1024, DefaultDicingSize = 64;

    [Stored] public float _scale = 1;
    [Stored] public int _maxAtlasSize = DefaultTextureMaximumSize, _dicingSize = DefaultDicingSize;
    [Stored] public bool _isEnabled = true;

    public float Scale { get => _scale; set { if (value > 0) _scale = value; } }
    public int MaxAtlasSize { get => _maxAtlasSize; set => _maxAtlasSize = value; }
    public int DicingSize { get => _dicingSize; set { if (value > 1) _dicingSize = value; } }
    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }

    public int CompareTo(AssetResolution? other) => other is null ? -1 : -_scale.CompareTo(other._scale);
    public static bool operator ==(AssetResolution? a, AssetResolution? b) => a is null || b is null ? a is null && b is null : a._scale == b._scale;
    public static bool operator !=(AssetResolution? a, AssetResolution? b) => !(a == b);
    public override bool Equals(object? obj) => ReferenceEquals(this, obj);
    public override int GetHashCode() => System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(this);
    public override string ToString() => $"@{_scale}x";
}
