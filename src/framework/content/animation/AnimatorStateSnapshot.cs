namespace Vorel.Animations;

/// <summary>Which state each layer of an animator was in, and how far.</summary>
public class AnimatorStateSnapshot
{
    readonly List<StateNow> _states = [];

    public void Record(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        for (int layer = 0; layer < animator.Layers; layer++) _states.Add(animator.Now(layer));
    }

    /// <summary>Layers that were not recorded go on as they are.</summary>
    public void Restore(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        for (int layer = 0; layer < Math.Min(animator.Layers, _states.Count); layer++) animator.Play(_states[layer].Path, layer, _states[layer].Part);
    }
}

/// <summary>The last snapshot comes back first.</summary>
public class AnimatorStateSnapshotStack
{
    readonly Animator _animator;
    readonly Stack<AnimatorStateSnapshot> _snapshots = new();

    public AnimatorStateSnapshotStack(Animator animator) =>
        _animator = animator != null ? animator : throw new ArgumentNullException(nameof(animator));

    public void RecordState()
    {
        if (!_animator.Exists) return;
        var snapshot = new AnimatorStateSnapshot();
        snapshot.Record(_animator);
        _snapshots.Push(snapshot);
    }

    /// <summary>Whether there was one.</summary>
    public bool RestoreState()
    {
        if (!_animator.Exists || !_snapshots.TryPop(out var snapshot)) return false;
        snapshot.Restore(_animator);
        return true;
    }
}
