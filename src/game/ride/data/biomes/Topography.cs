using System.Collections;

namespace Velmora;

/// <summary>Height and depth of a biome's terrain.</summary>
public sealed class Topography : BiomeDataSection
{
    const string ThresholdKey = "ElevationThreshold", DepthKey = "MaxTerrainDepth", AltitudeKey = "MaxTerrainAltitude";

    public Topography() { }
    public Topography(float elevationThreshold, float depthScale, float altitudeScale) => SetValues(elevationThreshold, depthScale, altitudeScale);

    public Topography(Hashtable? serialization)
    {
        NumberReader reader = new(serialization ?? [], nameof(Topography), "float", Validation);
        SetValues(reader.ReadFloat(ThresholdKey, ElevationThreshold), reader.ReadFloat(DepthKey, DepthScale), reader.ReadFloat(AltitudeKey, AltitudeScale));
    }

    public float ElevationThreshold { get; private set; }
    public float DepthScale { get; private set; }
    public float AltitudeScale { get; private set; } = 15;
    public ValidationInfo Validation { get; } = new();

    public void SetValues(float elevationThreshold, float depthScale, float altitudeScale) =>
        (ElevationThreshold, DepthScale, AltitudeScale) = (elevationThreshold, depthScale, altitudeScale);

    protected override void Write(Hashtable table)
    {
        table[ThresholdKey] = ElevationThreshold;
        table[DepthKey] = DepthScale;
        table[AltitudeKey] = AltitudeScale;
    }
}

/// <summary>How far the path may bend, in columns and rows of the terrain.</summary>
public sealed class PathDeviation : BiomeDataSection
{
    const string HorizontalKey = "MaxHorizontalPathDeviation", MinForwardKey = "MinForwardPathDeviation", MaxForwardKey = "MaxForwardPathDeviation";

    public PathDeviation() { }
    public PathDeviation(int maxHorizontalDeviation, int minForwardDeviation, int maxForwardDeviation) =>
        SetValues(maxHorizontalDeviation, minForwardDeviation, maxForwardDeviation);

    public PathDeviation(Hashtable? serialization)
    {
        NumberReader reader = new(serialization ?? [], nameof(PathDeviation), "int", Validation);
        SetValues((int)reader.ReadFloat(HorizontalKey, MaxHorizontalDeviation), (int)reader.ReadFloat(MinForwardKey, MinForwardDeviation),
            (int)reader.ReadFloat(MaxForwardKey, MaxForwardDeviation));
    }

    public int MaxHorizontalDeviation { get; private set; } = 2;
    public int MinForwardDeviation { get; private set; } = 14;
    public int MaxForwardDeviation { get; private set; } = 28;
    public ValidationInfo Validation { get; } = new();

    public void SetValues(int maxHorizontalDeviation, int minForwardDeviation, int maxForwardDeviation) =>
        (MaxHorizontalDeviation, MinForwardDeviation, MaxForwardDeviation) = (maxHorizontalDeviation, minForwardDeviation, maxForwardDeviation);

    protected override void Write(Hashtable table)
    {
        table[HorizontalKey] = MaxHorizontalDeviation;
        table[MinForwardKey] = MinForwardDeviation;
        table[MaxForwardKey] = MaxForwardDeviation;
    }
}
