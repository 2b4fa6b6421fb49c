// Content manifests: what the server offers, and what this device has.
using System.Text;
using Vorel.Debugging;
using Vorel.Downloads.FileIO;
using Vorel.Json;

namespace Vorel.Downloads.Manifest;

public abstract class Manifest : IEnumerable<string>
{
    protected Dictionary<string, ManifestData?> ManifestInternal = new(StringComparer.Ordinal);

    /// <summary>Enumerates a sorted copy of the paths.</summary>
    public virtual IEnumerator<string> GetEnumerator() => ((IEnumerable<string>)ManifestInternal.Keys.Order(StringComparer.Ordinal).ToArray()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public abstract string LocalFileName { get; }
    public virtual ManifestData CreateData() => new();

    public ManifestData? this[string path] => ManifestInternal.GetValueOrDefault(path);
    public bool Contains(string path) => ManifestInternal.ContainsKey(path);
    public string GetHash(string path) => this[path]?.Hash ?? "";
    public string FilePath => Files.PersistentAssets.RelativeToAbsolutePath(LocalFileName);

    public string ToJson()
    {
        JsonTable all = new();
        foreach (string path in this)
        {
            if (this[path] is { } data) all[path] = data.ToHashtable();
            else Log.Info("ManifestData is null!");
        }
        return VorelJson.JSONEncode(all, true, true) ?? "{}";
    }

    /// <summary>Skips paths that lead out of the content folder.</summary>
    public void ParseJSON(string json)
    {
        ManifestInternal = new(StringComparer.Ordinal);
        foreach (DictionaryEntry entry in json.HashtableFromJson())
        {
            if (entry is not { Key: string path, Value: Hashtable values }) continue;
            if (!AssetDirectory.IsSafe(path))
            {
                Log.Warning($"{LocalFileName} lists {path}, which is outside the content folder.");
                continue;
            }
            var data = CreateData();
            data.ParseHashtable(values);
            ManifestInternal[path] = data;
        }
    }

    public static T Create<T>() where T : Manifest, new() => new();

    public static T CreateOrLoad<T>() where T : Manifest, new()
    {
        T manifest = new();
        try
        {
            if (File.Exists(manifest.FilePath) && Encoding.UTF8.GetString(AtomicFile.Read(manifest.FilePath)) is { Length: > 0 } text)
                return FromJSON<T>(text.TrimStart('\uFEFF'));
        }
        catch (Exception error) when (FileErrors.Is(error)) { Log.Warning($"{manifest.LocalFileName} cannot be read: {error.Message}"); }
        return manifest;
    }

    public static T FromJSON<T>(string json) where T : Manifest, new()
    {
        T manifest = new();
        manifest.ParseJSON(json);
        return manifest;
    }
}

/// <summary>Only a new download from the server replaces it.</summary>
public class ServerManifest : Manifest
{
    public const string Filename = "Manifest.json";
    public override string LocalFileName => Filename;
}

public class LocalManifest : Manifest
{
    public const string Filename = "Local.json", DevorelTag = "LocalManifest";
    bool _cacheChanged;

    public override string LocalFileName => Filename;
    public override ManifestData CreateData() => new LocalManifestData();
    public new LocalManifestData? this[string path] => base[path] as LocalManifestData;

    public void Add(string path, LocalManifestData data, bool saveImmediate)
    {
        Devorel.Log(DevorelTag, "Adding " + path);
        ManifestInternal.Add(path, data);
        MarkChanged(saveImmediate);
    }

    public void Add(string path, ManifestData data, bool saveImmediate) => Add(path, new LocalManifestData(data), saveImmediate);

    public void AddFromServerManifest(string path, bool saveImmediate)
    {
        if (ManifestManager.ServerManifest?[path] is { } offered) Add(path, offered, saveImmediate);
    }

    public void Update(string path, LocalManifestData? data, bool saveImmediate)
    {
        if (data is null) return;
        data.Exists = true;
        ManifestInternal[path] = data;
        MarkChanged(saveImmediate);
    }

    public void Remove(string path, bool saveImmediate)
    {
        Devorel.Log(DevorelTag, "Removing " + path);
        ManifestInternal.Remove(path);
        Files.PersistentAssets.Delete(path);
        MarkChanged(saveImmediate);
    }

    internal void MarkChanged(bool saveImmediate = false)
    {
        _cacheChanged = true;
        if (saveImmediate) Save();
    }

    /// <summary>Written atomically: a truncated manifest would lose track of everything. If the disk is full, the next call tries again.</summary>
    public void Save()
    {
        if (!_cacheChanged) return;
        try
        {
            AssetDownloadHandler.CreateContainingPath(FilePath);
            AtomicFile.Write(FilePath, Encoding.UTF8.GetBytes(ToJson()));
            Devorel.Log(DevorelTag, "Saving");
            _cacheChanged = false;
        }
        catch (Exception error) when (FileErrors.Is(error)) { Log.Warning($"{LocalFileName} cannot be written: {error.Message}"); }
    }

    public IEnumerable<LocalManifestData> GetActiveDownloads() => this.Select(path => this[path]).OfType<LocalManifestData>().Where(it => it.Downloading);
    public int ActiveDownloadCount => GetActiveDownloads().Count();
}
