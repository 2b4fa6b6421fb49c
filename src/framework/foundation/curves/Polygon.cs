// A flat outline in space, with a mesh, a collider, and hit tests for points.

namespace Vorel.Mathematics;

public partial class Polygon : Component
{
    [Stored] public List<Vector3> Vertices = [new(1, 0, 0), new(-0.5f, 0.8660254f, 0), new(-0.5f, -0.8660254f, 0)];
    [Stored] public int VerticesCount = 3;
    [Stored] public PlaneType ProjectedPlane = PlaneType.Xy;
    [Stored] public bool StretchUV, InvertU, InvertV;
    [Stored] public bool UseColliderDepth;
    [Stored] public float ColliderDepth = 1;
    [Stored] public bool Visible, DisplayTriangulation, HideHandles, DragAround;
    [Stored] public Color Color = new(1, 1, 1);
    [Stored] public bool _render;
    int[]? _triangulationIndices;
    Vector2[]? _projectedVertices;

    public bool IsValid => _triangulationIndices is not null;

    public bool Render
    {
        get => _render;
        set
        {
            bool turnsOn = value && !_render;
            _render = value;
            if (turnsOn) Refresh();
            if (Node.Get<Renderer>() is { } renderer) renderer.Enabled = value;
        }
    }

    public float Length
    {
        get
        {
            float sum = 0;
            for (int i = 1; i < Vertices.Count; i++) sum += Vector3.Distance(ToWorldSpaceVertice(i - 1), ToWorldSpaceVertice(i));
            return sum;
        }
    }

    protected override void OnCreated() => Refresh();

    public void Refresh()
    {
        Triangulate();
        CreateMesh();
    }

    public void Triangulate()
    {
        ProjectVertices();
        _triangulationIndices = Triangulate(Vertices.ConvertAll(static it => new Vector2(it.X, it.Y)));
    }

    public void ProjectVertices()
    {
        _projectedVertices = new Vector2[VerticesCount];
        for (int i = 0; i < VerticesCount; i++) _projectedVertices[i] = ToVector2(ToWorldSpaceVertice(i));
    }

    public Vector2 ToVector2(Vector3 vertex) => Plane.ToVector2(vertex, ProjectedPlane);
    public Vector2 GetRandomPoint() => GetRandomPoint(_projectedVertices, _triangulationIndices);

    public bool IsInside(Vector3 position)
    {
        int[] indices = _triangulationIndices ?? throw new InvalidOperationException("The polygon has not been triangulated.");
        var point = ToVector2(position);
        for (int i = 0; i < indices.Length; i += 3)
        {
            // Stored clockwise, but tested counter-clockwise.
            if (Triangle.IsInside(VertexAt(indices[i + 2]), VertexAt(indices[i + 1]), VertexAt(indices[i]), point)) return true;
        }
        return false;
    }

    Vector2 VertexAt(int index) => ToVector2(ToWorldSpaceVertice(index));

    public void SetVertice(int index, Vector2 point)
    {
        if (index >= 0 && index < Vertices.Count) Vertices[index] = new Vector3(point, 0);
    }

    public void SetVertice(int index, Vector3 point) => SetVertice(index, new Vector2(point.X, point.Y));

    public List<Vector3> GetWorldSpaceVertices() => Vertices.ConvertAll(Node.ToWorld);
    public Vector3 ToWorldSpaceVertice(int index) => Node.ToWorld(Vertices[index]);
    public Vector3 ToWorldSpaceVertice(Vector3 point) => Node.ToWorld(point);
    public Vector3 ToLocalSpaceVertice(Vector3 point) => Node.ToLocal(point);
    public string GetMeshColliderName() => Id.ToString(CultureInfo.InvariantCulture) + " (Collider)";
}
