using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.Settings.Configurations;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// A child who knows the stable comes in, with a finger.
sealed class StableVisit : IDisposable
{
    public readonly Headless Game;

    public StableVisit(int? machine = null)
    {
        Game = WholeGame.Start(options => options.Seed = 3);
        if (machine is { } grade) Benchmark.Pretend(grade);
        UserPreferences.AdvertisementsEnabled = false;                    // offers would wait for an answer
        Game.Until(() => !FlowManager.IsInstanceNull && !SaveManager.IsInstanceNull, 60);
        CustomSaveManager.Instance.HasCompletedNewFtux = CustomSaveManager.Instance.HasViewedStable = true;
        var known = StableSaveManager.Instance;
        known.BrushFtuxComplete = known.FoodFtuxComplete = known.ArmorFtuxComplete =
            known.DecorFtuxComplete = known.PlayButtonFtuxComplete = known.EmberGameFtuxComplete = true;
        Enter();
    }

    public StableView View => (StableView)FlowManager.Instance.CurrentView!;
    public StableScrollItemController Tray => View.m_StableScrollItemController!;
    public eCharacterId Horse => View.CharacterId;

    public void Enter()
    {
        Game.Until(() => FlowManager.Instance.TriggerAction("GO_TO_STABLE"), 60);
        Game.Until(() => FlowManager.Instance.CurrentView is StableView && !FlowManager.Instance.IsBusy, 60);
        Game.Seconds(3);
    }

    public void RideAndReturn()
    {
        View.PlayGame();
        Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView && !FlowManager.Instance.IsBusy, 60);
        Enter();
    }

    public static Vector2 Seen(Vector3 place)
    {
        var point = CameraManager.Instance.GUICamera!.ToScreen(place);
        return new(point.X, point.Y);
    }

    public void Tap(Vector3 place)
    {
        var point = Seen(place);
        Game.Tap(point.X, point.Y);
    }

    /// A tap of a small finger, which moves so far meanwhile.
    public void Slip(Vector3 place, float far, int frames, float degrees = -45)
    {
        var (from, way) = (Seen(place), Vector2.Transform(WholeGame.Way(far, 0), Matrix3x2.CreateRotation(degrees * MathF.PI / 180)));
        Headless.Finger(0, true, from);
        Game.Frame(5);
        for (int i = 1; i <= frames; i++)
        {
            Headless.Move(0, from + way * i / frames);
            if (i < frames) Game.Frame();
        }
        Headless.Finger(0, false, from + way);
    }

    /// Taps a petal of the wheel and waits until its things lie on the shelf.
    public void Choose(eActivity activity)
    {
        Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node.Position);
        Game.Seconds(4.5f);
    }

    public void TapThing(string id)
    {
        Tap(Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
        Game.Seconds(1.2f);
    }

    public void Dispose() => Game.Dispose();
}
