namespace Vorel.Initialization;

/// <summary>Starts one module of the framework. `InitializeModule` must lead to exactly one
/// call of `OnSuccess` or `OnFailure`, immediately or later from a callback.</summary>
public abstract class ModuleInitializer : ScriptableInitializer
{
    public const string DebugTag = "Initialization";

    [Stored] public List<ModuleInitializer> Dependencies = [];

    public override bool IsInitialized => base.IsInitialized && IsModuleInitialized();
    public virtual bool IsEnabled => true;

    public abstract void InitializeModule();
    public abstract bool IsModuleInitialized();

    public override void Initialize()
    {
        try
        {
            if (!IsInitializationComplete(Dependencies))
                Fail($"Uninitialized dependencies ({string.Join(", ", GetTypeNames(GetUninitialized(Dependencies)))}).");

            if (IsInitialized) OnSuccess();
            else if (!IsEnabled) Fail("Module is disabled.");
            else InitializeModule();
        }
        catch (Exception error)
        {
            if (HaltOnFailure) Log.Error(error);
            else Log.Warning(error is ModuleException ? error.Message : error.ToString());
            OnFailure();
        }
    }

    public void Fail(string reason)
    {
        string name = GetType().Name;
        throw new ModuleException(string.IsNullOrEmpty(reason) ? name : $"{name}: {reason}");
    }

    public static List<string> GetTypeNames(IEnumerable<ModuleInitializer?>? initializers) =>
        [.. WhereNotNull(initializers).Select(it => it.GetType().Name)];

    public static List<ModuleInitializer> GetUninitialized(IEnumerable<ModuleInitializer?>? initializers) =>
        [.. WhereNotNull(initializers).Where(it => !it.IsInitialized)];

    public static bool IsInitializationComplete(IEnumerable<ModuleInitializer?>? initializers) =>
        WhereNotNull(initializers).All(it => it.IsInitialized);

    static IEnumerable<ModuleInitializer> WhereNotNull(IEnumerable<ModuleInitializer?>? initializers)
    {
        foreach (var it in initializers ?? [])
            if (it != null) yield return it;
    }

    /// <summary>Thrown if a module refuses to start. Its message is enough; a stack trace adds nothing.</summary>
    sealed class ModuleException(string message) : ApplicationException(message);
}

/// <summary>A module with its own settings in `FrameworkSettings`.</summary>
public abstract class ModuleInitializer<T> : ModuleInitializer where T : ModuleSettings, new()
{
    public T? Settings { get; private set; }
    public override bool IsEnabled => IsModuleEnabled(Settings, true);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Settings = FrameworkSettings.Instance?.Get<T>() ?? Make<T>();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Settings = null;
    }

    public static bool IsModuleEnabled(ModuleSettings? settings, bool defaultValue) =>
        settings == null ? defaultValue : settings.IsEnabled;
}
