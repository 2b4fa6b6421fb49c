using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Engine;

/// <summary>Runs the whole game without window and sound: 1/60 s per frame, seed 1, preferences in memory. One at a time.</summary>
public sealed class Headless : IDisposable
{
    readonly List<string> errors = [];
    int readErrorCount;                                                                   // errors that the test has read
    readonly int thread = Environment.CurrentManagedThreadId;
    Exception? thrown;                                                                    // since the last frame: the test's own failure

    Headless() { }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static Headless Start(Action<HostOptions>? options = null)
    {
        var hostOptions = new HostOptions { WindowMode = WindowMode.Headless, FixedStep = 1 / 60.0, Seed = 1, Width = 1024, Height = 768 };
        options?.Invoke(hostOptions);
        var it = new Headless();
        Log.IsSilent = EngineObject.IsStrict = true;
        Log.Written += it.OnLogWritten;
        AppDomain.CurrentDomain.FirstChanceException += it.OnFirstChanceException;
        Host.Language = hostOptions.Language;
        try { Engine.Frame.StartUp(hostOptions, Host.CreateBackEnd(hostOptions), Assembly.GetCallingAssembly()); }
        catch
        {
            it.Dispose();
            throw;
        }
        return it;
    }

    void OnLogWritten(string level, string text) { if (level == "error") errors.Add(text); }
    void OnFirstChanceException(object? sender, FirstChanceExceptionEventArgs e) { if (Environment.CurrentManagedThreadId == thread) thrown = e.Exception; }

    public void Frame(int count = 1)
    {
        for (int i = 0; i < count; i++) Engine.Frame.Run();
        thrown = null;
    }

    public void Seconds(float scaled)
    {
        for (double end = Time.Clock + scaled - 1e-5; Time.Clock < end && !Engine.Frame.IsOver;) Frame();
    }

    /// <summary>Runs frames until the condition holds; throws after so many seconds.</summary>
    public void Until(Func<bool> test, float timeout = 10)
    {
        for (double end = Time.RealClock + timeout; !test(); Frame())
            if (Time.RealClock > end || Engine.Frame.IsOver)
                throw new TimeoutException($"Condition not met within {timeout} seconds. Errors: {string.Join("\n", errors)}");
    }

    /// <summary>Position in pixels from the bottom left. Pressed for one frame, then released.</summary>
    public void Tap(float x, float y)
    {
        InputQueue.Add(InputKind.FingerDown, 0, new(x, y));
        Frame();
        InputQueue.Add(InputKind.FingerUp, 0, new(x, y));
        Frame();
    }

    /// <summary>Presses or releases one of several fingers, in the next frame.</summary>
    public static void Finger(int number, bool isDown, Vector2 at) => InputQueue.Add(isDown ? InputKind.FingerDown : InputKind.FingerUp, number, at);

    public static void MoveFinger(int number, Vector2 at) => InputQueue.Add(InputKind.FingerMove, number, at);

    public void Drag(Vector2 from, Vector2 to, float seconds)
    {
        InputQueue.Add(InputKind.FingerDown, 0, from);
        Frame();
        int frames = Math.Max(1, (int)MathF.Round(seconds * 60));
        for (int i = 1; i <= frames; i++)
        {
            InputQueue.Add(InputKind.FingerMove, 0, Vector2.Lerp(from, to, i / (float)frames));
            Frame();
        }
        InputQueue.Add(InputKind.FingerUp, 0, to);
        Frame();
    }

    public void Press(Keys key, float seconds = 0)
    {
        InputQueue.Add(InputKind.KeyDown, (int)key);
        Frame(Math.Max(1, (int)MathF.Round(seconds * 60)));
        InputQueue.Add(InputKind.KeyUp, (int)key);
        Frame();
    }

    /// <summary>Simulates the window gaining or losing the focus.</summary>
    public static void Focus(bool on) => Engine.Frame.SetFocus(on);

    /// <summary>Simulates the window being minimized or restored.</summary>
    public static void Suspend(bool on) => Engine.Frame.SetSuspended(on);

    /// <summary>True once the game has ended.</summary>
    public static bool IsOver => Engine.Frame.IsOver;

    /// <summary>Turns the mouse wheel; negative is toward the player.</summary>
    public static void Wheel(Vector2 at, float notches)
    {
        InputQueue.Add(InputKind.MouseMove, 0, at);
        InputQueue.Add(InputKind.Wheel, 0, new(0, notches));
    }

    /// <summary>The clock behind Time.Utc.</summary>
    public DateTime Now { get => Time.Utc; set => Time.SetUtc(value); }
    public TimeSpan UtcOffset { get => Time.UtcOffset; set => Time.SetUtcOffset(value); }

    /// <summary>Reading the errors marks them as expected: only later ones fail the test.</summary>
    public IReadOnlyList<string> Errors
    {
        get
        {
            readErrorCount = errors.Count;
            return errors;
        }
    }

    public void Dispose()
    {
        var failure = thrown;                                                              // an exception thrown below would replace it
        AppDomain.CurrentDomain.FirstChanceException -= OnFirstChanceException;
        Engine.Frame.ShutDown();
        Log.Written -= OnLogWritten;
        Statics.Reset();
        InputQueue.Events.Clear();
        Log.IsSilent = EngineObject.IsStrict = false;
        if (errors.Count > readErrorCount) throw new InvalidOperationException("Errors were logged:\n" + string.Join("\n", errors.Skip(readErrorCount)), failure);
    }
}
