namespace Velmora.Stage;

/// <summary>For what is only ever looked at from one side: triangles that no eye meets are not made.</summary>
public sealed partial class Shape
{
    /// <summary>Leaves out what turns its back to all eyes, and so to every place between them.</summary>
    public Shape SeenFrom(params Vector3[] eyes) => Keep((a, b, c) =>
    {
        var ahead = Vector3.Cross(b.Place - a.Place, c.Place - a.Place);
        if (Vector3.Dot(ahead, a.Normal + b.Normal + c.Normal) < 0) ahead = -ahead;
        return Array.Exists(eyes, eye => Vector3.Dot(ahead, eye - a.Place) > 0);
    });

    /// <summary>Leaves out what lies wholly in the ground or within another thing.</summary>
    public Shape Without(Func<Vector3, bool> isHidden) => Keep((a, b, c) => !isHidden(a.Place) || !isHidden(b.Place) || !isHidden(c.Place));

    /// <summary>With the rest go the corners that nothing else used.</summary>
    public Shape Keep(Func<Corner, Corner, Corner, bool> isSeen)
    {
        var triangles = new List<int>();
        for (int i = 0; i < Triangles.Count; i += 3)
            if (isSeen(Corners[Triangles[i]], Corners[Triangles[i + 1]], Corners[Triangles[i + 2]])) triangles.AddRange(Triangles[i..(i + 3)]);
        int[] places = new int[Corners.Count];
        var corners = new List<Corner>();
        for (int i = 0; i < triangles.Count; i++)
        {
            ref int place = ref places[triangles[i]];
            if (place == 0)
            {
                corners.Add(Corners[triangles[i]]);
                place = corners.Count;
            }
            triangles[i] = place - 1;
        }
        Corners.Clear();
        Corners.AddRange(corners);
        Triangles.Clear();
        Triangles.AddRange(triangles);
        return this;
    }
}
