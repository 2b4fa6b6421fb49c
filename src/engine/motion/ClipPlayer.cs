namespace Engine;

/// <summary>Plays plain named clips, one at a time. A clip that does not loop holds its last pose.</summary>
public sealed class ClipPlayer : Component
{
    sealed class Progress { public float Time; }

    static readonly LiveList<ClipPlayer> players = new();

    public List<Clip> Clips = [];
    public bool IsUnscaled;

    readonly Dictionary<string, Progress> played = [];
    readonly Queue<string> waiting = new();
    Rig? rig;
    Placement[] pose = [];
    Clip? current;
    bool isFresh;

    public bool IsPlaying => current is not null;

    /// <summary>The one that plays already goes on.</summary>
    public void Play(string clip)
    {
        waiting.Clear();
        Begin(clip);
    }

    /// <summary>After the one that plays now.</summary>
    public void Queue(string clip)
    {
        if (current is null) Begin(clip);
        else waiting.Enqueue(clip);
    }

    public void Stop()
    {
        waiting.Clear();
        if (current is not null) ProgressOf(current.Name).Time = 0;
        current = null;
    }

    public float LengthOf(string clip) => Find(clip)?.Length ?? 0;
    public void SetTime(string clip, float time) => ProgressOf(clip).Time = time;

    Clip? Find(string name)
    {
        foreach (var clip in Clips)
            if (clip.IfExists()?.Name == name) return clip;
        return null;
    }

    Progress ProgressOf(string clip) => played.TryGetValue(clip, out var run) ? run : played[clip] = new();

    void Begin(string name)
    {
        if (Find(name) is not { } clip)
        {
            Log.Warning($"{this} has no clip \"{name}\"");
            return;
        }
        if (ReferenceEquals(clip, current)) return;
        current = clip;
        var run = ProgressOf(name);
        if (run.Time >= clip.Length) run.Time = 0;
        isFresh = true;
    }

    internal override void WentLive() => players.Add(this);
    internal override void WentStill() => players.Remove(this);

    /// <summary>The step Motion.</summary>
    internal static void StepAll()
    {
        foreach (var it in players.Items)
            if (it is { IsHushed: false, current: not null })
                try { it.Step(); }
                catch (Exception error) { Log.Error(error); }
    }

    void Step()
    {
        var (clip, run) = (current!, ProgressOf(current!.Name));
        float delta = isFresh ? 0 : IsUnscaled ? Time.RealDelta : Time.Delta;
        float from = run.Time;
        float to = from + delta;
        bool isAtEnd = delta > 0 && to >= clip.Length;
        run.Time = Math.Clamp(to, 0, clip.Length);
        bool withStart = isFresh;
        isFresh = false;

        rig ??= new(Node);
        rig.Sample(clip, run.Time, ref pose);
        rig.Show(pose);
        clip.Fire(Node, from, run.Time, withStart);
        if (!isAtEnd || !ReferenceEquals(current, clip)) return;

        if (waiting.TryDequeue(out string? next))
        {
            current = null;
            run.Time = 0;
            Begin(next);
        }
        else if (clip.Loops && clip.Length > 0)
        {
            float begin = delta > 0 ? 0 : clip.Length;
            run.Time = delta > 0 ? (to - clip.Length) % clip.Length : clip.Length + to % clip.Length;
            clip.Fire(Node, begin, run.Time, true);
        }
        else current = null;
    }
}
