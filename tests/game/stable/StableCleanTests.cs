using System.Numerics;
using Engine;
using VelMora.Extensions;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableCleanTests
{
    /// Every part of the horse can be reached between shelf and meter. When all are clean there is a reward, paid once.
    [Fact]
    public void Cleaning_the_horse_pays_embers_even_if_the_player_leaves_at_once()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var (brush, camera) = (fixture.View.m_BrushGameController!, fixture.View.m_CharacterCamera!);
        float shelf = StableFixture.ToScreen(new(0, -232, 0)).Y;
        var parts = fixture.View.m_CharacterAnchor!.FindAll<CharacterChannelDirtController>();
        string log = "";
        int before = EmberManager.Instance.CurrentEmbers;
        for (int i = 0; i < 40 && brush.HasItem; i++)
            foreach (var part in parts)
            {
                if (!brush.HasItem || StableDataManager.Instance.GetCleanliness(fixture.Horse, part.BodyPart) >= 1) continue;
                var position = camera.WorldToScreen(part.Node.FindAll<BoxCollider>().Last(box => box.Node == part.Node).Bounds.Center);
                var target = new Vector2(position.X, MathF.Max(position.Y, shelf + 12));
                log += $"{part.BodyPart} {position} {StableDataManager.Instance.GetCleanliness(fixture.Horse, part.BodyPart)}; ";
                fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), target, 0.1f);
                fixture.Game.Drag(target, target + WholeGame.ToPixels(-60, 20), 0.2f);
            }
        Assert.True(StableDataManager.Instance.GetCleanliness(fixture.Horse) >= 1, log);
        Assert.True(fixture.View.m_MiniGameController!.isPlayingGame());
        var positions = Node.FindEverywhere<MiniGameEmber>().Select(it => it.EndPosition).Where(it => it != default).ToArray();
        Assert.All(positions, position => Assert.Single(positions, it => Vector3.Distance(it, position) < 90));  // none hides another one
        fixture.Game.Seconds(0.4f);
        fixture.RideAndReturn();
        int paid = EmberManager.Instance.CurrentEmbers - before;
        Assert.True(paid > 0);
        fixture.Game.Seconds(12);
        Assert.Equal(before + paid, EmberManager.Instance.CurrentEmbers);
    }

    /// None of the body's colliders extends that far, and on weak machines the hair does not swing.
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Dust_can_be_brushed_out_of_the_tail(int machineGrade)
    {
        using var fixture = new StableFixture(machineGrade);
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var tail = fixture.View.m_CharacterAnchor!.FindAll<CharacterHairComponent>().First(it => it.Node.Name.EndsWith("Tail", StringComparison.Ordinal));
        var position = fixture.View.m_CharacterCamera!.WorldToScreen(tail.RootBone.ToWorld(tail.Cloth.Points[tail.Cloth.Count / 2]));
        var target = new Vector2(position.X, position.Y);
        StableDataManager.Instance.DecreaseCleanliness(fixture.Horse, eBodyPartId.HEAD, 1);
        fixture.Game.Drag(StableFixture.ToScreen(fixture.View.m_BrushGameController!.Node.Position), target, 0.1f);
        fixture.Game.Drag(target, target + WholeGame.ToPixels(0, 30), 0.2f);
        Assert.True(StableDataManager.Instance.GetCleanliness(fixture.Horse, eBodyPartId.HEAD) > 0, $"at {target}");
    }

    [Fact]
    public void The_confetti_around_a_clean_horse_does_not_sink_into_the_floor()
    {
        using var fixture = new StableFixture();
        foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.IncreaseCleanliness(fixture.Horse, part, 1);
        StableDataManager.Instance.SelectItem(eBrushId.CONFETTI, eActivity.BRUSH, fixture.Horse);
        var stand = fixture.View.m_CharacterAnchor!;
        float lowest = float.MaxValue;
        for (int i = 0; i < 120; i++)
        {
            fixture.Game.Frame();
            foreach (var piece in stand.Find<BrushTrail>()!.Node.Find<Particles>()!.Live) lowest = MathF.Min(lowest, piece.Position.Y - stand.Position.Y);
        }
        Assert.InRange(lowest, -0.01f, 1);
    }

    [Fact]
    public void The_mane_gives_way_to_the_brush()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var horse = fixture.View.m_CharacterAnchor!;
        var neck = horse.FindTransform("Bip001 Neck1")!;
        var mane = horse.FindAll<CharacterHairComponent>().First(it => it.Node.Name.EndsWith("Hair", StringComparison.Ordinal));
        Assert.DoesNotContain(fixture.View.m_GroomingController!.m_ContactPoint, mane.Cloth.Capsules);     // or the hair would shy from a brush on its shelf
        Vector3[] GetPoints() => [.. mane.Cloth.Points.ToArray().Select(it => neck.ToLocal(mane.RootBone.ToWorld(it)))];
        var before = GetPoints();
        var position = fixture.View.m_CharacterCamera!.WorldToScreen(neck.ToWorld(before.Aggregate((a, b) => a + b) / before.Length));
        var target = new Vector2(position.X, position.Y);
        fixture.Game.Drag(StableFixture.ToScreen(fixture.View.m_BrushGameController!.Node.Position), target, 0.3f);
        fixture.Game.Drag(target, target + WholeGame.ToPixels(-60, 20), 0.3f);
        float moved = GetPoints().Zip(before, Vector3.Distance).Max();
        Assert.True(moved > 0.05f, $"{moved}");
    }

    [Fact]
    public void A_ring_marks_the_first_ember_ever()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.EmberGameFtuxComplete = false;
        fixture.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
        fixture.Game.Seconds(2);
        var ring = fixture.View.m_MiniGameController.m_PulseHint!.Node;
        Assert.True(ring.ActiveInTree);
        Assert.Equal(1, ring.WorldScale.X, 0.01f);
    }

    [Fact]
    public void Swiping_over_the_embers_collects_each_once()
    {
        using var fixture = new StableFixture();
        int before = EmberManager.Instance.CurrentEmbers;
        fixture.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
        var embers = Node.FindEverywhere<MiniGameEmber>().Where(it => it.EndPosition != default).ToArray();
        fixture.Game.Until(() => embers.All(it => it.m_Button!.IsEnabled), 8);
        var finger = StableFixture.ToScreen(embers[0].Node.Position);
        foreach (var ember in embers.Append(embers[0]))
        {
            var next = StableFixture.ToScreen(ember.EndPosition);
            fixture.Game.Drag(finger, next, 0.2f);
            finger = next;
        }
        fixture.Game.Seconds(1);
        Assert.False(fixture.View.m_MiniGameController!.isPlayingGame());
        Assert.Equal(before + embers.Sum(it => it.EmberAmount), EmberManager.Instance.CurrentEmbers);
    }

    /// There is nothing left to brush, so nobody has to put the brush away.
    [Fact]
    public void The_brush_returns_by_itself_once_the_horse_is_clean()
    {
        using var fixture = new StableFixture();
        foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.IncreaseCleanliness(fixture.Horse, part, 1);
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var brush = fixture.View.m_BrushGameController!;
        Assert.True(brush.HasItem);
        fixture.Game.Until(() => !brush.HasItem, 8);
        fixture.TapItem(eBrushId.DEFAULT);
        Assert.True(brush.HasItem);
    }

    /// They are a reward, and then make room for the horse.
    [Fact]
    public void Embers_do_not_cover_the_horses_face_and_disappear_soon()
    {
        using var fixture = new StableFixture(width: 1024);
        var fairy = fixture.View.m_StableHintManager!.m_PlayButtonFairyAnchor.Position;
        fixture.Choose(eActivity.FOOD);
        var face = fixture.View.m_CharacterCamera!.WorldToViewport(fixture.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var facePosition = Vorel.Cameras.CameraManager.Instance.MainCamera!.ViewportToWorld(face);
        for (int i = 0; i < 5; i++)
        {
            fixture.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
            var embers = Node.FindEverywhere<MiniGameEmber>().Where(it => it.EndPosition != default).ToArray();
            Assert.All(embers, it => Assert.True(Vector2.Distance(new(it.EndPosition.X, it.EndPosition.Y), new(fairy.X, fairy.Y)) > 90, "behind the fairy"));
            for (float time = 0; fixture.View.m_MiniGameController!.isPlayingGame(); time += 0.1f)
            {
                Assert.True(time < 8);
                Assert.All(embers, it => Assert.True(it.Node.LocalScale.X < 0.5f
                    || Vector2.Distance(new(it.Node.Position.X, it.Node.Position.Y), new(facePosition.X, facePosition.Y)) > 105,
                    $"{time} {it.Node.Position} {facePosition}"));
                fixture.Game.Seconds(0.1f);
            }
        }
    }
}
