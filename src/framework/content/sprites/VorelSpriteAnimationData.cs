namespace Vorel.Sprites.Animations;

public enum VorelSpriteAnimationWrapMode { Loop, Once, PingPong, PingPongOnce, Single }

/// <summary>The clips of an animated sprite.</summary>
public class VorelSpriteAnimationData : Component
{
    [Stored] public List<VorelSpriteAnimationClip> _animationClips = [];

    public List<VorelSpriteAnimationClip> AnimationClips => _animationClips;
    public int GetClipIdByName(string name) => _animationClips.FindIndex(clip => clip.ClipName == name);
}

/// <summary>A sequence of sprites.</summary>
[Record]
public sealed class VorelSpriteAnimationClip
{
    public const float DefaultFPS = 24;

    [Stored] public List<VorelSpriteAnimationFrame> _clipFrames = [];
    [Stored] public string _clipName = "";
    [Stored] public float _fps = DefaultFPS;
    [Stored] public int _loopIndexStart;
    [Stored] public int _numberOfFrameToIncrementBy = 1;
    [Stored] public VorelSpriteAnimationWrapMode _wrapMode;

    public List<VorelSpriteAnimationFrame> ClipFrames => _clipFrames;
    public string ClipName { get => _clipName; set => _clipName = value; }
    public float FPS { get => _fps; set => _fps = value; }
    public int LoopIndexStart { get => _loopIndexStart; set => _loopIndexStart = value; }
    public int NumberOfFrameToIncrementBy { get => _numberOfFrameToIncrementBy; set => _numberOfFrameToIncrementBy = value; }
    public VorelSpriteAnimationWrapMode CurrentWrapMode { get => _wrapMode; set => _wrapMode = value; }

    /// <summary>In seconds.</summary>
    public float ClipLength => _clipFrames.Count / _fps;
}

/// <summary>One sprite of a clip, with an optional event.</summary>
[Record]
public sealed class VorelSpriteAnimationFrame
{
    [Stored] public VorelSpriteAtlasData? _spriteAtlas;
    [Stored] public string? _spriteName;
    [Stored] public bool _triggerEvent;
    [Stored] public string _eventInfo = "";
    [Stored] public int _eventInt;
    [Stored] public float _eventFloat;

    public VorelSpriteAnimationFrame() { }

    public VorelSpriteAnimationFrame(VorelSpriteAtlasData? atlas, int spriteId)
    {
        _spriteAtlas = atlas;
        SpriteId = spriteId;
    }

    public VorelSpriteAnimationFrame(VorelSpriteAnimationFrame source) => CopyFrom(source);

    public VorelSpriteAtlasData? SpriteAtlas { get => _spriteAtlas; set => _spriteAtlas = value; }
    public bool TriggerEvent { get => _triggerEvent; set => _triggerEvent = value; }
    public string EventInfo { get => _eventInfo; set => _eventInfo = value; }
    public int EventInt { get => _eventInt; set => _eventInt = value; }
    public float EventFloat { get => _eventFloat; set => _eventFloat = value; }

    public int SpriteId
    {
        get => _spriteAtlas == null || _spriteName == null ? 0 : Math.Max(0, _spriteAtlas.Sprites.IndexOf(_spriteName));
        set
        {
            if (_spriteAtlas != null && value >= 0 && value < _spriteAtlas.SpriteCount) _spriteName = _spriteAtlas.Sprites[value];
        }
    }

    public void CopyFrom(VorelSpriteAnimationFrame source)
    {
        _spriteAtlas = source._spriteAtlas;
        _spriteName = source._spriteName;
        _triggerEvent = source._triggerEvent;
        _eventInfo = source._eventInfo;
        _eventInt = source._eventInt;
        _eventFloat = source._eventFloat;
    }
}
