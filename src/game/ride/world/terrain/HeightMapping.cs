namespace Velmora;

/// <summary>The hills: a height map in a texture's red channel, tiled endlessly.</summary>
public sealed class HeightMapping : Component
{
    public static readonly Coord2 DEFAULT_MAP_FOCUS = new(256, 128);

    [Stored] public Texture? m_Texture;

    float[,] m_HeightMap = new float[0, 0];
    readonly int[] m_MapLength = new int[2];
    Color32[]? m_TexturePixels;
    Coord2 m_CurrentMapFocus;
    Topography m_Topography = null!;
    float m_ElevationThreshold, m_DepthScale, m_AltitudeScale;
    Coord2 m_PixelAspect = Coord2.one;

    /// <summary>Map position under the terrain's center.</summary>
    public Coord2 CurrentMapFocus { get => m_CurrentMapFocus; set => m_CurrentMapFocus = value; }
    public float MaxElevationChange => m_Topography.DepthScale + m_Topography.AltitudeScale;

    public void Initialize(Topography? topography, float aspectRatio)
    {
        m_Topography = topography ?? new Topography(0, 0, 15);
        m_ElevationThreshold = m_Topography.ElevationThreshold;
        m_DepthScale = m_Topography.DepthScale;
        m_AltitudeScale = m_Topography.AltitudeScale;
        if (m_TexturePixels == null && m_Texture != null)
        {
            m_TexturePixels = [.. m_Texture.Pixels];
            m_MapLength[0] = m_Texture.Width;
            m_MapLength[1] = m_Texture.Height;
            m_HeightMap = new float[m_MapLength[0], m_MapLength[1]];
            Resources.Unload(m_Texture);
            m_Texture = null;
        }
        CalculateHeightMap();
        m_PixelAspect = new(1, (int)MathF.Round(aspectRatio));
        m_CurrentMapFocus = DEFAULT_MAP_FOCUS;
    }

    public void CalculateHeightMap()
    {
        for (int y = 0; y < m_MapLength[1]; y++)
            for (int x = 0; x < m_MapLength[0]; x++) m_HeightMap[x, y] = ApplyTopographyToMapPoint(m_TexturePixels![y * m_MapLength[0] + x].R / 256f);
    }

    public float ApplyTopographyToMapPoint(float depthRatio) =>
        depthRatio < m_ElevationThreshold ? -depthRatio * m_DepthScale : (depthRatio - m_ElevationThreshold) * m_AltitudeScale;

    /// <summary>Returns 0 if there is no texture.</summary>
    public float GetTextureMapHeight(Coord2 vertexCoord)
    {
        if (m_HeightMap.Length == 0) return 0;
        var p = vertexCoord + m_CurrentMapFocus;
        return m_HeightMap[Coord2.Modulo(m_PixelAspect.x * p.x, m_MapLength[0]), Coord2.Modulo(m_PixelAspect.y * p.y, m_MapLength[1])];
    }
}
