namespace Velmora.Stage;

/// <summary>Moves to a spot where the horse is still dirty, so that the hint never points at a clean one.</summary>
sealed class DirtMarker : Component
{
    static readonly (eBodyPartId part, Vector3 position)[] positions =
    [
        (eBodyPartId.BODY, V(-120, 6, -90)),            // on the flank, where no hair covers it
        (eBodyPartId.LEGS, V(-150, -100, -90)),
        (eBodyPartId.HEAD, V(236, -8, -90)),            // below the nose, which stays visible
    ];

    [Stored] public BrushGameController Brush = null!;

    public static Node Make(Node root, BrushGameController brush)
    {
        var node = new Node("Stroke", root) { LocalPosition = positions[0].position };
        node.Add<DirtMarker>().Brush = brush;
        return node;
    }

    protected override void OnFrame()
    {
        foreach (var (part, position) in positions)
        {
            if (Brush.IsClean(part)) continue;
            Node.LocalPosition = position;
            return;
        }
    }
}
