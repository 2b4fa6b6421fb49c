using Vorel.Email;

namespace Vorel.Analytics.Debugging;

/// <summary>Debug window for testers that lists everything reported. Has to be registered as a handler of VorelTelemetry, as `Open` does.</summary>
public partial class TelemetryConsole : Component, IEventHandler, ISavedEventHandler, ITimedEventHandler, IUserPropertyHandler
{
    public const float ScreenW = 1024, ScreenH = 768, ConsoleWindowW = 900, ConsoleWindowH = 600, CollapsedWindowH = 120;
    public const string SubjectFormat = "Telemetry Event Names - {0} - {1}";
    public const string ShowParametersKey = "TelemetryConsole.ShowParameters";
    public const string ShowUserPropertiesKey = "TelemetryConsole.ShowUserProperties";
    public const string PlatformName = "GooglePlay";

    const float LineHeight = 22;
    const int ButtonCount = 5;

    static readonly Color whitelistedColor = new(1, 1, 1), notWhitelistedColor = new(1, 0.3f, 0.3f), userPropertyColor = new(0, 1, 1);

    static readonly List<BaseEvent> s_consoleContents = [];
    static Rect s_consoleWindowRect;
    static bool s_isConsoleCollapsed, s_logParameters, s_logUserProperties = true;
    static int s_scrollOffset;                                      // entries below the visible part; the mouse wheel scrolls back

    static TelemetryConsole() => Statics.OnReset(() =>
    {
        s_consoleContents.Clear();
        ShowConsole = s_isConsoleCollapsed = s_logParameters = false;
        s_logUserProperties = true;
        s_scrollOffset = 0;
    });

    readonly HashSet<string> _telemetryEventCurrentSession = [];
    string title = "";

    public static bool ShowConsole { get; set; }

    /// <summary>For developers: shows the console regardless of the configuration and registers it for all events from now on.</summary>
    public static TelemetryConsole Open(Node template)
    {
        ShowConsole = true;
        var console = Copy(template).Get<TelemetryConsole>()!;
        VorelTelemetry.AddEventHandler(console);
        VorelTelemetry.AddSavedEventHandler(console);
        VorelTelemetry.AddTimedEventHandler(console);
        VorelTelemetry.AddUserPropertyHandler(console);
        return console;
    }

    protected override void OnCreated()
    {
        PlaceWindow();
        Host.Resized += PlaceWindow;
        s_logParameters = Prefs.GetInt(ShowParametersKey) == 1;
        s_logUserProperties = Prefs.GetInt(ShowUserPropertiesKey, 1) == 1;
        Node.Persist();
    }

    protected override void OnDestroyed() => Host.Resized -= PlaceWindow;

    // Again after each resize: nobody could drag it back from outside a smaller window.
    static void PlaceWindow()
    {
        float scaleX = Host.Width / ScreenW, scaleY = Host.Height / ScreenH, height = s_isConsoleCollapsed ? CollapsedWindowH : ConsoleWindowH;
        s_consoleWindowRect = new(62 * scaleX, (84 + ConsoleWindowH - height) * scaleY, ConsoleWindowW * scaleX, height * scaleY);
    }

    protected override void OnFrame()
    {
        if (!ShowConsole && !VorelTelemetry.IsConsoleEnabled) return;
        DebugGui.Window(title, ref s_consoleWindowRect, Draw);
    }

    void Draw()
    {
        if (DebugGui.Button("Collapse")) ToggleCollapsed();
        if (s_isConsoleCollapsed) return;
        if (DebugGui.Button("E-Mail")) SendEmail(false);
        if (DebugGui.Button(s_logParameters ? "Parameters: True" : "Parameters: False"))
            Prefs.Set(ShowParametersKey, (s_logParameters = !s_logParameters) ? 1 : 0);
        if (DebugGui.Button(s_logUserProperties ? "User Properties: True" : "User Properties: False"))
            Prefs.Set(ShowUserPropertiesKey, (s_logUserProperties = !s_logUserProperties) ? 1 : 0);
        if (DebugGui.Button("E-Mail QA")) SendEmail(true);
        DrawContents((int)(s_consoleWindowRect.Height / LineHeight) - ButtonCount - 1);
    }

    // Draws as many entries as fit, up to the end of the list or the scroll position.
    static void DrawContents(int remainingLines)
    {
        s_scrollOffset = Math.Clamp(s_scrollOffset + (int)(Input.Wheel * 3), 0, Math.Max(0, s_consoleContents.Count - 1));
        int end = s_consoleContents.Count - s_scrollOffset, first = end;
        while (first > 0 && (remainingLines -= CountLines(s_consoleContents[first - 1])) >= 0) first--;
        for (; first < end; first++)
        {
            var entry = s_consoleContents[first];
            if (CountLines(entry) == 0) continue;
            DebugGui.Label(entry.Text, entry is TelemetryEvent telemetryEvent
                ? telemetryEvent.IsWhitelisted ? whitelistedColor : notWhitelistedColor : userPropertyColor);
            if (s_logParameters) foreach (string line in entry.Lines) DebugGui.Label(line);
        }
    }

    static int CountLines(BaseEvent entry) => !s_logUserProperties && entry is UserPropertyEvent ? 0 : 1 + (s_logParameters ? entry.Lines.Length : 0);

    static void ToggleCollapsed()
    {
        s_isConsoleCollapsed = !s_isConsoleCollapsed;
        float height = (s_isConsoleCollapsed ? CollapsedWindowH : ConsoleWindowH) * Host.Height / ScreenH;
        s_consoleWindowRect = s_consoleWindowRect with { Y = s_consoleWindowRect.Y + s_consoleWindowRect.Height - height, Height = height };
    }

    public static void SendEmail(bool isQaEmail) => EmailManager.SendEmail(VorelTelemetry.EmailRecipient ?? "",
        string.Format(null, SubjectFormat, VorelTelemetry.AppName, PlatformName),
        string.Join('\n', VorelTelemetry.TelemetryEventNames.Select(it => isQaEmail ? $"{it.Key}({it.Value})" : it.Key)),
        false, null, null, null, false);
}
