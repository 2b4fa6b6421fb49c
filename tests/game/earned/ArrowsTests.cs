using Engine;
using Vorel.Flow;
using Vorel.UI.Components;

namespace Velmora.Tests.Game.Earned;

public class ArrowsTests
{
    /// The arrow keys must reach everything that a finger can press.
    [Theory, InlineData("menu"), InlineData("tree"), InlineData("horse for sale"), InlineData("stable"), InlineData("armour for sale"), InlineData("paused"), InlineData("lost")]
    public void Arrows_lead_to_every_button(string moment)
    {
        Keys[] arrows = [Keys.Up, Keys.Right, Keys.Down, Keys.Left];
        using var session = new PlaySession();
        Moments.All[moment].Reach(session);
        session.Wait(1);
        var navigator = Node.FindEverywhere<FocusNavigator>().Single(it => it.Node.ActiveInTree);
        var unreached = Node.FindEverywhere<UIButton>().Where(it => it.IsLive && it.IsActive && it.IsEnabled && it.Node.FindUp<View>() == PlaySession.Top && it.Node.Find<Renderer>() != null).ToHashSet();
        Assert.NotEmpty(unreached);
        var random = new Random(1);
        for (int i = 0; i < 400 && unreached.Count > 0; i++)
        {
            session.Game.Press(arrows[random.Next(4)]);
            if (navigator.Focused is UIButton it) unreached.Remove(it);
        }
        Assert.Empty(unreached.Select(it => it.Node.Name));
    }
}
