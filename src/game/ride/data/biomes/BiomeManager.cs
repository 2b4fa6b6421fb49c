using System.Collections;
using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>The table of all biomes.</summary>
public sealed class BiomeManager
{
    const string FileKey = "Biomes";

    static BiomeManager? m_Instance;
    static BiomeManager() => Statics.OnReset(Kill);

    Dictionary<eBiomeId, BiomeData> m_BiomeDatas = [];

    public static BiomeManager Instance => m_Instance ??= new();
    public static bool IsInstanceNull => m_Instance is null;
    public static void Kill() => m_Instance = null;

    public void Initialize()
    {
        if (!Replace(ServerCopy.Local(FileKey, DataServerCallback))) Replace(ServerCopy.BuiltIn(FileKey));
    }

    public void DataServerCallback(DataServerRequest request)
    {
        if (ServerCopy.Answer(request) is { } file) Replace(file);
    }

    bool Replace(JsonFile file)
    {
        Dictionary<eBiomeId, BiomeData> biomes = Load(file, "");
        if (biomes.Count > 0) m_BiomeDatas = biomes;
        else ServerCopy.ReportUnusable(FileKey);
        return biomes.Count > 0;
    }

    /// <summary>A biome that the table lacks gets the default values: a ride always has a world.</summary>
    public BiomeData GetBiomeData(eBiomeId biomeId) => m_BiomeDatas.TryGetValue(biomeId, out BiomeData? data) ? data : new(biomeId, null);

    public ValidationInfo ValidationInfo => ValidationInfo.Of(m_BiomeDatas.Values.Select(it => it.ValidationInfo));

    public static Dictionary<eBiomeId, BiomeData> Load(JsonFile jsonFile, string requestedBiome)
    {
        Dictionary<eBiomeId, BiomeData> biomes = [];
        foreach (string key in jsonFile.GetAllKeys())
        {
            if (requestedBiome.Length > 0 && key != requestedBiome) continue;
            try
            {
                eBiomeId id = key;
                biomes.Add(id, new(id, jsonFile.GetObjectValue(key, null) as Hashtable));
            }
            catch (InvalidCastException error)
            {
                if (!DataText.IsHash(key)) Log.Error("BiomeManager: Invalid biome '" + key + ". Error: " + error.Message);
            }
        }
        EngineObject.Destroy(jsonFile);
        return biomes;
    }

    public static Dictionary<eBiomeId, BiomeData> LoadImmediate(string requestedBiome) => Load(ServerCopy.BuiltIn(FileKey), requestedBiome);
    public static Dictionary<eBiomeId, BiomeData> LoadImmediate(eBiomeId requestedBiome) => LoadImmediate(requestedBiome.Value);
}
