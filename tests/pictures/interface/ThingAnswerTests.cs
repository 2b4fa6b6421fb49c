using Engine;
using Velmora.Stage;
using Vorel.Flow;

namespace Velmora.Tests.Pictures;

/// What stands in a stable answers a finger, and then stands there as before.
public class ThingAnswerTests
{
    [Fact]
    public void Every_thing_of_every_room_moves_at_a_touch_and_comes_to_rest()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { CurrentView: not null, IsBusy: false }, 60);
        var things = Herd.All.SelectMany(horse => Enumerable.Range(1, Decorations.Kinds).Select(kind => $"{horse.Id}_{kind:00}"))
            .ToDictionary(id => id, id => EngineObject.Copy(Resources.Load<Node>($"{Furnishing.Things}/{id}")!).Find<ThingAnswer>()!);
        game.Seconds(8);                                                                   // what was just brought shows at once what it can do
        var before = things.ToDictionary(it => it.Key, it => Look(it.Value));
        HashSet<string> moved = [];
        foreach (var it in things.Values)
        {
            it.m_Thing.IsEnabled = false;                                                  // nobody puts things about
            it.OnTapped(default);
        }
        for (double end = Time.Now + 8; Time.Now < end; game.Frame())
            foreach (var (id, it) in things)
                if (Look(it) != before[id]) moved.Add(id);
        Assert.Equal(things.Count, moved.Count);
        Assert.All(things, it => Assert.Equal(before[it.Key], Look(it.Value)));
    }

    static string Look(ThingAnswer it) =>
        FormattableString.Invariant($"{it.m_Picture._currentSprite} {it.m_Body.LocalPosition:F2} {it.m_Body.LocalScale:F2} ")
            + MathF.Abs(MathF.Sin(it.m_Body.LocalAngles.Z * MathF.PI / 360)).ToString("F2");
}
