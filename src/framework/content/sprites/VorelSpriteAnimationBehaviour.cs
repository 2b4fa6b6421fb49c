namespace Vorel.Sprites.Animations.Behaviours;

/// <summary>Maps the playback time to the frame to show. Time is measured in frames.</summary>
public abstract class VorelSpriteAnimationBehaviour(VorelAnimatedSprite animatedSprite, string behaviourName)
{
    const int NoFrame = -1;

    protected readonly VorelAnimatedSprite AnimatedSprite = animatedSprite;
    protected VorelSpriteAnimationClip? CurrentClip;
    protected int PreviousFrame = NoFrame;
    protected bool IsPaused = true, IsReversed;
    protected float _clipTime;

    public bool IsPlaying => !IsPaused;
    public bool IsInReverse => IsReversed;
    public string BehaviourName { get; set; } = behaviourName;

    public float ClipTime
    {
        get => _clipTime;
        set
        {
            if (CurrentClip == null) return;
            SetFrame((int)Math.Clamp(value, 0, CurrentClip.ClipFrames.Count - 1));
            _clipTime = value;
        }
    }

    public virtual void Play(int frame, bool playInReverse)
    {
        CurrentClip = AnimatedSprite.CurrentClip;
        _clipTime = Math.Max(0, frame);
        PreviousFrame = frame < 0 ? NoFrame : frame - 1;
        if (frame >= 0) SetFrame(Math.Min(frame, CurrentClip!.ClipFrames.Count - 1));
        IsPaused = false;
        IsReversed = playInReverse;
    }

    public virtual void Update()
    {
        if (IsPaused || CurrentClip == null) return;
        _clipTime += Time.Delta * CurrentClip.FPS;
        SetFrame(GetNextFrame(out bool isComplete));
        if (isComplete) OnAnimationEnded();
    }

    protected abstract int GetNextFrame(out bool animCompleted);

    /// <summary>Shows the frame and fires the events of all frames passed since the last call, in forward order.</summary>
    protected virtual void SetFrame(int nextFrame)
    {
        if (nextFrame == PreviousFrame || CurrentClip is not { } clip) return;
        AnimatedSprite.Show(clip.ClipFrames[nextFrame]);
        int count = clip.ClipFrames.Count, steps = nextFrame - PreviousFrame + (nextFrame < PreviousFrame ? count : 0);
        for (int i = 0, frame = PreviousFrame; i < steps && CurrentClip == clip; i++)
        {
            frame = (frame + 1) % count;
            if (clip.ClipFrames[frame].TriggerEvent) AnimatedSprite.TriggerFrameEvent(frame);
        }
        PreviousFrame = nextFrame;
    }

    public void Pause() => IsPaused = true;
    public void Resume() => IsPaused = false;

    public void Stop()
    {
        CurrentClip = null;
        IsPaused = true;
        PreviousFrame = NoFrame;
    }

    public void OnAnimationEnded()
    {
        Stop();
        AnimatedSprite.OnAnimationCompleted();
    }
}

public class VorelSpriteAnimationBehaviourPlayLoop(VorelAnimatedSprite sprite) : VorelSpriteAnimationBehaviour(sprite, "Loop")
{
    protected override int GetNextFrame(out bool animCompleted)
    {
        animCompleted = false;
        int count = CurrentClip!.ClipFrames.Count, frame = (int)_clipTime % count;
        return IsReversed ? count - 1 - frame : frame;
    }
}

public class VorelSpriteAnimationBehaviourPlayOnce(VorelAnimatedSprite sprite) : VorelSpriteAnimationBehaviour(sprite, "Once")
{
    protected override int GetNextFrame(out bool animCompleted)
    {
        int last = CurrentClip!.ClipFrames.Count - 1, time = (int)_clipTime;
        animCompleted = IsReversed ? last - time <= 0 : time > last;
        return IsReversed ? Math.Max(0, last - time) : Math.Min(time, last);
    }
}

public class VorelSpriteAnimationBehaviourPingPong(VorelAnimatedSprite sprite, bool looping)
    : VorelSpriteAnimationBehaviour(sprite, looping ? "PingPong" : "PingPongOnce")
{
    bool _isGoingForward = true, _hasChangedDirection;

    public override void Play(int frame, bool playInReverse)
    {
        _isGoingForward = !playInReverse;
        _hasChangedDirection = false;
        base.Play(frame, playInReverse);
    }

    protected override int GetNextFrame(out bool animCompleted)
    {
        animCompleted = false;
        int count = CurrentClip!.ClipFrames.Count;
        if (_clipTime > count)
        {
            _isGoingForward = !_isGoingForward;
            animCompleted = !looping && _hasChangedDirection;
            if (!animCompleted) ClipTime = _clipTime - count + 1;
            _hasChangedDirection = true;
        }
        int frame = (int)_clipTime % count;
        return _isGoingForward ? frame : count - 1 - frame;
    }
}

public class VorelSpriteAnimationBehaviourSingleFrame(VorelAnimatedSprite sprite) : VorelSpriteAnimationBehaviour(sprite, "Single")
{
    protected override int GetNextFrame(out bool animCompleted)
    {
        animCompleted = true;
        return 0;
    }
}
