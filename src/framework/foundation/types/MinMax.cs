namespace Vorel.Types;

[Record]
public struct MinMaxFloat(float min, float max)
{
    [Stored] public float Min = min;
    [Stored] public float Max = max;

    public readonly float GetRandomValue() => Rng.Range(Min, Max);                        // both inclusive
    public readonly float Lerp(float ratio) => Min + Math.Clamp(ratio, 0, 1) * (Max - Min);
}

[Record]
public struct MinMaxInt(int min, int max)
{
    [Stored] public int Min = min;
    [Stored] public int Max = max;

    public readonly int GetRandomValue() => Rng.Range(Min, Max);                          // maximum exclusive
    public readonly float Lerp(float ratio) => Min + Math.Clamp(ratio, 0, 1) * (Max - Min);
}
