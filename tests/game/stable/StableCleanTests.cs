using System.Numerics;
using Engine;
using VelMora.Extensions;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableCleanTests
{
    /// Every part of the horse can be reached between shelf and meter; when all are clean there is a thank-you, paid once.
    [Fact]
    public void A_clean_horse_brings_embers_even_to_those_who_leave_at_once()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var (brush, eye) = (visit.View.m_BrushGameController!, visit.View.m_CharacterCamera!);
        float shelf = StableVisit.Seen(new(0, -232, 0)).Y;
        var parts = visit.View.m_CharacterAnchor!.All<CharacterChannelDirtController>();
        string seen = "";
        int before = EmberManager.Instance.CurrentEmbers;
        for (int i = 0; i < 40 && brush.HasItem; i++)
            foreach (var part in parts)
            {
                if (!brush.HasItem || StableDataManager.Instance.GetCleanliness(visit.Horse, part.BodyPart) >= 1) continue;
                var place = eye.ToScreen(part.Node.All<BoxCollider>().Last(box => box.Node == part.Node).Bounds.Center);
                var to = new Vector2(place.X, MathF.Max(place.Y, shelf + 12));
                seen += $"{part.BodyPart} {place} {StableDataManager.Instance.GetCleanliness(visit.Horse, part.BodyPart)}; ";
                visit.Game.Drag(StableVisit.Seen(brush.Node.Position), to, 0.1f);
                visit.Game.Drag(to, to + WholeGame.Way(-60, 20), 0.2f);
            }
        Assert.True(StableDataManager.Instance.GetCleanliness(visit.Horse) >= 1, seen);
        Assert.True(visit.View.m_MiniGameController!.isPlayingGame());
        var places = Node.Everywhere<MiniGameEmber>().Select(it => it.EndPosition).Where(it => it != default).ToArray();
        Assert.All(places, place => Assert.Single(places, it => Vector3.Distance(it, place) < 90));          // none hides another
        visit.Game.Seconds(0.4f);
        visit.RideAndReturn();
        int paid = EmberManager.Instance.CurrentEmbers - before;
        Assert.True(paid > 0);
        visit.Game.Seconds(12);
        Assert.Equal(before + paid, EmberManager.Instance.CurrentEmbers);
    }

    /// No box of the body reaches that far. On weak machines the hair does not swing.
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Dust_can_be_brushed_out_of_the_tail(int machine)
    {
        using var visit = new StableVisit(machine);
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var tail = visit.View.m_CharacterAnchor!.All<CharacterHairComponent>().First(it => it.Node.Name.EndsWith("Tail", StringComparison.Ordinal));
        var place = visit.View.m_CharacterCamera!.ToScreen(tail.RootBone.ToWorld(tail.Cloth.Points[tail.Cloth.Count / 2]));
        var to = new Vector2(place.X, place.Y);
        StableDataManager.Instance.DecreaseCleanliness(visit.Horse, eBodyPartId.HEAD, 1);
        visit.Game.Drag(StableVisit.Seen(visit.View.m_BrushGameController!.Node.Position), to, 0.1f);
        visit.Game.Drag(to, to + WholeGame.Way(0, 30), 0.2f);
        Assert.True(StableDataManager.Instance.GetCleanliness(visit.Horse, eBodyPartId.HEAD) > 0, $"at {to}");
    }

    [Fact]
    public void A_finger_that_sweeps_over_the_embers_catches_each_once()
    {
        using var visit = new StableVisit();
        int before = EmberManager.Instance.CurrentEmbers;
        visit.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
        var embers = Node.Everywhere<MiniGameEmber>().Where(it => it.EndPosition != default).ToArray();
        visit.Game.Until(() => embers.All(it => it.m_Button!.IsEnabled), 8);
        var finger = StableVisit.Seen(embers[0].Node.Position);
        foreach (var ember in embers.Append(embers[0]))
        {
            var next = StableVisit.Seen(ember.EndPosition);
            visit.Game.Drag(finger, next, 0.2f);
            finger = next;
        }
        visit.Game.Seconds(1);
        Assert.False(visit.View.m_MiniGameController!.isPlayingGame());
        Assert.Equal(before + embers.Sum(it => it.EmberAmount), EmberManager.Instance.CurrentEmbers);
    }

    /// Nobody has to put it away: there is nothing left to brush.
    [Fact]
    public void A_brush_for_a_clean_horse_goes_home_by_itself()
    {
        using var visit = new StableVisit();
        foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.IncreaseCleanliness(visit.Horse, part, 1);
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var brush = visit.View.m_BrushGameController!;
        Assert.True(brush.HasItem);
        visit.Game.Until(() => !brush.HasItem, 8);
        visit.TapThing(eBrushId.DEFAULT);
        Assert.True(brush.HasItem);
    }

    /// They thank, and then make room for the horse.
    [Fact]
    public void Embers_lie_beside_the_horses_face_and_leave_soon()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        var face = visit.View.m_CharacterCamera!.ToViewport(visit.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var seen = Vorel.Cameras.CameraManager.Instance.MainCamera!.FromViewport(face);
        for (int i = 0; i < 5; i++)
        {
            visit.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
            var embers = Node.Everywhere<MiniGameEmber>().Where(it => it.EndPosition != default).ToArray();
            for (float time = 0; visit.View.m_MiniGameController!.isPlayingGame(); time += 0.1f)
            {
                Assert.True(time < 8);
                Assert.All(embers, it => Assert.True(it.Node.LocalScale.X < 0.5f
                    || Vector2.Distance(new(it.Node.Position.X, it.Node.Position.Y), new(seen.X, seen.Y)) > 105, $"{time} {it.Node.Position} {seen}"));
                visit.Game.Seconds(0.1f);
            }
        }
    }
}
