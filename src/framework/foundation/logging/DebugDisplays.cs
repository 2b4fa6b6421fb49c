// On-screen displays for developers.

namespace Vorel.Debugging;

public class DisplayDebugButtons : Component
{
    public const string SaveKey = "ShowDebug";

    [Stored] public Vector2 ScreenSpacePosition = new(0.75f, 0);
    [Stored] public Vector2 ScreenPercentageSize = new(0.25f, 0.1f);
    [Stored] public float FontSize = 0.02f;

    public static bool DisplayDebugButton
    {
        get => Prefs.GetInt(SaveKey, 1) == 1;
        set => Prefs.Set(SaveKey, value ? 1 : 0);
    }
}

/// <summary>Shows the average frame rate of the last half second and since the start.</summary>
public class ShowFPS : Component
{
    public const float UpdateInterval = 0.5f;

    [Stored] public bool _display;

    float timeLeft;
    double elapsed, totalElapsed;
    int frames, totalFrames;

    public string Text { get; private set; } = "";

    protected override void OnFirstFrame() => timeLeft = UpdateInterval;

    protected override void OnFrame()
    {
        if (Time.Delta > 0) Count(Time.RealDelta);
        if (!_display || Text.Length == 0) return;
        DebugGui.Box(new(0, Host.Height - 30, 184, 30), new(0.2f, 0.2f, 0.2f, 0.8f));
        DebugGui.Label(Text);
    }

    // Divides frames by time: in an average of their rates a few fast frames would hide all slow ones.
    void Count(float seconds)
    {
        timeLeft -= Time.Delta;
        elapsed += seconds;
        totalElapsed += seconds;
        frames++;
        totalFrames++;
        if (timeLeft > 0) return;
        Text = $"{frames / elapsed:F2} fps {totalFrames / totalElapsed:F2} avg fps";
        (elapsed, frames, timeLeft) = (0, 0, UpdateInterval);
    }
}

/// <summary>Marks the place of a frame-rate display.</summary>
public class FPSDisplay : Component;
