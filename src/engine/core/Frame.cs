using System.Diagnostics;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>Runs the frames and handles the window's focus and closing.</summary>
internal static class Frame
{
    static bool isFocused, hasBeenFocused, isClosing;

    public static BackEnd BackEnd { get; private set; } = new();
    public static bool IsOver { get; private set; } = true;                               // closed, or not started: no frame follows

    /// <summary>Opens the back end, registers the stage and runs the startup phases.</summary>
    public static void StartUp(HostOptions options, BackEnd backEnd, params Assembly[] callers)
    {
        if (!IsOver) throw new InvalidOperationException("The engine is already running: dispose the previous instance first");
        Host.ReadLanguage();
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        MainThread.Claim();
        BackEnd = backEnd;
        IsOver = false;
        isFocused = true;
        hasBeenFocused = isClosing = false;
        Time.Begin(options.FixedStep, options.FixedStep > 0 ? new DateTime(2026, 6, 1, 10, 0, 0, DateTimeKind.Utc) : null);
        Rng.Seed(options.Seed);
        Host.OpenFolders(options);
        if (!Time.IsFixed) Web.StartMonitoring();
        var registration = Task.Run(() => RegisterStage(options, callers));               // while the window opens
        try { backEnd.Open(options); }
        catch
        {
            IsOver = true;
            Host.CloseFolders();
            throw;
        }

        var (registry, assemblies) = registration.GetAwaiter().GetResult();
        try { StartupMethods.Run(StartupPhase.BeforeFirstScene, assemblies); }
        catch
        {
            ShutDown();
            throw;
        }
        if ((options.Scene ?? (registry.SceneList is [var (name, _), ..] ? name : "")) is { Length: > 0 } first)
            Scenes.LoadNow(first, true, () => StartupMethods.Run(StartupPhase.FirstSceneBuilt, assemblies));
        else StartupMethods.Run(StartupPhase.FirstSceneBuilt, assemblies);
        StartupMethods.Run(StartupPhase.AfterFirstScene, assemblies);
        Time.Resume();
    }

    static (AssetRegistry, Assembly[]) RegisterStage(HostOptions options, Assembly[] callers)
    {
        options.Configure?.Invoke();
        var registry = AssetRegistry.Fill(options.Stage);
        Assembly[] assemblies = [.. callers, .. options.Stage.Select(module => module.GetType().Assembly).Distinct()];
        StartupMethods.Preload(assemblies);
        Shader.LoadEmbedded();
        return (registry, assemblies);
    }

    public static long BusyTicks { get; private set; }                                    // ticks spent in frames, without presenting and waiting
    public static readonly long[] StepTicks = new long[(int)Step.Present + 1];            // ticks of each step in the latest frame

    public static void Run()
    {
        if (IsOver) return;
        if (Time.IsFixed) BackgroundTasks.WaitAll();
        bool isHalted = Mixer.IsPaused = !isFocused && hasBeenFocused && !Host.RunsUnfocused;
        if (isHalted)
        {
            Idle();
            return;
        }
        long start = Stopwatch.GetTimestamp(), stepStart = start;
        for (var step = Step.Clock; step <= Step.Present; step++)
        {
            if (step == Step.Input)
            {
                BackEnd.PollEvents();
                if (isClosing)
                {
                    Quit();
                    return;
                }
            }
            Steps.Run(step);
            long now = Stopwatch.GetTimestamp();
            (StepTicks[(int)step], stepStart) = (now - stepStart, now);
            if (step != Step.Present) continue;
            BusyTicks += now - start;
            BackEnd.Present();
        }
    }

    static void Idle()
    {
        BackEnd.PollEvents();
        if (isClosing) Quit();
        else if (isFocused) Time.Resume();
        else BackEnd.Idle();
    }

    /// <summary>Runs all OnQuitting hooks, then destroys everything.</summary>
    public static void Quit()
    {
        if (IsOver) return;
        Lifecycle.NotifyAppEvent(Component.LifecycleEvent.Quitting);
        Prefs.Flush();
        ShutDown();
    }

    internal static void ShutDown()
    {
        if (IsOver) return;
        Lifecycle.IsShuttingDown = true;
        foreach (var scene in Scenes.AllLoaded)
            foreach (var root in scene.Roots) Lifecycle.QueueDestroy(root);
        Lifecycle.FlushDestroyQueue();
        Resources.DestroyAll();
        Prefs.Flush();
        BackEnd.Close();
        Host.CloseFolders();
        IsOver = true;
    }

    /// <summary>Components are only notified once the window has had the focus.</summary>
    public static void SetFocus(bool on)
    {
        if (on == isFocused && hasBeenFocused) return;
        isFocused = on;
        if (!hasBeenFocused)
        {
            hasBeenFocused = on;
            return;
        }
        Lifecycle.NotifyAppEvent(on ? Component.LifecycleEvent.Focused : Component.LifecycleEvent.Unfocused);
    }

    public static void SetSuspended(bool on)
    {
        if (!hasBeenFocused) return;
        Lifecycle.NotifyAppEvent(on ? Component.LifecycleEvent.Suspended : Component.LifecycleEvent.Restored);
        if (on) Prefs.AutoSave(delay: 0);
    }

    /// <summary>Takes effect in the next frame's Input step; until then it can be revoked.</summary>
    public static void RequestClose(bool on = true) => isClosing = on;
}
