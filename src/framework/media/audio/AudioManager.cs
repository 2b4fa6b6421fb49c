// Plays all sound of the game. This file: creation, reaction to the window's focus, and shutdown.
namespace Vorel.Audio;

public sealed partial class AudioManager : Component
{
    public const string DefaultSFXPath = "Audio/SFX/", DefaultVOPath = "Audio/VO/", DefaultMusicPath = "Audio/Music/";

    static AudioManager? s_instance;
    static bool s_isDestroyed;

    Node? _musicChild;
    bool _isHandlingApplicationPause;
    Action? _postAwake, _preDestroy, _postDestroy;
    Action<bool>? _applicationFocusChanged;

    public AudioManager()
    {
        loops = new(this);
        music = new(this);
        voice = new(this);
    }

    static AudioManager() => Statics.OnReset(() => (s_instance, s_isDestroyed) = (null, false));

    /// <summary>Creates the manager on first use. Null after its destruction, despite the type: code that may run that late must use "Current".</summary>
    public static AudioManager Instance
    {
        get
        {
            if (s_isDestroyed || s_instance is { Exists: true }) return s_instance!;
            var node = Node.FindByName(nameof(AudioManager)) ?? new Node(nameof(AudioManager));
            node.GetOrAdd<AudioManager>();
            node.Persist();
            return s_instance!;
        }
    }

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null if there is no live instance. Never creates one.</summary>
    public static AudioManager? Current => s_instance.IfExists();

    public event Action? PostAwake { add => _postAwake += value; remove => _postAwake -= value; }
    public event Action? PreDestroy { add => _preDestroy += value; remove => _preDestroy -= value; }
    public event Action? PostDestroy { add => _postDestroy += value; remove => _postDestroy -= value; }
    public event Action<bool>? ApplicationFocusChanged { add => _applicationFocusChanged += value; remove => _applicationFocusChanged -= value; }

    /// <summary>Screens that handle the focus themselves turn it off while they are open.</summary>
    public bool ShouldHandleFocusChange { get; set; }

    public void Initialize() => UseLocalizedVO = true;

    protected override void OnCreated()
    {
        if (s_instance is { Exists: true }) return;
        s_instance = this;
        ShouldHandleFocusChange = true;

        _musicChild = Node.FindChild("MusicSources") ?? new Node("MusicSources", Node);
        music.Open(CreateMusicSource("Music1", MusicVolume), CreateMusicSource("Music2", MusicVolume));
        (_uiMusicAudioSource, _uiMusicLowPassFilter) = CreateMusicSource("UIMusic", _uiMusicVolume);
        _uiMusicAudioSource.Loops = true;

        voice.Source = AddSource(Bus.Voice, VOSFXVolume);
        _uisfxAudioSource = AddSource(Bus.UI, SFXVolume);
        _narratorAudioSource = AddSource(Bus.Voice, SFXVolume);
        _videoAudioSource = AddSource(Bus.Music, _videoAudioVolume);
        Node.Persist();
        _postAwake?.Invoke();
    }

    (SoundSource, LowPass) CreateMusicSource(string name, float volume)
    {
        var node = new Node(name, _musicChild);
        var source = node.Add<SoundSource>();
        source.Bus = Bus.Music;
        source.Volume = volume;
        var filter = node.Add<LowPass>();
        filter.Enabled = false;
        return (source, filter);
    }

    SoundSource AddSource(Bus bus, float volume)
    {
        var source = Node.Add<SoundSource>();
        source.Bus = bus;
        source.Volume = volume;
        return source;
    }

    protected override void OnFocused(bool on)
    {
        if (!ShouldHandleFocusChange || s_instance != this) return;
        if (!on && !_isHandlingApplicationPause && !Time.IsPaused)
        {
            _isHandlingApplicationPause = true;
            PauseAll();
        }
        else if (on && _isHandlingApplicationPause)
        {
            _isHandlingApplicationPause = false;
            ResumeAll();
            if (Time.IsPaused)
            {
                PauseSFX();
                PauseAllLoopingSFX();
                PauseVOSFX();
            }
        }
        _applicationFocusChanged?.Invoke(on);
    }

    protected override void OnQuitting()
    {
        if (s_instance != this) return;
        RemoveAllLoopingSFX();
        s_isDestroyed = true;
        s_instance = null;
    }

    protected override void OnDestroyed()
    {
        if (s_instance != this) return;
        _preDestroy?.Invoke();
        StopVOSFX(false);
        StopCoroutines();
        StopAllLoopingSFX();
        s_isDestroyed = true;
        s_instance = null;
        _narratorAudioSource = _uisfxAudioSource = _uiMusicAudioSource = _videoAudioSource = voice.Source = null;
        music.Close();
        _sfxAudioSourceList.Clear();
        _onMusicStatusChanged = _onSFXStatusChanged = null;
        _postDestroy?.Invoke();
    }
}
