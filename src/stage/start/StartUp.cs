using Vorel.ABTesting.Initialization;
using Vorel.Achievements.Initialization;
using Vorel.Analytics.Amplitude;
using Vorel.Analytics.Configurations;
using Vorel.Analytics.Initialization;
using Vorel.Audio.Initialization;
using Vorel.Audio.Voiceovers;
using Vorel.Authentication.Initialization;
using Vorel.Cameras.Initialization;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Flow.Initialization;
using Vorel.Hardware.Initialization;
using Vorel.Initialization;
using Vorel.Initialization.Launch.Analytics;
using Vorel.Initialization.Launch.Android;
using Vorel.Legal.Initialization;
using Vorel.Localization.Initialization;
using Vorel.Permissions;
using Vorel.Platforms.Initialization;
using Vorel.Projects;
using Vorel.Ratings.Initialization;
using Vorel.Saving;
using Vorel.Saving.Cloud;
using Vorel.Saving.Initialization;
using Vorel.Settings.Initialization;
using Vorel.UI.Initialization;
using Vorel.VirtualCurrencies.Initialization;
using Vorel.WebViews;

namespace Velmora.Stage;

/// <summary>The first scene: the modules that start behind the title card, their order, and their settings.</summary>
sealed class StartUp : StageModule
{
    const string ScreenPath = "Prefabs/StartUp/Screen";

    public override bool IsFirst => true;

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () =>
        {
            var app = new Node("AppInitializer").Add<AppInitializer>();
            app._moduleInitializers = Modules();
            app._postInitializationActions =
            [
                DataAsset.Make<RedirectViewsAction>(), DataAsset.Make<AddFocusIndicatorAction>(),
                DataAsset.Make<FlowPostInitializationAction>(),
                DataAsset.Make<LaunchAndroidAction>(),
                DataAsset.Make<LaunchTelemetryAction>(),
            ];
        });
        registry.AddAsset("Initialization/FrameworkSettings", Settings);
        registry.AddAsset("Metadata/ProjectMetadata", ModuleVersions);
        registry.AddAsset("Initialization/SavingSettings", DataAsset.Make<SavingSettings>);
        registry.AddAsset<GameInitializer>("Initialization/GameInitializer", DataAsset.Make<VelmoraInitializer>);
        registry.AddTemplate(ScreenPath, MakeScreen);
    }

    // The game starts once the last module has reported its completion. The first one, which shows the loading screen, never reports.
    static ModuleInitializer[] Modules()
    {
        var saving = Required<SavingInitializer>();
        var configurations = DataAsset.Make<ConfigurationsInitializer>();
        configurations.Dependencies = [saving];
        var localization = DataAsset.Make<LocalizationInitializer>();
        localization.Dependencies = [configurations];
        var hardware = DataAsset.Make<HardwareInitializer>();
        var permissions = DataAsset.Make<PermissionsInitializer>();
        hardware.Dependencies = [permissions];
        var analytics = DataAsset.Make<AnalyticsInitializer>();     // reports language changes, so it comes after localization
        analytics.Dependencies = [configurations];
        var testing = DataAsset.Make<ABTestingInitializer>();
        // after the network module, which knows how often the game was installed; any earlier, its request would go out twice
        testing.Dependencies = [configurations];
        return
        [
            DataAsset.Make<InitializationInitializer>(), DataAsset.Make<PlatformsInitializer>(), permissions, hardware,
            DataAsset.Make<AuthenticationInitializer>(), saving, configurations,
            DataAsset.Make<CloudInitializer>(), localization,           // after the cloud, which may bring the player's language
            analytics, DataAsset.Make<AmplitudeInitializer>(), DataAsset.Make<WebViewsInitializer>(),
            DataAsset.Make<AudioInitializer>(), DataAsset.Make<VoiceoversInitializer>(),
            Required<CamerasInitializer>(), DataAsset.Make<VUIModuleInitializer>(), Required<FlowInitializer>(), DataAsset.Make<VirtualCurrenciesInitializer>(),
            DataAsset.Make<AchievementsInitializer>(), .. PromotionStart.Modules(saving, configurations, hardware), testing,
            DataAsset.Make<SettingsInitializer>(), DataAsset.Make<LegalInitializer>(), DataAsset.Make<RatingsInitializer>(),
        ];
    }

    // All modules are built with the game and share its version.
    static ProjectMetadata ModuleVersions()
    {
        var all = DataAsset.Make<ProjectMetadata>();
        var started = Modules().Select(it => Metadata.PackageOf(it.GetType())).OfType<string>();
        var reported = VorelTelemetryWrapperConfiguration.Defaults.PackagesUserProperties.Where(it => it.StartsWith("com.vorel.", StringComparison.Ordinal));
        all.ModulesMetadata = [.. started.Union(reported).Select(it => new ModuleMetadata(it, SerializableVersion.Parse(Host.Version), null))];
        return all;
    }

    static T Required<T>() where T : ModuleInitializer, new()
    {
        var module = DataAsset.Make<T>();
        module._haltOnFailure = true;
        return module;
    }

    static FrameworkSettings Settings()
    {
        var screen = DataAsset.Make<InitializationSettings>();
        screen._initializationScreen = Resources.LoadRequired<InitializationScreen>(ScreenPath);

        var configurations = DataAsset.Make<ConfigurationsSettings>();
        configurations._brandName = "Velmora";
        configurations._appName = "Velmora";
        configurations._isOffline = true;

        var flow = DataAsset.Make<FlowSettings>();
        flow._initialViewKey = new("BENCHMARK");
        flow._backSFX = Sounds.Effect("UI_Fire");
        flow._overlay = Resources.LoadRequired<Node>(Prompt.Overlay);
        flow._loadingScreen = Resources.LoadRequired<LoadingScreen>(LoadingScreens.Screen);

        var achievements = DataAsset.Make<AchievementsSettings>();
        achievements._isEncryptionEnabled = true;

        var all = DataAsset.Make<FrameworkSettings>();
        all.Settings = [screen, configurations, flow, achievements, DataAsset.Make<AudioSettings>(), DataAsset.Make<VoiceoversSettings>(), Styles.Settings(),
            .. PromotionStart.Settings()];
        return all;
    }

    // Has its own camera, which exists before all others and covers whatever they draw.
    static Node MakeScreen()
    {
        var screen = new Node("StartUpScreen");
        var root = new Node("Root", screen) { Active = false };
        screen.Add<InitializationScreen>()._root = root;

        var camera = new Node("Camera", root) { LocalPosition = new(0, 0, -10) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Node.Add<TitleCardCamera>();
        camera.Near = 1;
        camera.Far = 20;
        camera.Depth = 100;
        (camera.ClearMode, camera.ClearColor, camera.Mask) = (ClearMode.Color, Host.ClearColor, Layers.Mask("StartUp"));

        TitleCard.Show(root, 0);
        screen.SetLayer(Layers.IndexOf("StartUp"), includeChildren: true);
        return screen;
    }
}

/// <summary>Fits the card to the window. A portrait window letterboxes it, like the game.</summary>
sealed class TitleCardCamera : Component
{
    protected override void OnEnabled()
    {
        Host.Resized += UpdateSize;
        UpdateSize();
    }

    protected override void OnDisabled() => Host.Resized -= UpdateSize;

    void UpdateSize() => Node.Get<Camera>()!.Size = MathF.Max(TitleCard.Height, TitleCard.MinWidth * Host.Height / (float)Host.Width) / 2;
}
