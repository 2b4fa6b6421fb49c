using System.Numerics;
using Engine;

namespace Velmora.Tests.Game.World;

/// Ground and path as a ride has them, without pictures: what a test rides along.
sealed class Land : IDisposable
{
    public readonly Headless Game;
    public readonly TerrainGenerator Terrain;
    public readonly PathGenerator Path;
    public readonly TerrainSculptor Sculptor;
    public readonly List<Vector3> Rows = [];

    public Land(int columns = 50, int rows = 100, float hills = 0, float middle = 0.12f, StageModule? stage = null, bool isValley = false)
    {
        Game = Headless.Start(options => options.Stage = stage == null ? options.Stage : [stage]);
        var ground = new Node("Terrain");
        ground.Add<MeshRenderer>().SharedMaterial = Plain();
        ground.Add<HeightMapping>().m_Texture = Hills();
        Terrain = ground.Add<TerrainGenerator>();
        Terrain.m_MeshDimensions = new(columns, rows);
        Terrain.m_ForwardOffsetFromCenter = middle;
        var path = new Node("Path");
        path.Add<ExtendedBezierPath>();
        Path = path.Add<PathGenerator>();
        Path.OnItemGenerationPointReached += Rows.Add;
        var bed = new Node("Bed");
        bed.Add<MeshRenderer>().SharedMaterial = Plain();
        Sculptor = isValley ? bed.Add<ExtendedTerrainSculptor>() : bed.Add<TerrainSculptor>();
        if (Sculptor is ExtendedTerrainSculptor slopes)
        {
            slopes.m_UseRange = true;
            slopes.m_ForcedElevation = 20;
        }
        bed.Add<PathMeshGenerator>();

        FrameUpdateVariables.Initialize();
        FrameUpdateVariables.FirstTimeInitialize();
        FrameUpdateVariables.InitializeSpeeds(32, 32);
        Terrain.Initialize(new Topography(0, 0, hills), Plain());
        Path.Initialize(Terrain, new PathDeviation(4, 12, 22));
        Sculptor.Initialize(Terrain);
        Path.PostInitialize();
        Terrain.PostInitialize();
    }

    public static Material Plain() => new(Shader.Find("lit")!) { Name = "Plain" };

    /// Soft waves, 64 by 64.
    static Texture Hills()
    {
        var picture = new Texture(64, 64);
        for (int i = 0; i < 64 * 64; i++)
            picture.Pixels[i] = new((byte)(128 + 100 * MathF.Sin(i % 64 * MathF.Tau / 64) * MathF.Cos(i / 64 * MathF.Tau / 32)), 0, 0);
        picture.Changed();
        return picture;
    }

    /// One frame as the ride does it.
    public void Ride()
    {
        Game.Frame();
        FrameUpdateVariables.FrameClear();
        Path.MoveAlongPath();
        Terrain.RecenterTerrain(Path.ExtendPath());
    }

    public void Dispose() => Game.Dispose();
}
