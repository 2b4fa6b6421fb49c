using System.Numerics;
using Engine;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Hardware.Services;
using Vorel.Legal.UI;
using Vorel.LegalRequirements.Popup;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Permissions;
using Vorel.UI;
using Vorel.UI.Layouts;
using Vorel.UI.Transitions;

namespace Velmora.Tests.Framework.Ui;

/// Components that adapt pages to any window shape, and dialogs that fill themselves.
public class ResponsiveLayoutTests
{
    /// Wide windows show one node, narrow ones the other. In between, a node grows.
    [Theory]
    [InlineData(1024, 768, true, 1)]
    [InlineData(1200, 768, true, 1.5f)]
    [InlineData(1600, 768, false, 1)]
    public void Nodes_adapt_to_the_aspect_ratio(int width, int height, bool isNarrow, float expectedScale)
    {
        using var fixture = new WidgetFixture(width, height);
        var (narrow, grown) = (new Node("Narrow"), new Node("Grown"));
        var node = new Node("Home") { Active = false };
        var aspectRatioTransform = node.Add<AspectRatioTransform>();
        aspectRatioTransform._transformerEntries =
        [
            new() { _aspectMin = new(4, 3), _aspectMax = new(16, 9), _activators = [new() { _roots = [narrow], _isActive = true }],
            _transformables = [new() { _roots = [grown], _scale = true, _scaleRange = new(1, 2.0f) }] },
            new() { _aspectMin = new(16, 9), _aspectMax = new(3, 1), _activators = [new() { _roots = [narrow], _isActive = false }] },
        ];
        node.Active = true;
        Assert.Equal(isNarrow, narrow.Active);
        Assert.Equal(expectedScale, grown.LocalScale.X, 0.05f);
    }

    [Theory]
    [InlineData(1024, 768, 1, 200)]
    [InlineData(768, 1024, 2, 200 * 1024 / 768f)]
    public void Portrait_windows_have_their_own_scale(int width, int height, float expectedScale, float expectedHeight)
    {
        using var fixture = new WidgetFixture(width, height);
        var node = new Node("Home") { Active = false };
        var scaler = node.Add<OrientationSpecificScaler>();
        (scaler._orientation, scaler._scale) = (OrientationSpecificScaler.Orientation.Portrait, new(2));
        node.Active = true;
        Assert.Equal(expectedScale, node.LocalScale.X);
        var page = new Node("Page", rect: true);
        page.Rect!.ExtraSize = new(100, 200);
        page.Add<AspectRatioHeightScaler>();
        Assert.Equal(expectedHeight, page.Rect.ExtraSize.Y, 0.01f);
    }

    [Fact]
    public void Heights_follow_container_and_parent()
    {
        using var fixture = new ToolkitFixture();
        var box = ToolkitFixture.CreateBox(fixture.Root, 0, 0, 300, 200);
        var scaled = ToolkitFixture.CreateBox(box, 0, 0, 50, 50);
        var scaler = scaled.Add<RelativeHeightScaler>();
        scaler._containerRect = box;
        scaler.CacheCurrentValues();
        var stretched = ToolkitFixture.CreateBox(box, 0, 0, 50, 10);
        var fitter = stretched.Add<UIScaleToParent>();
        box.Rect!.ExtraSize = new(300, 400);
        scaler.Scale();
        fitter.FitToParent();
        Assert.Equal((100, 400), (scaled.Rect!.ExtraSize.Y, stretched.Rect!.ExtraSize.Y));
    }

    /// Places four boxes around the system's permission dialog, and an arrow at the button that accepts.
    [Fact]
    public void The_guide_does_not_cover_the_native_permission_dialog()
    {
        using var fixture = new WidgetFixture();
        BoxCollider[] boxes = [.. Enumerable.Range(0, 4).Select(_ => new Node("Box").Add<BoxCollider>())];
        var node = new Node("Guide") { Active = false };
        var guide = node.Add<PermissionsGuide>();
        (guide.TopText, guide.LeftText, guide.RightText, guide.BottomText) = (boxes[0], boxes[1], boxes[2], boxes[3]);
        guide.Arrow = new("Arrow");
        node.Active = true;
        var dialogBounds = Vorel.Permissions.Permissions.NativePopupBounds;
        float area = 0;
        foreach (var box in boxes)
        {
            Vector3 distance = Vector3.Abs(box.Node.Position - dialogBounds.Center), minDistance = (box.Size + dialogBounds.Size) / 2;
            Assert.True(distance.X > minDistance.X - 1 || distance.Y > minDistance.Y - 1);
            area += box.Size.X * box.Size.Y;
        }
        Assert.Equal(1024 * 768 - dialogBounds.Size.X * dialogBounds.Size.Y, area, 1f);
        var offset = Vorel.Permissions.Permissions.NativeOkButtonBounds.Center - guide.Arrow.Position;
        Assert.Equal(1, Vector3.Dot(guide.Arrow.Up, Vector3.Normalize(offset with { Z = 0 })), 1e-4f);
    }

    /// The font size may depend on the language and the window's orientation.
    [Theory]
    [InlineData("en", 18), InlineData("de", 40)]
    public void A_language_may_have_its_own_font_size(string language, int size)
    {
        using var fixture = new ToolkitFixture();
        CoreServices.Set<ILocalizationService>(new LocalizationService(null) { Locale = Locale.Parse(language)! });
        var node = ToolkitFixture.CreateBox(fixture.Root, 0, 0);
        node.Active = false;
        var label = node.Add<Engine.Canvases.Label>();
        label.FontSize = 40;
        var adjuster = node.Add<AdjustTextBasedOnLocale>();
        adjuster._textToAdjust = label;
        adjuster._overrideData =
        [
            new() { LocaleId = "en", Orientation = AdjustTextBasedOnLocale.TextOrientationOptions.Portrait, FontSize = 9 },
            new() { LocaleId = "en", FontSize = 18, MinTextSize = 12, MaxTextSize = 18 },
        ];
        node.Active = true;
        Assert.Equal(size, label.FontSize);
    }

    [Fact]
    public void A_page_stays_within_the_safe_area()
    {
        using var fixture = new ToolkitFixture();
        CoreServices.Set<IHardwareService>(new HardwareService(new PermissionsService()));
        var page = ToolkitFixture.CreateBox(fixture.Root, 0, 0);
        page.Active = false;
        page.Add<SafeAreaPadding>();
        page.Active = true;
        Assert.Equal((Vector2.Zero, Vector2.One), (page.Rect!.AnchorMin, page.Rect.AnchorMax));
    }

    sealed class ConditionalElement : ConditionalElementBehaviour
    {
        public bool IsMet;
        protected override bool ShouldShow() => IsMet;
    }

    [Fact]
    public void A_conditional_element_appears_with_its_transition()
    {
        using var game = Headless.Start();
        var node = new Node("Purse") { Active = false, LocalScale = default };
        var element = node.Add<ConditionalElement>();
        var transition = DataAsset.Make<ScaleTransitionAsset>();
        transition._target = new(2);
        transition._duration = 0.2f;
        element._showTransition = transition;
        node.Active = true;
        int shown = 0;
        element.Shown += _ => shown++;
        element.IsMet = true;
        element.Refresh();
        game.Seconds(0.1f);
        Assert.InRange(node.LocalScale.X, 0.2f, 1.8f);
        game.Seconds(0.2f);
        Assert.Equal((1, 2), (shown, node.LocalScale.X));
        element.IsMet = false;
        element.Refresh();
        Assert.False(node.Active);
    }

    sealed class FakeElement(string id) : IUIElement
    {
        public bool IsShown;
        public string ID => id;
        public event Action<IShowable>? Shown;
        public event Action<IHideable>? Hidden;
        public void Show() { IsShown = true; Shown?.Invoke(this); }
        public void Hide() { IsShown = false; Hidden?.Invoke(this); }
    }

    [Fact]
    public void Elements_are_shown_and_hidden_by_their_names()
    {
        using var service = new UIService();
        FakeElement[] elements = [new("Heart"), new("Ember"), new("Pause")];
        foreach (var it in elements) service.Add(it);
        service.ShowAll();
        service.HideAllExcept([elements[1]]);
        Assert.Equal([false, true, false], elements.Select(it => it.IsShown));
        service.Show(service.Get("heart")!);
        Assert.True(elements[0].IsShown);
        service.Remove(elements[0]);
        Assert.Null(service.Get("Heart"));
    }

    /// A title without a message is centered. A line break in the data stays one.
    [Theory]
    [InlineData("Hello", "", "", "", "Hello")]
    [InlineData("Hello", "How are\\nyou?", "Hello", "How are\nyou?", "")]
    public void A_dialog_shows_the_texts_of_its_parameters(string title, string message, string expectedTitle, string expectedMessage, string expectedSingleMessage)
    {
        using var game = Headless.Start();
        var node = new Node("Dialog") { Active = false };
        var dialog = node.Add<DialogView>();
        WorldText CreateText(string name) => new Node(name, node).Add<WorldText>();
        (dialog.Title, dialog.Message, dialog.SingleMessage, dialog.YesButton) =
            (CreateText("Title"), CreateText("Message"), CreateText("Single"), CreateText("Yes"));
        node.Active = true;
        dialog.OnViewLoaded(new() { [DialogView.TitleKey] = title, [DialogView.MessageKey] = message, [DialogView.YesButtonKey] = "Yes" });
        Assert.Equal((expectedTitle, expectedMessage, expectedSingleMessage, "Yes"),
            (dialog.Title.Text, dialog.Message.Text, dialog.SingleMessage.Text, dialog.YesButton.Text));
    }
}
