using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.Settings.Configurations;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// The game in the stable, operated by the finger of a child who knows it.
sealed class StableFixture : IDisposable
{
    public readonly Headless Game;

    public StableFixture(int? machineGrade = null, int frameRate = 60, int? width = null)
    {
        Game = WholeGame.Start(options => (options.Seed, options.FixedStep, options.Width) = (3, 1.0 / frameRate, width ?? options.Width));
        if (machineGrade is { } grade) Benchmark.ForceGrade(grade);
        UserPreferences.AdvertisementsEnabled = false;                    // offers would wait for an answer
        Game.Until(() => !FlowManager.IsInstanceNull && !SaveManager.IsInstanceNull, 60);
        CustomSaveManager.Instance.HasCompletedNewFtux = CustomSaveManager.Instance.HasViewedStable = true;
        var stableSave = StableSaveManager.Instance;
        stableSave.BrushFtuxComplete = stableSave.FoodFtuxComplete = stableSave.ArmorFtuxComplete =
            stableSave.DecorFtuxComplete = stableSave.PlayButtonFtuxComplete = stableSave.EmberGameFtuxComplete = true;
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

    public static Vector2 ToScreen(Vector3 position)
    {
        var point = CameraManager.Instance.GUICamera!.WorldToScreen(position);
        return new(point.X, point.Y);
    }

    public void Tap(Vector3 position)
    {
        var point = ToScreen(position);
        Game.Tap(point.X, point.Y);
    }

    /// A tap by a small finger that moves this far meanwhile.
    public void SlidingTap(Vector3 position, float distance, int frames, float degrees = -45)
    {
        var (from, offset) = (ToScreen(position), Vector2.Transform(WholeGame.ToPixels(distance, 0), Matrix3x2.CreateRotation(degrees * MathF.PI / 180)));
        Headless.Finger(0, true, from);
        Game.Frame(5);
        for (int i = 1; i <= frames; i++)
        {
            Headless.MoveFinger(0, from + offset * i / frames);
            if (i < frames) Game.Frame();
        }
        Headless.Finger(0, false, from + offset);
    }

    /// Taps a petal of the wheel and waits until its items are on the shelf.
    public void Choose(eActivity activity)
    {
        Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node.Position);
        Game.Seconds(4.5f);
    }

    public void TapItem(string id)
    {
        Tap(Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
        Game.Seconds(1.2f);
    }

    public void Dispose() => Game.Dispose();
}
