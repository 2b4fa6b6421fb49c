using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>A part of a biome's data that can be written as it is read.</summary>
public abstract class BiomePart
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

/// <summary>Reads keys that must hold real numbers; everything else is reported and replaced.</summary>
readonly struct NumberReader(Hashtable table, string type, string expected, ValidationInfo report)
{
    const double Most = 1000;                         // a damaged file must not ask for an endless world

    public float Number(string key, float missing)
    {
        if (!table.ContainsKey(key))
        {
            report.AddWarning(DataText.NotFound(type, key));
            return missing;
        }
        if (table[key] is double number && Math.Abs(number) <= Most) return (float)number;
        report.AddError("(" + type + ") Config key " + key + " expects value of type " + expected + ". Using default value.");
        return missing;
    }
}
