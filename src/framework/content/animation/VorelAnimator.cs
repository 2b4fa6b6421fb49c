// Plays animations by the names of their clips, one after the other, and says when they start and end.
using Vorel.Patterns.Observer;

namespace Vorel.Animations;

public enum WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 }

/// <summary>Keys of the table that a caller may hand to "Play", with the type of each value.</summary>
public enum AnimationParameters
{
    Crossfade,                                                                            // bool
    CrossfadeDuration,                                                                    // float, seconds
    Queue,                                                                                // bool: after what plays now
    Speed,                                                                                // float
    WrapMode,                                                                             // WrapMode
    ClearQueue,                                                                           // bool; absent counts as true
    ClipEndedCallback,                                                                    // Action<string>
    LastAnimationName,                                                                    // string, written by "Play"
}

/// <summary>The animator's machine has, for every clip, a trigger and a state of the clip's name, a number "__Speed__",
/// and clips "Custom000", "Custom001" ... as places for clips that come at run time.</summary>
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

    [Stored] public List<Clip?>? _defaultAnimations = [];
    [Stored] public bool _playDefaultAtRandom;
    [Stored] public WrapMode _wrapMode;
    [Stored] public bool _playAutomatically = true;
    [Stored] public Clip? _onEnabledAnimation;
    [Stored] public float _crossFadeDuration = 0.1f;
    [Stored] public float _speed = 1;

    Animator? _animator;
    WrapMode _initialWrapMode;
    float _initialSpeed = 1;
    Node? _rootTransform;
    List<string?>? _defaultAnimationNames;
    bool _isInitialized;

    public List<Clip?>? DefaultAnimations
    {
        get => _defaultAnimations;
        set
        {
            _defaultAnimations = value;
            if (value is not null) _defaultAnimationNames = value.ConvertAll(static clip => clip?.Name);
        }
    }

    public Clip? OnEnabledAnimation { get => _onEnabledAnimation; set => _onEnabledAnimation = value; }
    public bool PlayAutomatically { get => _playAutomatically; set => _playAutomatically = value; }
    public WrapMode CurrentWrapMode { get => _wrapMode; set => _wrapMode = value; }       // every play goes back to the first one
    public float Speed { get => GetSpeed(); set => SetSpeed(value); }
    public bool IsRootActive => _rootTransform == null || _rootTransform.Active;
    public bool IsRuntimeControllerNull => _animator == null || _animator.Machine == null;

    public void SetIdleAnimations(List<Clip?>? animations) => DefaultAnimations = animations;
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
        _animator = Node.Find<Animator>(inactive: true);
        if (IsRuntimeControllerNull) Log.Warning("There are no AnimationControllers on " + Node.Name);
        DefaultAnimations = _defaultAnimations;
        _initialWrapMode = _wrapMode;
        SetSpeed(_speed);
        FindRoot();
    }

    void FindRoot()
    {
        _rootTransform = Array.Find(Node.All<Node>(inactive: true), static it => it.Name.Equals(RootName, StringComparison.OrdinalIgnoreCase));
        if (_rootTransform == null) Log.Warning("Could not find root. VorelAnimators expecting root transform named Root");
    }

    public void ToggleRoot(bool toggle)
    {
        if (_rootTransform == null) FindRoot();
        _rootTransform?.Active = toggle;
    }

    /// <summary>Replaced clips stay with the animator.</summary>
    public void SetAnimationController(Machine controller)
    {
        Initialize();
        _animator?.Machine = controller;
    }

    public void PauseAnimation() => SetAnimatorEnabled(false);
    public void ResumeAnimation() => SetAnimatorEnabled(true);

    void SetAnimatorEnabled(bool isEnabled)
    {
        Initialize();
        _animator?.Enabled = isEnabled;
    }

    // Also the speed that later animations go back to.
    void SetSpeed(float speed)
    {
        _speed = _initialSpeed = speed;
        Initialize();
        _animator?.Set(SpeedParameterId, speed);
    }

    float GetSpeed()
    {
        Initialize();
        if (_animator != null && _animator.Has(SpeedParameterId)) _speed = _animator.Number(SpeedParameterId);
        return _speed;
    }

    void Notify(string key, string animationName) => NotifyObservers(new Notification(key, Node, animationName));
}
