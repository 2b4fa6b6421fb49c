using System.Reflection;

namespace Engine;

/// <summary>Names each cached texture and mesh after everything that determines its contents (see CodeHasher), so that changes to other
/// code do not invalidate it.</summary>
static class CacheKeys
{
    static readonly Dictionary<Assembly, Dictionary<string, string>> keysByStage = [];
    static CodeHasher? hasher;

    internal static string KeyOf(AssetRegistry.CachedAsset asset)
    {
        lock (keysByStage)
        {
            var names = KeysOf(asset.Stage);
            if (names.TryGetValue(asset.Id, out string? name)) return name;
            string computed = ComputeKey(asset);
            if (!keysInUse.TryGetValue(computed, out name)) keysInUse[computed] = name = reloadId.Length == 0 ? computed : AssetCache.FileNameOf(computed, reloadId);
            return names[asset.Id] = name;
        }
    }

    static readonly Dictionary<string, string> keysInUse = [];                             // assets unaffected by a code change keep their file
    static string reloadId = "";

    /// <summary>For hot reload. The process may still hold state of older code, so other runs must not reuse what it generates from now on.</summary>
    internal static void Invalidate()
    {
        lock (keysByStage)
        {
            foreach (var names in keysByStage.Values)
            {
                foreach (string name in names.Values) keysInUse.TryAdd(name, name);
                names.Clear();
            }
            hasher = null;
            reloadId = Guid.NewGuid().ToString();
        }
    }

    /// <summary>Keys of everything that the stage caches, and of this list, which is the same on every system and made once per build.</summary>
    internal static Dictionary<string, string> KeysOf(Assembly stage)
    {
        lock (keysByStage)
        {
            if (keysByStage.TryGetValue(stage, out var names)) return names;
            string list = AssetCache.FileNameOf("makers", string.Join(' ', AssembliesBelow(stage).Select(it => it.ManifestModule.ModuleVersionId)));
            var assets = AssetRegistry.Current.CachedAssets.Where(it => it.Stage == stage);
            names = AssetCache.GetText(list, () => string.Join('\n', assets.Select(it => it.Id + "\t" + ComputeKey(it))))
                .Split('\n').Select(line => line.Split('\t')).Append(["", list]).ToDictionary(it => it[0], it => it[1]);
            keysByStage[stage] = names;
            foreach (var it in assets) KeyOf(it);                                          // the list lacks those whose path holds the length of a changed file
            AssetCache.DeleteStaleShipped(list, names.Values);
            return names;
        }
    }

    static string ComputeKey(AssetRegistry.CachedAsset asset) =>
        AssetCache.FileNameOf(asset.Path, (hasher ??= new(AssembliesBelow(asset.Stage))).Hash(asset.Create));

    // The assembly and those it references, down to the engine.
    static List<Assembly> AssembliesBelow(Assembly top)
    {
        List<Assembly> all = [top];
        for (int i = 0; i < all.Count; i++)
            foreach (var below in all[i].GetReferencedAssemblies())
                if (below.Name!.StartsWith("Velmora.", StringComparison.Ordinal) && !all.Exists(it => it.GetName().Name == below.Name))
                    all.Add(Assembly.Load(below));
        return all;
    }
}
