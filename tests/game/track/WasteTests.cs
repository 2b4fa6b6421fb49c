using Engine;

namespace Velmora.Tests.Game.Track;

/// A road that has been ridden for a while is laid from what lies behind the rider.
public sealed class WasteTests
{
    [Fact]
    public void Rows_are_laid_without_new_memory()
    {
        using var yard = new Yard();
        float[] flat = [0, 0, 0];
        var limit = PathItem.RepoolingLimit = new Node("Limit");
        var (obstacles, embers, petals) = (Yard.Maker<ObstacleGenerator>(), Yard.Maker<EmberGenerator>(), Yard.Maker<PetalGenerator>());
        petals.m_PetalTypeToPath.Add(SegmentLaneCell.eType.PETAL_INDIVIDUAL, ["PETAL_INDIVIDUAL"]);
        var eye = new Node("Eye").Add<Camera>();
        Vorel.Cameras.CameraManager.Instance.RegisterCamera("PerspectiveCamera", eye, false);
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
                for (int frame = 0; frame < 6; frame++) yard.Game.Frame();
            }
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Ride(160);
        Assert.InRange(Ride(100), 0, 600 * 24);
    }
}
