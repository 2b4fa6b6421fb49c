namespace Vorel.Initialization;

public interface IInvocable
{
    void Invoke();
}

/// <summary>Something to do once the program has started.</summary>
public abstract class ScriptableAction : DataAsset, IInvocable
{
    public abstract void Invoke();
}
