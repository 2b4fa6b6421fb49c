// Plays animations by clip name, one after the other, and reports when they start and end.
using Vorel.Patterns.Observer;

namespace Vorel.Animations;

public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }

/// <summary>Keys of the optional parameters of "Play", with their value types.</summary>
public enum AnimationParameters
{
    Crossfade,                                                                            // bool
    CrossfadeDuration,                                                                    // float, seconds
    Queue,                                                                                // bool: play after the current clip
    Speed,                                                                                // float
    WrapMode,                                                                             // WrapMode
    ClearQueue,                                                                           // bool, true by default
    ClipEndedCallback,                                                                    // Action<string>
    LastAnimationName,                                                                    // string, written by "Play"
}

/// <summary>The state machine needs a trigger and a state named after each clip, a number "__Speed__",
/// and the clips "Custom000", "Custom001" ... as slots for clips added at run time.</summary>
public partial class VorelAnimator : Subject
{
    public const string RootName = "Root";
    public const string OnPlayAnimation = "ON_PLAY_ANIMATION";
    public const string OnAnimationEnded = "ON_ANIMATION_ENDED";
    public const string OnAnimationDestroyed = "ON_ANIMATION_DESTROYED";
    public const string RuntimeClipNamePrefix = "Custom";
    public const string RuntimeClipNameFormat = "Custom{0:D3}";
    public const string SpeedParameterId = "__Speed__";
    public const string IdleStateId = "__Idle__";
    public const string OnAnimationStartCallbackName = nameof(OnAnimationClipStart);
    public const string OnAnimationEndCallbackName = nameof(OnAnimationClipEnd);

    [Stored] public List<AnimationClip?>? _defaultAnimations = [];
    [Stored] public bool _playDefaultAtRandom;
    [Stored] public WrapMode _wrapMode;
    [Stored] public bool _playAutomatically = true;
    [Stored] public AnimationClip? _onEnabledAnimation;
    [Stored] public float _crossFadeDuration = 0.1f;
    [Stored] public float _speed = 1;

    Animator? _animator;
    WrapMode _initialWrapMode;
    float _initialSpeed = 1;
    Node? _rootTransform;
    List<string?>? _defaultAnimationNames;
    bool _isInitialized;

    public List<AnimationClip?>? DefaultAnimations
    {
        get => _defaultAnimations;
        set
        {
            _defaultAnimations = value;
            if (value is not null) _defaultAnimationNames = value.ConvertAll(static clip => clip?.Name);
        }
    }

    public AnimationClip? OnEnabledAnimation { get => _onEnabledAnimation; set => _onEnabledAnimation = value; }
    public bool PlayAutomatically { get => _playAutomatically; set => _playAutomatically = value; }
    public WrapMode CurrentWrapMode { get => _wrapMode; set => _wrapMode = value; }       // reset to the initial mode by every play
    public float Speed { get => GetSpeed(); set => SetSpeed(value); }
    public bool IsRootActive => _rootTransform == null || _rootTransform.Active;
    public bool IsRuntimeControllerNull => _animator == null || _animator.StateMachine == null;

    public void SetIdleAnimations(List<AnimationClip?>? animations) => DefaultAnimations = animations;
    public void SetIdleAnimations(List<string?> animations) => _defaultAnimationNames = animations;

    protected override void OnEnabled()
    {
        Initialize();
        if (_onEnabledAnimation != null) PlayOnEnableAnimation();
        else if (_playAutomatically) PlayDefaultAnimation();
    }

    protected override void OnDisabled()
    {
        if (!string.IsNullOrEmpty(_lastAnimationName)) Notify(OnAnimationEnded, _lastAnimationName);
        Stop();
    }

    protected override void OnDestroyed()
    {
        if (!string.IsNullOrEmpty(_lastAnimationName)) Notify(OnAnimationDestroyed, _lastAnimationName);
        base.OnDestroyed();
    }

    void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        _animator = Node.Find<Animator>(includeInactive: true);
        if (IsRuntimeControllerNull) Log.Warning("There are no AnimationControllers on " + Node.Name);
        DefaultAnimations = _defaultAnimations;
        _initialWrapMode = _wrapMode;
        SetSpeed(_speed);
        FindRoot();
    }

    void FindRoot()
    {
        _rootTransform = Array.Find(Node.FindAll<Node>(includeInactive: true), static it => it.Name.Equals(RootName, StringComparison.OrdinalIgnoreCase));
        if (_rootTransform == null) Log.Warning("Could not find root. VorelAnimators expecting root transform named Root");
    }

    public void ToggleRoot(bool toggle)
    {
        if (_rootTransform == null) FindRoot();
        _rootTransform?.Active = toggle;
    }

    /// <summary>Replacements of clips are kept.</summary>
    public void SetAnimationController(StateMachine controller)
    {
        Initialize();
        _animator?.StateMachine = controller;
    }

    public void PauseAnimation() => SetAnimatorEnabled(false);
    public void ResumeAnimation() => SetAnimatorEnabled(true);

    void SetAnimatorEnabled(bool isEnabled)
    {
        Initialize();
        _animator?.Enabled = isEnabled;
    }

    // Also becomes the speed that later animations are reset to.
    void SetSpeed(float speed)
    {
        _speed = _initialSpeed = speed;
        Initialize();
        _animator?.Set(SpeedParameterId, speed);
    }

    float GetSpeed()
    {
        Initialize();
        if (_animator != null && _animator.HasParameter(SpeedParameterId)) _speed = _animator.GetFloat(SpeedParameterId);
        return _speed;
    }

    void Notify(string key, string animationName) => NotifyObservers(new Notification(key, Node, animationName));
}
