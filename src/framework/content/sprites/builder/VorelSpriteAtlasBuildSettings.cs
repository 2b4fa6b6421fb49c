using System.Text.Json.Serialization;
using Vorel.Debugging;
using Vorel.Json;

namespace Vorel.Sprites;

/// <summary>Placement rules of the rectangle packer.</summary>
[Flags]
public enum VorelSpritePackingAlgorithm { BestAreaFit = 1, BestLongSideFit = 2, BestShortSideFit = 4, BottomLeftRule = 8 }

public enum VorelSpriteShaderType { PreMultipliedAlpha, BlendAlpha, Custom }

public enum VorelSpriteTextureCompression { Uncompressed, Reduced16Bit, Compressed }

[Record]
public class VorelSpriteAtlasBuildSettings
{
    public const string DebugTag = nameof(VorelSpriteAtlasBuildSettings);
    public const int DefaultPvrtcExtraPadding = 9, DefaultMaxVerticesCount = 2, DefaultTextureMaximumSize = 1024;
    public const float DefaultColorTolerance = 0.02f, DefaultAlphaTolerance = 0.05f;

    [Stored] public VorelSpriteShaderType ShaderType = VorelSpriteShaderType.BlendAlpha;
    [Stored, JsonIgnore] public Shader? CustomShader;
    [Stored] public bool FixBilinearFiltering = true;
    [Stored] public int BilinearFilteringPassCount = 1;
    [Stored] public float ScaleFactor = 1;
    [Stored] public VorelSpritePackingAlgorithm PackAlgorithms = VorelSpritePackingAlgorithm.BottomLeftRule;
    [Stored] public bool DiscardPaddedTransparency = true, UsePvrtcExtraPadding;
    [Stored] public int PvrtcExtraPadding = DefaultPvrtcExtraPadding;
    [Stored] public bool UseDicing, NormalizeVertices;
    [Stored] public int MaxVerticesCount = DefaultMaxVerticesCount;
    [Stored] public bool DetectIdentical;
    [Stored] public float ColorTolerance = DefaultColorTolerance, AlphaTolerance = DefaultAlphaTolerance;
    [Stored] public bool CanCreateMultipleAtlases = true;
    [Stored] public VorelSpriteTextureCompression AtlasCompression;
    [Stored] public bool UseDithering;
    [Stored] public Color32 DiscardColor = new(255, 0, 255), DiscardColorTolerance = new(0, 0, 0, 0);
    [Stored] public bool AutoSyncFiles = true, UseDiscardColor, UseResolutionInName = true, OverlapVertices = true;
    [Stored] public bool DeleteSourceTextures, UseSpriteGroups, IsInitialized;

    public void CopyFrom(VorelSpriteAtlasBuildSettings other)
    {
        DeserializeJson(SerializeToJson(other), this);
        CustomShader = other.CustomShader;
    }

    public VorelSpriteAtlasBuildSettings Copy()
    {
        VorelSpriteAtlasBuildSettings copy = new();
        copy.CopyFrom(this);
        return copy;
    }

    public static string SerializeToJson(VorelSpriteAtlasBuildSettings settings) => JsonUtility.Write(settings);
    public static void DeserializeJson(string json, VorelSpriteAtlasBuildSettings settingsToOverwrite) => JsonUtility.Populate(json, settingsToOverwrite);
    public static void LogError(string message) => Devorel.LogError(DebugTag, message);
}
