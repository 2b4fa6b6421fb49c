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

/// <summary>The choice of animation and pictures, and what follows a tap.</summary>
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

    // Each once in any order, then all over again.
    string GetRandomSimpleAnimation()
    {
        var all = Configuration!.SimpleAnimations;
        if (all.Count == 0) return "";
        if (all.TrueForAll(it => it.IsUsed)) all.ForEach(it => it.IsUsed = false);
        var fresh = all.FindAll(it => !it.IsUsed);
        var drawn = fresh[Dice.Range(0, fresh.Count)];
        drawn.IsUsed = true;
        return drawn.Name;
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
        return Picture(key);
    }

    static Texture? Picture(string name) =>
        name != "" && UriExtensions.BuildAssetUri(name) is { Length: > 0 } address ? CrossPromotionService.Pictures?.GetTextureForUri(address) : null;

    /// <summary>Whether there is one, without making it.</summary>
    internal static bool HasPicture(string app) =>
        Downloads.Requests.Configurations.VorelNetworkCreativesConfiguration.GetAppMetadata(app)?.IconURIInfo is { } icons
        && icons.Creatives.Any(it => CrossPromotionService.Pictures?.LocalPath(UriExtensions.BuildAssetUri(it.URI ?? "")) is { Length: > 0 });

    public Texture? GetMaskTexture() => Picture(Configuration?.Mask ?? "");
    public Texture? GetOutlineTexture() => Picture(Configuration?.Outline ?? "");

    public void OpenVorelNetworkHub()
    {
        VorelNetworkHubButtonTappedCallback();
        if (!IsOnline) return;
        if (Configuration is not { UseButtonAgeGate: true } || FlowManager.Current is not { } flow)
        {
            OpenHub();
            return;
        }
        var place = (m_LocationCache, m_TemplatePathCache, m_LocationEntry);
        flow.TriggerAction(VerificationAction, new()
        {
            [AgeGateView.FlowParameterKeys.ShowNoteMessage] = false,                       // the shelf is still part of the game
            [AgeGateView.FlowParameterKeys.Actions.Closed] = (Action<AgeGateChallengeResult>)(result =>
            {
                // the screen let go of the button below the gate
                if (m_LocationCache == "") (m_LocationCache, m_TemplatePathCache, m_LocationEntry) = place;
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

    /// <summary>The page takes a moment to come, and a key is quicker: nobody may ride on behind it.</summary>
    internal bool IsHubStillWanted => CurrentView is not { } view
        || view.Key == VerificationView || view.Node.Name == ViewLocation && view.State != ViewStateId.Closing;

    public void VorelNetworkHubButtonTappedCallback()
    {
        LogTelemetryEventWithLocation(TELEMETRY_HUB_BUTTON_TAPPED, null);
        m_Tapped?.Invoke();
    }

    public void VorelNetworkHubButtonOpeningCallback() => opening?.Invoke();

    public void VorelNetworkHubButtonFinishedCallback()
    {
        finished?.Invoke();
        if (m_LocationEntry != VorelNetworkHubButtonConfig.LocationEntry.Empty) m_TappedTimeoutTimer?.Start();
    }

    void OnTappedTimeoutTimerDone()
    {
        if (m_LocationCache != "" && CurrentView?.Node.Name == ViewLocation) ShowVorelNetworkHubButton(m_LocationCache, m_TemplatePathCache, m_ParentObject);
    }

    /// <summary>Stops the game and its sounds around a visit.</summary>
    public void Pause(bool pause)
    {
        var game = PauseManager.Instance;
        if (pause)
        {
            m_AppWasPaused = game.IsPaused;
            if (!m_AppWasPaused) game.Pause();
        }
        else if (!m_AppWasPaused) game.Resume();
        if (AudioManager.Current is { } audio)
        {
            // what the parents have switched off stays off afterwards
            if (pause) soundBefore = (!audio.IsMusicMuted, !audio.IsSFXMuted, audio.IsVOEnabled);
            audio.MuteMusic(pause || !soundBefore.music);
            audio.MuteSFX(pause || !soundBefore.effects);
            audio.EnableVO(!pause && soundBefore.voices);
        }
        VoiceoverManager.Current?.IsEnabled = !pause && soundBefore.voices;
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
        string last = FlowManager.Current?.LastActiveViewKey ?? "";
        VorelTelemetry.LogEvent(VOREL_NETWORK_BUTTON_SHOWED, new()
        {
            ["location"] = m_LocationCache, ["nb_icon_displayed"] = apps.Count.ToString(CultureInfo.InvariantCulture),
            ["list_icon_displayed"] = string.Join(',', apps.Select(VorelNetworkHubButtonConfiguration.CodeOf)),
            ["entry_point"] = last.Contains("CROSS_PROMO_DRAWER", StringComparison.Ordinal) || last.Contains("LANDING_PAGE", StringComparison.Ordinal)
            ? "LandingPage"
                : last.Contains("SETTINGS", StringComparison.Ordinal) ? "Settings" : "GameLoop",
            ["button_animation"] = CurrentButtonAnimationName,
        });
    }

    public static string? GetActiveLanguageTag() => CoreServices.Get<ILocalizationService>()?.Locale?.Language.GetTag();

    public static List<string> GetFallbackLocaleIdentifiers()
    {
        if (CoreServices.Get<ILocalizationService>() is not { Locale: { } locale } texts) return [];
        List<string> ids = [.. texts.GetFallbacks(locale).Select(it => it.ID)];
        if (texts.DefaultLocale is { } last) ids.Add(last.ID);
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
