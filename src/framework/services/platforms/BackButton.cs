namespace Vorel.Platforms;

public interface IButton
{
    event Action? Pressed;
    event Action? Released;
    bool IsEnabled { get; set; }
    void Press();
    void Release();
}

/// <summary>The back key: Escape, and the right button or Start of a gamepad.</summary>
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
        if (Input.WentDown(Keys.Escape) || Input.WentDown(Keys.PadB) || Input.WentDown(Keys.PadStart)) Press();
        else if (Input.WentUp(Keys.Escape) || Input.WentUp(Keys.PadB) || Input.WentUp(Keys.PadStart)) Release();
    }
}
