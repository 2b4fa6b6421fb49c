using System.Diagnostics;
using System.Globalization;
using System.Reflection;

namespace Engine;

/// <summary>One frame after another, and what the window tells about focus and closing.</summary>
internal static class Frame
{
    static bool isFocused, wasFocused, isClosing;

    public static BackEnd BackEnd { get; private set; } = new();
    public static bool IsOver { get; private set; } = true;                               // closed, or not begun: no frame follows

    /// <summary>Opens the machine's side, registers the stage and goes through the start-up moments.</summary>
    public static void Begin(HostOptions given, BackEnd backEnd, params Assembly[] callers)
    {
        if (!IsOver) throw new InvalidOperationException("The world is running already: dispose the one before");
        Host.ReadLanguage();
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        Messages.ClaimMain();
        BackEnd = backEnd;
        IsOver = false;
        isFocused = true;
        wasFocused = isClosing = false;
        Time.Begin(given.FixedStep, given.FixedStep > 0 ? new DateTime(2026, 6, 1, 10, 0, 0, DateTimeKind.Utc) : null);
        Dice.Seed(given.Seed);
        Host.OpenFolders(given);
        if (!Time.IsFixed) Web.Watch();
        var reading = Task.Run(() => Read(given, callers));                               // while the window opens
        try { backEnd.Open(given); }
        catch
        {
            IsOver = true;
            Host.CloseFolders();
            throw;
        }

        var (catalogue, from) = reading.GetAwaiter().GetResult();
        try { Moments.Reach(Moment.BeforeFirstScene, from); }
        catch
        {
            Shut();
            throw;
        }
        if ((given.Scene ?? (catalogue.SceneList is [var (name, _), ..] ? name : "")) is { Length: > 0 } first)
            Scenes.LoadNow(first, true, () => Moments.Reach(Moment.FirstSceneBuilt, from));
        else Moments.Reach(Moment.FirstSceneBuilt, from);
        Moments.Reach(Moment.AfterFirstScene, from);
        Time.Resume();
    }

    static (Catalogue, Assembly[]) Read(HostOptions given, Assembly[] callers)
    {
        given.Choose?.Invoke();
        var catalogue = Catalogue.Fill(given.Stage);
        Assembly[] from = [.. callers, .. given.Stage.Select(module => module.GetType().Assembly).Distinct()];
        Moments.Know(from);
        Shader.Search();
        return (catalogue, from);
    }

    public static long Worked { get; private set; }                                       // ticks spent in frames, without showing and waiting
    public static readonly long[] Took = new long[(int)Step.Present + 1];                 // ticks of each step in the latest frame

    public static void Run()
    {
        if (IsOver) return;
        if (Time.IsFixed) Workers.Wait();
        bool isHeld = Mixer.IsHeld = !isFocused && wasFocused && !Host.RunsUnfocused;
        if (isHeld)
        {
            StandStill();
            return;
        }
        long start = Stopwatch.GetTimestamp(), at = start;
        for (var step = Step.Clock; step <= Step.Present; step++)
        {
            if (step == Step.Input)
            {
                BackEnd.ReadEvents();
                if (isClosing)
                {
                    End();
                    return;
                }
            }
            Steps.Run(step);
            long now = Stopwatch.GetTimestamp();
            (Took[(int)step], at) = (now - at, now);
            if (step != Step.Present) continue;
            Worked += now - start;
            BackEnd.Present();
        }
    }

    static void StandStill()
    {
        BackEnd.ReadEvents();
        if (isClosing) End();
        else if (isFocused) Time.Resume();
        else BackEnd.Rest();
    }

    /// <summary>Quitting: everybody hears of it, then everything is destroyed.</summary>
    public static void End()
    {
        if (IsOver) return;
        Life.TellAll(Component.Notice.Quitting);
        Prefs.Flush();
        Shut();
    }

    internal static void Shut()
    {
        if (IsOver) return;
        Life.IsClosing = true;
        foreach (var scene in Scenes.Everything)
            foreach (var root in scene.Roots) Life.Doom(root);
        Life.CarryOut();
        Resources.DestroyAll();
        Prefs.Flush();
        BackEnd.Close();
        Host.CloseFolders();
        IsOver = true;
    }

    /// <summary>Nobody hears of it before the window had focus once.</summary>
    public static void Focus(bool on)
    {
        if (on == isFocused && wasFocused) return;
        isFocused = on;
        if (!wasFocused)
        {
            wasFocused = on;
            return;
        }
        Life.TellAll(on ? Component.Notice.Focused : Component.Notice.Unfocused);
    }

    public static void Suspend(bool on)
    {
        if (!wasFocused) return;
        Life.TellAll(on ? Component.Notice.Suspended : Component.Notice.Restored);
        if (on) Prefs.WriteSoon(after: 0);
    }

    /// <summary>Takes effect at the next frame's input; until then one can think again.</summary>
    public static void Close(bool on = true) => isClosing = on;
}
