using Engine;
using Velmora.Stage;
using Vorel.Cameras;
using Vorel.UI;
using Vorel.UI.Views;
using static Velmora.Stage.Craft;

namespace Velmora.Tests.Pictures;

/// <summary>All controls of canvas pages side by side, to try them by hand.</summary>
sealed class PageTrial : StageModule
{
    public override void Register(Catalogue catalogue) => catalogue.Scene("PageTrial", () =>
    {
        var root = new Node("PageTrial");
        var view = root.Add<TrialPage>();
        var sheet = Page.Sheet(view);
        var ground = Page.Picture(sheet, "Ground", "", ink: Styles.Page);
        ground.Node.Rect!.Fill();

        Page.Corner(sheet, "HomeButton", "Home");
        Page.Words(sheet, "Title", "Every control", 0, 314, 500, 50, 28);
        Page.Words(sheet, "Corner", "Top right", 400, 314, 180, 40, 16, Styles.Quiet, isBold: false, anchor: Anchor.Right).Hold(1, 1);

        Page.Button(sheet, "Plain", "Button", -360, 200);
        Page.Button(sheet, "Strong", "Strong", -110, 200, isStrong: true);
        Page.Button(sheet, "Off", "Disabled", 140, 200).Interactable = false;
        Page.Button(sheet, "Long", "A long word on a button", 380, 200, 220);

        var set = new Node("Choices", sheet, rect: true).Add<VUIToggleGroup>();
        set._toggles = [Page.ToggleButton(sheet, "One", "One", -360, 100),
            Page.ToggleButton(sheet, "Two", "Two", -110, 100), Page.ToggleButton(sheet, "Three", "Three", 140, 100)];
        set._toggles[1].IsOn = true;

        Page.Switch(sheet, "Music", "note", "Music", -220, 16, 520, isOn: true);
        Page.Switch(sheet, "Sounds", "sound", "Sounds", -220, -72, 520);
        Page.Slider(sheet, "Slider", -220, -146, 460, 0.6f);
        Page.DropDown(sheet, "Languages", -220, -210, 460, "English", "Français", "Español", "Deutsch");

        var scroll = Page.Scroller(sheet, "List", 280, -110, 400, 300);
        for (int i = 0; i < 9; i++) Page.Button(scroll.Content!, $"Row{i}", $"Row {i + 1}", width: 380, height: 70);
        var rounded = Page.Box(sheet, "Rounded", -400, -310, 120, 100);
        var mask = rounded.Add<VUIMask>();
        mask.IsRounded = true;
        mask.Radius = 40;
        Page.Picture(rounded, "Inside", "", 0, 0, 200, 200, 0xF070A8);
        var bar = Page.Picture(sheet, "Bar", "Pill", -200, -310, 240, 36, 0x4FA6F0);
        bar.Filled = 0.4f;
        var curved = Page.Box(sheet, "Curved", 40, -330, 300, 60).Add<VUICurvedText>();
        curved.Text = "Round the corner";
        curved.Size = 30;
        curved.Anchor = Anchor.Middle;
        curved.radius = 2;
        curved.wrapAngle = 90;
        curved.Wraps = false;
        curved.Color = Ink(Hex(Styles.Plum));
        Page.Finish(root);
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
