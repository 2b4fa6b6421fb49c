using System.Diagnostics;
using SDL;

namespace Engine;

/// <summary>Says in one plain sentence why the program cannot run here.</summary>
public sealed class HostException(string message, bool isSeen = false) : Exception(message)
{
    /// <summary>The player sees already what it is about.</summary>
    public bool IsSeen => isSeen;
}

/// <summary>The frame's outside as a real window, or as one that nobody sees.</summary>
sealed class WindowBackEnd : BackEnd
{
    const int Forgotten = 10 * 60_000;               // ms without a touch
    const int Asleep = 5;                            // seconds between two looks
    const double Nap = 0.0002;                       // seconds: only the rest is waited for without sleep, which takes a core from a software renderer

    double fixedStep;
    long shown, ready, kept;
    double worked;                                   // by the main thread, when the frame began
    bool isSilent;
    DateTime looked = DateTime.MaxValue;

    public override void Open(HostOptions options)
    {
        fixedStep = options.FixedStep;
        if (Host.IsSecond && options.Screen == Screen.Window) throw new HostException(Announcement.OpenAlready, isSeen: Host.IsAnswered);
        Window.Resized += Follow;
        string? problem = Window.Open(options.Screen, options.Width, options.Height, Host.Title) ?? Gpu.Start();
        if (problem != null)
        {
            Close();
            throw new HostException(problem);
        }
        Presenter.Start();
        if (Host.Locked is { } folder && options.Screen == Screen.Window)
            Host.Tell(Announcement.NothingIsKept(folder));
        Follow();
        LogFile.Add($"{Gpu.Name}, {Width} x {Height}");
        isSilent = options.Sound;
    }

    void Follow()
    {
        (Width, Height) = (Window.Width, Window.Height);
        Host.WasResized();
    }

    public override void ReadEvents()
    {
        bool wasFocused = Window.IsFocused, wasMinimised = Window.IsMinimised;
        Window.Pump();
        bool hasSlept = HasSlept();
        if (hasSlept || (wasFocused && !Window.IsFocused)) Input.LetGo();
        Frame.Focus(Window.IsFocused);
        if (wasMinimised != Window.IsMinimised) Frame.Suspend(Window.IsMinimised);
        else if (hasSlept && Window.IsFocused)
        {
            Frame.Suspend(true);
            Frame.Suspend(false);
        }
        if (Window.WantsToClose) Frame.Close();
        else if (Host.HeardKnock()) Window.Raise();
        // a gamepad does not keep a display awake by itself; a game that nobody plays must not do so all night
        Window.StayAwake(Window.IsFocused && (Host.StaysAwake || Environment.TickCount64 - InputQueue.Latest < Forgotten));
        Pointer.Rest();
        AudioDevice.Recover();
    }

    // Nobody tells a program that the lid was closed, and its own clock may have slept as well. Only the one on the wall has gone on.
    bool HasSlept()
    {
        var before = looked;
        looked = DateTime.UtcNow;
        return fixedStep == 0 && (looked - before).TotalSeconds > Asleep;
    }

    public override void Present()
    {
        if (Drawing.IsKept)
        {
            Drawing.IsKept = false;
            Presenter.Read();                        // it may not have been shown yet
            ready = 0;
            // No picture takes its time: who only waits leaves the processor to the workers. Nor may thousands of frames pass in a second: what was not drawn
            // for some hundreds leaves the graphics memory.
            if (fixedStep == 0 && Stopwatch.GetElapsedTime(kept).TotalMilliseconds < 1) System.Threading.Thread.Sleep(1);
            kept = Stopwatch.GetTimestamp();
            return;
        }
        Window.IsTorn = false;
        long start = Stopwatch.GetTimestamp();
        Window.Present();
        Gpu.EndFrame();
        long end = Stopwatch.GetTimestamp();
        Waited += end - start;
        if (isSilent) AudioDevice.Open();            // the first picture does not wait for it
        isSilent = false;
        double allowed = 1030.0 / Math.Clamp(Time.TargetFrameRate, 1, 1000);
        if (fixedStep == 0 && ready != 0 && Gpu.IsSoftware)
            Sharpness.Note(Milliseconds(end - ready), allowed, Presenter.Took * 1000,
                Math.Min(Milliseconds(start - ready), (ThreadClock.Now - worked) * 1000));
        else if (fixedStep == 0 && Gpu.Took() is var (took, told))
            Sharpness.Note(took, Math.Max(allowed, 1030 / Window.Rate), own: told);       // more pictures than the display shows are none the better
        Wait();
        ready = Stopwatch.GetTimestamp();
        worked = ThreadClock.Now;
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;

    void Wait()
    {
        if (fixedStep > 0 && Window.IsOffscreen) return;         // scripts and measurements: as fast as it goes
        long frame = Stopwatch.Frequency / Math.Clamp(Time.TargetFrameRate, 1, 1000);
        for (;;)
        {
            double left = Left();
            if (left <= 0) break;
            if (left > Nap) Presenter.Read(left - Nap);
            left = Left();
            if (left > Nap) SDL3.SDL_DelayNS((ulong)((left - Nap / 2) * 1e9));
            else System.Threading.Thread.SpinWait(50);
        }
        shown = Math.Max(shown + frame, Stopwatch.GetTimestamp() - frame);

        double Left() => (double)(shown + frame - Stopwatch.GetTimestamp()) / Stopwatch.Frequency;
    }

    public override void Rest()
    {
        if (Window.IsTorn && !Window.IsMinimised)
        {
            Steps.Run(Step.Draw);
            Window.Present();
            Gpu.EndFrame();
        }
        Window.IsTorn = false;
        Presenter.Rest();                            // no next frame comes to show the latest one
        System.Threading.Thread.Sleep(20);
    }

    public override void Close()
    {
        Window.Resized -= Follow;
        Presenter.Stop();
        Gpu.Stop();
        Window.Close();
        AudioDevice.Close();                         // last: it takes a moment
    }
}
