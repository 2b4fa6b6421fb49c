namespace Vorel.Platforms;

public enum OperatingSystemFamily { Other, MacOSX, Windows, Linux }

/// <summary>The operating system.</summary>
public interface IPlatformService
{
    OperatingSystemFamily Family { get; }
    string Name { get; }
    int Type { get; }
    IUriHandler UriHandler { get; }
    Version? Version { get; }
    INativeDialog CreateNativeDialog();
    INativeSpinner CreateNativeSpinner();
    bool IsInstalled(string id);
    void LogNative(string tag, string message);
}

public interface IUriHandler
{
    void Open(Uri uri);
}

/// <summary>A system message box above everything else. Its buttons are ordered by index.</summary>
public interface INativeDialog
{
    bool IsCancellable { set; }
    string Message { set; }
    string Title { set; }
    void AddButton(NativeDialogButton button);
    void Show();
    void Hide();
}

public class NativeDialogButton(int index, string? text, Action? action)
{
    public int Index { get; } = index;
    public string? Text { get; } = text;
    public Action? Action { get; } = action;
}

/// <summary>Indicates that an operation takes a while.</summary>
public interface INativeSpinner
{
    event Action? Shown, Hidden;
    bool IsOverlayVisible { set; }
    void Show();
    void Hide();
}
