using Vorel.Flow;

namespace Velmora.Tests.Game;

/// Players who stay for an hour open each screen a hundred times.
public class LeakTests
{
    const int Noise = 30_000;                                                               // bytes; even the smallest screen uses more

    [Fact]
    public void Closed_screens_do_not_leak_memory()
    {
        using var fixture = MenuFixture.AtCarousel();
        var horse = new FlowParameters { ["RideDefinition"] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) };
        long Round()
        {
            foreach (string screen in (string[])["TREETOP", "TROPHY_MENU", "STABLE", "SETTINGS"])
            {
                fixture.Go("GO_TO_" + screen, screen, screen == "STABLE" ? horse : null);
                fixture.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            }
            foreach (string dialog in (string[])["AGE_GATE", "BIRTH_YEAR_GATE"])
            {
                fixture.Go("GO_TO_" + dialog, dialog);
                fixture.Go("CLOSE", "MAIN_MENU");
            }
            return GC.GetTotalMemory(true);
        }
        // a leak grows with every round; the first rounds also fill caches of the runtime's threads
        var rounds = new List<long> { Round(), Round() };
        while (rounds[^1] - rounds[^2] >= Noise && rounds.Count < 12) rounds.Add(Round());
        Assert.True(rounds[^1] - rounds[^2] < Noise, string.Join(' ', rounds));
    }
}
