using System.Diagnostics;

namespace Engine;

/// <summary>A graphics driver makes its code when something is first drawn with it, and a software renderer halts the game for that. So what a screen may show
/// later is drawn behind its cover: one triangle for each look, a few in each picture, so that the cover stays alive.
/// First the scenes in "later" are made, as "sketches". With the open ones and all templates they give the looks for the list, and their "pictures". Those are
/// "coming" until workers have unpacked them, then those that the screen itself "missed" behind the cover. Last the list is drawn.</summary>
static class Rehearsal
{
    const double Most = 12;                          // milliseconds in each picture

    static bool isDue;
    static DrawList? list;
    static int done;                                 // of its calls
    static readonly HashSet<(Shader shader, int variant, int holds, int pictures, bool isSmall)> drawn = [];
    static readonly List<Material> small = [];       // what is joined with its neighbours has corners like these
    static readonly HashSet<Material> effects = [];
    static readonly Queue<string> later = [];        // scenes that may lie over this one without a cover before them
    static readonly List<Node> sketches = [];
    static readonly HashSet<Texture> pictures = [];  // of all that will be in sight: unpacked by workers, sent one after another
    static List<Texture>? coming;
    static readonly List<Texture> missed = [];       // by what is drawn behind the cover

    static Rehearsal() => Statics.OnReset(GiveUp);

    static void GiveUp()
    {
        (isDue, IsCovered, list) = (false, false, null);
        coming = null;
        later.Clear();
        sketches.Clear();
        pictures.Clear();
        missed.Clear();
    }

    internal static bool IsGoingOn => Gpu.IsUp && (isDue || list is not null || coming is not null);
    internal static bool IsCovered { get; private set; }         // nobody sees the world meanwhile: it need not be drawn

    /// <summary>Behind the cover nothing waits for its picture, or the cover would stand still. In equal steps it does: the same run again, however quick the
    /// workers are.</summary>
    internal static bool HidesLateness => IsCovered && !Time.IsFixed;
    internal static void Miss(Texture picture)
    {
        if (pictures.Add(picture)) missed.Add(picture);
    }

    internal static void Ask(bool isCovered, IEnumerable<string> scenes)
    {
        GiveUp();
        if (!Gpu.IsUp) return;
        (isDue, IsCovered) = (true, isCovered);
        foreach (string scene in scenes) later.Enqueue(scene);
        AddPictures();
        if (!Time.IsFixed) Arrivals.Await(Wanted, static () => { });                      // the workers need not wait for the sketches
    }

    /// <summary>Into a frame that is about to be cleared. What fails here halts for a moment when it is seen; the cover must not stay for it.</summary>
    internal static void Run()
    {
        try { GoOn(); }
        catch (Exception error)
        {
            GiveUp();
            Log.Error(error);
        }
    }

    static void GoOn()
    {
        long begun = Stopwatch.GetTimestamp();
        while (later.TryDequeue(out string? scene))
        {
            var sketch = Scenes.Sketch(scene);
            foreach (var root in sketch) Spell(root);
            sketches.AddRange(sketch);
            if (!Time.IsFixed && Stopwatch.GetElapsedTime(begun).TotalMilliseconds > Most) return;
        }
        if (!IsGoingOn) IsCovered = false;           // the world's first picture takes long enough by itself
        if (isDue) Prepare();
        else if (coming is null && missed.Count > 0) Await([.. missed]);
        if (coming is not null) return;
        if (list is null || !Drawing.Run(list, ref done, Time.IsFixed ? double.MaxValue : Most)) return;
        list = null;
        var picture = RenderTexture.Borrow(Small(Window.Width), Small(Window.Height));
        foreach (var material in effects) Drawing.Cover(picture, material);
        Drawing.Cover(picture, null);
        Drawing.Lay(picture, Drawing.WindowFrame, 0, 0, Window.Width, Window.Height);
        picture.Return();
        effects.Clear();
        IsCovered &= !Time.IsFixed;
        foreach (var it in pictures) it.See();
        pictures.Clear();
        if (IsCovered) Resources.ClearAway();        // the sketches, and what loading has left behind
        Gpu.SettleNow();
    }

    static List<Texture> Wanted => [.. pictures.Where(static it => it is not RenderTexture)];

    // Else whatever is drawn first would have to be unpacked for it.
    static void Await(List<Texture> all)
    {
        coming = all;
        missed.Clear();
        Arrivals.Await(all, () =>
        {
            if (coming == all) coming = null;
        });
    }

    static void Prepare()
    {
        (isDue, done) = (false, 0);
        list = Drawing.Fresh();
        list.View.Look(default, Quaternion.Identity, true, 1, 1, 0, 1);
        foreach (var scene in Scenes.Everything)
            foreach (var root in scene.Roots) Collect(root, list);
        AddPictures();
        foreach (var root in sketches) Collect(root, list);
        sketches.Clear();
        foreach (var template in Resources.Made<Node>()) Collect(template, list);
        list.Prepare();
        foreach (var material in small) list.Paint(material, static soup => soup.Quad(default, default, default, default));
        drawn.Clear();
        small.Clear();
        if (!Time.IsFixed) Await(Wanted);     // equal steps: the same run again, however quick the workers are
    }

    static void Spell(Node node)
    {
        foreach (var part in node.ComponentList) (part as WorldText)?.Spell();
        foreach (var child in node.ChildList) Spell(child);
    }

    // A renderer tells pictures apart by that only.
    static int Small(int size) => int.IsPow2(size) ? 64 : 48;

    static void AddPictures()
    {
        foreach (var scene in Scenes.Everything)
            foreach (var root in scene.Roots) AddPictures(root);
    }

    static void AddPictures(Node node)
    {
        if (!node.Active) return;
        foreach (var part in node.ComponentList)
            if (part is Renderer { IsLive: true } it)
                foreach (var material in it.Looks) pictures.UnionWith(material.Pictures);
        foreach (var child in node.ChildList) AddPictures(child);
    }

    static void Collect(Node node, DrawList list)
    {
        foreach (var part in node.ComponentList)
        {
            if (part is ImageEffect { Look: { } look }) effects.Add(look);
            if (part is Camera { Sky: { } sky }) effects.Add(sky);
            if (part is Renderer it)
                foreach (var material in it.Looks) Collect(it, material, list);
        }
        foreach (var child in node.ChildList) Collect(child, list);
    }

    static void Collect(Renderer it, Material material, DrawList list)
    {
        var mesh = (it as MeshRenderer)?.Mesh.IfExists();
        if (it is MeshRenderer && mesh is not { Triangles.Length: > 0 }) return;
        if (material.Shader.Later is { } later && Shader.Find(later) is { } shader) Collect(it, new(material) { Shader = shader }, list);
        var skin = it is SkinRenderer { IsBent: true } bent && it.Node.Get<Hair>() is not { Enabled: true } ? bent : null;      // hair hangs by itself
        bool isSmall = mesh is null || material.Queue >= 2500 && DrawList.IsSmall(mesh, skin);
        int holds = skin is null ? 0 : mesh!.Holds;
        if (material.IsUnseen && !isSmall || !drawn.Add((material.Shader, material.Variant, holds, material.KindOfPictures, isSmall))) return;
        pictures.UnionWith(material.Pictures);
        if (isSmall) small.Add(material);
        else list.Add(it, mesh, 0, 3, material, Matrix4x4.Identity, default, skin);
    }
}
