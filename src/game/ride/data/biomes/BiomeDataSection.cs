using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>A section of a biome's data that can be written in the form in which it is read.</summary>
public abstract class BiomeDataSection
{
    protected abstract void Write(Hashtable table);

    public Hashtable Serialize()
    {
        JsonTable table = [];
        Write(table);
        return table;
    }

    public void AddToSerialization(Hashtable? table)
    {
        if (table is not null) Write(table);
    }
}

/// <summary>Reads numeric keys. Anything else is reported and replaced by the default.</summary>
readonly struct NumberReader(Hashtable table, string type, string expected, ValidationInfo report)
{
    const double MaxValue = 1000;                     // a damaged file must not ask for an endless world

    public float ReadFloat(string key, float defaultValue)
    {
        if (!table.ContainsKey(key))
        {
            report.AddWarning(DataParser.NotFound(type, key));
            return defaultValue;
        }
        if (table[key] is double number && Math.Abs(number) <= MaxValue) return (float)number;
        report.AddError("(" + type + ") Config key " + key + " expects value of type " + expected + ". Using default value.");
        return defaultValue;
    }
}
