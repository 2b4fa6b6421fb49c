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
        var (outer, textures) = (recording, new List<Texture>());
        recording = textures;
        var it = BuildScope.Run(null, factory.Create);
        recording = outer;
        if (it is Texture texture) textures.Add(texture);
        if (it is null || textures.Count == 0) return it;
        assetTextures.Add(it, textures);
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
    internal static void WhenReady(string scene, Action onReady)
    {
        if (Gpu.IsInitialized && !Time.IsFixed && sceneTextures.TryGetValue(scene, out var textures)) WhenReady(textures, onReady);
        else onReady();
    }

    /// <summary>Adds the textures of this asset to whatever is being created now.</summary>
    internal static void Record(EngineObject it)
    {
        if (recording != null && assetTextures.TryGetValue(it, out var textures)) recording.AddRange(textures);
    }

    /// <summary>Calls back when the asset's textures are ready.</summary>
    internal static void WhenReady(EngineObject? it, Action onReady)
    {
        if (it is null) onReady();
        else WhenReady(TexturesOf(it is Component component ? component.Node : it), onReady);
    }

    // Includes those that a template loads only when its copy is activated.
    internal static List<Texture> TexturesOf(EngineObject it)
    {
        var (outer, textures) = (recording, new List<Texture>());
        recording = textures;
        Record(it);
        Component.Preload(it as Node);
        recording = outer;
        return textures;
    }

    internal static void WhenReady(List<Texture> textures, Action onReady) => UploadNext(textures, 0, onReady);

    static void UploadNext(List<Texture> textures, int at, Action onReady)
    {
        while (at < textures.Count && textures[at].IsUploaded) at++;
        if (!Gpu.IsInitialized || at >= textures.Count)
        {
            onReady();
            return;
        }
        for (int i = at; i < textures.Count && i < at + MaxDecoded; i++) textures[i].Preload();
        double max = ShaderWarmup.IsWorldHidden ? LoadingFrameBudget : FrameBudget;
        long start = Stopwatch.GetTimestamp();
        while (at < textures.Count && (Time.IsFixed || textures[at].IsDecoded))  // fixed steps: runs must not depend on the workers' speed
        {
            if (at + MaxDecoded < textures.Count) textures[at + MaxDecoded].Preload();  // or it would be decoded here
            try { textures[at++].EnsureUploaded(); }
            catch (Exception error) { Log.Error(error); }                   // the caller goes on without it
            if (Time.IsFixed || Stopwatch.GetElapsedTime(start).TotalMilliseconds > max) break;
        }
        MainThread.Post(() => UploadNext(textures, at, onReady));
    }
}
