namespace Vorel.Sprites
{
    /// <summary>Where the builder placed the pivot of a sprite.</summary>
    public enum VorelSpriteAnchor
    {
        TopLeft, TopCenter, TopRight, MiddleLeft, MiddleCenter, MiddleRight, BottomLeft, BottomCenter, BottomRight, Custom
    }

    /// <summary>A sprite at one resolution: its mesh and the path of its material.</summary>
    [Record]
    public sealed class SpriteData
    {
        [Stored] public string? Name;
        [Stored] public Vector3[]? Vertices;
        [Stored] public Vector2[]? Uvs;
        [Stored] public int[] Indices = [0, 3, 1, 2, 3, 0];
        [Stored] public string? Material;
        [Stored] public string? SourceTextureGuid;
        [Stored] public VorelSpriteAnchor Anchor;
    }
}

namespace Vorel.Sprites.Legacy
{
    /// <summary>The older format, which holds the material itself.</summary>
    [Record]
    public sealed class LegacySpriteData
    {
        [Stored] public string? Name;
        [Stored] public Vector3[]? Vertices;
        [Stored] public Vector2[]? Uvs;
        [Stored] public int[] Indices = [0, 3, 1, 2, 3, 0];
        [Stored] public Material? Material;
        [Stored] public string? SourceTextureGuid;
    }
}
