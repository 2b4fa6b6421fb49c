namespace Vorel.Animations;

/// <summary>Records the state and progress of each animator layer.</summary>
public class AnimatorStateSnapshot
{
    readonly List<StateInfo> _states = [];

    public void Record(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        for (int layer = 0; layer < animator.LayerCount; layer++) _states.Add(animator.GetState(layer));
    }

    /// <summary>Layers without a recorded state are left alone.</summary>
    public void Restore(Animator animator)
    {
        if (animator == null) throw new ArgumentNullException(nameof(animator));
        for (int layer = 0; layer < Math.Min(animator.LayerCount, _states.Count); layer++) animator.Play(_states[layer].PathHash, layer, _states[layer].Progress);
    }
}

/// <summary>Restores the most recent snapshot first.</summary>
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

    /// <summary>Returns whether a snapshot was restored.</summary>
    public bool RestoreState()
    {
        if (!_animator.Exists || !_snapshots.TryPop(out var snapshot)) return false;
        snapshot.Restore(_animator);
        return true;
    }
}
