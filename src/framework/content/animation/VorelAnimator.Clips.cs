// The animator's own clips and those added at run time.

namespace Vorel.Animations;

public partial class VorelAnimator
{
    readonly Dictionary<string, AnimationClip> _runtimeOverrideAnimationClips = [];
    readonly Dictionary<string, string> _runtimeOverrideTriggers = [];                    // clip name to slot

    public List<AnimationClip>? AllAnimations => IsRuntimeControllerNull ? null : [.. _animator!.StateMachine!.Clips];

    public bool HasAnimation(string animationName) => GetAnimationClip(animationName, false) != null;
    public bool HasAnimationClip(AnimationClip? animationClip) => animationClip != null && HasAnimation(animationClip.Name);

    public void PlayAnimationClip(AnimationClip? animationClip, Dictionary<AnimationParameters, object?>? parameters = null, bool autoAddMissingClips = true)
    {
        if (animationClip == null) return;
        if (autoAddMissingClips && !HasAnimationClip(animationClip)) AddAnimationClip(animationClip);
        if (HasAnimationClip(animationClip)) PlayAnimation(animationClip.Name, parameters);
    }

    public void AddAnimationClip(AnimationClip? animationClip)
    {
        if (animationClip == null) return;
        Initialize();
        int capacity = AllAnimations?.Count(static it => it.Name.Contains(RuntimeClipNamePrefix, StringComparison.Ordinal)) ?? 0;
        if (_runtimeOverrideAnimationClips.ContainsKey(animationClip.Name))
            throw new ArgumentException($"\"{animationClip.Name}\" has already been added.", nameof(animationClip));
        if (FindFreeSlot(capacity) is not { } slot)
        {
            Log.Warning($"All runtime AnimationClip slots are full (>= {capacity}). Please remove some unused runtime AnimationClips " +
                "(or reimport with a larger \"Custom Animation Count\" value).");
            return;
        }
        _runtimeOverrideAnimationClips.Add(animationClip.Name, animationClip);
        _runtimeOverrideTriggers.Add(animationClip.Name, slot);
        if (!animationClip.HasEvent(OnAnimationStartCallbackName)) animationClip.AddEvent(0, OnAnimationStartCallbackName);
        if (!animationClip.HasEvent(OnAnimationEndCallbackName)) animationClip.AddEvent(animationClip.Length, OnAnimationEndCallbackName);
        _animator!.Replace(slot, animationClip);
        _animator.Restart();
    }

    // Not just the next number: after a removal that slot may be taken.
    string? FindFreeSlot(int capacity)
    {
        for (int i = 0; i < capacity; i++)
        {
            string slot = string.Format(CultureInfo.InvariantCulture, RuntimeClipNameFormat, i);
            if (!_runtimeOverrideTriggers.ContainsValue(slot)) return slot;
        }
        return null;
    }

    public void RemoveAnimationClip(string? animationClipName)
    {
        if (string.IsNullOrEmpty(animationClipName) || !_runtimeOverrideTriggers.Remove(animationClipName, out string? slot)) return;
        _runtimeOverrideAnimationClips.Remove(animationClipName);
        Initialize();
        if (_animator == null) return;
        _animator.Replace(slot, null);
        _animator.Restart();
    }

    public AnimationClip? GetAnimationClip(string animationClipName, bool inChildren = true)
    {
        if (GetAnimationClips() is not { } clips) return null;
        if (_runtimeOverrideAnimationClips.TryGetValue(animationClipName, out var added)) return added;
        if (clips.Find(it => it.Name == animationClipName) is { } own) return own;
        if (!inChildren) return null;
        foreach (var other in _animator!.Node.FindAll<VorelAnimator>())
            if (other != this && other.GetAnimationClip(animationClipName, false) is { } found) return found;
        return null;
    }

    public List<AnimationClip>? GetAnimationClips()
    {
        Initialize();
        if (AllAnimations is { } clips) return clips.Count > 0 ? clips : null;
        Log.Error("RuntimeAnimatorController is null.");
        return null;
    }

    /// <summary>In seconds; 0 for an unknown name.</summary>
    public float GetAnimationClipLength(string animationName)
    {
        Initialize();
        return AllAnimations?.Find(it => it.Name == animationName)?.Length ?? 0;
    }

    bool AnimationExists(string name)
    {
        if (_runtimeOverrideAnimationClips.ContainsKey(name)) return true;
        if (IsRuntimeControllerNull) return false;
        foreach (var clip in _animator!.StateMachine!.Clips)
            if (clip.Name == name) return true;
        return false;
    }
}
