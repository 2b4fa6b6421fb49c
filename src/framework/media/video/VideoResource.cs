using Engine.Canvases;

namespace Vorel.Videos;

[Flags]
public enum VideoResourceControlFlags { None = 0, FullscreenButton = 1, SkipButton = 2, PauseButton = 4, Slider = 8 }

public enum VideoSource { Clip = 0, Url = 1 }
public enum VideoTimeSource { AudioClock = 0, GameTime = 1 }

/// <summary>Describes an audio track of a video.</summary>
[Record]
public class VideoAudioTrackData
{
    [Stored] public string _name = "";
    [Stored] public bool _isEnabled = true, _isMuted;
    [Stored] public float _volume = 1;
    [Stored] public string _language = "";
    [Stored] public uint _sampleRate;
    [Stored] public ushort _channelCount;

    public string Name { get => _name; set => _name = value; }
    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }
    public bool IsMuted { get => _isMuted; set => _isMuted = value; }
    public float Volume { get => _volume; set => _volume = value; }
    public string Language { get => _language; set => _language = value; }
    public uint SampleRate { get => _sampleRate; set => _sampleRate = value; }
    public ushort ChannelCount { get => _channelCount; set => _channelCount = value; }

    public override string ToString() => $"{nameof(VideoAudioTrackData)} (ChannelCount=\"{ChannelCount}\", IsEnabled=\"{IsEnabled}\", IsMuted=\"{IsMuted}\", "
        + $"Language=\"{Language}\", Name=\"{Name}\", SampleRate=\"{SampleRate}\", Volume=\"{Volume}\")";
}

/// <summary>A video and how it is shown: its sound, aspect ratio and controls, and after how many views it can be skipped.</summary>
public class VideoResource : DataAsset
{
    public const string ViewCountKeyFormat = "{0}_ViewCount";

    public static class ErrorCodes
    {
        public const ushort IndexNotFound = 65535;
    }

    public static class SerializedPropertyNames
    {
        public const string GLClearOnClose = "_glClearOnLoad", Source = "_source";
    }

    [Stored] public VideoAudioTrackData[] _audioTracks = [];
    [Stored] public Sound? _audioClip;
    [Stored] public ushort _controlledAudioTrackCount = 1;
    [Stored] public VideoFit _aspectRatio = VideoFit.Inside;
    [Stored] public bool _glClearOnLoad = true;
    [Stored] public Color _clearOnLoadColor = new(1, 1, 1);
    [Stored] public bool _glClearOnClose = true;
    [Stored] public Color _clearOnCloseColor = new(0, 0, 0, 0);
    [Stored] public bool _isLooping, _sendFrameReadyEvents, _skipOnDrop;
    [Stored] public bool _waitForFirstFrame = true;
    [Stored] public VideoSource _source;
    [Stored] public Video? _clip;
    [Stored] public string _url = "";
    [Stored] public float _playbackSpeed = 1;
    [Stored] public double _startTime;
    [Stored] public VideoTimeSource _timeSource;
    [Stored] public Color _backgroundColor = new(0, 0, 0, 0);
    [Stored] public bool _isUIVisibleOnPlaybackStart;
    [Stored] public Sprite? _skipButtonSprite, _skipButtonSpriteOnPress, _pauseButtonSprite, _pauseButtonSpriteOnPress, _playButtonSprite,
        _playButtonSpriteOnPress;
    [Stored] public Sprite? _sliderHandleSprite, _sliderBackgroundSprite, _sliderFillSprite;
    [Stored] public VideoResourceControlFlags _uiControlsMask = VideoResourceControlFlags.FullscreenButton | VideoResourceControlFlags.SkipButton;
    [Stored] public float _uiControlsHideDelay = 3, _uiControlsShowDelay = 3;
    [Stored] public int _viewsBeforeSkipEnabled = 1;
    [Stored] public int _clipInstanceId;

    public VideoAudioTrackData[] AudioTracks => _audioTracks;
    public Sound? AudioClip { get => _audioClip; set => _audioClip = value; }
    public ushort ControlledAudioTrackCount { get => _controlledAudioTrackCount; set => _controlledAudioTrackCount = value; }
    public VideoFit AspectRatio { get => _aspectRatio; set => _aspectRatio = value; }
    public bool GLClearOnLoad { get => _glClearOnLoad; set => _glClearOnLoad = value; }
    public Color ClearOnLoadColor { get => _clearOnLoadColor; set => _clearOnLoadColor = value; }
    public bool GLClearOnClose { get => _glClearOnClose; set => _glClearOnClose = value; }
    public Color ClearOnCloseColor { get => _clearOnCloseColor; set => _clearOnCloseColor = value; }
    public bool IsLooping { get => _isLooping; set => _isLooping = value; }
    public bool SendFrameReadyEvents { get => _sendFrameReadyEvents; set => _sendFrameReadyEvents = value; }
    public bool SkipOnDrop { get => _skipOnDrop; set => _skipOnDrop = value; }
    public bool WaitForFirstFrame { get => _waitForFirstFrame; set => _waitForFirstFrame = value; }
    public VideoSource Source { get => _source; set => _source = value; }
    public Video? Clip { get => GetVideoClip(); set => SetClip(value); }
    public string Url { get => _url; set => _url = value; }
    public float PlaybackSpeed { get => _playbackSpeed; set => _playbackSpeed = value; }
    public double StartTime { get => _startTime; set => _startTime = value; }
    public VideoTimeSource TimeSource { get => _timeSource; set => _timeSource = value; }
    public Color BackgroundColor { get => _backgroundColor; set => _backgroundColor = value; }
    public bool IsUIVisibleOnPlaybackStart { get => _isUIVisibleOnPlaybackStart; set => _isUIVisibleOnPlaybackStart = value; }
    public Sprite? SkipButtonSprite { get => _skipButtonSprite; set => _skipButtonSprite = value; }
    public Sprite? SkipButtonSpriteOnPress { get => _skipButtonSpriteOnPress; set => _skipButtonSpriteOnPress = value; }
    public Sprite? PauseButtonSprite { get => _pauseButtonSprite; set => _pauseButtonSprite = value; }
    public Sprite? PauseButtonSpriteOnPress { get => _pauseButtonSpriteOnPress; set => _pauseButtonSpriteOnPress = value; }
    public Sprite? PlayButtonSprite { get => _playButtonSprite; set => _playButtonSprite = value; }
    public Sprite? PlayButtonSpriteOnPress { get => _playButtonSpriteOnPress; set => _playButtonSpriteOnPress = value; }
    public Sprite? SliderHandleSprite { get => _sliderHandleSprite; set => _sliderHandleSprite = value; }
    public Sprite? SliderBackgroundSprite { get => _sliderBackgroundSprite; set => _sliderBackgroundSprite = value; }
    public Sprite? SliderFillSprite { get => _sliderFillSprite; set => _sliderFillSprite = value; }
    public VideoResourceControlFlags UIControlsMask { get => _uiControlsMask; set => _uiControlsMask = value; }
    public float UIControlsHideDelay { get => _uiControlsHideDelay; set => _uiControlsHideDelay = value; }
    public float UIControlsShowDelay { get => _uiControlsShowDelay; set => _uiControlsShowDelay = value; }
    public int ViewsBeforeSkipEnabled { get => _viewsBeforeSkipEnabled; set => _viewsBeforeSkipEnabled = value; }

    /// <summary>The video's own name if there is one: a video shown through two resources is counted once.</summary>
    public override string Name { get => GetName(); set => SetName(value); }
    public string GetName() => GetVideoClip()?.Name ?? base.Name;

    public void SetName(string name)
    {
        base.Name = name;
        if (_clip is { } clip) clip.Name = name;
    }

    public string ViewCountKey => string.Format(ViewCountKeyFormat, Name);
    public int ViewCount { get => GetViewCount(0); set => SetViewCount(value); }
    public int GetViewCount(int defaultValue) => Prefs.GetInt(ViewCountKey, defaultValue);

    public void SetViewCount(int count) => Prefs.Set(ViewCountKey, count);

    public bool IsSkippable => ViewCount >= ViewsBeforeSkipEnabled;

    public virtual Video? GetVideoClip() => _clip;

    public void SetClip(Video? clip)
    {
        _clip = clip;
        _clipInstanceId = clip?.Id ?? 0;
        UpdateAudioTracksData();
    }

    public void UpdateAudioTracksData()
    {
        _audioTracks = GetAudioTracksData(_clip);
        _controlledAudioTrackCount = (ushort)_audioTracks.Length;
    }

    public static VideoAudioTrackData[] GetAudioTracksData(Video? clip) => clip == null ? [] : [.. clip.Tracks.Select((track, index) => new VideoAudioTrackData
    {
        ChannelCount = (ushort)track.sound.Channels, Language = track.language, SampleRate = (uint)track.sound.SampleRate,
        Name = $"Track {index} ({track.sound.Channels} ch, {track.sound.SampleRate} Hz) [{track.language}]",
    })];

    public ushort GetAudioLanguageIndex(string? language) => GetAudioLanguageIndex(GetVideoClip(), language);

    /// <summary>Returns the last track in that language.</summary>
    public ushort GetAudioLanguageIndex(Video? clip, string? language)
    {
        if (clip == null || string.IsNullOrEmpty(language)) return ErrorCodes.IndexNotFound;
        for (int i = Math.Min(clip.Tracks.Count, _audioTracks.Length) - 1; i >= 0; i--)
            if (string.Equals(_audioTracks[i].Language, language, StringComparison.OrdinalIgnoreCase)) return (ushort)i;
        return ErrorCodes.IndexNotFound;
    }
}

/// <summary>Marks fields that an asset editor shows only while another field has a certain value.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ConditionalHideAttribute(string conditionalSourceField, int[] validIntValues, bool hideInInspector = false,
    bool inverse = false) : Attribute
{
    readonly int[] _validIntValues = validIntValues;
    readonly string _conditionalSourceField = conditionalSourceField;
    readonly bool _hideInInspector = hideInInspector, _inverse = inverse;

    public ConditionalHideAttribute(string conditionalSourceField, bool hideInInspector = false, bool inverse = false)
        : this(conditionalSourceField, [], hideInInspector, inverse) { }
    public ConditionalHideAttribute(string conditionalSourceField, int validIntValue, bool hideInInspector = false, bool inverse = false)
        : this(conditionalSourceField, [validIntValue], hideInInspector, inverse) { }

    public IReadOnlyList<int> ValidIntValues => _validIntValues;
    public string ConditionalSourceField => _conditionalSourceField;
    public bool HideInInspector => _hideInInspector;
    public bool Inverse => _inverse;
}
