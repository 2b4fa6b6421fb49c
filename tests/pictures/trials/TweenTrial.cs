using Engine;
using Velmora.Stage;
using Vorel.Animations.Interpolation;
using Vorel.Pausing;
using Vorel.UI.Components;

namespace Velmora.Tests.Pictures;

/// <summary>Boxes slide, turn and grow, each with its own easing, and stop during a pause.</summary>
sealed class TweenTrial : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("TweenTrial", () =>
    {
        var root = Prompt.Screen("TweenTrial", 0xE4DCF4);
        string[] eases = Enum.GetNames<InterpolationEaseInOutType>();
        string[] frames = ["Play", "Heart", "Next", "Food", "Tree"];
        for (int i = 0; i < eases.Length; i++)
        {
            float y = 270 - i * 120;
            Ui.Label(root, eases[i] + "Name", eases[i], -410, y, 170, 40, 20);
            Ui.Sprite(root, eases[i], frames[i], TweenTrialView.Left, y).Node.LocalScale = new(0.6f);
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
        foreach (var ease in Enum.GetValues<InterpolationEaseInOutType>()) Move(Node.FindChild(ease.ToString())!, ease);
        Node.FindChild("Pause")!.Get<UIButton>()!.ButtonFiredResponse += Toggle;
    }

    protected override void OnFrame()
    {
        if (Input.JustPressed(Keys.Space)) Toggle();
    }

    static void Toggle()
    {
        if (PauseManager.Instance.IsPaused) PauseManager.Instance.Resume();
        else PauseManager.Instance.Pause();
    }

    // Moves back and forth forever.
    static void Move(Node box, InterpolationEaseInOutType ease)
    {
        bool movesRight = box.LocalPosition.X < 0;
        InterpolationAnimation.InterpolateObject(box, box.LocalPosition with { X = movesRight ? Right : Left }, new(0, 0, movesRight ? 180 : 0),
            new(movesRight ? 1.1f : 0.6f),
            2, ease, it => Move(it, ease)).StartAnimation();
    }
}
