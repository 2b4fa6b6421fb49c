using Vorel.Events;
using Vorel.Extensions;

namespace Vorel.Animations.Behaviours;

/// <summary>Invokes one of several event assets; each comes once before any comes again.</summary>
public class RandomScriptableEventInvoker : HookedBehaviour
{
    public List<ScriptableEvent> _events = [];
    readonly List<ScriptableEvent> _discarded = [];
    readonly Random _random = new(Dice.Range(0, int.MaxValue));

    protected override void At(StateMachineBehaviourFlags hook, Animator animator, StateNow state, int layerOrHash) =>
        InvokeRandom(_random, _events, _discarded);

    public static void InvokeRandom(Random random, IList<ScriptableEvent> options, IList<ScriptableEvent> discards)
    {
        ArgumentNullException.ThrowIfNull(random);
        ArgumentNullException.ThrowIfNull(options);
        ArgumentNullException.ThrowIfNull(discards);
        if (options.Count == 0) return;
        var pick = options[Dice.Range(0, options.Count)];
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

/// <summary>Pulls a trigger of several animators now and then.</summary>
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
        _interval = Dice.Range(_minInterval, _maxInterval);
        _timeElapsed = 0;
        _animators?.SetTrigger(_parameter);
    }
}
