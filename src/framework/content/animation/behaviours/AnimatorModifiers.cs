// Behaviours that change an animator's parameters at selected hooks.
namespace Vorel.Animations.Behaviours;

public abstract class AnimatorModifier : HookedBehaviour
{
    public abstract void Apply(Animator animator);

    protected override void OnHook(StateMachineBehaviourFlags hook, Animator animator, StateInfo state, int layerOrHash) => Apply(animator);

    protected static void Check(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
    }
}

public class FloatParameterRandomizer : AnimatorModifier
{
    public AnimatorParameter _parameter = new();
    public float _minValue, _maxValue;

    public override void Apply(Animator animator)
    {
        Check(animator);
        animator.Set((int)_parameter, Rng.Range(_minValue, _maxValue));
    }
}

public class IntParameterRandomizer : AnimatorModifier
{
    public AnimatorParameter _parameter = new();
    public int _minValue, _maxValue;                                                      // both inclusive

    public override void Apply(Animator animator)
    {
        Check(animator);
        animator.Set((int)_parameter, Rng.Range(_minValue, _maxValue + 1));
    }
}

public class ResetTriggerModifier : AnimatorModifier
{
    public bool _resetAllTriggers;
    public AnimatorParameter _parameterToReset = new();

    public override void Apply(Animator animator)
    {
        Check(animator);
        if (_parameterToReset.Name.Length > 0) animator.ClearTrigger((int)_parameterToReset);
        if (!_resetAllTriggers) return;
        foreach (var (name, type) in animator.Parameters)
            if (type == typeof(void)) animator.ClearTrigger(name);
    }
}
