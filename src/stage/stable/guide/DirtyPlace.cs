namespace Velmora.Stage;

/// <summary>Lies where the horse is still dirty, so that nobody is shown to brush what shines already.</summary>
sealed class DirtyPlace : Component
{
    static readonly (eBodyPartId part, Vector3 place)[] places =
    [
        (eBodyPartId.BODY, V(-120, 6, -90)),            // on the flank, where hair hides nothing
        (eBodyPartId.LEGS, V(-150, -100, -90)),
        (eBodyPartId.HEAD, V(236, -8, -90)),            // below the nose, which is to be seen
    ];

    [Stored] public BrushGameController m_Brush = null!;

    public static Node Make(Node root, BrushGameController brush)
    {
        var node = new Node("Stroke", root) { LocalPosition = places[0].place };
        node.Add<DirtyPlace>().m_Brush = brush;
        return node;
    }

    protected override void OnFrame()
    {
        foreach (var (part, place) in places)
        {
            if (m_Brush.IsClean(part)) continue;
            Node.LocalPosition = place;
            return;
        }
    }
}
