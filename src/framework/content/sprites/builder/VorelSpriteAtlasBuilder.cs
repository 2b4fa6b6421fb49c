namespace Vorel.Sprites.AtlasBuilder;

/// <summary>Input and output of an atlas build: source images, sizes, settings, and the results of the last build.</summary>
public class VorelSpriteAtlasBuilder : Component, IStored
{
    public const int DefaultPvrtcExtraPadding = VorelSpriteAtlasBuildSettings.DefaultPvrtcExtraPadding,
        DefaultMaxVerticesCount = VorelSpriteAtlasBuildSettings.DefaultMaxVerticesCount,
        DefaultTextureMaximumSize = VorelSpriteAtlasBuildSettings.DefaultTextureMaximumSize;
    public const float DefaultColorTolerance = VorelSpriteAtlasBuildSettings.DefaultColorTolerance,
        DefaultAlphaTolerance = VorelSpriteAtlasBuildSettings.DefaultAlphaTolerance;

    [Stored] public VorelSpriteAtlasBuilderTextureListContainer _textureInfoContainer = new();
    [Stored] public List<VorelSpriteAtlasBuilderTextureListContainer> _textureGroupInfoContainers = [new()];
    [Stored] public List<AtlasBuilderResolution> _resolutions = [];

    /// <summary>Old location of the settings, from before they had their own record.</summary>
    [Stored] public VorelSpriteShaderType ShaderType = VorelSpriteShaderType.BlendAlpha;
    [Stored] public Shader? CustomShader;
    [Stored] public bool FixBilinearFiltering = true;
    [Stored] public int BilinearFilteringPassCount = 1;
    [Stored] public float ScaleFactor = 1;
    [Stored] public VorelSpritePackingAlgorithm PackAlgorithms = VorelSpritePackingAlgorithm.BottomLeftRule;
    [Stored] public bool UsePvrtcExtraPadding;
    [Stored] public int PvrtcExtraPadding = DefaultPvrtcExtraPadding;
    [Stored] public bool UseDicing, NormalizeVertices;
    [Stored] public int MaxVerticesCount = DefaultMaxVerticesCount;
    [Stored] public bool DetectIdentical;
    [Stored] public float ColorTolerance = DefaultColorTolerance;
    [Stored] public float AlphaTolerance = DefaultAlphaTolerance;
    [Stored] public bool CanCreateMultipleAtlases = true;
    [Stored] public VorelSpriteTextureCompression AtlasCompression;
    [Stored] public bool AutoSyncFiles = true, UseResolutionInName = true;

    [Stored] public VorelSpriteAtlasBuildSettings _settings = new();
    [Stored] public int _finalAtlasWidth, _finalAtlasHeight;
    [Stored] public float _finalAtlasWastage;
    [Stored] public VorelSpriteAtlasData? _atlasData;
    [Stored] public Material[]? AtlasMaterials;
    [Stored] public Texture[]? AtlasTextures;

    public VorelSpriteAtlasBuilderTextureListContainer TextureInfoContainer { get => _textureInfoContainer; set => _textureInfoContainer = value; }
    public List<VorelSpriteAtlasBuilderTextureListContainer> TextureGroupInfoContainers { get =>
        _textureGroupInfoContainers; set => _textureGroupInfoContainers = value; }
    public List<AtlasBuilderResolution> Resolutions { get => _resolutions; set => _resolutions = value; }
    public VorelSpriteAtlasBuildSettings Settings { get => _settings; set => _settings = value; }
    public int FinalAtlasWidth { get => _finalAtlasWidth; set => _finalAtlasWidth = value; }
    public int FinalAtlasHeight { get => _finalAtlasHeight; set => _finalAtlasHeight = value; }
    public float FinalAtlasWastage { get => _finalAtlasWastage; set => _finalAtlasWastage = value; }
    public VorelSpriteAtlasData? AtlasData { get => _atlasData; set => _atlasData = value; }
    public int NumberOfAtlases => AtlasTextures?.Length ?? 0;

    public void Initialize()
    {
        if (_resolutions.Count == 0) _resolutions.Add(new());
        _settings.IsInitialized = true;
    }

    public virtual void BeforeStore() => CheckSettingsFormat();
    public virtual void AfterLoad() { }

    /// <summary>Migrates settings from the old fields, once.</summary>
    public void CheckSettingsFormat()
    {
        if (_settings.IsInitialized) return;
        var settings = _settings;
        (settings.ShaderType, settings.CustomShader, settings.FixBilinearFiltering, settings.BilinearFilteringPassCount) =
            (ShaderType, CustomShader, FixBilinearFiltering, BilinearFilteringPassCount);
        (settings.ScaleFactor, settings.PackAlgorithms, settings.UsePvrtcExtraPadding, settings.PvrtcExtraPadding) =
            (ScaleFactor, PackAlgorithms, UsePvrtcExtraPadding, PvrtcExtraPadding);
        (settings.UseDicing, settings.NormalizeVertices, settings.MaxVerticesCount, settings.DetectIdentical) =
            (UseDicing, NormalizeVertices, MaxVerticesCount, DetectIdentical);
        settings.ColorTolerance = ColorTolerance;
        settings.AlphaTolerance = AlphaTolerance;
        settings.CanCreateMultipleAtlases = CanCreateMultipleAtlases;
        settings.AtlasCompression = AtlasCompression;
        settings.AutoSyncFiles = AutoSyncFiles;
        settings.UseResolutionInName = UseResolutionInName;
        settings.IsInitialized = true;
    }
}
