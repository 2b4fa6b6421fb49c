namespace Vorel.Pausing;

/// <summary>Stops the plain clip players for the length of a pause.</summary>
public static class AnimationPauseHandler
{
    static readonly List<ClipPlayer> stopped = [];

    static AnimationPauseHandler() => Statics.OnReset(stopped.Clear);

    [At(Moment.BeforeFirstScene)]
    public static void Initialize()
    {
        PauseManager.Paused += OnPaused;
        PauseManager.Resumed += OnResumed;
    }

    public static void OnPaused()
    {
        foreach (var player in Node.Everywhere<ClipPlayer>())
        {
            if (!player.IsPlaying) continue;
            player.Enabled = false;
            stopped.Add(player);
        }
    }

    public static void OnResumed()
    {
        foreach (var player in stopped)
            player.IfExists()?.Enabled = true;
        stopped.Clear();
    }
}
