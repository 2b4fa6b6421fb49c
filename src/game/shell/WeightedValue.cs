namespace Velmora;

/// <summary>A value and its weight in a random choice.</summary>
public class WeightedValue<T>(float weight, T value)
{
    readonly float m_Weight = weight;
    readonly T m_Value = value;

    public float Weight => m_Weight;
    public T Value => m_Value;

    public static WeightedValue<T> ChooseByRandom(IReadOnlyCollection<WeightedValue<T>> values)
    {
        if (values.Count == 1) return values.First();
        float rest = Rng.Range(0, values.Sum(it => it.Weight));
        foreach (var it in values)
        {
            if (rest < it.Weight) return it;
            rest -= it.Weight;
        }
        Log.Error("Could not determine the correct weighted selection, returning first item in list");
        return values.First();
    }
}
