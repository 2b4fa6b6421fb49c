using System.Text.RegularExpressions;

namespace Vorel.Sprites.AtlasBuilder;

/// <summary>A source image of an atlas and its pivot.</summary>
[Record]
public class VorelSpriteAtlasBuilderTextureInfo
{
    [Stored] public string? _texturePath, _name;
    [Stored] public VorelSpriteAnchor _anchor = VorelSpriteAnchor.MiddleCenter;
    [Stored] public float _customAnchorX, _customAnchorY;
    [Stored] public bool _overlapVertices, _isEmpty;

    public VorelSpriteAtlasBuilderTextureInfo() { }
    public VorelSpriteAtlasBuilderTextureInfo(string texturePath) => TexturePath = texturePath;

    /// <summary>Setting it also derives the name from the file name.</summary>
    public string? TexturePath
    {
        get => _texturePath;
        set
        {
            _texturePath = value;
            string file = Path.GetFileName(value ?? ""), extension = Path.GetExtension(file);
            _name = extension == "" ? file : file.Replace(extension, "");
        }
    }

    public string? Name { get => _name; set => _name = value; }
    public VorelSpriteAnchor Anchor { get => _anchor; set => _anchor = value; }
    public float CustomAnchorX { get => _customAnchorX; set => _customAnchorX = value; }
    public float CustomAnchorY { get => _customAnchorY; set => _customAnchorY = value; }
    public bool OverlapVertices { get => _overlapVertices; set => _overlapVertices = value; }
    public bool IsEmpty { get => _isEmpty; set => _isEmpty = value; }
}

/// <summary>The source images of an atlas, or of one of its groups.</summary>
[Record]
public partial class VorelSpriteAtlasBuilderTextureListContainer
{
    static readonly Regex s_regex = DigitsOrText();
    [Stored] public List<VorelSpriteAtlasBuilderTextureInfo> TextureInfos = [];

    public VorelSpriteAtlasBuilderTextureInfo this[int index] { get => TextureInfos[index]; set => TextureInfos[index] = value; }
    public int Count => TextureInfos.Count;
    public void Clear() => TextureInfos.Clear();
    public void RemoveAt(int index) => TextureInfos.RemoveAt(index);
    public void RemoveRange(int index, int count) => TextureInfos.RemoveRange(index, count);
    public int FindIndex(Predicate<VorelSpriteAtlasBuilderTextureInfo> predicate) => TextureInfos.FindIndex(predicate);
    public bool Contains(string path) => TextureInfos.Exists(info => info.TexturePath == path);
    public void Add(string path) => TextureInfos.Add(new(path));
    public void AddTextureInfo(VorelSpriteAtlasBuilderTextureInfo info) => TextureInfos.Add(info);

    /// <summary>Removes only the first match.</summary>
    public void Remove(Predicate<VorelSpriteAtlasBuilderTextureInfo> predicate)
    {
        int index = FindIndex(predicate);
        if (index >= 0) RemoveAt(index);
    }

    public void SetOverlapForAll(bool overlap)
    {
        foreach (var info in TextureInfos) info.OverlapVertices = overlap;
    }

    public void SortByName() => TextureInfos.Sort(CompareTextureName);

    public static int CompareTextureName(VorelSpriteAtlasBuilderTextureInfo? a, VorelSpriteAtlasBuilderTextureInfo? b)
    {
        if (string.IsNullOrEmpty(a?.Name)) return string.IsNullOrEmpty(b?.Name) ? 0 : -1;
        return string.IsNullOrEmpty(b?.Name) ? 1 : NaturalSort(a.Name, b.Name);
    }

    /// <summary>Natural order: sprite2 comes before sprite10.</summary>
    public static int NaturalSort(string string1, string string2)
    {
        int longest = s_regex.Matches(string1).Concat(s_regex.Matches(string2)).Max(match => (int?)match.Length) ?? 0;
        string Padded(string text) => s_regex.Replace(text, match =>
            int.TryParse(match.Value, NumberStyles.Any, CultureInfo.InvariantCulture, out int number)
                ? number.ToString(new string('0', longest), CultureInfo.InvariantCulture) : match.Value);
        return string.Compare(Padded(string1), Padded(string2), StringComparison.CurrentCulture);
    }

    [GeneratedRegex(@"\d+|\D+")]
    private static partial Regex DigitsOrText();
}
