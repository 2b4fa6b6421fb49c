namespace Engine;

/// <summary>Loads a video's scene far away from everything else, plays it, and renders it.</summary>
[Order(900)]
public sealed class VideoPlayer : Component
{
    const float SceneOffset = -5000;                                                      // below what other cameras see
    const float MaxScale = 1.5f;                                                          // extra resolution in large windows, with a graphics card
    const double MaxDrift = 0.12;                                                         // seconds between image and sound

    readonly List<(Animator animator, float speed)> frozen = [];
    readonly List<ISeekable> seekables = [];
    readonly VideoPlane plane = new();
    Scene? scene;
    Camera? sceneCamera;
    [Stored] Video? video;
    SoundSource? soundSource;
    double position;
    bool playsWhenReady, isPreparing, hasSeeked;
    bool needsSoundSeek;                                                                  // moved during a pause: the sound has yet to follow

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

    [field: Stored] public string Address { get; set; } = "";                             // an asset path, used if Video is null; nothing is streamed
    [field: Stored] public bool UsesGameTime { get; set; }                                // stops when game time does; otherwise runs in real time
    [field: Stored] public bool Loops { get; set; }
    [field: Stored] public float Speed { get; set; } = 1;
    [field: Stored] public int Track { get; set; }
    [field: Stored] public float Volume { get; set; } = 1;
    [field: Stored] public SoundSource? SoundOutput { get; set; }                         // provides volume, mute and bus; null: defaults

    [field: Stored] public VideoOutput VideoOutput { get; set; } = VideoOutput.Texture;
    [field: Stored] public VideoFit Fit { get; set; } = VideoFit.Inside;                  // only in front of a camera
    [field: Stored] public Camera? TargetCamera { get; set; }
    [field: Stored] public float TargetAlpha { get; set; } = 1;
    [field: Stored] public RenderTexture? TargetTexture { get; set; }
    [field: Stored] public Renderer? TargetRenderer { get; set; }
    [field: Stored] public string TargetProperty { get; set; } = "_MainTex";

    public RenderTexture? Texture { get; private set; }
    public long Frame { get; private set; } = -1;
    public bool IsPrepared => scene != null;
    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; private set; }

    public event Action? Prepared, Started, FrameReady, FrameDropped, Ended, Seeked;
    public event Action<string>? Failed;

    public double Position
    {
        get => position;
        set
        {
            position = Math.Clamp(value, 0, Video?.Length ?? double.MaxValue);
            if (scene == null) return;
            (Frame, hasSeeked) = (-1, true);
            if (IsPlaying) StartSound();
            else needsSoundSeek = true;
        }
    }

    /// <summary>Loads the scene in a later frame.</summary>
    public void Prepare()
    {
        if (scene != null || isPreparing) return;
        isPreparing = true;
        MainThread.Post(Open);
    }

    public void Play()
    {
        playsWhenReady = true;
        if (scene == null) Prepare();
        else if (!IsPlaying) Begin();
    }

    public void Pause()
    {
        playsWhenReady = false;
        if (!IsPlaying) return;
        (IsPlaying, IsPaused) = (false, true);
        soundSource.IfExists()?.Pause();
        Freeze(true);
    }

    /// <summary>Also unloads the scene. The last image stays.</summary>
    public void Stop()
    {
        playsWhenReady = isPreparing = IsPlaying = IsPaused = hasSeeked = false;
        (position, Frame) = (0, -1);
        soundSource.IfExists()?.Stop();
        plane.Hide();
        seekables.Clear();
        frozen.Clear();
        sceneCamera = null;
        if (scene is { IsUnloading: false } old && Scenes.Loaded.Contains(old))
        {
            foreach (var root in old.Roots) root.Active = false;                          // its lights must not affect this frame any more
            Scenes.Unload(old);
        }
        scene = null;
    }

    void Open()
    {
        if (!isPreparing || !Exists) return;
        isPreparing = false;
        if (Video is not { Exists: true } && Address.Length > 0) video = Resources.Load<Video>(Address);
        if (Video is not { } clip)
        {
            Fail(Address.Length > 0 ? $"There is no video at {Address}" : "No video is set");
            return;
        }
        int before = Scenes.Loaded.Length;
        Scenes.LoadNow(clip.Scene);
        if (Scenes.Loaded.Length == before)
        {
            Fail($"The scene of the video {clip.Name} cannot be loaded");
            return;
        }
        scene = Scenes.Loaded[^1];
        foreach (var root in scene.Roots)
        {
            root.LocalPosition += new System.Numerics.Vector3(0, SceneOffset, 0);
            sceneCamera ??= root.Find<Camera>(includeInactive: true);
            seekables.AddRange(root.FindAll<ISeekable>(includeInactive: true));
        }
        float resolutionScale = Gpu.IsInitialized && !Gpu.IsSoftware ? Math.Clamp(Host.Height / (float)clip.Height, 1, MaxScale) : 1;
        int width = (int)(clip.Width * resolutionScale), height = (int)(clip.Height * resolutionScale);
        if (Texture is not { } old || old.Width != width || old.Height != height) Texture = new(width, height) { HasMsaa = true };
        if (sceneCamera is { Exists: true })
        {
            sceneCamera.Enabled = false;
            sceneCamera.Aspect = (float)clip.Width / clip.Height;
            sceneCamera.Depth = -1000;
        }
        position = Math.Min(position, clip.Length);
        Prepared?.Invoke();
        if (playsWhenReady && scene != null) Begin();
    }

    void Fail(string reason)
    {
        playsWhenReady = false;
        Failed?.Invoke(reason);
    }

    void Begin()
    {
        bool isResumed = IsPaused;
        if (!isResumed && position >= Video!.Length) (position, Frame) = (0, -1);
        (IsPlaying, IsPaused) = (true, false);
        Freeze(false);
        if (isResumed && !needsSoundSeek && soundSource.IfExists() is { } held) held.Resume();
        else StartSound();
        if (!isResumed) Started?.Invoke();
    }

    // Starts the sound at the current position.
    void StartSound()
    {
        needsSoundSeek = false;
        if (Video is not { } video || (uint)Track >= (uint)video.Tracks.Count) return;
        soundSource ??= Node.Add<SoundSource>();
        soundSource.Stop();
        soundSource.Sound = video.Tracks[Track].sound;
        if (position >= (soundSource.Sound?.Length ?? 0)) return;
        soundSource.Position = (float)position;
        UpdateSound();
        soundSource.Play();
    }

    void UpdateSound()
    {
        if (soundSource is null) return;
        var output = SoundOutput.IfExists();
        soundSource.Volume = Volume * (output?.Volume ?? 1);
        soundSource.IsMute = output?.IsMute ?? false;
        soundSource.Bus = output?.Bus ?? Bus.Music;
        soundSource.Pitch = Speed;
    }

    void Freeze(bool on)
    {
        if (scene == null) return;
        foreach (var (animator, speed) in frozen) if (animator is { Exists: true }) animator.Speed = speed;
        frozen.Clear();
        foreach (var root in scene.Roots)
        {
            foreach (var particles in root.FindAll<Particles>()) if (on) particles.Pause(); else if (particles.IsPlaying) particles.Play();
            if (!on) continue;
            foreach (var animator in root.FindAll<Animator>())
            {
                frozen.Add((animator, animator.Speed));
                animator.Speed = 0;
            }
        }
    }

    protected override void OnFrame()
    {
        if (scene == null || Video is not { } video) return;
        // It renders one frame at a time. Where most frames are skipped, it stays on, or a screenshot would show an older one.
        if (sceneCamera.IfExists() is { Enabled: true } camera && RenderPipeline.FrameInterval == 1) camera.Enabled = false;
        bool isOver = false;
        if (IsPlaying)
        {
            UpdateSound();
            if (Frame >= 0) Advance();                                                    // the first frame shows the start
            isOver = position >= video.Length;
            if (isOver) position = Loops && video.Length > 0 ? position % video.Length : video.Length;
        }
        if (IsPlaying || hasSeeked) RenderFrame(video, isOver);
        if (hasSeeked)
        {
            hasSeeked = false;
            Seeked?.Invoke();
        }
        if (!isOver || !IsPlaying || scene == null) return;
        if (Loops) StartSound();
        else
        {
            IsPlaying = playsWhenReady = false;
            soundSource.IfExists()?.Stop();
        }
        Ended?.Invoke();
    }

    void Advance()
    {
        position += (UsesGameTime ? Time.Delta : Time.RealDelta) * Math.Max(0, Speed);
        if (soundSource.IfExists() is not { IsPlaying: true } sound || Math.Abs(sound.Position - position) < MaxDrift || sound.Position <= 0) return;
        position = sound.Position;                                                        // a slow machine drops frames, not words
        hasSeeked = true;
    }

    void RenderFrame(Video video, bool isOver)
    {
        long frame = (long)(position * video.FrameRate);
        if (frame == Frame) return;
        bool hasDropped = Frame >= 0 && !isOver && !hasSeeked && frame > Frame + 1;
        Frame = frame;
        try
        {
            foreach (var seekable in seekables) seekable.Seek((float)position);
        }
        catch (Exception error)
        {
            Log.Error(error);
            Stop();                                                                       // a broken video must not hold up what comes after it
            Fail($"The video {video.Name} failed");
            return;
        }
        if (sceneCamera.IfExists() is { } camera)
        {
            camera.Target = VideoOutput == VideoOutput.Texture && TargetTexture.IfExists() is { } own ? own : Texture;
            camera.Enabled = true;
        }
        if (VideoOutput == VideoOutput.Material && TargetRenderer.IfExists() is { } screen) screen.Material.Set(TargetProperty, Texture);
        else if (VideoOutput is VideoOutput.CameraFar or VideoOutput.CameraNear) plane.Show(this);
        if (hasDropped) FrameDropped?.Invoke();
        FrameReady?.Invoke();
    }

    protected override void OnDisabled() => Stop();
    protected override void OnDestroyed() => Destroy(Texture);
}
