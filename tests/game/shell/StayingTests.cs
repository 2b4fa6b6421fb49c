using Engine;
using Vorel.Flow;

namespace Velmora.Tests.Game;

/// Who plays for an hour opens each screen a hundred times.
public class StayingTests
{
    const int Noise = 30_000;                                                               // bytes; the smallest screen has more

    [Fact]
    public void A_screen_that_was_left_leaves_nothing_behind()
    {
        using var visit = HubVisit.AtTheDoors();
        var horse = new FlowParameters { ["RideDefinition"] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) };
        long Round()
        {
            foreach (string hall in (string[])["TREETOP", "TROPHY_MENU", "STABLE", "SETTINGS"])
            {
                visit.Go("GO_TO_" + hall, hall, hall == "STABLE" ? horse : null);
                visit.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            }
            foreach (string question in (string[])["AGE_GATE", "BIRTH_YEAR_GATE"])
            {
                visit.Go("GO_TO_" + question, question);
                visit.Go("CLOSE", "MAIN_MENU");
            }
            return GC.GetTotalMemory(true);
        }
        // what stays is there after each round; the first ones also fill the stores of the runtime's threads
        var rounds = new List<long> { Round(), Round() };
        while (rounds[^1] - rounds[^2] >= Noise && rounds.Count < 12) rounds.Add(Round());
        Assert.True(rounds[^1] - rounds[^2] < Noise, string.Join(' ', rounds));
    }
}
