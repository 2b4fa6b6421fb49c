using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

public sealed class CurtainTests
{
    [Fact]
    public void Trees_close_over_the_whole_screen_and_leave_nothing_behind()
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Ui).Assembly));
        CameraManager.Init();
        var screen = EngineObject.Copy(Resources.Load<VelMoraLoadingScreen>(Curtain.Screen)!);
        int shown = 0, hidden = 0;
        for (int time = 1; time <= 2; time++)
        {
            screen.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "TREES" });
            game.Until(() => shown == time, 3);
            var trees = screen.Node.All<VorelSprite>();
            Assert.Equal(10, trees.Length);
            Assert.All(trees, tree => Assert.Equal(1, tree.Alpha));
            float[] places = [.. trees.Select(tree => tree.Node.Position.X).Order()];
            Assert.InRange(places[0], -900, -780);
            Assert.All(places.Zip(places.Skip(1)), pair => Assert.InRange(pair.Second - pair.First, 0, 230));
            screen.Hide(() => hidden++);
            game.Until(() => hidden == time, 3);
            game.Frame();
            Assert.Empty(screen.Node.All<VorelSprite>(inactive: true));
        }
    }
}
