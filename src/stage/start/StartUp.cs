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

/// <summary>The first scene: what starts, in which order and with which settings, behind the title card.</summary>
sealed class StartUp : StageModule
{
    const string Screen = "Prefabs/StartUp/Screen";

    public override bool IsFirst => true;

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () =>
        {
            var app = new Node("AppInitializer").Add<AppInitializer>();
            app._moduleInitializers = Modules();
            app._postInitializationActions =
            [
                DataAsset.Make<Detours>(), DataAsset.Make<InvitesLadybird>(),
                DataAsset.Make<FlowPostInitializationAction>(),
                DataAsset.Make<LaunchAndroidAction>(),
                DataAsset.Make<LaunchTelemetryAction>(),
            ];
        });
        catalogue.Asset("Initialization/FrameworkSettings", Settings);
        catalogue.Asset("Metadata/ProjectMetadata", ModuleVersions);
        catalogue.Asset("Initialization/SavingSettings", DataAsset.Make<SavingSettings>);
        catalogue.Asset<GameInitializer>("Initialization/GameInitializer", DataAsset.Make<VelmoraInitializer>);
        catalogue.Template(Screen, MakeScreen);
    }

    // The screen's module never reports, so it is the first; the last one always does.
    static ModuleInitializer[] Modules()
    {
        var saving = Halting<SavingInitializer>();
        var configurations = DataAsset.Make<ConfigurationsInitializer>();
        configurations.Dependencies = [saving];
        var localization = DataAsset.Make<LocalizationInitializer>();
        localization.Dependencies = [configurations];
        var hardware = DataAsset.Make<HardwareInitializer>();
        var permissions = DataAsset.Make<PermissionsInitializer>();
        hardware.Dependencies = [permissions];
        var analytics = DataAsset.Make<AnalyticsInitializer>();     // reports changes of the language, so it comes after the texts
        analytics.Dependencies = [configurations];
        var testing = DataAsset.Make<ABTestingInitializer>();
        // earlier, its question would go out twice; the network tells it how often the game was installed
        testing.Dependencies = [configurations];
        return
        [
            DataAsset.Make<InitializationInitializer>(), DataAsset.Make<PlatformsInitializer>(), permissions, hardware,
            DataAsset.Make<AuthenticationInitializer>(), saving, configurations,
            DataAsset.Make<CloudInitializer>(), localization,           // the texts hear when the cloud brings the player's language
            analytics, DataAsset.Make<AmplitudeInitializer>(), DataAsset.Make<WebViewsInitializer>(),
            DataAsset.Make<AudioInitializer>(), DataAsset.Make<VoiceoversInitializer>(),
            Halting<CamerasInitializer>(), DataAsset.Make<VUIModuleInitializer>(), Halting<FlowInitializer>(), DataAsset.Make<VirtualCurrenciesInitializer>(),
            DataAsset.Make<AchievementsInitializer>(), .. PromotionStart.Modules(saving, configurations, hardware), testing,
            DataAsset.Make<SettingsInitializer>(), DataAsset.Make<LegalInitializer>(), DataAsset.Make<RatingsInitializer>(),
        ];
    }

    // All modules are built with the game and bear its version.
    static ProjectMetadata ModuleVersions()
    {
        var all = DataAsset.Make<ProjectMetadata>();
        var started = Modules().Select(it => Metadata.PackageOf(it.GetType())).OfType<string>();
        var reported = VorelTelemetryWrapperConfiguration.Defaults.PackagesUserProperties.Where(it => it.StartsWith("com.vorel.", StringComparison.Ordinal));
        all.ModulesMetadata = [.. started.Union(reported).Select(it => new ModuleMetadata(it, SerializableVersion.Parse(Host.Version), null))];
        return all;
    }

    static T Halting<T>() where T : ModuleInitializer, new()
    {
        var module = DataAsset.Make<T>();
        module._haltOnFailure = true;
        return module;
    }

    static FrameworkSettings Settings()
    {
        var screen = DataAsset.Make<InitializationSettings>();
        screen._initializationScreen = Resources.Need<InitializationScreen>(Screen);

        var configurations = DataAsset.Make<ConfigurationsSettings>();
        configurations._brandName = "Velmora";
        configurations._appName = "Velmora";
        configurations._isOffline = true;

        var flow = DataAsset.Make<FlowSettings>();
        flow._initialViewKey = new("BENCHMARK");
        flow._backSFX = Sounds.Of("UI_Fire");
        flow._overlay = Resources.Need<Node>(Prompt.Overlay);
        flow._loadingScreen = Resources.Need<LoadingScreen>(Curtain.Screen);

        var achievements = DataAsset.Make<AchievementsSettings>();
        achievements._isEncryptionEnabled = true;

        var all = DataAsset.Make<FrameworkSettings>();
        all.Settings = [screen, configurations, flow, achievements, DataAsset.Make<AudioSettings>(), DataAsset.Make<VoiceoversSettings>(), Styles.Settings(),
            .. PromotionStart.Settings()];
        return all;
    }

    // Brings its own camera: it is there before all others, and hides whatever they draw.
    static Node MakeScreen()
    {
        var screen = new Node("StartUpScreen");
        var root = new Node("Root", screen) { Active = false };
        screen.Add<InitializationScreen>()._root = root;

        var camera = new Node("Camera", root) { LocalPosition = new(0, 0, -10) }.Add<Camera>();
        camera.IsFlat = true;
        camera.Node.Add<FitsTheCard>();
        camera.Near = 1;
        camera.Far = 20;
        camera.Depth = 100;
        (camera.Backdrop, camera.Background, camera.Mask) = (Backdrop.Color, Host.Margins, Layers.Mask("StartUp"));

        TitleCard.Show(root, 0);
        screen.SetLayer(Layers.Named("StartUp"), below: true);
        return screen;
    }
}

/// <summary>The card fills the window; an upright one shows it smaller, where the game will be.</summary>
sealed class FitsTheCard : Component
{
    protected override void OnEnabled()
    {
        Host.Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Resized -= Fit;

    void Fit() => Node.Get<Camera>()!.Size = MathF.Max(TitleCard.Height, TitleCard.Narrowest * Host.Height / (float)Host.Width) / 2;
}
