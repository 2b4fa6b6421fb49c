using Engine;
using Vorel.Flow;
using Vorel.UI.Components;

namespace Velmora.Tests.Game.Earned;

public class ArrowsTests
{
    /// Whoever wanders about with them meets all that a finger can press.
    [Theory, InlineData("menu"), InlineData("tree"), InlineData("horse for sale"), InlineData("stable"), InlineData("armour for sale"), InlineData("paused"), InlineData("lost")]
    public void Arrows_lead_to_every_button(string moment)
    {
        Keys[] arrows = [Keys.Up, Keys.Right, Keys.Down, Keys.Left];
        using var play = new Play();
        Moments.All[moment].Reach(play);
        play.Wait(1);
        var walker = Node.Everywhere<KeyFocus>().Single(it => it.Node.ActiveInTree);
        var missed = Node.Everywhere<UIButton>().Where(it => it.IsLive && it.IsActive && it.IsEnabled && it.Node.FindUp<View>() == Play.Top && it.Node.Find<Renderer>() != null).ToHashSet();
        Assert.NotEmpty(missed);
        var random = new Random(1);
        for (int i = 0; i < 400 && missed.Count > 0; i++)
        {
            play.Game.Press(arrows[random.Next(4)]);
            if (walker.Chosen is UIButton it) missed.Remove(it);
        }
        Assert.Empty(missed.Select(it => it.Node.Name));
    }
}
