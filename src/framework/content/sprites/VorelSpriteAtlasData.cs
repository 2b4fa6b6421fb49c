using Vorel.Sprites.Legacy;

namespace Vorel.Sprites;

/// <summary>The sprites of an atlas: their names, and for each resolution their meshes and materials.</summary>
public class VorelSpriteAtlasData : Component
{
    const int InvalidResolutionIndex = -1;

    [Stored] public List<AtlasDataResolution> _resolutions = [];
    [Stored] public List<string> _sprites = [];
    [Stored] public string? _atlasName;
    [Stored] public string? _createdVersion, _generatedVersion;
    [Stored] public List<LegacySpriteData>? _spriteDataList;
    int _currentResolutionIndex = InvalidResolutionIndex;

    public string? AtlasName { get => _atlasName; set => _atlasName = value; }
    public List<string> Sprites { get => _sprites; set => _sprites = value; }

    /// <summary>Sorted from the largest scale to the smallest. The last one is the default.</summary>
    public List<AtlasDataResolution> Resolutions { get => _resolutions; set => _resolutions = value; }
    public List<LegacySpriteData>? LegacySpriteDataList { get => _spriteDataList; set => _spriteDataList = value; }
    public int SpriteCount => _sprites.Count;
    public string? CreatedVersion => _createdVersion;
    public string? GeneratedVersion => _generatedVersion;
    public List<SpriteData> SpriteDataList => GetCurrentResolutionSpriteDatas();

    public SpriteData GetSpriteDataByIndex(int index) => GetSpriteDataByIndex(_resolutions.Count - 1, index);

    public SpriteData GetSpriteDataByIndex(int resolution, int index) =>
        _resolutions.Count == 0 ? new() : _resolutions[resolution].SpriteDataList[_sprites[index]];

    /// <summary>Always uses the resolution selected by the first call.</summary>
    public virtual SpriteData GetCurrentResolutionSpriteDataByIndex(int index)
    {
        if (_resolutions.Count == 0) return new();
        if (_currentResolutionIndex == InvalidResolutionIndex) _currentResolutionIndex = GetCurrentResolutionIndex();
        return GetSpriteDataByIndex(_currentResolutionIndex, index);
    }

    public virtual List<SpriteData> GetCurrentResolutionSpriteDatas() =>
        _resolutions.Count == 0 ? [] : _resolutions[GetCurrentResolutionIndex()].SpriteDataList.Values;

    /// <summary>Returns the index of the largest scale covered by the screen's density, else of the smallest.</summary>
    public virtual int GetCurrentResolutionIndex()
    {
        int index = _resolutions.Count - 1;
        float screenScale = VorelSprite.ScreenScale;
        for (int i = index; i >= 0 && _resolutions[i].Scale <= screenScale; i--) index = i;
        return index;
    }
}
