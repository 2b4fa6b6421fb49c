using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.UI;
using Vorel.UI.Views;
using static Velmora.Stage.ProceduralMath;

namespace Velmora.Tests.Pictures;

/// <summary>All canvas controls side by side, to try them by hand.</summary>
sealed class PageTrial : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("PageTrial", () =>
    {
        var root = new Node("PageTrial");
        var view = root.Add<TrialPage>();
        var canvas = CanvasUi.AddCanvas(view);
        var ground = CanvasUi.Image(canvas, "Ground", "", color: Styles.Page);
        ground.Node.Rect!.Fill();

        CanvasUi.CornerButton(canvas, "HomeButton", "Home");
        CanvasUi.Label(canvas, "Title", "Every control", 0, 314, 500, 50, 28);
        CanvasUi.Label(canvas, "Corner", "Top right", 400, 314, 180, 40, 16, Styles.Quiet, isBold: false, alignment: Alignment.Right).AnchorTo(1, 1);

        CanvasUi.Button(canvas, "Plain", "Button", -360, 200);
        CanvasUi.Button(canvas, "Strong", "Strong", -110, 200, isStrong: true);
        CanvasUi.Button(canvas, "Off", "Disabled", 140, 200).Interactable = false;
        CanvasUi.Button(canvas, "Long", "A long word on a button", 380, 200, 220);

        var set = new Node("Choices", canvas, rect: true).Add<VUIToggleGroup>();
        set._toggles = [CanvasUi.ToggleButton(canvas, "One", "One", -360, 100),
            CanvasUi.ToggleButton(canvas, "Two", "Two", -110, 100), CanvasUi.ToggleButton(canvas, "Three", "Three", 140, 100)];
        set._toggles[1].IsOn = true;

        CanvasUi.Switch(canvas, "Music", "note", "Music", -220, 16, 520, isOn: true);
        CanvasUi.Switch(canvas, "Sounds", "sound", "Sounds", -220, -72, 520);
        CanvasUi.Slider(canvas, "Slider", -220, -146, 460, 0.6f);
        CanvasUi.DropDown(canvas, "Languages", -220, -210, 460, "English", "Français", "Español", "Deutsch");

        var scroll = CanvasUi.ScrollView(canvas, "List", 280, -110, 400, 300);
        for (int i = 0; i < 9; i++) CanvasUi.Button(scroll.Content!, $"Row{i}", $"Row {i + 1}", width: 380, height: 70);
        var rounded = CanvasUi.Box(canvas, "Rounded", -400, -310, 120, 100);
        var mask = rounded.Add<VUIMask>();
        mask.IsRounded = true;
        mask.CornerRadius = 40;
        CanvasUi.Image(rounded, "Inside", "", 0, 0, 200, 200, 0xF070A8);
        var curved = CanvasUi.Box(canvas, "Curved", 40, -330, 300, 60).Add<VUICurvedText>();
        curved.Text = "Round the corner";
        curved.FontSize = 30;
        curved.Alignment = Alignment.Center;
        curved.radius = 2;
        curved.wrapAngle = 90;
        curved.Wraps = false;
        curved.Color = ToColor(Hex(Styles.Plum));
        CanvasUi.Finish(root);
    });
}

/// <summary>Opens without a flow.</summary>
sealed class TrialPage : VUIView
{
    protected override void OnCreated()
    {
        CameraManager.Init();
        Vorel.TouchInput.TouchManager.PrewarmInstance();
        base.OnCreated();
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        OnViewLoaded(null);
        OnViewOpened();
    }
}
