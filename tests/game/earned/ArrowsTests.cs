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
        var walker = Node.FindEverywhere<FocusNavigator>().Single(it => it.Node.ActiveInTree);
        var missed = Node.FindEverywhere<UIButton>().Where(it => it.IsLive && it.IsActive && it.IsEnabled && it.Node.FindUp<View>() == PlaySession.Top && it.Node.Find<Renderer>() != null).ToHashSet();
        Assert.NotEmpty(missed);
        var random = new Random(1);
        for (int i = 0; i < 400 && missed.Count > 0; i++)
        {
            session.Game.Press(arrows[random.Next(4)]);
            if (walker.Focused is UIButton it) missed.Remove(it);
        }
        Assert.Empty(missed.Select(it => it.Node.Name));
    }
}
