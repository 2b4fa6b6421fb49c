using Engine;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game.World;

public class BiomeTests
{
    [Theory]
    [InlineData(2, -1, new[] { 2, 3, 4, 5, 6 })]         // from the second visit on, always
    [InlineData(2, 0, new[] { 2 })]                      // once
    [InlineData(1, 2, new[] { 1, 3, 5 })]                // every other time
    public void Monuments_come_with_certain_visits(int first, int every, int[] visits)
    {
        var frequency = new MonumentFrequency { FirstEncounter = first, EncounterFreq = every };
        Assert.Equal(visits, Enumerable.Range(1, 6).Where(visit => Biome.IsDue(frequency, visit)));
    }

    [Fact]
    public void No_monument_returns_while_there_are_others()
    {
        using var game = Headless.Start();
        FrameUpdateVariables.UpdatePathPoints([default], 0);
        var side = new Biome.SideMonumentController();
        for (int i = 0; i < 4; i++) side.m_Monuments.Add(new Node("Monument" + i) { Active = false });
        side.Initialize(new Node("Anchor"));
        var all = side.m_Monuments.ToArray();
        var shown = new List<Node>();
        for (int i = 0; i < 40; i++)
        {
            foreach (var monument in all) monument.Active = false;
            side.SpawnMonument();
            shown.Add(Assert.Single(all, monument => monument.Active));
        }
        for (int i = 2; i < shown.Count; i++) Assert.NotSame(shown[i], shown[i - 1]);
        Assert.Equal(4, shown.Distinct().Count());
        for (int i = 0; i < 400; i++)
        {
            game.Frame();
            side.Update();
        }
        Assert.Empty(side.Growing);
        Assert.All(shown, monument => Assert.Equal(1, monument.LocalScale.X));
    }

    [Fact]
    public void The_next_biome_is_built_behind_the_white_screen()
    {
        using var game = Headless.Start();
        var transition = new Node("Way").Add<BiomeTransitionner>();
        var weather = new Node("Weather") { Active = false }.Add<WeatherController>();
        var calls = new List<string>();
        transition.EndCurrentBiome = () => calls.Add($"end {Time.Now:0.0}");
        transition.StartNextBiome = () => calls.Add("start");
        transition.Initialize(weather);
        weather.IsPaused = true;
        float began = Time.Now;
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
        GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);                         // two lanes of the same portal
        game.Seconds(1);
        Assert.Empty(calls);
        game.Until(() => calls.Count > 1);
        Assert.Equal([$"end {began + 1.2:0.0}", "start"], calls);
        Assert.True(weather.IsPaused);
        game.Seconds(1.4f);
        Assert.False(weather.IsPaused);
        Assert.Equal(2, calls.Count);
    }
}
