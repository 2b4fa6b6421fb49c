using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Whoever has seen enough here is called home by its button.</summary>
sealed class WayHome : Component
{
    const float Patience = 6;

    [Stored] public Node m_Halo = null!;
    [Stored] public TrophyMenuView? m_Trophies;
    float rest;

    public static WayHome Make(UIButton home)
    {
        var it = home.Node.Add<WayHome>();
        it.m_Halo = PayoffPieces.Halo(home.Node);
        it.m_Halo.Active = false;
        return it;
    }

    protected override void OnFrame()
    {
        if (m_Trophies is { HasPresents: true }) rest = 0;
        else if (Input.IsIdle) rest += Time.Delta;                  // small hands never rest for long
        m_Halo.Active = rest > Patience;
    }
}
