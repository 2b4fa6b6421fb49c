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
        rest = Input.IsIdle && m_Trophies is not { HasPresents: true } ? rest + Time.Delta : 0;
        m_Halo.Active = rest > Patience;
    }
}
