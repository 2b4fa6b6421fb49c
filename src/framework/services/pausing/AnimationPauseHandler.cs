namespace Vorel.Pausing;

/// <summary>Stops every <see cref="AnimationPlayer"/> while the game is paused.</summary>
public static class AnimationPauseHandler
{
    static readonly List<AnimationPlayer> paused = [];

    static AnimationPauseHandler() => Statics.OnReset(paused.Clear);

    [Startup(StartupPhase.BeforeFirstScene)]
    public static void Initialize()
    {
        PauseManager.Paused += OnPaused;
        PauseManager.Resumed += OnResumed;
    }

    public static void OnPaused()
    {
        foreach (var player in Node.FindEverywhere<AnimationPlayer>())
        {
            if (!player.IsPlaying) continue;
            player.Enabled = false;
            paused.Add(player);
        }
    }

    public static void OnResumed()
    {
        foreach (var player in paused)
            player.IfExists()?.Enabled = true;
        paused.Clear();
    }
}
