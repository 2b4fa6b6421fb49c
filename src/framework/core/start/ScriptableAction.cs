namespace Vorel.Initialization;

public interface IInvocable
{
    void Invoke();
}

/// Something to do once the program has started.
public abstract class ScriptableAction : DataAsset, IInvocable
{
    public abstract void Invoke();
}
