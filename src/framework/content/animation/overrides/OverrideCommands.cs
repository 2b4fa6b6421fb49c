// The undoable steps of overriding: load an asset, replace clips, replace the machine.
using Vorel.Addressables;
using Vorel.Commands;

namespace Vorel.Commands
{
    public class SetRuntimeAnimatorControllerCommand(Animator receiver, Machine? value) : SetValueCommand<Animator, Machine?>(receiver, value)
    {
        protected override Machine? GetValue(Animator receiver)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            return receiver.Machine;
        }

        protected override void SetValue(Animator receiver, Machine? value)
        {
            if (receiver == null) throw new ArgumentNullException(nameof(receiver));
            receiver.Machine = value;
        }
    }
}

namespace Vorel.Animations.Overrides
{
    public class AnimatorClipOverridesAssetReference(string guid) : AssetReference<AnimatorClipOverridesAsset>(guid);
    public class RuntimeAnimatorControllerReference(string guid) : AssetReference<Machine>(guid);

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

    /// <summary>"Executed" comes whether or not there was an asset.</summary>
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
