using Engine;
using Velmora.Stage;
using Vorel.Flow;

namespace Velmora.Tests.Pictures;

/// Decorations in a stable respond to a finger, and then return to their previous state.
public class DecorationFeedbackTests
{
    [Fact]
    public void Every_decoration_moves_when_touched_and_comes_to_rest()
    {
        using var game = WholeGame.Start();
        game.Until(() => FlowManager.Current is { CurrentView: not null, IsBusy: false }, 60);
        var decorations = Herd.All.SelectMany(horse => Enumerable.Range(1, Decorations.KindCount).Select(kind => $"{horse.Id}_{kind:00}"))
            .ToDictionary(id => id, id => EngineObject.Copy(Resources.Load<Node>($"{DecorationTemplates.Folder}/{id}")!).Find<DecorationFeedback>()!);
        game.Seconds(8);                                                                   // new decorations first show what they can do
        var before = decorations.ToDictionary(it => it.Key, it => Describe(it.Value));
        HashSet<string> moved = [];
        foreach (var it in decorations.Values)
        {
            it.Decoration.IsEnabled = false;                                               // nobody is rearranging the room
            it.OnTapped(default);
        }
        for (double end = Time.Now + 8; Time.Now < end; game.Frame())
            foreach (var (id, it) in decorations)
                if (Describe(it) != before[id]) moved.Add(id);
        Assert.Equal(decorations.Count, moved.Count);
        Assert.All(decorations, it => Assert.Equal(before[it.Key], Describe(it.Value)));
    }

    static string Describe(DecorationFeedback it) =>
        FormattableString.Invariant($"{it.Sprite._currentSprite} {it.Body.LocalPosition:F2} {it.Body.LocalScale:F2} ")
            + MathF.Abs(MathF.Sin(it.Body.LocalAngles.Z * MathF.PI / 360)).ToString("F2");
}
