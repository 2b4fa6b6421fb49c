using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Highlights the home button after a few idle seconds, unless trophy rewards are still waiting.</summary>
sealed class HomeButtonHint : Component
{
    const float Delay = 6;

    [Stored] public Node Halo = null!;
    [Stored] public TrophyMenuView? Trophies;
    float idleTime;

    public static HomeButtonHint Make(UIButton home)
    {
        var it = home.Node.Add<HomeButtonHint>();
        it.Halo = PayoffUi.Halo(home.Node);
        it.Halo.Active = false;
        return it;
    }

    protected override void OnFrame()
    {
        if (Trophies is { HasRewards: true }) idleTime = 0;
        else if (Input.IsIdle) idleTime += Time.Delta;              // never reset by a touch: small hands do not rest for long
        Halo.Active = idleTime > Delay;
    }
}
