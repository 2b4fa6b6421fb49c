using Engine;
using Velmora.Stage;
using Vorel.Animations.Interpolation;
using Vorel.Pausing;
using Vorel.UI.Components;

namespace Velmora.Tests.Pictures;

/// <summary>Boxes slide, turn and grow, each with its own ease, and stand still under the pause.</summary>
sealed class TweenTrial : StageModule
{
    public override void Register(Catalogue catalogue) => catalogue.Scene("TweenTrial", () =>
    {
        var root = Prompt.Screen("TweenTrial", 0xE4DCF4);
        string[] eases = Enum.GetNames<InterpolationEaseInOutType>();
        string[] frames = ["Play", "Heart", "Settings", "Food", "Tree"];
        for (int i = 0; i < eases.Length; i++)
        {
            float y = 270 - i * 120;
            Ui.Label(root, eases[i] + "Name", eases[i], -410, y, 170, 40, 20);
            Ui.Picture(root, eases[i], frames[i], TweenTrialView.Left, y).Node.LocalScale = new(0.6f);
        }
        Ui.Button(root, "Pause", "Pause", 440, -310);
        root.Add<TweenTrialView>();
        Ui.Finish(root);
    });
}

sealed class TweenTrialView : Component
{
    public const float Left = -250, Right = 400;

    protected override void OnCreated() => Trial.Begin();

    protected override void OnFirstFrame()
    {
        foreach (var ease in Enum.GetValues<InterpolationEaseInOutType>()) Move(Node.Child(ease.ToString())!, ease);
        Node.Child("Pause")!.Get<UIButton>()!.ButtonFiredResponse += Toggle;
    }

    protected override void OnFrame()
    {
        if (Input.WentDown(Keys.Space)) Toggle();
    }

    static void Toggle()
    {
        if (PauseManager.Instance.IsPaused) PauseManager.Instance.Resume();
        else PauseManager.Instance.Pause();
    }

    // There and back, for ever.
    static void Move(Node box, InterpolationEaseInOutType ease)
    {
        bool goes = box.LocalPosition.X < 0;
        InterpolationAnimation.InterpolateObject(box, box.LocalPosition with { X = goes ? Right : Left }, new(0, 0, goes ? 180 : 0), new(goes ? 1.1f : 0.6f),
            2, ease, it => Move(it, ease)).StartAnimation();
    }
}
