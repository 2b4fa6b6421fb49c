namespace Velmora.Stage;

/// <summary>Constant load for benchmarks: 126,000 triangles in 202 objects. All but the terrain move.</summary>
sealed class StressTestScene : StageModule
{
    const int PropCount = 200;

    public override void Register(AssetRegistry registry) => registry.AddScene("Load", () =>
    {
        var root = new Node("Load");
        var eye = new Node("Eye", root);
        eye.Position = new(0, 4.5f, -8);
        eye.LookAt(new(0, 1, 12));
        var camera = eye.Add<Camera>();
        camera.Near = 0.1f;
        camera.Far = 400;
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = new(0.62f, 0.80f, 0.94f);
        root.Add<StressTestMover>();

        AddObject("Character", Lathe(60, 50, t => 0.55f + 0.25f * MathF.Sin(t * 9), 2.2f), new(0.55f, 0.33f, 0.18f));
        AddObject("Terrain", Grid(100, 100, (u, v) =>
        {
            float x = (u - 0.5f) * 200, z = v * 240 - 20, roadDistance = MathF.Max(0, MathF.Abs(x) - 6);
            return new(x, roadDistance * 0.08f * (1 + MathF.Sin(x * 0.15f) * MathF.Cos(z * 0.11f)), z);
        }), new(0.45f, 0.66f, 0.30f));
        Mesh prop = Lathe(25, 10, t => 1.3f * (1 - t) * (1 - 0.4f * MathF.Sin(t * 19)) + 0.02f, 4);
        var propMaterial = MakeMaterial(new(0.20f, 0.52f, 0.24f));
        for (int i = 0; i < PropCount; i++)
        {
            var it = new Node("Prop", root).Add<MeshRenderer>();
            (it.Mesh, it.SharedMaterial) = (prop, propMaterial);
        }

        void AddObject(string name, Mesh mesh, Color color)
        {
            var it = new Node(name, root).Add<MeshRenderer>();
            (it.Mesh, it.SharedMaterial) = (mesh, MakeMaterial(color));
        }
    });

    static Material MakeMaterial(Color color)
    {
        var it = new Material(Shader.Find("lit untextured")!);
        it.Tint = color;
        return it;
    }

    static Mesh Lathe(int segments, int rings, Func<float, float> radius, float height) => Grid(segments, rings, (u, v) =>
    {
        var (sin, cos) = MathF.SinCos(u * MathF.Tau);
        return new(cos * radius(v), v * height, sin * radius(v));
    });

    static Mesh Grid(int columns, int rows, Func<float, float, Vector3> positionAt)
    {
        const float step = 0.001f;
        var points = new List<Vector3>();
        var normals = new List<Vector3>();
        var triangles = new List<int>();
        for (int row = 0; row <= rows; row++)
        for (int column = 0; column <= columns; column++)
        {
            float u = (float)column / columns, v = (float)row / rows;
            Vector3 p = positionAt(u, v);
            points.Add(p);
            normals.Add(Vector3.Cross(positionAt(u, v + step) - p, positionAt(u + step, v) - p).Normalized());
            if (row == rows || column == columns) continue;
            int a = row * (columns + 1) + column, b = a + columns + 1;
            triangles.AddRange([a, b + 1, a + 1, a, b, b + 1]);
        }
        var mesh = new Mesh { Positions = [.. points], Normals = [.. normals], Indices = [.. triangles] };
        mesh.MarkDirty(MeshAttributes.All);
        mesh.BuildClusters();
        return mesh;
    }
}

/// <summary>Moves props toward the camera and back to the horizon, so that every transform changes each frame.</summary>
sealed class StressTestMover : Component
{
    Node[] movingNodes = [];

    protected override void OnCreated()
    {
        movingNodes = [.. Node.Children.Where(it => it.Name is "Character" or "Prop")];
        SceneEnvironment.HasFog = SceneEnvironment.FogIsLinear = true;
        (SceneEnvironment.FogStart, SceneEnvironment.FogEnd, SceneEnvironment.FogColor) = (40, 160, new(0.62f, 0.80f, 0.94f));
    }

    protected override void OnFrame()
    {
        int frame = Time.Frame;
        movingNodes[0].LocalRotation = Maths.FromEuler(0, frame * 1.1f, 0);
        movingNodes[0].LocalPosition = new(0, 0.2f * MathF.Abs(MathF.Sin(frame * 0.1f)), 0);
        for (int i = 1; i < movingNodes.Length; i++)
        {
            int n = i - 1;
            float along = (n * 0.9f + frame * 0.25f) % 180, side = (n & 1) == 0 ? 1 : -1;
            movingNodes[i].LocalRotation = Maths.FromEuler(0, (n + frame * 0.01f) * 57.3f, 0);
            movingNodes[i].LocalPosition = new(side * (5 + n * 7 % 23), 0, 176 - along);
        }
    }
}
