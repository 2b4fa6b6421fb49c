namespace Vorel.Initialization;

/// <summary>Starts the program: one module per frame, then the game, then the post-initialization actions.</summary>
public class AppInitializer : Component
{
    const string GameInitializerPath = "Initialization/GameInitializer";

    [Stored] public ModuleInitializer?[] _moduleInitializers = [];
    [Stored] public ScriptableAction?[]? _postInitializationActions = [];

    ModuleInitializer? _currentInitializer;
    Queue<ModuleInitializer?>? _queuedInitializers;
    static InitializationScreen? s_initializationScreen;

    static AppInitializer() => Statics.OnReset(() => s_initializationScreen = null);

    protected override void OnCreated() => Initialize();

    public void Initialize() => _queuedInitializers = new(_moduleInitializers);

    protected override void OnFrame()
    {
        if (_queuedInitializers == null) return;
        if (_queuedInitializers.Count > 0) StartNext(_queuedInitializers.Dequeue());
        else if (_currentInitializer == null)
        {
            _queuedInitializers = null;
            StartGame();
        }
    }

    void StartNext(ModuleInitializer? next)
    {
        _currentInitializer = next;
        if (next == null) return;

        next.Failed -= OnInitializerFailed;
        next.Failed += OnInitializerFailed;
        next.Succeeded -= OnInitializerSucceeded;
        next.Succeeded += OnInitializerSucceeded;
        next.Initialize();
    }

    void OnInitializerSucceeded(ScriptableInitializer initializer)
    {
        ArgumentNullException.ThrowIfNull(initializer);
        _currentInitializer = null;
    }

    void OnInitializerFailed(ScriptableInitializer initializer)
    {
        ArgumentNullException.ThrowIfNull(initializer);
        if (!initializer.HaltOnFailure) _currentInitializer = null;
    }

    void StartGame()
    {
        try
        {
            var game = Resources.Load<GameInitializer>(GameInitializerPath);
            if (game == null)
            {
                Log.Warning($"Missing GameInitializer (\"Resources/{GameInitializerPath}\").");
                OnGameStarted(null);
                return;
            }
            game.Succeeded -= OnGameStarted;
            game.Succeeded += OnGameStarted;
            game.Initialize();
        }
        catch (Exception error)
        {
            // Nothing would ever remove the loading screen: report the error and quit.
            Log.Error(error);
            Host.ShowMessageBox(Host.Title, HostErrors.CannotStart(error.Message), "OK");
            Quit();
        }
    }

    void OnGameStarted(ScriptableInitializer? game)
    {
        if (s_initializationScreen is { Exists: true }) s_initializationScreen.Hide();
        if (_postInitializationActions != null) Invoke(_postInitializationActions);
    }

    /// <summary>The count is checked before each entry, because an action may add another.</summary>
    public static void Invoke<T>(IList<T?> actions) where T : IInvocable
    {
        ArgumentNullException.ThrowIfNull(actions);
        for (int i = 0; i < actions.Count; i++)
            actions[i]?.Invoke();
    }

    public static void Show(InitializationScreen template)
    {
        ArgumentNullException.ThrowIfNull(template);
        s_initializationScreen = EngineObject.Copy(template);
        s_initializationScreen.Hidden += OnHidden;
        s_initializationScreen.Show();
    }

    static void OnHidden(InitializationScreen screen)
    {
        ArgumentNullException.ThrowIfNull(screen);
        screen.Hidden -= OnHidden;
        screen.Destroy();
    }

    public static void Quit() => Host.Quit();
}
