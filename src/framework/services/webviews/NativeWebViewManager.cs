using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Initialization;
using Vorel.Patterns.Singleton;
using Vorel.TouchInput;
using Vorel.UI.Views.Dialogs;
using Vorel.WebViews.Default;

namespace Vorel.WebViews;

/// <summary>Opens web pages for parents. The game ignores touches until the page has reported that it is closed.</summary>
public class NativeWebViewManager : SingletonComponent<NativeWebViewManager>
{
    public const string CallbackMethodName = nameof(HandleWebViewCallback);

    static Action? s_noInternetConfirmed;
    static NativeWebViewManager() => Statics.OnReset(() => s_noInternetConfirmed = null);

    [Stored] public NativeWebViewConfiguration? _configuration;
    TouchManager[]? _suspendedEventSystems;

    protected override void Initialize()
    {
        base.Initialize();
        if (_configuration == null)
        {
            _configuration = DynamicConfiguration.Create<NativeWebViewConfiguration>();
            _configuration.Load();
        }
        CallbackHandler.Native.Clear();
        CallbackHandler.Native.Register(NativeWebViewCallbackKey.Close, OnClose);
        CallbackHandler.Native.Register(NativeWebViewCallbackKey.Timeout, OnTimeout);
        CallbackHandler.Native.Register(NativeWebViewCallbackKey.PageLoad, OnPageLoad);
    }

    public void OpenNativeWebView(string url, params NativeWebViewOption?[]? parameters)
    {
        NativeWebViewTelemetry.LogOpenURLTelemetry(url);
        foreach (var option in parameters ?? [])
            if (option != null) ApplyOption(option);
        if (_configuration is { HasWhitelist: true } withWhitelist) SetupDomainWhitelist(withWhitelist.Whitelist);
        else if (_configuration is { HasBlacklist: true } withBlacklist) SetupDomainBlacklist(withBlacklist.Blacklist);
        NativeWebViewWorker.OpenURL(url);
        _suspendedEventSystems = Node.FindEverywhere<TouchManager>();
        SetEnabled(_suspendedEventSystems, false);
    }

    static void ApplyOption(NativeWebViewOption option)
    {
        switch (option.OptionType)
        {
            case NativeWebViewOptionType.CloseCallback or NativeWebViewOptionType.TimeoutCallback or NativeWebViewOptionType.PageLoadedCallback:
                if (option.OptionAs<Action>() is { } callback) CallbackHandler.User.Register(option, callback);
                break;
            case NativeWebViewOptionType.Javascript:
                if (option.OptionAs<string>() is { Length: > 0 } source) SetupPageLoadJavascript(source);
                break;
            case NativeWebViewOptionType.IsScrollable: SetupAllowScrolling(option.OptionAs<bool>()); break;
            case NativeWebViewOptionType.IsZoomable: SetupAllowZooming(option.OptionAs<bool>()); break;
        }
    }

    public static void NativeWebViewShowView(string url) => Instance.OpenNativeWebView(url);
    public static void OpenUrlInNativeWebView(string url) => NativeWebViewWorker.OpenURL(url);
    public void CloseCurrentWebView(string message) => CloseNativeWebView();
    public static void CloseNativeWebView() => NativeWebViewWorker.CloseView();
    public static void SetupPageLoadJavascript(string javascriptSource) => NativeWebViewWorker.SetupPageLoadJavascript(javascriptSource);
    public static void SetupDomainWhitelist(string domainWhitelist) => NativeWebViewWorker.SetupDomainWhitelist(domainWhitelist);
    public static void SetupDomainBlacklist(string domainBlacklist) => NativeWebViewWorker.SetupDomainBlacklist(domainBlacklist);
    public static void SetupAllowScrolling(bool allowScrolling) => NativeWebViewWorker.SetupAllowScrolling(allowScrolling);
    public static void SetupAllowZooming(bool allowZooming) => NativeWebViewWorker.SetupAllowZooming(allowZooming);
    public static string GetCurrentURL() => NativeWebViewWorker.GetCurrentURL();

    /// <summary>Ignores unknown names.</summary>
    public void HandleWebViewCallback(string? callbackName)
    {
        foreach (var key in Enum.GetValues<NativeWebViewCallbackKey>())
            if (key.ToString() == callbackName) CallbackHandler.Native.Invoke(key);
    }

    void OnClose()
    {
        CallbackHandler.User.Invoke(NativeWebViewOptionType.CloseCallback);
        if (_suspendedEventSystems != null) SetEnabled(_suspendedEventSystems, true);
        _suspendedEventSystems = null;
        CallbackHandler.User.Clear();
    }

    static void OnTimeout()
    {
        ShowNoInternetPopup();
        CallbackHandler.User.Invoke(NativeWebViewOptionType.TimeoutCallback);
    }

    static void OnPageLoad() => CallbackHandler.User.Invoke(NativeWebViewOptionType.PageLoadedCallback);

    static void ShowNoInternetPopup()
    {
        DialogBuilder dialog = new()
        {
            IsLocalized = true, MessageText = "NO_INTERNET_POPUP_MSG", ConfirmButtonText = "OK", IsCloseButtonActive = false,
        };
        dialog.Confirmed += s_noInternetConfirmed ??= static () => FlowManager.Instance.TriggerAction(DialogBuilder.FlowActionKeys.Close);
        dialog.ShowDialog();
    }

    public static void SetEnabled<T>(IList<T> behaviours, bool isEnabled) where T : Component
    {
        ArgumentNullException.ThrowIfNull(behaviours);
        foreach (var it in behaviours)
            it?.Enabled = isEnabled;
    }
}

public static class NativeWebViewTelemetry
{
    static NativeWebViewTelemetry() => Statics.OnReset(() => PrivacyPolicyUrl = null);

    public static string? PrivacyPolicyUrl { get; set; }

    public static void LogOpenURLTelemetry(string url)
    {
        if (!string.IsNullOrEmpty(PrivacyPolicyUrl) && PrivacyPolicyUrl == url) VorelTelemetry.LogEvent("MainMenu_PrivacyPolicy", null, false);
    }
}

public class WebViewsInitializer : ModuleInitializer
{
    public override void InitializeModule() => OnSuccess();
    public override bool IsModuleInitialized() => true;                                   // the manager is created on first use
}
