using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Tests.Pictures;

/// The whole game, operated by a child who presses everything, most of it too early.
public class HastyChildTests
{
    const double Timeout = 20;                                                            // seconds without a responsive screen

    static readonly Keys[] keys = [Keys.Escape, Keys.Space, Keys.Return, Keys.Left, Keys.Right, Keys.Up, Keys.Down];

    [Fact]
    public void Pressing_everything_at_once_never_gets_the_game_stuck()
    {
        using var game = WholeGame.Start(o => (o.Width, o.Height) = (1280, 720));
        game.Until(() => FlowManager.Current?.CurrentView != null, 60);
        var random = new Random(5);
        HashSet<string?> visitedViews = [], requiredViews = ["GAME_SCENE", "MAIN_MENU", "TREETOP", "TROPHY_MENU"];
        double lastResponsive = Time.RealClock;
        for (int i = 0; i < 1200 || i < 5000 && !requiredViews.IsSubsetOf(visitedViews); i++)  // chance may take a long way round
        {
            if (!FlowManager.Instance.IsBusy && TouchManager.Instance.IsHandlingTouches) lastResponsive = Time.RealClock;
            Assert.True(Time.RealClock - lastResponsive < Timeout, $"No response in {FlowManager.Instance.CurrentView?.Key} after {i} presses");
            visitedViews.Add(FlowManager.Instance.CurrentView?.Key);
            Press(game, random);
        }
        Assert.Superset(requiredViews, visitedViews);
        Host.Quit();
        game.Frame();
    }

    static void Press(Headless game, Random random)
    {
        switch (random.Next(12))
        {
            case < 7:
                var buttons = Node.FindEverywhere<UIButton>();
                if (buttons.Length == 0 || CameraManager.Instance.GUICamera is not { } camera) break;
                var position = camera.WorldToScreen(buttons[random.Next(buttons.Length)].Node.Position);
                game.Tap(position.X, position.Y);
                break;
            case 7: game.Tap(random.Next(1280), random.Next(720)); break;
            case 8: game.Drag(new(random.Next(1280), random.Next(720)), new(random.Next(1280), random.Next(720)), 0.1f); break;
            case 9: game.Press(keys[random.Next(keys.Length)]); break;
            default: game.Frame(random.Next(90)); break;
        }
    }
}
