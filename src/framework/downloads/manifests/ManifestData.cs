using System.Reflection;
using System.Runtime.CompilerServices;
using Vorel.Json;

namespace Vorel.Downloads.Manifest;

/// <summary>One file in a manifest.</summary>
public class ManifestData
{
    protected static readonly char[] s_memberVariablePrefix = ['m', '_'];
    public const BindingFlags ToHashtableFlags = BindingFlags.Instance | BindingFlags.NonPublic;
    public const string OutputStringFormat = "  {0} = {1}";

    string? _hash, _date;

    public string? Hash { get => _hash; set => _hash = value; }
    public string? Date { get => _date; set => _date = value; }                           // as sent by the server

    public Hashtable ToHashtable() => ToHashtable(this);

    /// <summary>Puts the fields of the derived class before the common ones.</summary>
    public static Hashtable ToHashtable(ManifestData data)
    {
        JsonTable table = new();
        for (var type = data.GetType(); type != null && type != typeof(object); type = type.BaseType)
            foreach (var field in type.GetFields(ToHashtableFlags | BindingFlags.DeclaredOnly))
            {
                string key = field.Name.TrimStart(s_memberVariablePrefix).ToLowerInvariant(), value = field.GetValue(data)?.ToString() ?? "";
                if (key.Length > 0 && value.Length > 0) table[key] = value;
            }
        return table;
    }

    public void ParseHashtable(Hashtable ht) => ParseHashtable(ht, this);

    /// <summary>Unreadable values keep their default: one corrupt entry must not invalidate the whole manifest.</summary>
    public static void ParseHashtable(Hashtable ht, ManifestData data)
    {
        foreach (var property in data.GetType().GetProperties())
        {
            if (ht[property.Name.ToLowerInvariant()] is not { } value) continue;
            if (property.PropertyType == typeof(string)) property.SetValue(data, value.ToString());
            else if (bool.TryParse(value.ToString(), out bool flag)) property.SetValue(data, flag);
        }
    }

    public override string ToString() =>
        "[ManifestData\n" + string.Join("\n", ToHashtable().Cast<DictionaryEntry>().Select(it => string.Format(OutputStringFormat, it.Key, it.Value))) + "]";

    public static bool operator ==(ManifestData? a, ManifestData? b) => a is null ? b is null : b is not null && a._hash == b._hash;
    public static bool operator !=(ManifestData? a, ManifestData? b) => !(a == b);
    public override bool Equals(object? obj) => ReferenceEquals(this, obj);
    public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);
}

/// <summary>Adds what this device knows about a file.</summary>
public class LocalManifestData : ManifestData
{
    bool _downloading, _exists;

    public LocalManifestData() { }
    public LocalManifestData(ManifestData source) => ParseHashtable(source.ToHashtable());

    public bool Downloading { get => _downloading; set => _downloading = value; }
    public bool Exists { get => _exists; set => _exists = value; }

    /// <summary>Overwrites its values with those that the other one has.</summary>
    public void Update(ManifestData data)
    {
        var table = ToHashtable();
        foreach (DictionaryEntry it in data.ToHashtable()) table[it.Key] = it.Value;
        ParseHashtable(table);
    }
}
