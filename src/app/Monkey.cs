using System.Numerics;
using Vorel.Cameras;
using Vorel.DeepLinks;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI;
using Vorel.UI.Components;

namespace Velmora.App;

/// <summary>Plays like a child that presses everything. The same seed and fixed steps repeat the same game. Stops at the first error.</summary>
sealed class Monkey
{
    const float Timeout = 45, ReportInterval = 300, HistoryGracePeriod = 3;
    const int HistoryLength = 40;

    static readonly Keys[] keys = Enum.GetValues<Keys>();
    static readonly string[] goals = ["GAME_SCENE", "GAME_SCENE", "GAME_SCENE", "STABLE", "STABLE", "SETTINGS", "TREETOP", "TROPHY_MENU", "MAIN_MENU"];
    static readonly string[] links = ["velmora://horse/LILY", "velmora://horse/ROSE", "velmora://horse/THORN", "velmora://stable", "velmora://treetop"];
    static readonly (int, int)[] sizes = [(320, 240), (640, 360), (200, 900), (1600, 200), (1, 1), (1024, 768)];

    readonly Random random = new(Rng.Range(0, int.MaxValue));
    readonly Queue<string> history = new();
    bool hasFailed, usesAutoPlayer;
    double lastResponse;

    static FlowManager? Flow => FlowManager.Current;
    static string View => Flow?.CurrentView?.Key ?? "";
    static bool IsResponsive => Flow is { CurrentView: not null, IsBusy: false } && TouchManager.Current is { IsHandlingTouches: true };
    static bool CanVisit => IsResponsive && !PayoffController.IsInPayoff && Flow!.Views.ContainsKey("MAIN_MENU") && View is not ("BENCHMARK" or "FTUX_TRANSITION");

    public IEnumerator<bool> Play(float seconds)
    {
        Log.Written += OnLog;
        double start = lastResponse = Time.RealClock, nextVisit = start, lastReport = start;
        string view = "";
        IEnumerator<bool>? visit = null;
        while (!hasFailed && Time.RealClock < start + seconds)
        {
            if (View != view) (view, usesAutoPlayer) = (View, random.Next(3) > 0);
            if (IsResponsive) lastResponse = Time.RealClock;
            else if (Time.RealClock > lastResponse + Timeout) Log.Error($"No response for {Timeout} seconds: {Views.Status}");
            if (Time.RealClock > lastReport + ReportInterval) PrintStatus(lastReport = Time.RealClock);

            if (visit == null && CanVisit && Time.RealClock > nextVisit) (visit, nextVisit) = (VisitScreen(), Time.RealClock + random.Next(2, 150));
            if (visit?.MoveNext() == false) visit = null;
            if (visit == null)
            {
                bool isSteered = usesAutoPlayer && Flow?.CurrentView is GameSceneView;
                if (isSteered) AutoPlayer.AddTo((GameSceneView)Flow!.CurrentView!);
                if (random.Next(isSteered ? 60 : 6) == 0) Act();
            }
            yield return true;
            if (!hasFailed && !Session.IsTerminating) Frame.RequestClose(false);     // cancels an exit caused by random input
        }
        Log.Written -= OnLog;
        PrintStatus(Time.RealClock);
        if (!hasFailed) yield break;
        Console.WriteLine("Last input:\n  " + string.Join("\n  ", history));
        Host.Quit();
    }

    void OnLog(string level, string text) => hasFailed |= level == "error";

    // Identical runs end with the same random state.
    static void PrintStatus(double now) => Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
        $"monkey: {now:0} s, {Views.Status}, {GC.GetTotalMemory(true) / 1048576.0:0.0} MB managed, {Environment.WorkingSet >> 20} MB in total, "
        + $"random state {(uint)Rng.State:x8}"));

    // Stops recording soon after the game stops responding: what led there is worth more than what follows.
    void AddToHistory(string entry)
    {
        if (Time.RealClock > lastResponse + HistoryGracePeriod) return;
        history.Enqueue(string.Create(CultureInfo.InvariantCulture, $"{Time.RealClock:0.00} {View}: {entry}"));
        if (history.Count > HistoryLength) history.Dequeue();
    }

    // Visits a random screen now and then: random input alone rarely gets far.
    IEnumerator<bool> VisitScreen()
    {
        string destination = goals[random.Next(goals.Length)], horse = eCharacterId.ALL[random.Next(eCharacterId.ALL.Count)].Value;
        AddToHistory($"go to {destination}, {horse}");
        Release();
        return destination switch
        {
            "STABLE" => Views.OpenStable(horse),
            "GAME_SCENE" when random.Next(2) == 0 => Views.Mount(horse, null, []),
            _ => Views.Go(destination),
        };
    }

    void Act()
    {
        int finger = random.Next(3), action = random.Next(41);
        Vector2 position = new(random.Next(Host.Width), random.Next(Host.Height));
        switch (action)
        {
            case < 14: if (PickButton() is { } button) Press(button); break;
            case < 18: Press(position); break;
            case < 21: Send(InputKind.FingerDown, finger, position); break;
            case < 25: Send(InputKind.FingerMove, finger, position); break;
            case < 29: Send(InputKind.FingerUp, finger, position); break;
            case < 31: Send(InputKind.KeyDown, (int)keys[random.Next(random.Next(2) == 0 ? 2 : keys.Length)]); break;   // mostly Escape and Return
            case < 34: Release(); break;
            case 34: Send(InputKind.ButtonDown, finger, position); break;
            case 35: Send(InputKind.MouseMove, 0, position); break;
            case 36: Send(InputKind.Wheel, 0, new(0, random.Next(-3, 4))); break;
            case 37 when random.Next(4) == 0:
                AddToHistory("focus lost and regained");
                Input.ReleaseAll();
                Frame.SetFocus(false);
                Frame.SetFocus(true);
                break;
            case 38 when random.Next(8) == 0:
                AddToHistory("suspended and resumed");
                Frame.SetSuspended(true);
                Frame.SetSuspended(false);
                break;
            case 39 when random.Next(20) == 0:
                var (width, height) = sizes[random.Next(sizes.Length)];
                AddToHistory($"window {width} x {height}");
                Window.Resize(width, height);
                break;
            case 40:
                string link = links[random.Next(links.Length)];
                AddToHistory(link);
                DeepLinkManager.Handle(link);
                break;
        }
    }

    Vector2? PickButton()
    {
        if (CameraManager.Current?.GUICamera is not { } camera) return null;
        Node[] buttons = [.. Node.FindEverywhere<UIButton>().Select(it => it.Node), .. Node.FindEverywhere<VUIButton>().Select(it => it.Node)];
        if (buttons.Length == 0) return null;
        var button = buttons[random.Next(buttons.Length)];
        AddToHistory($"button {button.Name} of {button.Parent?.Name}");
        var position = camera.WorldToScreen(button.Position);
        return new(position.X, position.Y);
    }

    void Press(Vector2 position)
    {
        Send(InputKind.FingerDown, 0, position);
        Send(InputKind.FingerUp, 0, position);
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

    void Send(InputKind kind, int code, Vector2 position = default)
    {
        AddToHistory(kind is InputKind.KeyDown ? $"{kind} {(Keys)code}"
            : string.Create(CultureInfo.InvariantCulture, $"{kind} {code} at {position.X:0} {position.Y:0}"));
        InputQueue.Add(kind, code, position);
    }
}
