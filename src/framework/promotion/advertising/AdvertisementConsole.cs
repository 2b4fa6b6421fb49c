using Engine.Canvases;
using Vorel.TouchInput;

namespace Vorel.Advertising.Debugging;

/// <summary>A debug window that blocks touches on the game while the pointer is over it.</summary>
public abstract class GUIWindow : Component
{
    public const float FONT_SCALE = 40;

    static Rect m_ConsoleWindowRect;
    static InputDispatcher? m_CurrentEventSystem;
    bool m_ConsoleTouchesEnabled;

    static GUIWindow() => Statics.OnReset(() => (m_ConsoleWindowRect, m_CurrentEventSystem) = (default, null));

    protected override void OnCreated()
    {
        float width = Host.Width / 1.3f, height = Host.Height / 1.3f;
        m_ConsoleWindowRect = new((Host.Width - width) / 2, Host.Height - 100 - height, width, height);
    }

    protected override void OnDestroyed() => DisableTouches();
    protected override void OnLateFrame() => DrawWindow();

    protected void DrawWindow()
    {
        if (m_ConsoleWindowRect.Contains(Input.MousePosition)) EnableTouches();
        else DisableTouches();
        DebugGui.Window(Node.Name, ref m_ConsoleWindowRect, DrawConsoleWindow);
    }

    protected virtual void DrawConsoleWindow() { }

    protected virtual void EnableTouches()
    {
        if (m_ConsoleTouchesEnabled) return;
        m_ConsoleTouchesEnabled = true;
        TouchManager.Current?.SuspendWhile(this, () => m_ConsoleTouchesEnabled);
        m_CurrentEventSystem = InputDispatcher.Current;
        if (m_CurrentEventSystem is { Exists: true }) m_CurrentEventSystem.Enabled = false;
    }

    protected virtual void DisableTouches()
    {
        if (!m_ConsoleTouchesEnabled) return;
        m_ConsoleTouchesEnabled = false;
        if (m_CurrentEventSystem is { Exists: true }) m_CurrentEventSystem.Enabled = true;
        m_CurrentEventSystem = null;
    }
}

/// <summary>Lists the responses of the ad networks. Only developers enable it.</summary>
public sealed class AdvertisementConsole : GUIWindow
{
    public enum eLevel { SUCCESS, INFO, WARNING, ERROR }

    const int MaxEntries = 200;

    sealed record AdvertisementEvent(string log, eLevel level)
    {
        public Node? logObject;
    }

    static readonly List<AdvertisementEvent> m_ConsoleContents = [];
    static AdvertisementConsole? m_Instance;

    [Stored] public Label? m_GridTemplate;
    [Stored] public Node? m_GridParent;
    [Stored] public ScrollView? m_ConsoleScrollRect;
    [Stored] public Button? m_ClearButton;
    [Stored] public List<Toggle> m_Toggles = [];
    [Stored] public ToggleAdvertisementConsoleButton? m_ToggleButton;

    static AdvertisementConsole() => Statics.OnReset(() =>
    {
        m_ConsoleContents.Clear();
        (m_Instance, m_DrawConsole, ShowGUIConsole) = (null, false, false);
    });

    public static bool m_DrawConsole { get; set; }
    public static bool ShowGUIConsole { get; private set; }
    public static int LineCount => m_ConsoleContents.Count;

    /// <summary>Writes only while the console is enabled, so never for players.</summary>
    public static void LogServiceResponse(eLevel level, string message) => LogMessage(level, $"|-> SDK response: {message}");

    public static void LogMessage(eLevel level, string log)
    {
        if (!m_DrawConsole) return;
        m_ConsoleContents.Add(new(log, level));
        if (m_ConsoleContents.Count > MaxEntries) ClearConsole();
        else RefreshConsole();
    }

    public static void ToggleGUIConsole(bool show) => ShowGUIConsole = show;
    public static void SetToggleButtonVisibility(bool visible) => m_Instance.IfExists()?.m_ToggleButton?.Node.Active = visible;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_Instance = this;
        foreach (var toggle in m_Toggles) toggle.Changed.Add(isOn => Filter(toggle.Node.Name, isOn));
        m_ClearButton?.Clicked.Add(ClearConsole);
        RefreshConsole();
    }

    protected override void OnEnabled() => ScrollToBottom();

    protected override void OnLateFrame()
    {
        if (ShowGUIConsole) DrawWindow();
        else DisableTouches();
    }

    protected override void DrawConsoleWindow()
    {
        foreach (var it in m_ConsoleContents) DebugGui.Label(it.log, ColorOf(it.level));
    }

    static Color ColorOf(eLevel level) => level switch
    {
        eLevel.SUCCESS => new(0, 1, 0),
        eLevel.WARNING => new(1, 0.92156863f, 0.015686275f),
        eLevel.ERROR => new(1, 0, 0),
        _ => new(1, 1, 1),
    };

    static void Filter(string name, bool isOn)
    {
        foreach (var it in m_ConsoleContents)
            if (it.logObject is { Exists: true }) it.logObject.Active = isOn && (name == "All" || name == it.level.ToString());
        RefreshConsole();
    }

    public static void RefreshConsole()
    {
        if (m_Instance.IfExists() is not { } console || console.m_ConsoleScrollRect == null) return;
        foreach (var entry in m_ConsoleContents)
        {
            if (entry.logObject is { Exists: true }) continue;
            if (console.m_GridTemplate == null)
            {
                Log.Error("Problem instantiating console logs");
                return;
            }
            var line = Copy(console.m_GridTemplate, console.m_GridParent);
            line.Text = entry.log;
            line.Color = ColorOf(entry.level);
            entry.logObject = line.Node;
        }
        ScrollToBottom();
    }

    public static void ClearConsole()
    {
        foreach (var it in m_ConsoleContents) Destroy(it.logObject);
        m_ConsoleContents.Clear();
        RefreshConsole();
    }

    public static void ScrollToBottom()
    {
        if (m_Instance.IfExists()?.m_ConsoleScrollRect is not { } scroll) return;
        Canvas.UpdateAll();
        scroll.Position = new Vector2(scroll.Position.X, 0);
        Canvas.UpdateAll();
    }
}

public sealed class ToggleAdvertisementConsoleButton : Component;
