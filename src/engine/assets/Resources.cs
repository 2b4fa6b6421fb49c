namespace Engine;

/// <summary>Assets by path. The same path always gives the same object; a missing one is normal and gives null.</summary>
public static class Resources
{
    /// <summary>Held firmly until it is unloaded; then only as long as somebody uses it.</summary>
    sealed class Entry
    {
        EngineObject? firm;
        WeakReference<EngineObject>? loose;

        public bool IsMaking;
        public EngineObject? Asset
        {
            get => (firm ?? (loose?.TryGetTarget(out var it) == true ? it : null)) is { IsGone: false } found ? found : null;
            set => firm = value;
        }

        public void Loosen()
        {
            if (firm is null) return;
            if (loose is null) loose = new(firm);
            else loose.SetTarget(firm);
            firm = null;
        }

        public void Hold() => firm ??= Asset;
    }

    static readonly Dictionary<Catalogue.Maker, Entry> made = [];

    static Resources() => Statics.OnReset(made.Clear);

    static readonly string[] extensions = [".json", ".xml", ".txt", ".csv", ".bytes", ".png", ".jpg", ".ogg", ".wav", ".mp3", ".ttf", ".otf",
        ".prefab", ".asset", ".mat"];

    /// <summary>Null when the path is missing or holds another kind; a component: that of the template.</summary>
    public static T? Load<T>(string path) where T : EngineObject
    {
        if (Tidy(path) is not { } tidy) return null;
        if (Find<T>(tidy) is { } found) return found;
        string end = Path.GetExtension(tidy);
        return end.Length > 0 && extensions.Contains(end) ? Find<T>(tidy[..^end.Length]) : null;
    }

    /// <summary>Like Load, for what must be there: a missing one is named in the log, and tests fail on it.</summary>
    public static T? Need<T>(string path) where T : EngineObject
    {
        var it = Load<T>(path);
        if (it is null) Log.Error($"There is no {typeof(T).Name} \"{path}\"");
        return it;
    }

    static T? Find<T>(string path) where T : EngineObject
    {
        foreach (var maker in Catalogue.Current.MakersOf(path))
        {
            if (typeof(T).IsAssignableFrom(maker.Kind) || maker.Kind.IsAssignableFrom(typeof(T)))
            {
                if (Get(maker, path) is T it) return it;
            }
            else if (maker.Kind == typeof(Node) && typeof(Component).IsAssignableFrom(typeof(T)) && Get(maker, path) is Node template)
            {
                if (template.Get<T>() is { } part) return part;
            }
        }
        return null;
    }

    static EngineObject? Get(Catalogue.Maker maker, string path)
    {
        if (!made.TryGetValue(maker, out var entry)) made[maker] = entry = new();
        if (entry.Asset is { } known)
        {
            Arrivals.Note(known);
            return known;
        }
        if (entry.IsMaking)
        {
            Log.Error($"\"{path}\" is needed to make itself");
            return null;
        }
        EngineObject? it;
        entry.IsMaking = true;
        try { it = Arrivals.Make(maker); }
        finally { entry.IsMaking = false; }
        if (it is null) return null;
        if (it.Name.Length == 0) it.Name = path[(path.LastIndexOf('/') + 1)..];
        return entry.Asset = it;
    }

    /// <summary>Of a folder and those below it, or one file; sorted by name.</summary>
    public static T[] LoadAll<T>(string folder) where T : EngineObject
    {
        if (Tidy(folder) is not { } tidy) return [];
        var found = new List<T>();
        string start = tidy.Length == 0 ? "" : tidy + "/";
        foreach (string path in Catalogue.Current.Paths.Where(path => path.StartsWith(start, StringComparison.Ordinal)).ToArray())
            if (Find<T>(path) is { } it) found.Add(it);
        if (found.Count == 0 && Load<T>(tidy) is { } single) found.Add(single);
        return [.. found.OrderBy(it => it.Name, StringComparer.Ordinal)];
    }

    /// <summary>At least one frame later, when its pictures are ready to be drawn.</summary>
    public static Operation<T> LoadSoon<T>(string path) where T : EngineObject
    {
        var operation = new Operation<T>();
        Messages.Post(() =>
        {
            var found = Load<T>(path);
            Arrivals.Await(found, () => operation.Finish(found));
        });
        return operation;
    }

    /// <summary>These things will be seen soon: workers unpack their pictures.</summary>
    public static void Expect(Node things)
    {
        if (!Time.IsFixed) foreach (var picture in Arrivals.PicturesOf(things)) picture.Begin();
    }

    /// <summary>Its memory is freed when the last user lets go; until then every load answers this same object.</summary>
    public static void Unload(EngineObject asset)
    {
        foreach (var entry in made.Values)
            if (ReferenceEquals(entry.Asset, asset)) entry.Loosen();
    }

    /// <summary>Next frame, so after this frame's destructions. In view it would halt the picture: there it is left to the next cover.</summary>
    public static Operation UnloadUnused(bool isCovered = false)
    {
        var operation = new Operation();
        Messages.Post(() =>
        {
            if (!isCovered)
            {
                operation.Finish();
                return;
            }
            Gpu.LatestLeft = Time.Frame;
            LetGo();
            Messages.Post(() =>                                      // each of the two takes a frame's time
            {
                Gpu.GiveMemoryBack();
                operation.Finish();
            });
        });
        return operation;
    }

    /// <summary>Between two screens, for those who keep things to use them again.</summary>
    internal static event Action? Tidying;

    static void LetGo()
    {
        foreach (var entry in made.Values)
            entry.Loosen();
        Life.ClearRuins();
        ClearAway();
        foreach (var entry in made.Values) entry.Hold();
    }

    /// <summary>Closes the gaps in the managed memory, too. Takes some frames' time: for moments behind a cover.</summary>
    internal static void ClearAway()
    {
        AudioDevice.StoreUp();
        GC.Collect(2, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        GC.WaitForPendingFinalizers();
    }

    /// <summary>Behind a closed cover, before the next screen is loaded: only the pictures that were just shown, those of the cover, stay in the graphics
    /// memory.</summary>
    public static void LeaveUnseen() => Texture.SendBack(2);

    /// <summary>The next screen is about to be seen: once it has been drawn, what only the one before it needed leaves the graphics memory.</summary>
    public static void Settle() => Gpu.Unsettled = 3;

    /// <summary>All that is loaded is drawn once with the next pictures, unseen: so nothing halts when it appears. The first time takes a second.
    /// So are scenes that may follow without a cover.</summary>
    public static void Rehearse(bool isCovered = false, IEnumerable<string>? later = null)
    {
        if (isCovered)
        {
            Tidying?.Invoke();
            Baked.Finish();
        }
        Rehearsal.Ask(isCovered, later ?? []);
    }
    public static bool IsRehearsing => Rehearsal.IsGoingOn;

    internal static IEnumerable<T> Made<T>() where T : EngineObject => made.Values.Select(it => it.Asset).OfType<T>();

    /// <summary>At the end of the program: the data assets hear of it.</summary>
    internal static void DestroyAll()
    {
        foreach (var entry in made.Values.ToArray())
            if (entry.Asset is { } asset and not Node) EngineObject.DestroyNow(asset);
    }

    /// <summary>Texts and saved files lead here: nothing may point outside.</summary>
    internal static string? Tidy(string? path)
    {
        if (path is null || path.StartsWith('/') || path.Contains('\\') || path.Contains(':')) return null;
        path = path.TrimEnd('/');
        return path is ".." || path.StartsWith("../", StringComparison.Ordinal) || path.EndsWith("/..", StringComparison.Ordinal)
            || path.Contains("/../", StringComparison.Ordinal) ? null : path;
    }
}
