using Engine;

namespace Velmora.Tests.Game.Track;

/// After a while, new rows consist only of reused items that the rider has passed.
public sealed class RowAllocationTests
{
    [Fact]
    public void Spawning_rows_allocates_nothing()
    {
        using var fixture = new TrackFixture();
        float[] flat = [0, 0, 0];
        var limit = PathItem.RepoolingLimit = new Node("Limit");
        var (obstacles, embers, petals) =
            (TrackFixture.CreateGenerator<ObstacleGenerator>(), TrackFixture.CreateGenerator<EmberGenerator>(), TrackFixture.CreateGenerator<PetalGenerator>());
        petals.m_PetalTypeToPath.Add(SegmentLaneCell.eType.PETAL_INDIVIDUAL, ["PETAL_INDIVIDUAL"]);
        var camera = new Node("Eye").Add<Camera>();
        Vorel.Cameras.CameraManager.Instance.RegisterCamera("PerspectiveCamera", camera, false);
        List<ObstacleAnchorCache> logs = [new("LOG", 1, 0)], none = [];
        List<EmberCellCache> ember = [new(new("e", 0), 0, 0)];
        List<PetalCellCache> petal = [new(new("p", 0), 2, 0)];
        int row = 0;

        long Ride(int rows)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int i = 0; i < rows; i++, row++)
            {
                obstacles.SpawnObstacle(new(0, 0, row * 3), new(0, 0, 3), row % 8 == 0 ? logs : none, flat);
                embers.SpawnEmber(new(0, 0, row * 3), new(0, 0, 3), ember, flat);
                petals.SpawnPetal(new(0, 0, row * 3), new(0, 0, 3), petal, flat);
                limit.Position = new(0, 0, row * 3 - 90);
                for (int frame = 0; frame < 6; frame++) fixture.Game.Frame();
            }
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Ride(160);
        Assert.InRange(Ride(100), 0, 600 * 24);
    }
}
