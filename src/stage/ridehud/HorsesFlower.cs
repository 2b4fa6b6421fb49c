using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>The flower that a ride fills has the colour of the one that opens at the great tree: that of the horse.</summary>
sealed class HorsesFlower : Component
{
    [Stored] public List<VorelSprite> m_Petals = [];
    [Stored] public List<float> m_Pale = [];                             // 1 is white

    public static void Dye(Node node, IEnumerable<(VorelSprite petals, float pale)> flower)
    {
        var it = node.Add<HorsesFlower>();
        foreach (var (petals, pale) in flower)
        {
            it.m_Petals.Add(petals);
            it.m_Pale.Add(pale);
        }
    }

    // The ride is chosen after the scene has been built.
    protected override void OnFrame()
    {
        if (Node.FindUp<GameSceneView>() is not { PlayerContext.RideDefinition: { } ride }) return;
        Vector3 ink = Herd.Get(ride.CharacterId.Value).Blossom;
        for (int i = 0; i < m_Petals.Count; i++) m_Petals[i].Color = Ink(Mix(ink, Vector3.One, m_Pale[i])) with { A = m_Petals[i].Alpha };
        Enabled = false;
    }
}
