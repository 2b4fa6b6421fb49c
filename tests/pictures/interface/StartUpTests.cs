using Engine;

namespace Velmora.Tests.Pictures;

/// The first seconds of the real program.
public sealed class StartUpTests
{
    [Fact]
    public void The_whole_game_starts_behind_its_start_up_screen()
    {
        using var game = Headless.Start(o => o.Stage = StageModule.Of(typeof(Velmora.Stage.Ui).Assembly, includeFirst: true));
        var warnings = new List<string>();
        Log.Written += (level, text) => { if (level == "warning") warnings.Add(text); };
        game.Frame(2);
        Assert.NotNull(Node.FindByName("StartUpScreen(Clone)"));
        game.Until(() => Node.FindByName("StartUpScreen(Clone)") == null);

        Assert.Empty(warnings);
        Assert.Equal((600, 0), (VelMora.Extensions.StoreExtensions.GetEmberCost("MINT"), EmberManager.Instance.CurrentEmbers));
        Assert.Equal("en", Vorel.Core.CoreServices.Get<Vorel.Localization.Services.ILocalizationService>()!.Locale!.ID);
        Assert.True(Vorel.ABTesting.ABTest.Configuration!.IsUserEligible);
        Assert.All(game.Errors, it => Assert.Contains("Benchmark", it));
    }
}
