using Engine;
using Vorel.Initialization;

namespace Velmora.Tests.Framework.Core;

/// One module per frame, then the game, then whatever follows. A module that fails or takes too long does not block the rest.
public sealed class StartUpTests
{
    static readonly List<string> log = [];

    abstract class Step : ModuleInitializer
    {
        public bool IsUp;
        public override bool IsModuleInitialized() => IsUp;
        public override void InitializeModule()
        {
            log.Add($"{GetType().Name} {Time.Frame}");
            Start();
        }
        protected virtual void Start()
        {
            IsUp = true;
            OnSuccess();
        }
    }

    sealed class First : Step;
    sealed class Second : Step;
    sealed class Last : Step;
    sealed class Broken : Step { protected override void Start() => throw new InvalidOperationException("no device"); }
    sealed class Silent : Step { protected override void Start() { } }
    sealed class Slow : Step { public void Finish() { IsUp = true; OnSuccess(); } protected override void Start() { } }
    sealed class Picky : ModuleInitializer<PickySettings>
    {
        public override void InitializeModule() => log.Add("Picky");
        public override bool IsModuleInitialized() => false;
    }
    sealed class PickySettings : ModuleSettings;

    sealed class Game : GameInitializer { public override void InitializeGame() => log.Add($"Game {Time.Frame}"); }
    sealed class BadGame : GameInitializer
    {
        public Action? Destroyed;
        public override void InitializeGame() => throw new InvalidOperationException("bad game");
        protected override void OnDestroyed() => Destroyed?.Invoke();
    }
    sealed class LogAction : ScriptableAction
    {
        public override void Invoke() => log.Add($"Action {Node.FindByName("Screen(Clone)")?.FindChild("Root")?.ActiveInTree}");
    }

    sealed class Stage(Func<ModuleInitializer?[]> modules, Func<GameInitializer>? game) : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddTemplate("Screen", () =>
            {
                var screen = new Node("Screen").Add<InitializationScreen>();
                screen._root = new Node("Root", screen.Node) { Active = false };
                return screen.Node;
            });
            registry.AddAsset("Initialization/FrameworkSettings", () =>
            {
                var settings = DataAsset.Make<FrameworkSettings>();
                var screen = DataAsset.Make<InitializationSettings>();
                screen._initializationScreen = Resources.Load<InitializationScreen>("Screen");
                var picky = DataAsset.Make<PickySettings>();
                picky.IsEnabled = false;
                settings.Settings = [null, screen, picky];
                return settings;
            });
            if (game != null) registry.AddAsset("Initialization/GameInitializer", game);
            registry.AddScene("Initialization", () =>
            {
                var app = new Node("App").Add<AppInitializer>();
                app._moduleInitializers = modules();
                app._postInitializationActions = [null, DataAsset.Make<LogAction>()];
            });
        }
    }

    static Headless Begin(Func<ModuleInitializer?[]> modules, Func<GameInitializer>? game = null)
    {
        log.Clear();
        return Headless.Start(o => o.Stage = [new Stage(modules, game ?? DataAsset.Make<Game>)]);
    }

    static T Make<T>(params ModuleInitializer[] dependencies) where T : ModuleInitializer, new()
    {
        var module = DataAsset.Make<T>();
        module.Dependencies = [.. dependencies];
        return module;
    }

    [Fact]
    public void Modules_start_one_per_frame_behind_a_screen_that_is_hidden_once_the_game_has_started()
    {
        using var game = Begin(() => [Make<InitializationInitializer>(), Make<First>(), null, Make<Last>()]);
        game.Frame(2);
        Assert.True(Node.FindByName("Screen(Clone)")!.FindChild("Root")!.ActiveInTree);
        game.Frame(10);
        Assert.Equal(["First 2", "Last 4", "Game 5", "Action False"], log);
        Assert.Null(Node.FindByName("Screen(Clone)"));
    }

    [Fact]
    public void A_module_that_fails_or_reports_late_does_not_block_the_others()
    {
        Slow slow = null!;
        var warnings = new List<string>();
        using var game = Begin(() => [Make<Broken>(), slow = Make<Slow>(), Make<Second>(slow), Make<Picky>(), Make<Silent>()]);
        Log.Written += (level, text) => { if (level == "warning") warnings.Add(text); };
        game.Frame(20);
        Assert.Equal(["Broken 1", "Slow 2", "Silent 5"], log);
        Assert.Contains("no device", warnings[0]);
        Assert.Equal(["Second: Uninitialized dependencies (Slow).", "Picky: Module is disabled."], warnings[1..]);

        slow.Finish();
        game.Frame(3);
        Assert.Equal(["Game 21", "Action "], log[3..]);
    }

    [Fact]
    public void A_halting_failure_of_the_last_module_prevents_the_start()
    {
        using var game = Begin(() =>
        {
            var last = Make<Broken>();
            last._haltOnFailure = true;
            return [Make<First>(), last];
        });
        game.Frame(20);
        Assert.Equal(["First 1", "Broken 2"], log);
        Assert.Contains("no device", Assert.Single(game.Errors));
    }

    [Fact]
    public void A_game_that_fails_to_start_ends_with_an_error()
    {
        bool isDestroyed = false;
        using var game = Begin(() => [Make<InitializationInitializer>(), Make<First>()], () =>
        {
            var bad = DataAsset.Make<BadGame>();
            bad.Destroyed = () => isDestroyed = true;
            return bad;
        });
        game.Frame(20);
        Assert.Contains("bad game", Assert.Single(game.Errors));
        Assert.Equal(["First 2"], log);
        Assert.True(isDestroyed);
    }

    [Fact]
    public void A_module_listed_twice_is_started_once()
    {
        using var game = Begin(() =>
        {
            var first = Make<First>();
            return [first, first];
        });
        game.Frame(20);
        Assert.Equal(["First 1", "Game 3", "Action "], log);
    }
}
