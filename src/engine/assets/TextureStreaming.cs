using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Prepares the textures of assets that are loaded in mid-game, so that nothing stutters when they are first seen: workers decode
/// them, then a few are uploaded in each frame.</summary>
static class TextureStreaming
{
    const double FrameBudget = 5, LoadingFrameBudget = 20;                                // milliseconds in each frame
    const int MaxDecoded = 8;                                                             // decoded at a time: each takes some megabytes
    static readonly ConditionalWeakTable<EngineObject, List<Texture>> assetTextures = [];  // used to create an asset
    static readonly Dictionary<string, List<Texture>> sceneTextures = [];                 // used by scenes built as a preview
    static List<Texture>? recording;

    static TextureStreaming() => Statics.OnReset(sceneTextures.Clear);

    /// <summary>Creates an asset and records its textures.</summary>
    internal static EngineObject? Create(AssetRegistry.Factory factory)
    {
        var (outer, mine) = (recording, new List<Texture>());
        recording = mine;
        var it = BuildScope.Run(null, factory.Create);
        recording = outer;
        if (it is Texture texture) mine.Add(texture);
        if (it is null || mine.Count == 0) return it;
        assetTextures.Add(it, mine);
        Record(it);
        return it;
    }

    /// <summary>Builds a scene that may load soon, and records its textures.</summary>
    internal static void RecordScene(string scene, Action build)
    {
        var outer = recording;
        sceneTextures[scene] = recording = [];
        build();
        recording = outer;
    }

    /// <summary>Lets workers decode a scene's textures while it is being built.</summary>
    internal static void Preload(string scene)
    {
        foreach (var texture in sceneTextures.GetValueOrDefault(scene, [])) texture.Preload();
    }

    /// <summary>True if the scene's textures are known, or if nothing waits for them.</summary>
    internal static bool IsRecorded(string scene) => !Gpu.IsInitialized || Time.IsFixed || sceneTextures.ContainsKey(scene);

    /// <summary>Calls back when the scene's textures are ready, as far as they are known.</summary>
    internal static void WhenReady(string scene, Action then)
    {
        if (Gpu.IsInitialized && !Time.IsFixed && sceneTextures.TryGetValue(scene, out var mine)) WhenReady(mine, then);
        else then();
    }

    /// <summary>Adds the textures of this asset to whatever is being created now.</summary>
    internal static void Record(EngineObject it)
    {
        if (recording != null && assetTextures.TryGetValue(it, out var mine)) recording.AddRange(mine);
    }

    /// <summary>Calls back when the asset's textures are ready.</summary>
    internal static void WhenReady(EngineObject? it, Action then)
    {
        if (it is null) then();
        else WhenReady(TexturesOf(it is Component part ? part.Node : it), then);
    }

    // Includes those that a template loads only when its copy is activated.
    internal static List<Texture> TexturesOf(EngineObject it)
    {
        var (outer, mine) = (recording, new List<Texture>());
        recording = mine;
        Record(it);
        Component.Preload(it as Node);
        recording = outer;
        return mine;
    }

    internal static void WhenReady(List<Texture> mine, Action then) => UploadNext(mine, 0, then);

    static void UploadNext(List<Texture> all, int at, Action then)
    {
        while (at < all.Count && all[at].IsUploaded) at++;
        if (!Gpu.IsInitialized || at >= all.Count)
        {
            then();
            return;
        }
        for (int i = at; i < all.Count && i < at + MaxDecoded; i++) all[i].Preload();
        double max = ShaderWarmup.IsWorldHidden ? LoadingFrameBudget : FrameBudget;
        long begun = Stopwatch.GetTimestamp();
        while (at < all.Count && (Time.IsFixed || all[at].IsDecoded))       // fixed steps: runs must not depend on the workers' speed
        {
            if (at + MaxDecoded < all.Count) all[at + MaxDecoded].Preload();  // or it would be decoded here
            try { all[at++].EnsureUploaded(); }
            catch (Exception error) { Log.Error(error); }                   // the caller goes on without it
            if (Time.IsFixed || Stopwatch.GetElapsedTime(begun).TotalMilliseconds > max) break;
        }
        MainThread.Post(() => UploadNext(all, at, then));
    }
}
