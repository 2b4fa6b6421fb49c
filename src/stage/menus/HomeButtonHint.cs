using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Highlights the home button after a few idle seconds, unless trophy rewards are still waiting.</summary>
sealed class HomeButtonHint : Component
{
    const float Delay = 6;

    [Stored] public Node m_Halo = null!;
    [Stored] public TrophyMenuView? m_Trophies;
    float idleTime;

    public static HomeButtonHint Make(UIButton home)
    {
        var it = home.Node.Add<HomeButtonHint>();
        it.m_Halo = PayoffUi.Halo(home.Node);
        it.m_Halo.Active = false;
        return it;
    }

    protected override void OnFrame()
    {
        if (m_Trophies is { HasRewards: true }) idleTime = 0;
        else if (Input.IsIdle) idleTime += Time.Delta;              // never reset by a touch: small hands do not rest for long
        m_Halo.Active = idleTime > Delay;
    }
}
