using Vorel.Sprites.Animations.Behaviours;

namespace Vorel.Sprites.Animations;

/// <summary>A sprite that plays clips frame by frame.</summary>
[Requires(typeof(MeshRenderer), typeof(VorelAnimatedSpritePauseHandler))]
public class VorelAnimatedSprite : VorelSprite
{
    const int UnknownClip = -1;

    [Stored] public VorelSpriteAnimationData? _animationData;
    [Stored] public int _clipId;
    [Stored] public bool _playAutomaticallyOnStart, _playReverseOnStart;
    VorelSpriteAnimationClip? _currentClip;
    VorelSpriteAnimationBehaviour? _currentBehaviour;

    public event Action<VorelAnimatedSprite, int>? AnimationStarted, AnimationComplete;
    public event Action<VorelAnimatedSprite, VorelSpriteAnimationClip, VorelSpriteAnimationFrame, int>? AnimationEvent;

    public VorelSpriteAnimationData? AnimationData
    {
        get => _animationData;
        set
        {
            if (value == _animationData) return;
            _animationData = value;
            ClipId = 0;
        }
    }

    /// <summary>Selecting a clip shows its first frame.</summary>
    public int ClipId
    {
        get => _clipId;
        set
        {
            _clipId = value;
            if (Clip(value) is { } clip) Show(clip.ClipFrames[0]);
        }
    }

    public bool PlayAutomaticallyOnStart { get => _playAutomaticallyOnStart; set => _playAutomaticallyOnStart = value; }
    public bool PlayReverseOnStart { get => _playReverseOnStart; set => _playReverseOnStart = value; }
    public VorelSpriteAnimationClip? CurrentClip => _currentClip;
    public VorelSpriteAnimationWrapMode AnimationWrapMode => _currentClip?.CurrentWrapMode ?? VorelSpriteAnimationWrapMode.Once;
    public bool IsPlaying => _currentClip != null && _currentBehaviour is { IsPlaying: true };
    public bool IsReverse => _currentClip != null && _currentBehaviour is { IsInReverse: true };
    public bool IsUsingCustomBehaviour { get; private set; }
    public float ClipTime => _currentBehaviour?.ClipTime ?? 0;
    internal VorelSpriteAnimationBehaviour? Behaviour => _currentBehaviour;

    public void Play(int clipId, bool playInReverse = false) => Play(clipId, 0, playInReverse);
    public void Play(string name, bool playInReverse = false) => Play(IdOf(name), 0, playInReverse);
    public void PlayFromFrame(int clipId, int frame, bool playInReverse = false) => Play(clipId, frame, playInReverse);
    public void PlayFromFrame(string name, int frame, bool playInReverse = false) => Play(IdOf(name), frame, playInReverse);

    public void Play(int clipId, int frame, bool playInReverse)
    {
        ClipId = clipId;
        AnimationStarted?.Invoke(this, _clipId);
        if (Clip(_clipId) is not { } clip)
        {
            OnAnimationCompleted();
            return;
        }
        _currentClip = clip;
        if (!IsUsingCustomBehaviour && IsCurrentBehaviourDifferentThen(clip.CurrentWrapMode.ToString()))
            _currentBehaviour = GetBehaviour(clip.CurrentWrapMode);
        _currentBehaviour!.Play(frame, playInReverse);
    }

    int IdOf(string name) => _animationData?.GetClipIdByName(name) ?? UnknownClip;

    // Returns null for an unknown id and for a clip without frames.
    VorelSpriteAnimationClip? Clip(int id) =>
        _animationData != null && id >= 0 && id < _animationData.AnimationClips.Count && _animationData.AnimationClips[id] is { ClipFrames.Count: > 0 } clip
            ? clip : null;

    internal void Show(VorelSpriteAnimationFrame frame)
    {
        if (frame.SpriteAtlas == null) return;
        SwitchCollection(frame.SpriteAtlas);
        SpriteId = frame.SpriteId;
    }

    public void Pause() => _currentBehaviour?.Pause();
    public void Resume() => _currentBehaviour?.Resume();
    public void Stop() => _currentBehaviour?.Stop();

    public void SetRatio(float ratio)
    {
        if (_currentBehaviour != null && _currentClip != null) _currentBehaviour.ClipTime = Math.Clamp(ratio, 0, 1) * _currentClip.ClipFrames.Count;
    }

    public void SetCustomBehaviourForAllAnimations(VorelSpriteAnimationBehaviour behaviour)
    {
        _currentBehaviour = behaviour;
        IsUsingCustomBehaviour = true;
    }

    public void RemoveCustomBehaviour()
    {
        if (IsUsingCustomBehaviour) _currentBehaviour = null;
        IsUsingCustomBehaviour = false;
    }

    public bool IsCurrentBehaviourDifferentThen(string behaviourName) => _currentBehaviour?.BehaviourName != behaviourName;

    public void TriggerFrameEvent(int frameIndex) => AnimationEvent?.Invoke(this, _currentClip!, _currentClip!.ClipFrames[frameIndex], frameIndex);

    public void OnAnimationCompleted()
    {
        _currentClip = null;                                                              // first: a listener may start the next clip
        AnimationComplete?.Invoke(this, _clipId);
    }

    protected virtual VorelSpriteAnimationBehaviour GetBehaviour(VorelSpriteAnimationWrapMode wrapMode) => wrapMode switch
    {
        VorelSpriteAnimationWrapMode.Once => new VorelSpriteAnimationBehaviourPlayOnce(this),
        VorelSpriteAnimationWrapMode.PingPong => new VorelSpriteAnimationBehaviourPingPong(this, looping: true),
        VorelSpriteAnimationWrapMode.PingPongOnce => new VorelSpriteAnimationBehaviourPingPong(this, looping: false),
        VorelSpriteAnimationWrapMode.Single => new VorelSpriteAnimationBehaviourSingleFrame(this),
        _ => new VorelSpriteAnimationBehaviourPlayLoop(this)
    };

    protected override void OnFirstFrame()
    {
        if (_playAutomaticallyOnStart) Play(_clipId, 0, _playReverseOnStart);
    }

    protected override void OnFrame() => _currentBehaviour?.Update();
}
