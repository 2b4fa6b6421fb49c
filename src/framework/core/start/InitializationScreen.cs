namespace Vorel.Initialization;

/// <summary>The loading screen shown while the modules start.</summary>
public class InitializationScreen : Component
{
    [Stored] public Node? _root;

    public event Action<InitializationScreen>? Hidden;
    public event Action<InitializationScreen>? Shown;

    // Drawn once, in the frame before the first call. It never moves, so the modules need not wait for rendering.
    protected override void OnFrame()
    {
        if (_root is { Active: true }) Host.ReuseLastFrame();
    }

    public virtual void Hide()
    {
        _root?.Active = false;
        OnHidden();
    }

    public virtual void Show()
    {
        _root?.Active = true;
        OnShown();
    }

    protected virtual void OnHidden() => Hidden?.Invoke(this);
    protected virtual void OnShown() => Shown?.Invoke(this);

    public void Destroy() => Destroy(Node);
}

public class InitializationSettings : ModuleSettings
{
    [Stored] public InitializationScreen? _initializationScreen;
    public InitializationScreen? InitializationScreen => _initializationScreen;
}

/// <summary>Shows the loading screen. It never reports its completion, so nothing may depend on it
/// and it must not be the last in the list.</summary>
public class InitializationInitializer : ModuleInitializer<InitializationSettings>
{
    public override void InitializeModule()
    {
        var template = Settings?.InitializationScreen;
        if (template != null) AppInitializer.Show(template);
    }

    public override bool IsModuleInitialized() => true;
}
