// Playing and queueing clips, and what happens when they end.
namespace Vorel.Animations;

public partial class VorelAnimator
{
    readonly Queue<(string name, Dictionary<AnimationParameters, object?>? parameters)> _animationQueue = new();
    readonly Dictionary<string, Action<string>?> _onClipEnded = [];
    Dictionary<AnimationParameters, object?>? _lastAnimationParameters;
    string? _lastAnimationName;
    bool _isPlaying;
    int _defaultAnimationIndex;

    public string? CurrentAnimation => _lastAnimationName;
    public bool IsPlaying() => _isPlaying;

    public bool IsPlaying(string animationName)
    {
        if (_animator == null) return false;
        int hash = Maths.HashOf(animationName);
        for (int layer = 0; layer < _animator.LayerCount; layer++)
            if (_animator.GetState(layer).NameHash == hash) return true;
        return false;
    }

    public void Play(string? animationName, Dictionary<AnimationParameters, object?>? parameters = null)
    {
        if (string.IsNullOrEmpty(animationName)) return;
        Initialize();
        if (Read(parameters, AnimationParameters.Queue, false))
        {
            _animationQueue.Enqueue((animationName, parameters));
            if (!_isPlaying || (_playAutomatically && !IsDefaultPlaying())) PlayNextAnimation();
            return;
        }
        string? previous = _lastAnimationName;
        _lastAnimationName = "";
        if (Read(parameters, AnimationParameters.ClearQueue, true)) _animationQueue.Clear();
        if (_isPlaying && previous is not null && _onClipEnded.TryGetValue(previous, out var callback)) callback?.Invoke(previous);
        parameters ??= [];
        parameters[AnimationParameters.LastAnimationName] = previous;
        PlayAnimation(animationName, parameters);
    }

    public void Stop(Dictionary<AnimationParameters, object?>? parameters = null)
    {
        if (!_isInitialized) return;
        _isPlaying = false;
        if (Read(parameters, AnimationParameters.ClearQueue, true))
        {
            _animationQueue.Clear();
            _onClipEnded.Clear();
        }
        _animator?.Speed = 0;                                       // until the next call of Play
    }

    void PlayAnimation(string? animationName, Dictionary<AnimationParameters, object?>? parameters)
    {
        _isPlaying = false;
        if (string.IsNullOrEmpty(animationName) || !AnimationExists(animationName) || IsRuntimeControllerNull) return;
        _isPlaying = true;
        _animator!.Speed = 1;
        ResetSettings();
        string name = _runtimeOverrideTriggers.GetValueOrDefault(animationName, animationName);

        bool isFading = false;
        if (parameters is not null)
        {
            if (parameters.ContainsKey(AnimationParameters.Speed)) SetSpeed(Read(parameters, AnimationParameters.Speed, 1f));
            if (parameters.TryGetValue(AnimationParameters.ClipEndedCallback, out object? callback)) _onClipEnded[name] = (Action<string>?)callback;
            _wrapMode = Read(parameters, AnimationParameters.WrapMode, _wrapMode);
            isFading = Read(parameters, AnimationParameters.Crossfade, false);
            if (isFading) _animator.CrossFade(name, Read(parameters, AnimationParameters.CrossfadeDuration, _crossFadeDuration));
        }
        if (name != _lastAnimationName)
        {
            string? endedName = Read<string?>(parameters, AnimationParameters.LastAnimationName, null);
            if (string.IsNullOrEmpty(endedName)) endedName = _lastAnimationName;
            if (!string.IsNullOrEmpty(endedName)) Notify(OnAnimationEnded, endedName);
            Notify(OnPlayAnimation, name);
        }
        if (!isFading) _animator.Trigger(name);
        _lastAnimationName = name;
        _lastAnimationParameters = parameters;
    }

    void PlayNextAnimation()
    {
        if (_animationQueue.TryDequeue(out var next)) PlayAnimation(next.name, next.parameters);
        else if (_playAutomatically) PlayDefaultAnimation();
        else _isPlaying = false;
    }

    public void PlayDefaultAnimation()
    {
        Initialize();
        if (_defaultAnimationNames is not { Count: > 0 } names) return;
        ResetSettings();
        var parameters = new Dictionary<AnimationParameters, object?>
        {
            [AnimationParameters.Queue] = true,
            [AnimationParameters.Speed] = GetSpeed(),
            [AnimationParameters.WrapMode] = _wrapMode,
        };
        int index = _playDefaultAtRandom ? Rng.Range(0, names.Count) : _defaultAnimationIndex % names.Count;
        if (!_playDefaultAtRandom) _defaultAnimationIndex = (index + 1) % names.Count;
        Play(names[index], parameters);
    }

    public void PlayOnEnableAnimation()
    {
        if (_onEnabledAnimation == null) return;
        ResetSettings();
        Play(_onEnabledAnimation.Name);
    }

    bool IsDefaultPlaying()
    {
        foreach (string? name in _defaultAnimationNames ?? [])
            if (!string.IsNullOrEmpty(name) && IsPlaying(name)) return true;
        return false;
    }

    // Restores the initial speed and wrap mode and clears all triggers.
    void ResetSettings()
    {
        SetSpeed(_initialSpeed);
        _wrapMode = _initialWrapMode;
        if (IsRuntimeControllerNull) return;
        foreach (var clip in _animator!.StateMachine!.Clips) _animator.ClearTrigger(_runtimeOverrideTriggers.GetValueOrDefault(clip.Name, clip.Name));
    }

    /// <summary>Called by the event at the start of a clip.</summary>
    public void OnAnimationClipStart()
    {
        if (_wrapMode == WrapMode.PingPong && GetSpeed() < 0)
        {
            SetSpeed(-_speed);
            if (_animator != null && !string.IsNullOrEmpty(_lastAnimationName)) _animator.Play(_lastAnimationName);
        }
        SetSpeed(Read(_lastAnimationParameters, AnimationParameters.Speed, _initialSpeed));
    }

    /// <summary>Called by the event at the end of a clip.</summary>
    public void OnAnimationClipEnd()
    {
        string? endedName = _lastAnimationName;
        bool isQueueEmpty = _animationQueue.Count == 0;
        if (_wrapMode is WrapMode.Default or WrapMode.Once or WrapMode.ClampForever) _isPlaying = false;
        else if (_wrapMode == WrapMode.PingPong && isQueueEmpty && GetSpeed() > 0) SetSpeed(-_speed);
        else if (_wrapMode == WrapMode.Loop && isQueueEmpty) PlayAnimation(_lastAnimationName, _lastAnimationParameters);

        if (!string.IsNullOrEmpty(_lastAnimationName) && (_animationQueue.Count > 0 || _wrapMode is not (WrapMode.Loop or WrapMode.PingPong)))
        {
            if (_onClipEnded.Remove(_lastAnimationName, out var callback)) callback?.Invoke(_lastAnimationName);
            if (_wrapMode != WrapMode.ClampForever) PlayNextAnimation();
        }
        if (_isPlaying || string.IsNullOrEmpty(endedName)) return;
        _lastAnimationName = "";
        Notify(OnAnimationEnded, endedName);
    }

    static T Read<T>(Dictionary<AnimationParameters, object?>? parameters, AnimationParameters key, T defaultValue) =>
        parameters is not null && parameters.TryGetValue(key, out object? value) ? (T)value! : defaultValue;
}
