namespace Velmora.Stage;

/// <summary>The colors of one biome for everything that stands on its road. Cut: sawn wood; Cover: the moss, snow or sand on top.</summary>
sealed record TrackColors(eBiomeId Id, int Wood, int Cut, int Cover, int Stone, int DarkLeaf, int LightLeaf, int Petal, int BlossomCenter)
{
    public string Asset => Vorel.Extensions.EnumExtensions.EnumToAssetName(Id.Value);

    public static readonly TrackColors
        Woods = new(eBiomeId.EVERBLOOM_WOODS, 0x84583C, 0xF0C890, 0x8CC24A, 0x9C96B4, 0x3F8F50, 0xB4E062, 0xFFA8CC, 0xFFE27A),
        Fields = new(eBiomeId.FLOWER_FIELDS, 0xC89A62, 0xFFE6B0, 0xA4D04E, 0xBDB2A6, 0x5CA23E, 0xD2E868, 0xFF5A78, 0xFFD84A),
        Tundra = new(eBiomeId.TUNDRA_FOREST, 0x64568A, 0xE0CCD4, 0xF6F8FF, 0x7C8ACC, 0x3C6496, 0xA8CCF0, 0xB8FFF4, 0xFFFFFF),
        Desert = new(eBiomeId.DESERT, 0xA8603E, 0xF6CA92, 0xFFD49A, 0xCC6240, 0x4C9A6C, 0xA4D67E, 0xFF5FA4, 0xFFE27A),
        Jungle = new(eBiomeId.JUNGLE, 0x74563A, 0xE2BC82, 0x74C44C, 0x94AE98, 0x2E7E48, 0x94D64E, 0xFF6288, 0xFFE66A);

    public static readonly TrackColors[] All = [.. BiomeLook.All.Select(look => look.TrackColors)];
}
