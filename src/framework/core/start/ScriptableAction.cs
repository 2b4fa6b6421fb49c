namespace Vorel.Initialization;

public interface IInvocable
{
    void Invoke();
}

/// <summary>An action to run once the program has started.</summary>
public abstract class ScriptableAction : DataAsset, IInvocable
{
    public abstract void Invoke();
}
