using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>Tints a flower of the HUD in the horse's color, to match the flower that opens at the great tree.</summary>
sealed class HorseFlowerTint : Component
{
    [Stored] public List<VorelSprite> Petals = [];
    [Stored] public List<float> Whiteness = [];                          // 1 is white

    public static void AddTo(Node node, IEnumerable<(VorelSprite petals, float whiteness)> flower)
    {
        var it = node.Add<HorseFlowerTint>();
        foreach (var (petals, whiteness) in flower)
        {
            it.Petals.Add(petals);
            it.Whiteness.Add(whiteness);
        }
    }

    // The ride is chosen after the scene has been built.
    protected override void OnFrame()
    {
        if (Node.FindUp<GameSceneView>() is not { PlayerContext.RideDefinition: { } ride }) return;
        Vector3 color = Herd.Get(ride.CharacterId.Value).BlossomColor;
        for (int i = 0; i < Petals.Count; i++) Petals[i].Color = ToColor(Mix(color, Vector3.One, Whiteness[i])) with { A = Petals[i].Alpha };
        Enabled = false;
    }
}
