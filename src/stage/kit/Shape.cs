namespace Velmora.Stage;

/// <summary>One corner of a shape. Open: how much light reaches it (1 = all). Gloss: wet sheen. Glow: shines by itself. Sway: moves in the wind.
/// Leaf: how strongly painted leaves lie over it. Uv: its place on a picture, if it has one.</summary>
public struct Corner
{
    public Vector3 Place, Normal, Ink;
    public Vector2 Uv;
    public float Open, Gloss, Glow, Sway, Leaf;
    public Hold Hold;
}

/// <summary>Triangles made from formulas. Set Gloss, Glow, Sway and Hold, add forms, take the Mesh.
/// Lofts are tubes along a curve; leaves, lathes, domes, slabs and boards do the rest. Round bodies come from Clay.</summary>
public sealed partial class Shape
{
    public readonly List<Corner> Corners = [];
    public readonly List<int> Triangles = [];

    /// <summary>The state given to new corners.</summary>
    public float Gloss = 0.1f, Glow, Sway;
    public Vector2 Uv;
    public Hold Hold = Hold.On(0);

    /// <summary>Or the bones come from the place.</summary>
    public Func<Vector3, Hold>? HoldAt;

    public int TriangleCount => Triangles.Count / 3;

    /// <summary>A negative sway means: the present one.</summary>
    public int Add(Vector3 place, Vector3 normal, Vector3 ink, float open = 1, float sway = -1)
    {
        Corners.Add(new Corner
        {
            Place = place, Normal = normal, Ink = ink, Open = open, Gloss = Gloss, Glow = Glow, Sway = sway < 0 ? Sway : sway,
            Uv = Uv, Hold = HoldAt?.Invoke(place) ?? Hold,
        });
        return Corners.Count - 1;
    }

    /// <summary>Clockwise, seen from the front.</summary>
    public void Triangle(int a, int b, int c)
    {
        Triangles.Add(a);
        Triangles.Add(b);
        Triangles.Add(c);
    }

    public void Quad(int a, int b, int c, int d)
    {
        Triangle(a, b, c);
        Triangle(a, c, d);
    }

    public Shape Join(Shape other) => Join(other, Matrix4x4.Identity);

    /// <summary>Adds a copy of another shape: moved, turned, stretched or mirrored, and tinted.</summary>
    public Shape Join(Shape other, Matrix4x4 place, Vector3? tint = null)
    {
        int first = Corners.Count;
        foreach (var corner in other.Corners)
            Corners.Add(corner with
            {
                Place = Vector3.Transform(corner.Place, place),
                Normal = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, place)),
                Ink = corner.Ink * (tint ?? Vector3.One),
            });
        bool isMirrored = place.GetDeterminant() < 0;
        for (int i = 0; i < other.Triangles.Count; i += 3)
            Triangle(first + other.Triangles[i], first + other.Triangles[i + (isMirrored ? 2 : 1)], first + other.Triangles[i + (isMirrored ? 1 : 2)]);
        return this;
    }

    public delegate void Change(ref Corner corner);

    /// <summary>Paints or bends what is there so far.</summary>
    public Shape Each(Change change, int first = 0)
    {
        foreach (ref var corner in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Corners)[first..]) change(ref corner);
        return this;
    }

    /// <summary>Painted leaves over the whole shape, for scenery.</summary>
    public Shape Leafy(float strength = 0.75f) => Each((ref Corner c) => c.Leaf = strength);

    /// <summary>Foliage is lit as one soft mass: turns all normals toward the sky.</summary>
    public Shape Skyward(float share = 0.7f) => Each((ref Corner c) => c.Normal = Vector3.Normalize(Vector3.Lerp(c.Normal, Vector3.UnitY, share)));

    /// <summary>Colours carry the ink and, as alpha, the openness. Uv 0 = place on a picture, uv 1 = (gloss, glow), uv 2 = (sway, leaf), each only where
    /// something uses it.
    /// A skin still needs the rest places of its bones.</summary>
    public Mesh ToMesh(bool isSkin = false)
    {
        FaceOutward();
        int count = Corners.Count;
        var mesh = new Mesh { Points = new Vector3[count], Normals = new Vector3[count], Colors = new Color32[count], Triangles = [.. Triangles] };
        for (int i = 0; i < count; i++)
        {
            var c = Corners[i];
            mesh.Points[i] = c.Place;
            mesh.Normals[i] = c.Normal;
            mesh.Colors[i] = Ink32(c.Ink, c.Open);
        }
        SetUv(0, c => c.Uv);
        SetUv(1, c => new(c.Gloss, c.Glow));
        SetUv(2, c => new(c.Sway, c.Leaf));
        if (isSkin) mesh.Skin = [.. Corners.Select(c => (c.Hold.Bones, c.Hold.Weights))];
        mesh.Simpler = Simpler();
        mesh.Changed(MeshPart.All);
        return mesh;

        void SetUv(int channel, Func<Corner, Vector2> pair)
        {
            var values = Corners.Select(pair).ToArray();
            if (Array.Exists(values, it => it.LengthSquared() > 0)) mesh.SetUv(channel, values);
        }
    }

    /// <summary>Every triangle faces the way its normals point, whichever way round its corners were given.</summary>
    public void FaceOutward()
    {
        for (int i = 0; i < Triangles.Count; i += 3)
        {
            Corner a = Corners[Triangles[i]], b = Corners[Triangles[i + 1]], c = Corners[Triangles[i + 2]];
            if (Vector3.Dot(Vector3.Cross(b.Place - a.Place, c.Place - a.Place), a.Normal + b.Normal + c.Normal) < 0)
                (Triangles[i + 1], Triangles[i + 2]) = (Triangles[i + 2], Triangles[i + 1]);
        }
    }
}
