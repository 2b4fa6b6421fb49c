namespace Vorel.Animations.Overrides;

/// <summary>Clips and what is played in their place, as an animator reports and takes them.</summary>
public class AnimationClipBindingList : List<KeyValuePair<Clip, Clip?>>
{
    public AnimationClipBindingList() { }
    public AnimationClipBindingList(int capacity) : base(capacity) { }

    public Clip? GetValue(Clip key)
    {
        if (key == null) throw new ArgumentNullException(nameof(key));
        foreach (var (original, replacement) in this)
            if (original == key) return replacement;
        return null;
    }
}

/// <summary>The replacements for a machine's clips: stored in an asset, or laid over a live animator.</summary>
public class OverrideController : DataAsset
{
    [Stored] public Machine? _machine;
    [Stored] public List<Clip?> _replacements = [];                                       // in the order of the machine's clips
    Animator? animator;

    public int OverridesCount => _machine == null ? 0 : _machine.Clips.Length;

    public static OverrideController Over(Machine machine, Animator? animator = null)
    {
        var controller = Make<OverrideController>();
        (controller._machine, controller.animator) = (machine, animator);
        return controller;
    }

    public void GetOverrides(AnimationClipBindingList into)
    {
        into.Clear();
        for (int i = 0; i < OverridesCount; i++)
        {
            var clip = _machine!.Clips[i];
            var replacement = animator != null ? animator.Replacement(clip.Name) : i < _replacements.Count ? _replacements[i] : null;
            into.Add(new(clip, replacement));
        }
    }

    public void ApplyOverrides(AnimationClipBindingList overrides)
    {
        _replacements = [];
        for (int i = 0; i < OverridesCount; i++)
        {
            var clip = _machine!.Clips[i];
            _replacements.Add(overrides.Find(it => it.Key != null && it.Key.Name == clip.Name).Value);
            animator?.Replace(clip.Name, _replacements[i]);
        }
    }
}

public class AnimatorClipOverridesAsset : DataAsset
{
    [Stored] public OverrideController? _controller;
    [Stored] public bool _isAdditive;                                                     // clips left out keep what replaced them before

    public OverrideController? Controller => _controller;
    public bool IsAdditive => _isAdditive;
}
