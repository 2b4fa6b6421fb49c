namespace Vorel.Initialization;

/// <summary>An asset that starts one part of the program and reports whether that worked.</summary>
public abstract class ScriptableInitializer : DataAsset
{
    [Stored] public bool _haltOnFailure;
    bool _isInitialized;
    Action<ScriptableInitializer>? _succeeded, _failed;

    public event Action<ScriptableInitializer>? Succeeded { add => _succeeded += value; remove => _succeeded -= value; }
    public event Action<ScriptableInitializer>? Failed { add => _failed += value; remove => _failed -= value; }

    public bool HaltOnFailure => _haltOnFailure;
    public virtual bool IsInitialized => _isInitialized;

    protected override void OnCreated() => ResetState();
    protected override void OnEnabled() => ResetState();
    protected override void OnDisabled() => ResetState();

    public abstract void Initialize();

    public virtual void OnFailure()
    {
        _isInitialized = false;
        _failed?.Invoke(this);
    }

    public virtual void OnSuccess()
    {
        _isInitialized = true;
        _succeeded?.Invoke(this);
    }

    void ResetState()
    {
        _isInitialized = false;
        _succeeded = _failed = null;
    }
}
