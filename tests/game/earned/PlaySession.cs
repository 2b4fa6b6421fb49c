using System.Numerics;
using System.Threading;
using Engine;
using Vorel.Advertising;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Settings.Configurations;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Tests.Game.Earned;

/// One game and its restarts, operated only in ways that are open to a child.
sealed class PlaySession : IDisposable
{
    static Vector2 Center => WholeGame.At(-171, 0);

    readonly List<string> errors = [];
    string folder = Directory.CreateTempSubdirectory("velmora").FullName;
    int reportedErrors;
    float pauseAfterAction = 5;

    public Headless Game { get; private set; } = null!;
    public static FlowManager Flow => FlowManager.Instance;
    public static View? Top => FlowManager.Current?.CurrentView;

    public PlaySession()
    {
        SeenRecorder.Reset();
        Open();
    }

    void Open()
    {
        Game = WholeGame.Start(options => (options.Seed, options.SaveFolder, options.FixedStep) = (3, folder, 1 / 30.0));
        reportedErrors = 0;
        new Node("Witness").Add<SeenRecorder>().Node.Persist();
        UserPreferences.AdvertisementsEnabled = false;
        Game.Until(() => FlowManager.Current?.CurrentView != null && !Vorel.Saving.SaveManager.IsInstanceNull, 60);
    }

    public static void EnableAds() => UserPreferences.AdvertisementsEnabled = AdvertisementHelper.AreAdvertisementsEnabled = true;

    public void Wait(float seconds)
    {
        for (float t = 0; t < seconds; t += Time.RealDelta) Game.Frame();
    }

    public T Until<T>(float delay = 0) where T : View
    {
        Game.Until(() => Top is T && !Flow.IsBusy, 60);
        var view = (T)Top!;
        Wait(delay);
        return view;
    }

    public void Go(string action, string viewKey, FlowParameters? parameters = null)
    {
        Game.Until(() => Top?.Key == viewKey || Flow.TriggerAction(action, parameters), 60);
        Game.Until(() => Top?.Key == viewKey && !Flow.IsBusy, 60);
    }

    /// Closes the window, or kills the program as if the battery had died, and then starts the game again.
    public void Restart(bool isKilled)
    {
        if (!isKilled)
        {
            Host.Quit();
            Game.Frame(2);
        }
        else
        {
            Thread.Sleep(1500);                                                // the game runs faster than real time here, but the disk does not
            while (ThreadPool.PendingWorkItemCount > 0 || Directory.GetFiles(folder, "*.new", SearchOption.AllDirectories).Length > 0) Thread.Sleep(5);
            string oldFolder = folder;
            folder += "k";
            foreach (string file in Directory.GetFiles(oldFolder, "*", SearchOption.AllDirectories).Where(it => !it.EndsWith("/running") && !it.EndsWith(".new")))
            {
                string target = file.Replace(oldFolder, folder);
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.Copy(file, target, true);
            }
        }
        End();
        Open();
    }

    void End()
    {
        errors.AddRange(Game.Errors.Skip(reportedErrors).Select(it => string.Join(" / ", it.Split('\n').Take(3))));
        Game.Dispose();
    }

    public IReadOnlyList<string> Errors
    {
        get
        {
            var now = Game.Errors;
            errors.AddRange(now.Skip(reportedErrors).Select(it => string.Join(" / ", it.Split('\n').Take(3))));
            reportedErrors = now.Count;
            return errors;
        }
    }

    public void Dispose()
    {
        End();
        foreach (string it in (string[])[folder, folder.TrimEnd('k')]) if (Directory.Exists(it)) Directory.Delete(it, true);
    }

    public static List<(string Name, Vector2 At)> Buttons()
    {
        List<(string Name, Vector2)> all = [];
        if (Top is not { } view) return all;
        foreach (var it in Node.FindEverywhere<UIButton>())
        {
            if (!it.IsLive || !it.IsActive || !it.IsEnabled || !it.Node.ActiveInTree || it.Node.Get<Collider>() is null) continue;
            if (it.Node.FindUp<View>() is { } owner && owner != view) continue;
            var at = StableFixture.ToScreen(it.Node.Position);
            if (!CameraManager.Instance.GUICamera!.PixelViewport.Contains(at) || all.Count(other => other.Name == it.Node.Name) > 1) continue;
            all.Add((it.Node.Name, at));
        }
        return all;
    }

    /// All actions. A name with a star stands for one action per button on the screen, or per pair of buttons.
    public static readonly string[] Actions =
        ["home", "nothing", "escape", "escape escape", "skip", "space", "arrows", "taps", "swipe", "focus", "away", "parents", "language", "shelf", "price", "petal", "close", "kill", "tap *", "two *", "rest *"];

    /// Returns false if there is no such button. "parents + escape" does one after the other, "tap 1 & escape" both at once.
    /// "see Medal:LILY & close" acts in the first frame of that sight, "after Growth & close" right after its last one;
    /// "wait 6" is six quarters of a second.
    public bool Do(string action)
    {
        if (action.IndexOfAny(['+', '&']) is > 0 and var separator)
        {
            pauseAfterAction = action[separator] == '&' ? 0.2f : 5;
            bool isPossible = Do(action[..separator].Trim());
            pauseAfterAction = 5;
            if (isPossible) Do(action[(separator + 1)..].Trim());
            return isPossible;
        }
        if (action.Split(' ') is ["see", var sight]) return WaitFor(() => Moments.IsVisible(sight, Top!));
        if (action.Split(' ') is ["after", var moment]) return WaitFor(() => !SeenRecorder.StillPending.Contains(moment));
        if (action.Split(' ') is ["wait", var quarters]) return WaitFor(() => false, int.Parse(quarters) / 4f) | true;
        if (action.Split(' ') is [var gesture, var number] && int.TryParse(number, out int index)) return Touch(gesture, index);
        switch (action)
        {
            case "home": break;                                            // GoHome follows anyway
            case "nothing": Wait(60); break;
            case "escape": Game.Press(Keys.Escape); break;
            case "skip":
                if (!PayoffController.IsInPayoff || !WaitFor(() => Buttons().Exists(it => it.Name == "SkipSign"), 15)) return false;
                var sign = Buttons().Find(it => it.Name == "SkipSign").At;
                Game.Tap(sign.X, sign.Y);
                break;
            case "escape escape": Game.Press(Keys.Escape); Wait(0.1f); Game.Press(Keys.Escape); break;
            case "space": for (int i = 0; i < 3; i++) { Game.Press(Keys.Space); Wait(0.3f); } break;
            case "arrows": foreach (var key in (Keys[])[Keys.Right, Keys.Up, Keys.Space, Keys.Left, Keys.Return]) { Game.Press(key); Wait(0.2f); } break;
            case "taps": for (int i = 0; i < 12; i++) { var at = Center + WholeGame.ToPixels(0, 20 * i - 120); Game.Tap(at.X, at.Y); Wait(0.15f); } break;
            case "swipe": Game.Drag(Center, Center + WholeGame.ToPixels(-300, 0), 0.2f); break;
            case "focus": for (int i = 0; i < 2; i++) { Headless.Focus(false); Game.Frame(20); Headless.Focus(true); Wait(0.4f); } break;
            case "away": Headless.Focus(true); Headless.Focus(false); Headless.Suspend(true); Game.Frame(20); Headless.Focus(true); Headless.Suspend(false); Wait(0.4f); break;
            case "parents" or "language":
                if (Buttons().FirstOrDefault(it => it.Name == "SettingsButton") is not { Name: not null } settingsButton) return false;
                Game.Tap(settingsButton.At.X, settingsButton.At.Y);
                Wait(3);
                if (Top?.Key != "AGE_GATE") return false;
                if (action == "language" && Vorel.Core.CoreServices.Get<Vorel.Localization.Services.ILocalizationService>() is { } localization)
                    localization.Locale = localization.SupportedLocales.First(it => it != localization.Locale);
                Game.Press(Keys.Escape);
                break;
            case "price" or "buy":
                if (Top is not StableView { m_StableScrollItemController: { ScrollData: { } items } tray }
                    || items.ComponentList.OfType<StableBaseTrayItem>().FirstOrDefault(it => !it.Purchased && tray.IsItemVisible(it))?.ToBeDisplayed is not { } unpurchased) return false;
                var itemPosition = StableFixture.ToScreen(unpurchased.Position);
                Game.Tap(itemPosition.X, itemPosition.Y);
                Wait(3);
                if (Top is not ItemPurchasePopupView purchasePage) return false;
                if (action == "buy") purchasePage.m_ItemPurchaseButton.OnButtonFire();
                else Game.Press(Keys.Escape);
                break;
            case "petal":
                if (Top is not StableView { m_StableScrollItemController: { } itemController }) return false;
                var petals = Node.FindEverywhere<ActivityScrollableObject>().ToList();
                var currentActivity = itemController.CurrentActivity;
                foreach (var petal in (ActivityScrollableObject[])[petals.First(it => it.ActivityName != currentActivity), petals.First(it => it.ActivityName == currentActivity || it.ActivityName != petals[0].ActivityName)])
                {
                    var at = StableFixture.ToScreen(petal.Node.Position);
                    Game.Tap(at.X, at.Y);
                    Wait(2);
                }
                break;
            case "shelf":
                if (Vorel.VorelNetwork.Hub.Button.VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() != true) return false;
                var hubButton = CameraManager.Instance.GUICamera!.WorldToScreen(Node.FindEverywhere<Vorel.VorelNetwork.Hub.Button.VorelNetworkHubButton>().Single().m_Button!.Node.Position);
                Game.Tap(hubButton.X, hubButton.Y);
                Wait(3);
                if (!Vorel.VorelNetwork.Hub.Services.VorelNetworkHubAdService.MoreVorelHubIsShowing()) return false;
                Game.Press(Keys.Escape);
                break;
            case "close": Restart(isKilled: false); return true;
            case "kill": Wait(2); Restart(isKilled: true); return true;
            default: throw new ArgumentException(action);
        }
        if (action is not ("home" or "nothing")) Wait(pauseAfterAction);
        return true;
    }

    bool WaitFor(Func<bool> condition, float timeout = 90)
    {
        for (float t = 0; t < timeout && !condition(); t += Time.RealDelta) Game.Frame();
        return condition();
    }

    bool Touch(string gesture, int index)
    {
        var buttons = Buttons();
        if (gesture == "tap")
        {
            if (index >= buttons.Count) return false;
            Game.Tap(buttons[index].At.X, buttons[index].At.Y);
            Wait(pauseAfterAction);
            return true;
        }
        // one after the other, in both orders
        var pairs = buttons.SelectMany(_ => buttons, (a, b) => (a, b)).Where(it => it.a != it.b).ToList();
        if (index >= pairs.Count) return false;
        var (first, second) = pairs[index];
        Headless.Finger(0, true, first.At);
        Game.Frame(gesture == "rest" ? 3 : 1);
        Headless.Finger(1, true, second.At);
        Game.Frame(2);
        Headless.Finger(1, false, second.At);
        if (gesture == "rest") Wait(0.7f);
        Headless.Finger(0, false, first.At);
        Game.Frame();
        Wait(5);
        return true;
    }

    /// Uses only buttons, until the carousel is open, everything responds, and everything earned has been shown. Returns an error if that fails.
    public string? GoHome()
    {
        string visitedViews = "";
        float lastPress = 0, timeInView = 0;
        for (float t = 0; t < 300; t += Time.RealDelta)
        {
            Game.Frame();
            timeInView += Time.RealDelta;
            if (!visitedViews.EndsWith(" " + Top?.Key)) (visitedViews, timeInView) = (visitedViews + " " + Top?.Key, 0);
            bool isHome = Top?.Key == "MAIN_MENU" && !PayoffController.IsInPayoff;
            if (isHome && timeInView > 2.5f && !Flow.IsBusy && FindProblem() is null && SeenRecorder.StillPending.Length == 0) return null;
            if (isHome && timeInView > 30) return FindProblem() ?? "never comes: " + SeenRecorder.StillPending;
            bool isCovered = TouchManager.Instance.IsFullyBlocked;          // by the cross-promotion shelf or a video
            if (t - lastPress < 1.5f || Flow.IsBusy || Top?.Key == "MAIN_MENU" && !isCovered) continue;
            lastPress = t;
            if (isCovered) Game.Press(Keys.Escape);
            else if (Top is GameSceneView { CurrentRide.IsFTUX: true } firstRide && !firstRide.PlayerContext.IsEndOfRunState)
            {
                if (timeInView > 100) firstRide.PlayerContext.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);  // by then, its lessons are over
            }
            else if (Buttons().FirstOrDefault(it => it.Name.Contains("Home") || it.Name.Contains("Menu") || timeInView > 5 || Top?.Key == "LANDING_PAGE") is { Name: not null } home)
                Game.Tap(home.At.X, home.At.Y);
            else Game.Press(Keys.Escape);
        }
        return "no way home:" + visitedViews;
    }

    static string? FindProblem()
    {
        var sound = AudioManager.Instance;
        return Time.Scale != 1 ? $"time runs at {Time.Scale}" : PauseManager.Instance.IsPaused ? "the game is paused"
            : !TouchManager.Instance.IsHandlingTouches || TouchManager.Instance.IsFullyBlocked ? "touches are blocked"
            : sound.IsPausedLoopingSFX || sound.IsPausedSFX ? "sounds are held" : sound.MusicPaused || !sound.IsPlayingMusic ? "there is no music" : null;
    }
}
