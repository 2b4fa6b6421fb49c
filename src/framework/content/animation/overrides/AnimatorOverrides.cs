// Stack of animator overrides: each push loads an asset and applies it on top, each pop removes the last one.
using Vorel.Addressables;
using Vorel.Commands;

namespace Vorel.Animations.Overrides;

public abstract class AnimatorOverrides<TReference, TAsset> : Component where TReference : AssetReference<TAsset> where TAsset : EngineObject
{
    [Stored] public Animator? _animator;

    readonly CommandInvoker _addressableCommands = new();
    readonly CommandInvoker _bindingCommands = new();
    readonly List<IAsyncCommand?> applied = [];                                           // the load behind each binding; null: reverted
    readonly HashSet<IAsyncCommand> pending = [];
    TReference? _boundReference;

    public void PushOverrides(TReference reference)
    {
        ArgumentNullException.ThrowIfNull(reference);
        var command = new LoadAssetReferenceCommand<TAsset>(reference);
        command.Executed += OnOverrideAssetLoaded;
        command.Reverted += OnOverrideAssetUnloaded;
        pending.Add(command);
        _addressableCommands.Execute(command);
    }

    public TReference? PopOverrides() => (_addressableCommands.RevertPrevious() as LoadAssetReferenceCommand<TAsset>)?.AssetReference as TReference;

    public void Clear()
    {
        while (_addressableCommands.HasPrevious) _addressableCommands.RevertPrevious();
    }

    /// <summary>Creates the command that applies an asset to the animator, or null if that is not possible.</summary>
    protected abstract ICommand? CreateBinding(TAsset asset);
    protected abstract bool BindsWithoutAsset { get; }

    void OnOverrideAssetLoaded(IAsyncCommand command)
    {
        ArgumentNullException.ThrowIfNull(command);
        // Popped while it was loading: nothing to apply any more.
        if (!pending.Remove(command) || command is not LoadAssetReferenceCommand<TAsset> load) return;
        if (load.AssetReference.Asset is { } asset && CreateBinding(asset) is { } binding)
        {
            _bindingCommands.Execute(binding);
            applied.Add(command);
        }
        else if (!BindsWithoutAsset) return;
        if (_boundReference is { IsLoaded: true } && !ReferenceEquals(_boundReference, load.AssetReference)) _boundReference.ReleaseAsset();
        _boundReference = load.AssetReference as TReference;
    }

    void OnOverrideAssetUnloaded(IAsyncCommand command)
    {
        ArgumentNullException.ThrowIfNull(command);
        pending.Remove(command);
        // Bindings can only be reverted from the top, so one below others waits until those are reverted, too.
        int index = applied.LastIndexOf(command);
        if (index < 0) return;
        applied[index] = null;
        while (applied.Count > 0 && applied[^1] is null)
        {
            applied.RemoveAt(applied.Count - 1);
            _bindingCommands.RevertPrevious();
        }
    }
}

public class AnimatorClipOverrides : AnimatorOverrides<AnimatorClipOverridesAssetReference, AnimatorClipOverridesAsset>
{
    OverrideController? _controller;

    protected override bool BindsWithoutAsset => false;

    protected override void OnCreated()
    {
        if (_animator != null && _animator.StateMachine is { } machine) _controller = OverrideController.Create(machine, _animator);
    }

    protected override ICommand CreateBinding(AnimatorClipOverridesAsset asset) =>
        new SetAnimationClipBindingsCommand(_controller!, CreateBindings(_controller!, asset));

    public static AnimationClipBindingList CreateBindings(OverrideController controller, AnimatorClipOverridesAsset asset)
    {
        if (controller == null) throw new ArgumentNullException(nameof(controller));
        if (asset == null) throw new ArgumentNullException(nameof(asset));
        var bindings = new AnimationClipBindingList();
        if (asset.Controller == null) return bindings;
        asset.Controller.GetOverrides(bindings);
        if (!asset.IsAdditive) return bindings;
        var current = new AnimationClipBindingList();
        controller.GetOverrides(current);
        for (int i = 0; i < bindings.Count; i++)
            if (bindings[i].Value == null) bindings[i] = new(bindings[i].Key, current.GetValue(bindings[i].Key));
        return bindings;
    }
}

public class AnimatorControllerOverrides : AnimatorOverrides<RuntimeAnimatorControllerReference, StateMachine>
{
    protected override bool BindsWithoutAsset => true;
    protected override ICommand CreateBinding(StateMachine asset) => new SetRuntimeAnimatorControllerCommand(_animator!, asset);
}
