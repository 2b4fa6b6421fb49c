using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Earned;

/// The fairy's lessons in the stable: something harmless interrupts them, then the child does what is shown.
static partial class Moments
{
    /// True while the fairy is visible, or the pulsing ring that shows where to tap.
    static bool IsHintVisible(View view) => view is StableView && (Node.FindEverywhere<PulseTapHint>().Any(it => it.Node.ActiveInTree) || Node.FindEverywhere<FairyGuide>().Any(it =>
        it is { Node.ActiveInTree: true, m_Body.ActiveInTree: true } && StableFixture.ToScreen(it.Node.Position) is var position && CameraManager.Instance.GUICamera!.PixelViewport.Contains(position)
        && it.Node.FindAll<Renderer>() is [var renderer, ..] && renderer.SharedMaterial?.GetColor("_Color").A > 0.5f));

    static void SetUpNewPlayer(PlaySession p)
    {
        SetUpPlayer(p);
        var stableSave = StableSaveManager.Instance;
        stableSave.BrushFtuxComplete = stableSave.FoodFtuxComplete = stableSave.ArmorFtuxComplete = stableSave.DecorFtuxComplete = stableSave.PlayButtonFtuxComplete = stableSave.EmberGameFtuxComplete = false;
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasViewedRoom = false;
        SaveManager.Instance.Save(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false);
        SaveManager.Instance.Save();
    }

    static StableView EnterStable(PlaySession p)
    {
        p.Go("GO_TO_STABLE", "STABLE");
        p.Game.Seconds(3);
        return (StableView)PlaySession.Top!;
    }

    static void Choose(PlaySession p, eActivity activity)
    {
        if (((StableView)PlaySession.Top!).m_StableScrollItemController!.CurrentActivity == activity) return;
        Tap(p, Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node);
        p.Game.Seconds(4.5f);
    }

    static void TakeOwnedItem(PlaySession p)
    {
        var tray = ((StableView)PlaySession.Top!).m_StableScrollItemController!;
        if (tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().FirstOrDefault(it => it.Purchased && tray.IsItemVisible(it))?.ToBeDisplayed is { } item) Tap(p, item);
        p.Game.Seconds(1.5f);
    }

    static OneTimeMoment Lesson(eActivity activity, bool isHeld, params string[] lines) => new(p =>
    {
        SetUpNewPlayer(p);
        EnterStable(p);
        Choose(p, activity);
        if (isHeld) TakeOwnedItem(p);
    }, [Hint, .. lines], p =>
    {
        if (PlaySession.Top is not StableView) EnterStable(p);
        Choose(p, activity);
        p.Wait(12);
    });

    /// Returns an error if the lesson's step does not match the state of the stable.
    static string? CheckLessonStep()
    {
        if (PlaySession.Top is not StableView stable) return null;
        foreach (var it in Node.FindEverywhere<ActivityFtuxContext>())
        {
            if (!it.isActive || it.CurrentState is not { } step) continue;
            string name = it.Node.Name + " " + step.StateId;
            StableTouchableGameController? controller = it is ActivityBrushFtuxContext ? stable.m_BrushGameController : it is ActivityFoodFtuxContext ? stable.m_FoodGameController : null;
            if (step.StateId == eStableFtuxStateId.PURCHASE_ITEM.Value) return name + " without its page";
            if (step.StateId == eStableFtuxStateId.TEACH_ACTIVITY.Value && controller is { HasItem: false }) return name + " with an empty hand";
            if (step.StateId == eStableFtuxStateId.ITEM_IN_TRAY.Value && controller is { HasItem: true }) return name + " with a full hand";
        }
        return null;
    }

    /// Does what the lesson shows: takes the item and uses it. Returns an error if the lesson does not count as learned afterwards.
    public static string? FollowLesson(PlaySession p, string lesson)
    {
        p.Wait(6);
        if (CheckLessonStep() is { } stepError) return stepError;
        var activity = lesson.StartsWith("brush") ? eActivity.BRUSH : lesson.StartsWith("feed") ? eActivity.FOOD : eActivity.NONE;
        if (activity == eActivity.NONE) return null;
        if (PlaySession.Top is not StableView) EnterStable(p);
        Choose(p, activity);
        var stable = (StableView)PlaySession.Top!;
        var stableSave = StableSaveManager.Instance;
        for (int i = 0; i < 60 && !(activity == eActivity.BRUSH ? stableSave.BrushFtuxComplete : stableSave.FoodFtuxComplete); i++)
        {
            StableTouchableGameController controller = activity == eActivity.BRUSH ? stable.m_BrushGameController! : stable.m_FoodGameController!;
            if (!controller.HasItem) TakeOwnedItem(p);
            else if (activity == eActivity.FOOD) p.Game.Drag(StableFixture.ToScreen(controller.Node.Position), StableFixture.ToScreen(stable.m_FoodGameController!.Mouth!.Value), 0.5f);
            else
            {
                System.Numerics.Vector2 from = StableFixture.ToScreen(new(-120 + 12 * (i % 20), 80 - 30 * (i % 7), 0));
                p.Game.Drag(StableFixture.ToScreen(controller.Node.Position), from, 0.3f);
                for (int y = 0; y < 6; y++) p.Game.Drag(StableFixture.ToScreen(new(-180, 110 - 45 * y, 0)), StableFixture.ToScreen(new(200, 130 - 45 * y, 0)), 0.5f);
            }
            p.Wait(0.3f);
            if (PlaySession.Top is not StableView) return "led to " + PlaySession.Top?.Key;
        }
        return (activity == eActivity.BRUSH ? stableSave.BrushFtuxComplete : stableSave.FoodFtuxComplete) ? null : "done, but not learnt";
    }
}
