using System.Numerics;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI;
using Vorel.UI.Components;

namespace Velmora.App;

/// <summary>A child that presses everything. The session's seed and equal steps give the same game again; the first logged error ends it.</summary>
sealed class Monkey
{
    const float Patience = 45, Boredom = 150, Report = 300, Soon = 3;
    const int Remembered = 40;

    static readonly Keys[] keys = Enum.GetValues<Keys>();
    static readonly string[] goals = ["GAME_SCENE", "GAME_SCENE", "GAME_SCENE", "STABLE", "STABLE", "SETTINGS", "TREETOP", "TROPHY_MENU", "MAIN_MENU"];
    static readonly (int, int)[] sizes = [(320, 240), (640, 360), (200, 900), (1600, 200), (1, 1), (1024, 768)];

    readonly Random random = new(Dice.Range(0, int.MaxValue));
    readonly Queue<string> lately = new();
    bool hasFailed, isRider;
    double answered;

    static FlowManager? Flow => FlowManager.Current;
    static string View => Flow?.CurrentView?.Key ?? "";
    static bool IsAnswering => Flow is { CurrentView: not null, IsBusy: false } && TouchManager.Current is { IsHandlingTouches: true };

    public IEnumerator<bool> Play(float seconds)
    {
        Log.Written += Hear;
        double start = answered = Time.RealClock, left = start, told = start;
        string view = "";
        IEnumerator<bool>? errand = null;
        while (!hasFailed && Time.RealClock < start + seconds)
        {
            if (View != view) (view, isRider) = (View, random.Next(3) > 0);
            if (IsAnswering) answered = Time.RealClock;
            else if (Time.RealClock > answered + Patience) Log.Error($"Nothing has answered for {Patience} seconds: {Views.Now}");
            if (Time.RealClock > told + Report) Tell(told = Time.RealClock);

            if (errand == null && IsAnswering && Time.RealClock > left + Boredom
                && Flow!.Views.ContainsKey("MAIN_MENU") && view is not ("BENCHMARK" or "FTUX_TRANSITION"))
                (errand, left) = (Errand(), Time.RealClock);
            if (errand?.MoveNext() == false) errand = null;
            if (errand == null)
            {
                bool rides = isRider && Flow?.CurrentView is GameSceneView;
                if (rides) Jockey.Mount((GameSceneView)Flow!.CurrentView!);
                if (random.Next(rides ? 60 : 6) == 0) Act();
            }
            yield return true;
            if (!hasFailed && !Session.MustEnd) Frame.Close(false);                  // who leaves the game comes back at once
        }
        Log.Written -= Hear;
        Tell(Time.RealClock);
        if (!hasFailed) yield break;
        Console.WriteLine("Before that:\n  " + string.Join("\n  ", lately));
        Host.Quit();
    }

    void Hear(string level, string text) => hasFailed |= level == "error";

    // Runs that were alike end with the same number.
    static void Tell(double now) => Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
        $"monkey: {now:0} s, {Views.Now}, {GC.GetTotalMemory(true) / 1048576.0:0.0} MB managed, {Environment.WorkingSet >> 20} MB in all, "
        + $"number {(uint)Dice.State:x8}"));

    // What led to a silence is worth more than what follows it.
    void Note(string what)
    {
        if (Time.RealClock > answered + Soon) return;
        lately.Enqueue(string.Create(CultureInfo.InvariantCulture, $"{Time.RealClock:0.00} {View}: {what}"));
        if (lately.Count > Remembered) lately.Dequeue();
    }

    // Chance alone seldom leads far.
    IEnumerator<bool> Errand()
    {
        string goal = goals[random.Next(goals.Length)], horse = eCharacterId.ALL[random.Next(eCharacterId.ALL.Count)].Value;
        Note($"goes to {goal}, {horse}");
        Release();
        return goal switch
        {
            "STABLE" => Views.Visit(horse),
            "GAME_SCENE" when random.Next(2) == 0 => Views.Mount(horse, null, []),
            _ => Views.Go(goal),
        };
    }

    void Act()
    {
        int finger = random.Next(3), what = random.Next(40);
        Vector2 place = new(random.Next(Host.Width), random.Next(Host.Height));
        switch (what)
        {
            case < 14: if (AnyButton() is { } button) Press(button); break;
            case < 18: Press(place); break;
            case < 21: Send(InputKind.FingerDown, finger, place); break;
            case < 25: Send(InputKind.FingerMove, finger, place); break;
            case < 29: Send(InputKind.FingerUp, finger, place); break;
            case < 31: Send(InputKind.KeyDown, (int)keys[random.Next(keys.Length)]); break;
            case < 34: Release(); break;
            case 34: Send(InputKind.ButtonDown, finger, place); break;
            case 35: Send(InputKind.MouseMove, 0, place); break;
            case 36: Send(InputKind.Wheel, 0, new(0, random.Next(-3, 4))); break;
            case 37 when random.Next(4) == 0:
                Note("looks away");
                Input.LetGo();
                Frame.Focus(false);
                Frame.Focus(true);
                break;
            case 38 when random.Next(8) == 0:
                Note("sleeps");
                Frame.Suspend(true);
                Frame.Suspend(false);
                break;
            case 39 when random.Next(20) == 0:
                var (width, height) = sizes[random.Next(sizes.Length)];
                Note($"window {width} x {height}");
                Window.Resize(width, height);
                break;
        }
    }

    Vector2? AnyButton()
    {
        if (CameraManager.Current?.GUICamera is not { } camera) return null;
        Node[] buttons = [.. Node.Everywhere<UIButton>().Select(it => it.Node), .. Node.Everywhere<VUIButton>().Select(it => it.Node)];
        if (buttons.Length == 0) return null;
        var chosen = buttons[random.Next(buttons.Length)];
        Note($"wants {chosen.Name} of {chosen.Parent?.Name}");
        var place = camera.ToScreen(chosen.Position);
        return new(place.X, place.Y);
    }

    void Press(Vector2 place)
    {
        Send(InputKind.FingerDown, 0, place);
        Send(InputKind.FingerUp, 0, place);
    }

    void Release()
    {
        for (int i = 0; i < 3; i++)
        {
            Send(InputKind.FingerUp, i, default);
            Send(InputKind.ButtonUp, i, default);
        }
        foreach (var key in keys) InputQueue.Add(InputKind.KeyUp, (int)key);
    }

    void Send(InputKind kind, int code, Vector2 place = default)
    {
        Note(kind is InputKind.KeyDown ? $"{kind} {(Keys)code}" : string.Create(CultureInfo.InvariantCulture, $"{kind} {code} at {place.X:0} {place.Y:0}"));
        InputQueue.Add(kind, code, place);
    }
}
