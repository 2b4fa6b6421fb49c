using System.Numerics;
using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.Sprites;

namespace Velmora.Tests.Pictures;

public sealed class LoadingScreensTests
{
    [Fact]
    public void Trees_close_over_the_whole_screen_and_leave_nothing_behind()
    {
        using var game = Headless.Start(options => options.Stage = StageModule.Of(typeof(Ui).Assembly));
        CameraManager.Init();
        var screen = EngineObject.Copy(Resources.Load<VelMoraLoadingScreen>(LoadingScreens.Screen)!);
        int shown = 0, hidden = 0;
        for (int round = 1; round <= 2; round++)
        {
            screen.Show(() => shown++, new() { ["LOADING_SCREEN_TYPE"] = "TREES" });
            game.Until(() => shown == round, 3);
            var crowns = screen.Node.FindAll<VorelSprite>().Where(it => it.Node.Name.StartsWith("Crown", StringComparison.Ordinal)).ToArray();
            Assert.All(crowns, crown => Assert.Equal(1, crown.Alpha));
            for (float x = -880; x <= 880; x += 80)                 // as wide as windows can be
                for (float y = -300; y <= 384; y += 40)
                    Assert.Contains(crowns, crown => new Vector2((crown.Node.Position.X - x) / 205, (crown.Node.Position.Y - y) / 160).Length() < 1);
            screen.Hide(() => hidden++);
            game.Until(() => hidden == round, 3);
            game.Frame();
            Assert.DoesNotContain(screen.Node.FindAll<VorelSprite>(includeInactive: true), it => it.Node.Name.StartsWith("Crown", StringComparison.Ordinal));
        }
    }
}
