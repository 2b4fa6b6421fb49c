using System.Numerics;
using Engine;

namespace Velmora.Tests.Game.World;

/// Ground and path as in a ride, without rendering, for tests to ride along.
sealed class TerrainFixture : IDisposable
{
    public readonly Headless Game;
    public readonly TerrainGenerator Terrain;
    public readonly PathGenerator Path;
    public readonly TerrainSculptor Sculptor;
    public readonly List<Vector3> Rows = [];

    public TerrainFixture(float hills = 0, StageModule? stage = null, bool isValley = false)
    {
        Game = Headless.Start(options => options.Stage = stage == null ? options.Stage : [stage]);
        var ground = new Node("Terrain");
        ground.Add<MeshRenderer>().SharedMaterial = CreateMaterial();
        ground.Add<HeightMapping>().m_Texture = Hills();
        Terrain = ground.Add<TerrainGenerator>();
        Terrain.m_MeshDimensions = new(50, 100);
        Terrain.m_ForwardOffsetFromCenter = 0.12f;
        var path = new Node("Path");
        path.Add<ExtendedBezierPath>();
        Path = path.Add<PathGenerator>();
        Path.OnItemGenerationPointReached += Rows.Add;
        var bed = new Node("Bed");
        bed.Add<MeshRenderer>().SharedMaterial = CreateMaterial();
        Sculptor = isValley ? bed.Add<ExtendedTerrainSculptor>() : bed.Add<TerrainSculptor>();
        if (Sculptor is ExtendedTerrainSculptor sculptor)
        {
            sculptor.m_UseRange = true;
            sculptor.m_ForcedElevation = 20;
        }
        bed.Add<PathMeshGenerator>();

        FrameUpdateVariables.Initialize();
        FrameUpdateVariables.FirstTimeInitialize();
        FrameUpdateVariables.InitializeSpeeds(32, 32);
        Terrain.Initialize(new Topography(0, 0, hills), CreateMaterial());
        Path.Initialize(Terrain, new PathDeviation(4, 12, 22));
        Sculptor.Initialize(Terrain);
        Path.PostInitialize();
        Terrain.PostInitialize();
    }

    public static Material CreateMaterial() => new(Shader.Find("lit")!) { Name = "Plain" };

    /// A height map of gentle waves, 64 by 64.
    static Texture Hills()
    {
        var texture = new Texture(64, 64);
        for (int i = 0; i < 64 * 64; i++)
            texture.Pixels[i] = new((byte)(128 + 100 * MathF.Sin(i % 64 * MathF.Tau / 64) * MathF.Cos(i / 64 * MathF.Tau / 32)), 0, 0);
        texture.MarkDirty();
        return texture;
    }

    /// Runs one frame like the ride does.
    public void Ride()
    {
        Game.Frame();
        FrameUpdateVariables.FrameClear();
        Path.MoveAlongPath();
        Terrain.RecenterTerrain(Path.ExtendPath());
    }

    public void Dispose() => Game.Dispose();
}
