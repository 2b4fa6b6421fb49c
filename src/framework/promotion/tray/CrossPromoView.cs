using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.VorelNetwork;

namespace Vorel.CrossPromo;

/// <summary>The landing page, with the tray at the bottom. Skips itself if the configuration says so.</summary>
public class CrossPromoView : View
{
    public const string LAUNCH_SESSION2 = "LandingPageSession2", TIMED_EVENT_NAME = "CrossPromo.CrossPromoScene.TimeSpent",
        IMPRESSION_EVENT_NAME = "CrossPromo.CrossPromoScene.Impressions", NEXT_SCENE = "NEXT_ACTION", LOCATION_NAME = "LandingPage";
    public const int LAUNCH_SESSION2_COUNT = 2;

    [Stored] public MeshRenderer? m_WhiteScreenRenderer;
    Material? m_WhiteScreenMaterial;
    float m_FadeTimer, m_FadeDuration;
    bool m_ActivateFade, isLeaving;

    static CrossPromoDrawer? Drawer => CrossPromoDrawer.Current;
    public static bool ShouldSkipLandingPage => Drawer is { } it && (it.Configuration is { SkipLandingPage: true } || it.ShouldSkipLocation(LOCATION_NAME));

    protected override void OnCreated()
    {
        base.OnCreated();
        m_FadeDuration = Drawer?.Configuration?.CrossPromoSceneFadeInTime ?? 0;
        DrawerUserActivity.AddTelemetry(DrawerUserActivity.EntryPoint, LOCATION_NAME);
        if (SaveManager.Instance.Load(CrossPromoDrawer.LAUNCH_COUNT_KEY, 0) == LAUNCH_SESSION2_COUNT) VorelTelemetry.LogEvent(LAUNCH_SESSION2);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (ShouldSkipLandingPage) return;
        m_WhiteScreenMaterial = m_WhiteScreenRenderer?.Material;
        m_ActivateFade = true;
        VorelTelemetry.StartTimedEvent(TIMED_EVENT_NAME);
        VorelTelemetry.LogEvent(IMPRESSION_EVENT_NAME);
        if (Drawer is { } drawer) drawer.Enable(LOCATION_NAME);
        else CrossPromoDrawer.ConfigurationUpdated += OnConfigurationUpdated;
        PlayMusic();
    }

    void OnConfigurationUpdated(CrossPromoConfiguration configuration)
    {
        if (Drawer is not { } drawer) return;
        CrossPromoDrawer.ConfigurationUpdated -= OnConfigurationUpdated;
        drawer.Enable(LOCATION_NAME);
        PlayMusic();
    }

    static void PlayMusic()
    {
        if (CrossPromoInitializer.ModuleSettings?.CrossPromoSceneMusic is not { Length: > 0 } path || AudioManager.Current is not { } audio) return;
        audio.PlayMusic(path, true, 1);
        audio.SetMusicAsLooping(true);
    }

    protected override void OnFrame()
    {
        if (!m_ActivateFade || m_WhiteScreenMaterial == null) return;
        m_FadeTimer += Time.Delta;
        float alpha = m_FadeTimer >= m_FadeDuration ? 0 : 1 - m_FadeTimer / m_FadeDuration;
        m_WhiteScreenMaterial.Tint = m_WhiteScreenMaterial.Tint with { A = alpha };
        m_ActivateFade = alpha > 0;
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        if (ShouldSkipLandingPage) TriggerLandingPageNextAction();
    }

    public virtual void TriggerLandingPageNextAction()
    {
        if (isLeaving || FlowManager.Current is not { } flow) return;
        isLeaving = true;
        flow.TriggerAction(NEXT_SCENE);
    }

    protected override void OnSuspended(bool on) => DrawerUserActivity.AddTelemetry(DrawerUserActivity.CloseReason,
        !on ? "Play" : VorelNetworkService.Distributer?.StoreViewActive == true ? "PromptOpen" : "CloseApp");

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        VorelTelemetry.EndTimedEvent(TIMED_EVENT_NAME);
        DrawerUserActivity.CloseVNLandingPage();
        AgeGateTelemetry.ClearAgeGateTelemetry();
        CrossPromoDrawer.ConfigurationUpdated -= OnConfigurationUpdated;
        Drawer?.Disable();
    }

    protected override void OnDestroyed()
    {
        CrossPromoDrawer.ConfigurationUpdated -= OnConfigurationUpdated;
        base.OnDestroyed();
    }
}
