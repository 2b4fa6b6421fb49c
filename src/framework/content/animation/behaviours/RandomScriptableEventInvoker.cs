using Vorel.Events;
using Vorel.Extensions;

namespace Vorel.Animations.Behaviours;

/// <summary>Invokes a random event asset. None repeats before all have been invoked.</summary>
public class RandomScriptableEventInvoker : HookedBehaviour
{
    public List<ScriptableEvent> _events = [];
    readonly List<ScriptableEvent> _discarded = [];
    readonly Random _random = new(Rng.Range(0, int.MaxValue));

    protected override void OnHook(StateMachineBehaviourFlags hook, Animator animator, StateInfo state, int layerOrHash) =>
        InvokeRandom(_random, _events, _discarded);

    public static void InvokeRandom(Random random, IList<ScriptableEvent> options, IList<ScriptableEvent> discards)
    {
        ArgumentNullException.ThrowIfNull(random);
        ArgumentNullException.ThrowIfNull(options);
        ArgumentNullException.ThrowIfNull(discards);
        if (options.Count == 0) return;
        var pick = options[Rng.Range(0, options.Count)];
        options.Remove(pick);
        discards.Add(pick);
        if (options.Count == 0)
        {
            foreach (var discard in discards) options.Add(discard);
            options.Shuffle(random);
            discards.Clear();
        }
        pick?.Invoke();
    }
}

/// <summary>Sets a trigger on several animators at random intervals.</summary>
public class PeriodicTrigger : Component
{
    [Stored] public AnimatorList? _animators;
    [Stored] public float _interval, _maxInterval, _minInterval;                          // seconds
    [Stored] public AnimatorParameter _parameter = new();
    float _timeElapsed;

    protected override void OnFrame()
    {
        _timeElapsed += Time.Delta;
        if (_interval > _timeElapsed) return;
        _interval = Rng.Range(_minInterval, _maxInterval);
        _timeElapsed = 0;
        _animators?.SetTrigger(_parameter);
    }
}
