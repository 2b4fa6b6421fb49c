using System.Diagnostics;

namespace Engine;

/// <summary>A graphics driver compiles a shader when something is first drawn with it, and a software renderer halts the game for that. So whatever a
/// screen may show later is drawn behind its loading screen: one triangle per variant, a few per frame, so that the loading screen stays alive.
/// First, previews of the overlay scenes are built. Together with the open scenes and all templates they give the draw list and its textures. Workers
/// decode those, then the ones found missing behind the loading screen. The list is drawn last.</summary>
static class ShaderWarmup
{
    const double FrameBudget = 12;                   // milliseconds per frame

    static bool isDue;
    static DrawList? list;
    static int submittedCalls;                       // of `list`
    static readonly HashSet<(Shader shader, int variant, int bonesPerVertex, int samplerKey, bool isSmall)> collectedVariants = [];
    static readonly List<Material> batched = [];     // drawn through a DynamicBatch, as small meshes are
    static readonly HashSet<Material> effects = [];
    static readonly Queue<string> overlayScenes = [];  // may open over this scene without a loading screen
    static readonly List<Node> previews = [];
    static readonly HashSet<Texture> textures = [];  // of all that will be visible: decoded by workers, uploaded one by one
    static List<Texture>? loadingTextures;
    static readonly List<Texture> missingTextures = [];  // needed by what is drawn behind the loading screen

    static ShaderWarmup() => Statics.OnReset(Cancel);

    static void Cancel()
    {
        (isDue, IsWorldHidden, list) = (false, false, null);
        loadingTextures = null;
        overlayScenes.Clear();
        previews.Clear();
        textures.Clear();
        missingTextures.Clear();
    }

    internal static bool IsRunning => Gpu.IsInitialized && (isDue || list is not null || loadingTextures is not null);
    internal static bool IsWorldHidden { get; private set; }     // behind the loading screen: the world need not be drawn

    /// <summary>Behind the loading screen nothing waits for its texture, or the screen would freeze. With a fixed time step it does wait: runs must
    /// be repeatable, however fast the workers are.</summary>
    internal static bool SkipsMissingTextures => IsWorldHidden && !Time.IsFixed;
    internal static void AddMissing(Texture texture)
    {
        if (textures.Add(texture)) missingTextures.Add(texture);
    }

    internal static void Start(bool isCovered, IEnumerable<string> scenes)
    {
        Cancel();
        if (!Gpu.IsInitialized) return;
        (isDue, IsWorldHidden) = (true, isCovered);
        foreach (string scene in scenes) overlayScenes.Enqueue(scene);
        AddTextures();
        if (!Time.IsFixed) TextureStreaming.WhenReady(TexturesToLoad, static () => { });  // the workers need not wait for the previews
    }

    /// <summary>Draws into a framebuffer that is about to be cleared. After an error, the rest
    /// halts the game briefly when first seen; the loading screen must not stay for it.</summary>
    internal static void Run()
    {
        try { RunStep(); }
        catch (Exception error)
        {
            Cancel();
            Log.Error(error);
        }
    }

    static void RunStep()
    {
        long startTime = Stopwatch.GetTimestamp();
        while (overlayScenes.TryDequeue(out string? scene))
        {
            var preview = Scenes.BuildPreview(scene);
            foreach (var root in preview) PreloadGlyphs(root);
            previews.AddRange(preview);
            if (!Time.IsFixed && Stopwatch.GetElapsedTime(startTime).TotalMilliseconds > FrameBudget) return;
        }
        if (!IsRunning) IsWorldHidden = false;       // one frame later: the world's first image takes long enough by itself
        if (isDue) Prepare();
        else if (loadingTextures is null && missingTextures.Count > 0) LoadTextures([.. missingTextures]);
        if (loadingTextures is not null) return;
        if (list is null || !RenderPipeline.Submit(list, ref submittedCalls, Time.IsFixed ? double.MaxValue : FrameBudget)) return;
        list = null;
        var texture = RenderTexture.Rent(TestSize(Window.Width), TestSize(Window.Height));
        foreach (var material in effects) RenderPipeline.DrawFullscreen(texture, material);
        RenderPipeline.DrawFullscreen(texture, null);
        RenderPipeline.DrawTexture(texture, RenderPipeline.WindowFramebuffer, 0, 0, Window.Width, Window.Height);
        texture.Return();
        effects.Clear();
        IsWorldHidden &= !Time.IsFixed;
        foreach (var it in textures) it.MarkUsed();
        textures.Clear();
        if (IsWorldHidden) Resources.CollectGarbage();  // the previews, and what loading has left behind
        Gpu.TrimNow();
    }

    static List<Texture> TexturesToLoad => [.. textures.Where(static it => it is not RenderTexture)];

    // Otherwise the first draw would have to wait for them to be decoded.
    static void LoadTextures(List<Texture> all)
    {
        loadingTextures = all;
        missingTextures.Clear();
        TextureStreaming.WhenReady(all, () =>
        {
            if (loadingTextures == all) loadingTextures = null;
        });
    }

    static void Prepare()
    {
        (isDue, submittedCalls) = (false, 0);
        list = RenderPipeline.RentList();
        list.View.SetCamera(default, Quaternion.Identity, true, 1, 1, 0, 1);
        foreach (var scene in Scenes.AllLoaded)
            foreach (var root in scene.Roots) Collect(root, list);
        AddTextures();
        foreach (var root in previews) Collect(root, list);
        previews.Clear();
        foreach (var template in Resources.GetLoaded<Node>()) Collect(template, list);
        list.Prepare();
        foreach (var material in batched) list.AddCustom(material, static batch => batch.AddQuad(default, default, default, default));
        collectedVariants.Clear();
        batched.Clear();
        if (!Time.IsFixed) LoadTextures(TexturesToLoad);  // fixed time step: runs must be repeatable, however fast the workers are
    }

    static void PreloadGlyphs(Node node)
    {
        foreach (var component in node.ComponentList) (component as WorldText)?.PreloadGlyphs();
        foreach (var child in node.ChildList) PreloadGlyphs(child);
    }

    // Software renderers distinguish texture sizes only by whether they are powers of two.
    static int TestSize(int size) => int.IsPow2(size) ? 64 : 48;

    static void AddTextures()
    {
        foreach (var scene in Scenes.AllLoaded)
            foreach (var root in scene.Roots) AddTextures(root);
    }

    static void AddTextures(Node node)
    {
        if (!node.Active) return;
        foreach (var component in node.ComponentList)
            if (component is Renderer { IsLive: true } it)
                foreach (var material in it.UsedMaterials) textures.UnionWith(material.Textures);
        foreach (var child in node.ChildList) AddTextures(child);
    }

    static void Collect(Node node, DrawList list)
    {
        foreach (var component in node.ComponentList)
        {
            if (component is PostEffect { EffectMaterial: { } effectMaterial }) effects.Add(effectMaterial);
            if (component is Camera { Sky: { } sky }) effects.Add(sky);
            if (component is Renderer it)
                foreach (var material in it.UsedMaterials) Collect(it, material, list);
        }
        foreach (var child in node.ChildList) Collect(child, list);
    }

    static void Collect(Renderer it, Material material, DrawList list)
    {
        var mesh = (it as MeshRenderer)?.Mesh.IfExists();
        if (it is MeshRenderer && mesh is not { Indices.Length: > 0 }) return;
        if (material.Shader.AlternateShader is { } alternate && Shader.Find(alternate) is { } shader) Collect(it, new(material) { Shader = shader }, list);
        var skin = it is SkinRenderer { IsSkinned: true } skinned && it.Node.Get<Hair>() is not { Enabled: true } ? skinned : null;  // hair is simulated
        bool isSmall = mesh is null || material.Queue >= 2500 && DrawList.CanBatch(mesh, skin);
        int bonesPerVertex = skin is null ? 0 : mesh!.BonesPerVertex;
        if (material.IsInvisible && !isSmall || !collectedVariants.Add((material.Shader, material.Variant, bonesPerVertex, material.SamplerKey, isSmall))) return;
        textures.UnionWith(material.Textures);
        if (isSmall) batched.Add(material);
        else list.Add(it, mesh, 0, 3, material, Matrix4x4.Identity, default, skin);
    }
}
