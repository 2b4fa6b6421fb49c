using System.Diagnostics;
using SDL;

namespace Engine;

/// <summary>Tells the player why the program cannot run here.</summary>
public sealed class HostException(string message, bool isSeen = false) : Exception(message)
{
    /// <summary>True when the player already sees why, as the other instance has come to the front: no message is needed.</summary>
    public bool IsSeen => isSeen;
}

/// <summary>Connects the frame loop to a window, visible or offscreen.</summary>
sealed class WindowBackEnd : BackEnd
{
    const int IdleTimeout = 10 * 60_000;             // ms without input
    const int SleepGap = 5;                          // seconds between two frames that mean the computer was asleep
    const double SpinTime = 0.0002;                  // seconds of busy waiting, at most: it takes a core from a software renderer

    double fixedStep;
    long lastFrameDue, frameStart, lastReuse;
    double frameCpuStart;                            // CPU time of the main thread when the frame began
    bool isSoundPending;
    DateTime lastCheck = DateTime.MaxValue;

    public override void Open(HostOptions options)
    {
        fixedStep = options.FixedStep;
        if (Host.IsSecondInstance && options.WindowMode == WindowMode.Window) throw new HostException(HostErrors.AlreadyRunning, isSeen: Host.IsOtherRaised);
        Window.Resized += OnResized;
        string? problem = Window.Open(options.WindowMode, options.Width, options.Height, Host.Title) ?? Gpu.Start();
        if (problem != null)
        {
            Close();
            throw new HostException(problem);
        }
        SoftwareSwapChain.Start();
        if (Host.ReadOnlyFolder is { } folder && options.WindowMode == WindowMode.Window)
            Host.ShowMessage(HostErrors.CannotSave(folder));
        OnResized();
        LogFile.Add($"{Gpu.Name}, {Width} x {Height}");
        isSoundPending = options.HasSound;
    }

    void OnResized()
    {
        (Width, Height) = (Window.Width, Window.Height);
        Host.RaiseResized();
    }

    public override void PollEvents()
    {
        bool wasFocused = Window.IsFocused, wasMinimized = Window.IsMinimized;
        Window.PollEvents();
        bool hasSlept = HasSlept();
        if (hasSlept || (wasFocused && !Window.IsFocused)) InputDevices.ReleaseAll();
        Frame.SetFocus(Window.IsFocused);
        if (wasMinimized != Window.IsMinimized) Frame.SetSuspended(Window.IsMinimized);
        else if (hasSlept && Window.IsFocused)
        {
            Frame.SetSuspended(true);
            Frame.SetSuspended(false);
        }
        if (Window.WantsToClose) Frame.RequestClose();
        else if (Host.PollActivation()) Window.Raise();
        // a gamepad does not keep the display awake by itself; a game that nobody plays must not do so all night
        Window.StayAwake(Window.IsFocused && (Host.StaysAwake || Environment.TickCount64 - InputQueue.LastInputTime < IdleTimeout));
        MouseCursor.HideWhenIdle();
        AudioDevice.Recover();
    }

    // No event reports that the lid was closed, and the program's own clock may have stopped, too. Only the wall clock has gone on.
    bool HasSlept()
    {
        var before = lastCheck;
        lastCheck = DateTime.UtcNow;
        return fixedStep == 0 && (lastCheck - before).TotalSeconds > SleepGap;
    }

    public override void Present()
    {
        if (RenderPipeline.ReusesLastFrame)
        {
            RenderPipeline.ReusesLastFrame = false;
            SoftwareSwapChain.Readback();            // the last frame may not have been shown yet
            frameStart = 0;
            // Without rendering, a frame takes no time: sleeping leaves the processor to the workers. Nor may thousands of frames pass in a second:
            // what has not been drawn for some hundreds of frames leaves GPU memory.
            if (fixedStep == 0 && Stopwatch.GetElapsedTime(lastReuse).TotalMilliseconds < 1) System.Threading.Thread.Sleep(1);
            lastReuse = Stopwatch.GetTimestamp();
            return;
        }
        Window.NeedsRedraw = false;
        long start = Stopwatch.GetTimestamp();
        Window.Present();
        Gpu.EndFrame();
        long end = Stopwatch.GetTimestamp();
        PresentTicks += end - start;
        if (isSoundPending) AudioDevice.Open();      // the first frame does not wait for it
        isSoundPending = false;
        double rate = MatchDisplay(Math.Clamp(Time.TargetFrameRate, 1, 1000)), frameBudget = 1030 / rate;
        if (fixedStep == 0 && frameStart != 0 && Gpu.IsSoftware)
            DynamicResolution.RecordFrame(Milliseconds(end - frameStart), frameBudget, SoftwareSwapChain.Latency * 1000,
                Math.Min(Milliseconds(start - frameStart), (ThreadCpuTime.Now - frameCpuStart) * 1000));
        else if (fixedStep == 0 && Gpu.ReadTimer() is var (gpuTime, submitTime))
            DynamicResolution.RecordFrame(gpuTime, frameBudget, cpuTime: submitTime);
        LimitFrameRate(rate);
        frameStart = Stopwatch.GetTimestamp();
        frameCpuStart = ThreadCpuTime.Now;
    }

    static double Milliseconds(long ticks) => ticks * 1000.0 / Stopwatch.Frequency;

    /// <summary>Returns a frame rate near the target at which each frame stays for the same number of refreshes: at 60 frames per second,
    /// every fourth would stay twice as long on a 75 Hz display. Without a GPU, frames do not wait for the display.</summary>
    static double MatchDisplay(double target)
    {
        if (Gpu.IsSoftware || Window.IsOffscreen || Window.RefreshRate is var refreshRate && float.IsInfinity(refreshRate)) return target;
        int refreshes = Math.Max(1, (int)(refreshRate / target + 0.34));                 // 90 Hz: 90 frames rather than 45
        Window.SetSwapInterval(refreshes);
        return refreshRate / refreshes;
    }

    void LimitFrameRate(double rate)
    {
        if (fixedStep > 0 && Window.IsOffscreen) return;         // scripts and measurements run as fast as possible
        long frameTicks = (long)(Stopwatch.Frequency / rate);
        for (;;)
        {
            double secondsLeft = GetSecondsLeft();
            if (secondsLeft <= 0) break;
            if (secondsLeft > SpinTime) SoftwareSwapChain.Readback(secondsLeft - SpinTime);
            secondsLeft = GetSecondsLeft();
            if (secondsLeft > SpinTime) SDL3.SDL_DelayNS((ulong)((secondsLeft - SpinTime / 2) * 1e9));
            else System.Threading.Thread.SpinWait(50);
        }
        lastFrameDue = Math.Max(lastFrameDue + frameTicks, Stopwatch.GetTimestamp() - frameTicks);

        double GetSecondsLeft() => (double)(lastFrameDue + frameTicks - Stopwatch.GetTimestamp()) / Stopwatch.Frequency;
    }

    public override void Idle()
    {
        if (Window.NeedsRedraw && !Window.IsMinimized)
        {
            Steps.Run(Step.Draw);
            Window.Present();
            Gpu.EndFrame();
        }
        Window.NeedsRedraw = false;
        SoftwareSwapChain.WaitIdle();                // no next frame will show the latest one
        System.Threading.Thread.Sleep(20);
    }

    public override void Close()
    {
        Window.Resized -= OnResized;
        SoftwareSwapChain.Stop();
        Gpu.Stop();
        Window.Close();
        AudioDevice.Close();                         // last: it takes a moment
    }
}
