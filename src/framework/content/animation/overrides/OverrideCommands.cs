// Undoable commands for overrides: load an asset, replace clips, replace the state machine.
using Vorel.Addressables;
using Vorel.Commands;

namespace Vorel.Commands
{
    public class SetRuntimeAnimatorControllerCommand(Animator receiver, StateMachine? value) : SetValueCommand<Animator, StateMachine?>(receiver, value)
    {
        protected override StateMachine? GetValue(Animator receiver)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            return receiver.StateMachine;
        }

        protected override void SetValue(Animator receiver, StateMachine? value)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            receiver.StateMachine = value;
        }
    }
}

namespace Vorel.Animations.Overrides
{
    public class AnimatorClipOverridesAssetReference(string guid) : AssetReference<AnimatorClipOverridesAsset>(guid);
    public class RuntimeAnimatorControllerReference(string guid) : AssetReference<StateMachine>(guid);

    public class SetAnimationClipBindingsCommand(OverrideController receiver, AnimationClipBindingList value)
        : SetValueCommand<OverrideController, AnimationClipBindingList>(receiver, value)
    {
        protected override AnimationClipBindingList GetValue(OverrideController receiver)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            var bindings = new AnimationClipBindingList(receiver.OverridesCount);
            receiver.GetOverrides(bindings);
            return bindings;
        }

        protected override void SetValue(OverrideController receiver, AnimationClipBindingList value)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            receiver.ApplyOverrides(value);
        }
    }

    /// <summary>Raises "Executed" even if there is no such asset.</summary>
    public class LoadAssetReferenceCommand<T>(AssetReference<T> assetReference) : IAsyncCommand where T : EngineObject
    {
        public event Action<IAsyncCommand>? Executed;
        public event Action<IAsyncCommand>? Reverted;

        public AssetReference<T> AssetReference { get; } = assetReference ?? throw new ArgumentNullException(nameof(assetReference));

        public void Execute()
        {
            if (AssetReference.IsLoaded) Executed?.Invoke(this);
            else AssetReference.LoadAssetAsync().Done += () => Executed?.Invoke(this);
        }

        public void Revert()
        {
            if (AssetReference.IsLoaded) AssetReference.ReleaseAsset();
            Reverted?.Invoke(this);
        }

        public void Dispose()
        {
            (Executed, Reverted) = (null, null);
            if (AssetReference.IsLoaded) AssetReference.ReleaseAsset();
        }
    }
}
