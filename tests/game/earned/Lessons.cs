using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Earned;

/// The fairy's lessons in the stable: a harmless deed in their midst, then the child does what is shown.
static partial class Moments
{
    /// She herself, or the ring that beats where to tap.
    static bool IsHelped(View view) => view is StableView && (Node.Everywhere<PulseTapHint>().Any(it => it.Node.ActiveInTree) || Node.Everywhere<FairyGuide>().Any(it =>
        it is { Node.ActiveInTree: true, m_Body.ActiveInTree: true } && StableVisit.Seen(it.Node.Position) is var at && CameraManager.Instance.GUICamera!.Pixels.Has(at)
        && it.Node.All<Renderer>() is [var skin, ..] && skin.SharedMaterial?.Color("_Color").A > 0.5f));

    static void Newcomer(Play p)
    {
        Player(p);
        var known = StableSaveManager.Instance;
        known.BrushFtuxComplete = known.FoodFtuxComplete = known.ArmorFtuxComplete = known.DecorFtuxComplete = known.PlayButtonFtuxComplete = known.EmberGameFtuxComplete = false;
        CustomSaveManager.Instance.HasViewedStable = CustomSaveManager.Instance.HasViewedRoom = false;
        SaveManager.Instance.Save(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false);
        SaveManager.Instance.Save();
    }

    static StableView Enter(Play p)
    {
        p.Go("GO_TO_STABLE", "STABLE");
        p.Game.Seconds(3);
        return (StableView)Play.Top!;
    }

    static void Choose(Play p, eActivity activity)
    {
        if (((StableView)Play.Top!).m_StableScrollItemController!.CurrentActivity == activity) return;
        Tap(p, Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node);
        p.Game.Seconds(4.5f);
    }

    static void TakeFree(Play p)
    {
        var tray = ((StableView)Play.Top!).m_StableScrollItemController!;
        if (tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().FirstOrDefault(it => it.Purchased && tray.ShowsNow(it))?.ToBeDisplayed is { } thing) Tap(p, thing);
        p.Game.Seconds(1.5f);
    }

    static Once Lesson(eActivity activity, bool isHeld, params string[] lines) => new(p =>
    {
        Newcomer(p);
        Enter(p);
        Choose(p, activity);
        if (isHeld) TakeFree(p);
    }, [Help, .. lines], p =>
    {
        if (Play.Top is not StableView) Enter(p);
        Choose(p, activity);
        p.Wait(12);
    });

    /// What the lesson asks for and what lies there do not fit.
    static string? Astray()
    {
        if (Play.Top is not StableView stable) return null;
        foreach (var it in Node.Everywhere<ActivityFtuxContext>())
        {
            if (!it.isActive || it.CurrentState is not { } step) continue;
            string name = it.Node.Name + " " + step.StateId;
            StableTouchableGameController? hand = it is ActivityBrushFtuxContext ? stable.m_BrushGameController : it is ActivityFoodFtuxContext ? stable.m_FoodGameController : null;
            if (step.StateId == eStableFtuxStateId.PURCHASE_ITEM.Value) return name + " without its page";
            if (step.StateId == eStableFtuxStateId.TEACH_ACTIVITY.Value && hand is { HasItem: false }) return name + " with an empty hand";
            if (step.StateId == eStableFtuxStateId.ITEM_IN_TRAY.Value && hand is { HasItem: true }) return name + " with a full hand";
        }
        return null;
    }

    /// As shown: takes the thing and uses it. Afterwards the lesson counts as learnt.
    public static string? Learn(Play p, string lesson)
    {
        p.Wait(6);
        if (Astray() is { } astray) return astray;
        var activity = lesson.StartsWith("brush") ? eActivity.BRUSH : lesson.StartsWith("feed") ? eActivity.FOOD : eActivity.NONE;
        if (activity == eActivity.NONE) return null;
        if (Play.Top is not StableView) Enter(p);
        Choose(p, activity);
        var stable = (StableView)Play.Top!;
        var known = StableSaveManager.Instance;
        for (int i = 0; i < 60 && !(activity == eActivity.BRUSH ? known.BrushFtuxComplete : known.FoodFtuxComplete); i++)
        {
            StableTouchableGameController hand = activity == eActivity.BRUSH ? stable.m_BrushGameController! : stable.m_FoodGameController!;
            if (!hand.HasItem) TakeFree(p);
            else if (activity == eActivity.FOOD) p.Game.Drag(StableVisit.Seen(hand.Node.Position), StableVisit.Seen(stable.m_FoodGameController!.Mouth!.Value), 0.5f);
            else
            {
                System.Numerics.Vector2 from = StableVisit.Seen(new(-120 + 12 * (i % 20), 80 - 30 * (i % 7), 0));
                p.Game.Drag(StableVisit.Seen(hand.Node.Position), from, 0.3f);
                for (int y = 0; y < 6; y++) p.Game.Drag(StableVisit.Seen(new(-180, 110 - 45 * y, 0)), StableVisit.Seen(new(200, 130 - 45 * y, 0)), 0.5f);
            }
            p.Wait(0.3f);
            if (Play.Top is not StableView) return "led to " + Play.Top?.Key;
        }
        return (activity == eActivity.BRUSH ? known.BrushFtuxComplete : known.FoodFtuxComplete) ? null : "done, but not learnt";
    }
}
