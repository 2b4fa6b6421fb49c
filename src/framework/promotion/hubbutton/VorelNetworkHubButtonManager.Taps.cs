using Vorel.AgeGates;
using Vorel.Analytics;
using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Initialization;
using Vorel.Localization.Services;
using Vorel.Pausing;

namespace Vorel.VorelNetwork.Hub.Button;

/// <summary>Selects animations and images, and handles taps.</summary>
public partial class VorelNetworkHubButtonManager
{
    const string VerificationAction = "GO_TO_MORE_APPS_BUTTON_VERIFICATION", VerificationView = "MORE_APPS_BUTTON_VERIFICATION";

    string GetAnimationType()
    {
        if (m_LocationEntry.ButtonTypes is not { Count: > 0 } kinds) return "";
        if (m_AnimationIndex >= kinds.Count) m_AnimationIndex = 0;
        return Enum.TryParse(kinds[m_AnimationIndex++], out eAnimationType kind) ? kind switch
        {
            eAnimationType.Simple => GetRandomSimpleAnimation(),
            eAnimationType.Complex => GetComplexAnimation(),
            _ => "",
        } : "";
    }

    // Plays each animation once in random order, then starts over.
    string GetRandomSimpleAnimation()
    {
        var all = Configuration!.SimpleAnimations;
        if (all.Count == 0) return "";
        if (all.TrueForAll(it => it.IsUsed)) all.ForEach(it => it.IsUsed = false);
        var unused = all.FindAll(it => !it.IsUsed);
        var selected = unused[Rng.Range(0, unused.Count)];
        selected.IsUsed = true;
        return selected.Name;
    }

    string GetComplexAnimation()
    {
        var all = Configuration!.ComplexAnimations;
        if (all.Count == 0) return "";
        m_ComplexAnimationIndex = (m_ComplexAnimationIndex + 1) % all.Count;
        return all[m_ComplexAnimationIndex].Name;
    }

    public Texture? GetTexture(string key)
    {
        ArgumentNullException.ThrowIfNull(key);
        if (key != "" && !key.Contains("mask", StringComparison.Ordinal) && !key.Contains("outline", StringComparison.Ordinal))
            key = VorelNetworkHubButtonConfiguration.ExpandIconName(key);
        return LoadTexture(key);
    }

    static Texture? LoadTexture(string name) =>
        name != "" && UriExtensions.BuildAssetUri(name) is { Length: > 0 } uri ? CrossPromotionService.Media?.GetTextureForUri(uri) : null;

    /// <summary>Checks for an icon without loading it.</summary>
    internal static bool HasIcon(string app) =>
        Downloads.Requests.Configurations.VorelNetworkCreativesConfiguration.GetAppMetadata(app)?.IconURIInfo is { } icons
        && icons.Creatives.Any(it => CrossPromotionService.Media?.LocalPath(UriExtensions.BuildAssetUri(it.URI ?? "")) is { Length: > 0 });

    public Texture? GetMaskTexture() => LoadTexture(Configuration?.Mask ?? "");
    public Texture? GetOutlineTexture() => LoadTexture(Configuration?.Outline ?? "");

    public void OpenVorelNetworkHub()
    {
        VorelNetworkHubButtonTappedCallback();
        if (!IsOnline) return;
        if (Configuration is not { UseButtonAgeGate: true } || FlowManager.Current is not { } flow)
        {
            OpenHub();
            return;
        }
        var savedLocation = (m_LocationCache, m_TemplatePathCache, m_LocationEntry);
        flow.TriggerAction(VerificationAction, new()
        {
            [AgeGateView.FlowParameterKeys.ShowNoteMessage] = false,                       // the "more games" page is still part of the game
            [AgeGateView.FlowParameterKeys.Actions.Closed] = (Action<AgeGateChallengeResult>)(result =>
            {
                // opening the age gate cleared the button's location
                if (m_LocationCache == "") (m_LocationCache, m_TemplatePathCache, m_LocationEntry) = savedLocation;
                OnAgeGateClosed(result);
            })
        });
    }

    void OnAgeGateClosed(AgeGateChallengeResult result)
    {
        if (FlowManager.Instance.LastActiveViewKey != VerificationView && FlowManager.Instance.CurrentView?.Key != VerificationView) return;
        if (result == AgeGateChallengeResult.Success) OpenHub();
        else VorelNetworkHubButtonFinishedCallback();
    }

    void OpenHub()
    {
        if (m_VorelNetworkHubButton != null && VorelNetworkHubButton.GetCurrentImage() is { Length: > 0 } app)
        {
            UserActivity.AddToHubTelemery(UserActivity.IconButtonTapped, app);
            LogTelemetryEventWithLocation(string.Format(CultureInfo.InvariantCulture, TELEMETRY_HUB_BUTTON_IMAGE_TAPPED, app), null);
        }
        VorelNetworkHubWrapper.HubTrigger = eHubTrigger.HUB_BUTTON_TAPPED;
        m_IsOpeningHub = true;
        PreloadAdvertisement();
    }

    /// <summary>False once the player has left the screen: preloading takes a moment, and the page must not open over a ride.</summary>
    internal bool IsHubStillWanted => CurrentView is not { } view
        || view.Key == VerificationView || view.Node.Name == ViewLocation && view.State != ViewStateId.Closing;

    public void VorelNetworkHubButtonTappedCallback()
    {
        LogTelemetryEventWithLocation(TELEMETRY_HUB_BUTTON_TAPPED, null);
        m_Tapped?.Invoke();
    }

    public void VorelNetworkHubButtonOpeningCallback() => onOpening?.Invoke();

    public void VorelNetworkHubButtonFinishedCallback()
    {
        onFinished?.Invoke();
        if (m_LocationEntry != VorelNetworkHubButtonConfig.LocationEntry.Empty) m_TappedTimeoutTimer?.Start();
    }

    void OnTappedTimeoutTimerDone()
    {
        if (m_LocationCache != "" && CurrentView?.Node.Name == ViewLocation) ShowVorelNetworkHubButton(m_LocationCache, m_TemplatePathCache, m_ParentObject);
    }

    /// <summary>Pauses and resumes the game and its audio around a visit.</summary>
    public void Pause(bool pause)
    {
        var pauseManager = PauseManager.Instance;
        if (pause)
        {
            m_AppWasPaused = pauseManager.IsPaused;
            if (!m_AppWasPaused) pauseManager.Pause();
        }
        else if (!m_AppWasPaused) pauseManager.Resume();
        if (AudioManager.Current is { } audio)
        {
            // keep muted what the parents have muted
            if (pause) previousSoundState = (!audio.IsMusicMuted, !audio.IsSFXMuted, audio.IsVOEnabled);
            audio.MuteMusic(pause || !previousSoundState.music);
            audio.MuteSFX(pause || !previousSoundState.effects);
            audio.EnableVO(!pause && previousSoundState.voices);
        }
        VoiceoverManager.Current?.IsEnabled = !pause && previousSoundState.voices;
        (pause ? m_OnPaused : m_OnResumed)?.Invoke();
    }

    public void LogTelemetryEventWithLocation(string eventName, Dictionary<string, string>? parameters)
    {
        if (m_LocationCache != "") (parameters ??= [])["location"] = m_LocationCache;
        VorelTelemetry.LogEvent(eventName, parameters);
    }

    public void LogShowButtonTelemetry()
    {
        List<string> apps = Configuration?.Apps ?? [];
        string lastViewKey = FlowManager.Current?.LastActiveViewKey ?? "";
        VorelTelemetry.LogEvent(VOREL_NETWORK_BUTTON_SHOWED, new()
        {
            ["location"] = m_LocationCache, ["nb_icon_displayed"] = apps.Count.ToString(CultureInfo.InvariantCulture),
            ["list_icon_displayed"] = string.Join(',', apps.Select(VorelNetworkHubButtonConfiguration.CodeOf)),
            ["entry_point"] = lastViewKey.Contains("CROSS_PROMO_DRAWER", StringComparison.Ordinal) || lastViewKey.Contains("LANDING_PAGE", StringComparison.Ordinal)
            ? "LandingPage"
                : lastViewKey.Contains("SETTINGS", StringComparison.Ordinal) ? "Settings" : "GameLoop",
            ["button_animation"] = CurrentButtonAnimationName,
        });
    }

    public static string? GetActiveLanguageTag() => CoreServices.Get<ILocalizationService>()?.Locale?.Language.GetTag();

    public static List<string> GetFallbackLocaleIdentifiers()
    {
        if (CoreServices.Get<ILocalizationService>() is not { Locale: { } locale } localization) return [];
        List<string> ids = [.. localization.GetFallbacks(locale).Select(it => it.ID)];
        if (localization.DefaultLocale is { } defaultLocale) ids.Add(defaultLocale.ID);
        return ids;
    }
}

public sealed class VorelNetworkHubButtonSettings : ModuleSettings
{
    [Stored] public string OverlayTemplatePath = "";
}

public sealed class VorelNetworkHubButtonInitializer : ModuleInitializer<VorelNetworkHubButtonSettings>
{
    public override void InitializeModule()
    {
        var manager = VorelNetworkHubButtonManager.Instance;
        manager.Initialize(true);
        if (Settings?.OverlayTemplatePath is { Length: > 0 } path) manager.SetCustomOverlayPath(path);
        OnSuccess();
    }

    public override bool IsModuleInitialized() => VorelNetworkHubButtonManager.Initialized;
}
