using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>The table of all biomes.</summary>
public sealed class BiomeManager() : RemoteTable<BiomeManager>(FileKey)
{
    const string FileKey = "Biomes";

    Dictionary<eBiomeId, BiomeData> m_BiomeDatas = [];

    protected override bool Replace(JsonFile file)
    {
        Dictionary<eBiomeId, BiomeData> biomes = Load(file, "");
        if (biomes.Count > 0) m_BiomeDatas = biomes;
        else RemoteFile.ReportUnusable(FileKey);
        return biomes.Count > 0;
    }

    /// <summary>Returns default values for a biome that the table lacks: a ride always has a world.</summary>
    public BiomeData GetBiomeData(eBiomeId biomeId) => m_BiomeDatas.TryGetValue(biomeId, out BiomeData? data) ? data : new(biomeId, null);

    public override ValidationInfo ValidationInfo => ValidationInfo.Combine(m_BiomeDatas.Values.Select(it => it.ValidationInfo));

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
                if (!DataParser.IsHash(key)) Log.Error("BiomeManager: Invalid biome '" + key + ". Error: " + error.Message);
            }
        }
        EngineObject.Destroy(jsonFile);
        return biomes;
    }

    public static Dictionary<eBiomeId, BiomeData> LoadImmediate(string requestedBiome) => Load(RemoteFile.LoadBuiltIn(FileKey), requestedBiome);
    public static Dictionary<eBiomeId, BiomeData> LoadImmediate(eBiomeId requestedBiome) => LoadImmediate(requestedBiome.Value);
}
