namespace Vorel.Animations.Overrides;

/// <summary>Pairs of original clips and their replacements.</summary>
public class AnimationClipBindingList : List<KeyValuePair<AnimationClip, AnimationClip?>>
{
    public AnimationClipBindingList() { }
    public AnimationClipBindingList(int capacity) : base(capacity) { }

    public AnimationClip? GetValue(AnimationClip key)
    {
        if (key == null) throw new ArgumentNullException(nameof(key));
        foreach (var (original, replacement) in this)
            if (original == key) return replacement;
        return null;
    }
}

/// <summary>Replacements for the clips of a state machine, stored in an asset or applied to a live animator.</summary>
public class OverrideController : DataAsset
{
    [Stored] public StateMachine? _stateMachine;
    [Stored] public List<AnimationClip?> _replacements = [];                              // in the order of the state machine's clips
    Animator? animator;

    public int OverridesCount => _stateMachine == null ? 0 : _stateMachine.Clips.Length;

    public static OverrideController Create(StateMachine machine, Animator? animator = null)
    {
        var controller = Make<OverrideController>();
        (controller._stateMachine, controller.animator) = (machine, animator);
        return controller;
    }

    public void GetOverrides(AnimationClipBindingList into)
    {
        into.Clear();
        for (int i = 0; i < OverridesCount; i++)
        {
            var clip = _stateMachine!.Clips[i];
            var replacement = animator != null ? animator.Replacement(clip.Name) : i < _replacements.Count ? _replacements[i] : null;
            into.Add(new(clip, replacement));
        }
    }

    public void ApplyOverrides(AnimationClipBindingList overrides)
    {
        _replacements = [];
        for (int i = 0; i < OverridesCount; i++)
        {
            var clip = _stateMachine!.Clips[i];
            _replacements.Add(overrides.Find(it => it.Key != null && it.Key.Name == clip.Name).Value);
            animator?.Replace(clip.Name, _replacements[i]);
        }
    }
}

public class AnimatorClipOverridesAsset : DataAsset
{
    [Stored] public OverrideController? _controller;
    [Stored] public bool _isAdditive;                                                     // clips not listed keep their earlier replacement

    public OverrideController? Controller => _controller;
    public bool IsAdditive => _isAdditive;
}
