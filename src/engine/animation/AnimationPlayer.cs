namespace Engine;

/// <summary>Plays named clips, one at a time. A clip that does not loop holds its last pose.</summary>
public sealed class AnimationPlayer : Component
{
    sealed class Progress { public float Time; }

    static readonly LiveList<AnimationPlayer> players = new();

    public List<AnimationClip> Clips = [];
    public bool IsUnscaled;

    readonly Dictionary<string, Progress> progressByClip = [];
    readonly Queue<string> queue = new();
    Rig? rig;
    BoneTransform[] pose = [];
    AnimationClip? current;
    bool isFresh;

    public bool IsPlaying => current is not null;

    /// <summary>Clears the queue. A clip that is already playing continues.</summary>
    public void Play(string clip)
    {
        queue.Clear();
        Begin(clip);
    }

    /// <summary>Plays the clip after the current and queued ones.</summary>
    public void Queue(string clip)
    {
        if (current is null) Begin(clip);
        else queue.Enqueue(clip);
    }

    public void Stop()
    {
        queue.Clear();
        if (current is not null) ProgressOf(current.Name).Time = 0;
        current = null;
    }

    public float LengthOf(string clip) => Find(clip)?.Length ?? 0;
    public void SetTime(string clip, float time) => ProgressOf(clip).Time = time;

    AnimationClip? Find(string name)
    {
        foreach (var clip in Clips)
            if (clip.IfExists()?.Name == name) return clip;
        return null;
    }

    Progress ProgressOf(string clip) => progressByClip.TryGetValue(clip, out var progress) ? progress : progressByClip[clip] = new();

    void Begin(string name)
    {
        if (Find(name) is not { } clip)
        {
            Log.Warning($"{this} has no clip \"{name}\"");
            return;
        }
        if (ReferenceEquals(clip, current)) return;
        current = clip;
        var progress = ProgressOf(name);
        if (progress.Time >= clip.Length) progress.Time = 0;
        isFresh = true;
    }

    internal override void Activate() => players.Add(this);
    internal override void Deactivate() => players.Remove(this);

    /// <summary>Runs in the Animation step.</summary>
    internal static void StepAll()
    {
        foreach (var it in players.Items)
            if (it is { IsDestroyQueuedInTree: false, current: not null })
                try { it.Step(); }
                catch (Exception error) { Log.Error(error); }
    }

    void Step()
    {
        var (clip, progress) = (current!, ProgressOf(current!.Name));
        float delta = isFresh ? 0 : IsUnscaled ? Time.RealDelta : Time.Delta;
        float from = progress.Time;
        float to = from + delta;
        bool isAtEnd = delta > 0 && to >= clip.Length;
        progress.Time = Math.Clamp(to, 0, clip.Length);
        bool withStart = isFresh;
        isFresh = false;

        rig ??= new(Node);
        rig.Sample(clip, progress.Time, ref pose);
        rig.ApplyPose(pose);
        clip.FireEvents(Node, from, progress.Time, withStart);
        if (!isAtEnd || !ReferenceEquals(current, clip)) return;

        if (queue.TryDequeue(out string? next))
        {
            current = null;
            progress.Time = 0;
            Begin(next);
        }
        else if (clip.Loops && clip.Length > 0)
        {
            float begin = delta > 0 ? 0 : clip.Length;
            progress.Time = delta > 0 ? (to - clip.Length) % clip.Length : clip.Length + to % clip.Length;
            clip.FireEvents(Node, begin, progress.Time, true);
        }
        else current = null;
    }
}
