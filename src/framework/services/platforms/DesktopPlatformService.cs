using Vorel.Debugging;

namespace Vorel.Platforms.Desktop;

public class DesktopPlatformService : IPlatformService
{
    public OperatingSystemFamily Family { get; } =
        OperatingSystem.IsWindows() ? OperatingSystemFamily.Windows :
        OperatingSystem.IsMacOS() ? OperatingSystemFamily.MacOSX :
        OperatingSystem.IsLinux() ? OperatingSystemFamily.Linux : OperatingSystemFamily.Other;

    public string Name => Host.OsVersion;
    public int Type => Host.Platform;
    public IUriHandler UriHandler { get; } = new EngineUriHandler();
    public Version? Version => Environment.OSVersion.Version;
    public INativeDialog CreateNativeDialog() => new DesktopDialog();
    public INativeSpinner CreateNativeSpinner() => new DesktopSpinner();

    /// <summary>Always false: desktops do not tell which other programs are installed.</summary>
    public bool IsInstalled(string id)
    {
        ArgumentNullException.ThrowIfNull(id);
        return false;
    }

    public void LogNative(string tag, string message)
    {
        ArgumentNullException.ThrowIfNull(tag);
        ArgumentNullException.ThrowIfNull(message);
        Log.Info($"{tag}: {message}");
    }
}

/// <summary>Opens web pages in the system's browser, and nothing else.</summary>
public class EngineUriHandler : IUriHandler
{
    public void Open(Uri uri)
    {
        ArgumentNullException.ThrowIfNull(uri);
        if (!Web.Open(uri.OriginalString)) Devorel.LogError(nameof(EngineUriHandler), $"Not opened: {uri.OriginalString}");
    }
}

public class DesktopDialog : INativeDialog
{
    readonly SortedDictionary<int, NativeDialogButton> _buttons = [];

    /// <summary>Ignored: the dialog always waits for one of its buttons.</summary>
    public bool IsCancellable { get; set; }
    public string Message { get; set; } = "";
    public string Title { get; set; } = "";

    public void AddButton(NativeDialogButton button)
    {
        ArgumentNullException.ThrowIfNull(button);
        _buttons[button.Index] = button;
    }

    public void Show()
    {
        NativeDialogButton[] visibleButtons = [.. _buttons.Values.Where(it => !string.IsNullOrEmpty(it.Text))];
        int pressedIndex = Host.ShowMessageBox(Title, Message, [.. visibleButtons.Select(it => it.Text!)]);
        if (pressedIndex >= 0 && pressedIndex < visibleButtons.Length) OnButtonPressed(visibleButtons[pressedIndex].Index);
    }

    /// <summary>Does nothing: the dialog is already closed when `Show` returns.</summary>
    public void Hide() { }

    /// <summary>Posted, so that the button's action runs after the caller has finished.</summary>
    public void OnButtonPressed(int index)
    {
        if (_buttons.GetValueOrDefault(index)?.Action is { } action) MainThread.Post(action);
    }
}
