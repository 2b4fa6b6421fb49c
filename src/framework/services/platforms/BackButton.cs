namespace Vorel.Platforms;

public interface IButton
{
    event Action? Pressed;
    event Action? Released;
    bool IsEnabled { get; set; }
    void Press();
    void Release();
}

/// <summary>The back key: Escape, or the right face button or Start on a gamepad.</summary>
public class BackButton : Component, IButton
{
    public event Action? Pressed, Released;
    public bool IsEnabled { get; set; } = true;

    public static BackButton Create()
    {
        var node = new Node(nameof(BackButton));
        node.Persist();
        return node.Add<BackButton>();
    }

    public void Press() { if (IsEnabled) Pressed?.Invoke(); }
    public void Release() { if (IsEnabled) Released?.Invoke(); }

    protected override void OnFrame()
    {
        if (Input.JustPressed(Keys.Escape) || Input.JustPressed(Keys.PadB) || Input.JustPressed(Keys.PadStart)) Press();
        else if (Input.JustReleased(Keys.Escape) || Input.JustReleased(Keys.PadB) || Input.JustReleased(Keys.PadStart)) Release();
    }
}
