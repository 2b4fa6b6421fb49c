namespace Engine;

/// <summary>Sets a film's stage up far away from everything else, lets it act, and films it.</summary>
[Order(900)]
public sealed class VideoPlayer : Component
{
    const float Away = -5000;                                                             // below what other cameras see
    const float Finest = 1.5f;                                                            // in large windows, where a graphics card draws it
    const double MostDrift = 0.12;                                                        // between picture and sound, seconds

    readonly List<(Animator actor, float speed)> frozen = [];
    readonly List<IFilmed> actors = [];
    readonly VideoPlane plane = new();
    Scene? stage;
    Camera? eye;
    [Stored] Video? video;
    Source? voice;
    double position;
    bool isWanted, isAwaited, hasSought;                                                  // to play once prepared; the stage is on its way
    bool isElsewhere;                                                                     // was moved on while it stood still: the sound has yet to follow

    public Video? Video
    {
        get => video.IfExists();
        set
        {
            if (ReferenceEquals(video, value)) return;
            Stop();
            video = value;
        }
    }

    [field: Stored] public string Address { get; set; } = "";                             // only the catalogue's films can be played
    [field: Stored] public bool UsesGameTime { get; set; }                                // stands still with the game; else it follows the sound
    [field: Stored] public bool Loops { get; set; }
    [field: Stored] public float Speed { get; set; } = 1;
    [field: Stored] public int Track { get; set; }
    [field: Stored] public float Volume { get; set; } = 1;
    [field: Stored] public Source? Output { get; set; }                                   // whose volume and mute count; null = the speaker

    [field: Stored] public VideoPlace Place { get; set; } = VideoPlace.Texture;
    [field: Stored] public VideoFit Fit { get; set; } = VideoFit.Inside;                  // before a camera only
    [field: Stored] public Camera? TargetCamera { get; set; }
    [field: Stored] public float TargetAlpha { get; set; } = 1;
    [field: Stored] public RenderTexture? TargetTexture { get; set; }
    [field: Stored] public Renderer? TargetRenderer { get; set; }
    [field: Stored] public string TargetProperty { get; set; } = "_MainTex";

    public RenderTexture? Picture { get; private set; }
    public long Frame { get; private set; } = -1;
    public bool IsPrepared => stage != null;
    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; private set; }

    public event Action? Prepared, Started, FrameReady, FrameDropped, Ended, Sought;
    public event Action<string>? Failed;

    public double Position
    {
        get => position;
        set
        {
            position = Math.Clamp(value, 0, Video?.Length ?? double.MaxValue);
            if (stage == null) return;
            (Frame, hasSought) = (-1, true);
            if (IsPlaying) Speak();
            else isElsewhere = true;
        }
    }

    /// <summary>Builds the stage in a later frame.</summary>
    public void Prepare()
    {
        if (stage != null || isAwaited) return;
        isAwaited = true;
        Messages.Post(Open);
    }

    public void Play()
    {
        isWanted = true;
        if (stage == null) Prepare();
        else if (!IsPlaying) Begin();
    }

    public void Pause()
    {
        isWanted = false;
        if (!IsPlaying) return;
        (IsPlaying, IsPaused) = (false, true);
        voice.IfExists()?.Pause();
        Freeze(true);
    }

    /// <summary>Also takes the stage down. The last picture stays.</summary>
    public void Stop()
    {
        isWanted = isAwaited = IsPlaying = IsPaused = hasSought = false;
        (position, Frame) = (0, -1);
        voice.IfExists()?.Stop();
        plane.Hide();
        actors.Clear();
        frozen.Clear();
        eye = null;
        if (stage is { IsLeaving: false } old && Scenes.Loaded.Contains(old))
        {
            foreach (var root in old.Roots) root.Active = false;                          // its light must not fall on this picture any more
            Scenes.Unload(old);
        }
        stage = null;
    }

    void Open()
    {
        if (!isAwaited || !Exists) return;
        isAwaited = false;
        if (Video is not { Exists: true } && Address.Length > 0) video = Resources.Load<Video>(Address);
        if (Video is not { } film)
        {
            Fail(Address.Length > 0 ? $"There is no film at {Address}" : "There is no film");
            return;
        }
        int before = Scenes.Loaded.Length;
        Scenes.LoadNow(film.Scene);
        if (Scenes.Loaded.Length == before)
        {
            Fail($"The film {film.Name} has no stage");
            return;
        }
        stage = Scenes.Loaded[^1];
        foreach (var root in stage.Roots)
        {
            root.LocalPosition += new System.Numerics.Vector3(0, Away, 0);
            eye ??= root.Find<Camera>(inactive: true);
            actors.AddRange(root.All<IFilmed>(inactive: true));
        }
        float fine = Gpu.IsUp && !Gpu.IsSoftware ? Math.Clamp(Host.Height / (float)film.Height, 1, Finest) : 1;
        int width = (int)(film.Width * fine), height = (int)(film.Height * fine);
        if (Picture is not { } old || old.Width != width || old.Height != height) Picture = new(width, height) { HasSmoothEdges = true };
        if (eye is { Exists: true })
        {
            eye.Enabled = false;
            eye.Aspect = (float)film.Width / film.Height;
            eye.Depth = -1000;
        }
        position = Math.Min(position, film.Length);
        Prepared?.Invoke();
        if (isWanted && stage != null) Begin();
    }

    void Fail(string why)
    {
        isWanted = false;
        Failed?.Invoke(why);
    }

    void Begin()
    {
        bool isResumed = IsPaused;
        if (!isResumed && position >= Video!.Length) (position, Frame) = (0, -1);
        (IsPlaying, IsPaused) = (true, false);
        Freeze(false);
        if (isResumed && !isElsewhere && voice.IfExists() is { } held) held.Resume();
        else Speak();
        if (!isResumed) Started?.Invoke();
    }

    // The sound follows the picture from here.
    void Speak()
    {
        isElsewhere = false;
        if (Video is not { } film || (uint)Track >= (uint)film.Tracks.Count) return;
        voice ??= Node.Add<Source>();
        voice.Stop();
        voice.Sound = film.Tracks[Track].sound;
        if (position >= (voice.Sound?.Length ?? 0)) return;
        voice.Position = (float)position;
        Level();
        voice.Play();
    }

    void Level()
    {
        if (voice is null) return;
        var output = Output.IfExists();
        voice.Volume = Volume * (output?.Volume ?? 1);
        voice.IsMute = output?.IsMute ?? false;
        voice.Bus = output?.Bus ?? Bus.Music;
        voice.Pitch = Speed;
    }

    void Freeze(bool on)
    {
        if (stage == null) return;
        foreach (var (actor, speed) in frozen) if (actor is { Exists: true }) actor.Speed = speed;
        frozen.Clear();
        foreach (var root in stage.Roots)
        {
            foreach (var dust in root.All<Particles>()) if (on) dust.Pause(); else if (dust.IsPlaying) dust.Play();
            if (!on) continue;
            foreach (var actor in root.All<Animator>())
            {
                frozen.Add((actor, actor.Speed));
                actor.Speed = 0;
            }
        }
    }

    protected override void OnFrame()
    {
        if (stage == null || Video is not { } film) return;
        if (eye.IfExists() is { Enabled: true } open) open.Enabled = false;                  // it films one picture at a time
        bool isOver = false;
        if (IsPlaying)
        {
            Level();
            if (Frame >= 0) Advance();                                                    // the first picture is that of the start
            isOver = position >= film.Length;
            if (isOver) position = Loops && film.Length > 0 ? position % film.Length : film.Length;
        }
        if (IsPlaying || hasSought) Film(film, isOver);
        if (hasSought)
        {
            hasSought = false;
            Sought?.Invoke();
        }
        if (!isOver || !IsPlaying || stage == null) return;
        if (Loops) Speak();
        else
        {
            IsPlaying = isWanted = false;
            voice.IfExists()?.Stop();
        }
        Ended?.Invoke();
    }

    void Advance()
    {
        position += (UsesGameTime ? Time.Delta : Time.RealDelta) * Math.Max(0, Speed);
        if (voice.IfExists() is not { IsPlaying: true } heard || Math.Abs(heard.Position - position) < MostDrift || heard.Position <= 0) return;
        position = heard.Position;                                                        // a slow machine drops pictures, not words
        hasSought = true;
    }

    void Film(Video film, bool isOver)
    {
        long frame = (long)(position * film.Rate);
        if (frame == Frame) return;
        bool hasDropped = Frame >= 0 && !isOver && !hasSought && frame > Frame + 1;
        Frame = frame;
        try
        {
            foreach (var actor in actors) actor.Show((float)position);
        }
        catch (Exception error)
        {
            Log.Error(error);
            Stop();                                                                       // a film that breaks must not hold up what comes after it
            Fail($"The film {film.Name} broke");
            return;
        }
        if (eye.IfExists() is { } camera)
        {
            camera.Target = Place == VideoPlace.Texture && TargetTexture.IfExists() is { } own ? own : Picture;
            camera.Enabled = true;
        }
        if (Place == VideoPlace.Material && TargetRenderer.IfExists() is { } screen) screen.Material.Set(TargetProperty, Picture);
        else if (Place is VideoPlace.CameraFar or VideoPlace.CameraNear) plane.Show(this);
        if (hasDropped) FrameDropped?.Invoke();
        FrameReady?.Invoke();
    }

    protected override void OnDisabled() => Stop();
    protected override void OnDestroyed() => Destroy(Picture);
}
