// Ways to react to a pause: a registration, a base class for components, and a yield instruction for coroutines.

namespace Vorel.Pausing;

public class PausableComponent
{
    public IPausable? PausableObj { get; private set; }
    public bool IsPaused { get; set; }
    public string Identifier { get; }

    public PausableComponent(object owner, string identifier = "")
    {
        PausableObj = owner as IPausable
            ?? throw new ArgumentException("The owner must implement IPausable to use a PausableComponent.", nameof(owner));
        Identifier = identifier;
        PauseManager.Instance.RegisterListener(this);
    }

    public string GetIdentifier() => Identifier;

    public void PauseBegin()
    {
        PausableObj?.OnPause();
        IsPaused = true;
    }

    public void PauseEnd()
    {
        PausableObj?.OnResume();
        IsPaused = false;
    }

    public void Unregister()
    {
        PauseManager.Current?.UnregisterListener(this);
        PausableObj = null;
    }

    public override string ToString() => PausableObj?.ToString() ?? "";
}

public abstract class PausableBehaviour : Component
{
    protected abstract void OnPaused();
    protected abstract void OnResumed();

    protected override void OnEnabled()
    {
        PauseManager.Paused += OnPaused;
        PauseManager.Resumed += OnResumed;
    }

    protected override void OnDisabled()
    {
        PauseManager.Paused -= OnPaused;
        PauseManager.Resumed -= OnResumed;
    }
}

/// <summary>Yield instruction that waits until the game is not paused.</summary>
public sealed class WaitIfPaused : IEnumerator
{
    readonly bool waitForEndOfFrame;
    Func<bool> predicate = null!;

    public WaitIfPaused(bool waitForEndOfFrame = false)
    {
        this.waitForEndOfFrame = waitForEndOfFrame;
        Reset();
    }

    public bool MoveNext() => predicate();
    public object? Current => waitForEndOfFrame ? Wait.EndOfFrame : null;
    public void Reset() => predicate = static () => Time.IsPaused;
}
