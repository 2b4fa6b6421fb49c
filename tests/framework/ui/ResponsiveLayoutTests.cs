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
    public void Nodes_adapt_to_the_aspect_ratio(int width, int height, bool isNarrow, float size)
    {
        using var fixture = new WidgetFixture(width, height);
        var (narrow, grown) = (new Node("Narrow"), new Node("Grown"));
        var home = new Node("Home") { Active = false };
        var it = home.Add<AspectRatioTransform>();
        it._transformerEntries =
        [
            new() { _aspectMin = new(4, 3), _aspectMax = new(16, 9), _activators = [new() { _roots = [narrow], _isActive = true }],
            _transformables = [new() { _roots = [grown], _scale = true, _scaleRange = new(1, 2.0f) }] },
            new() { _aspectMin = new(16, 9), _aspectMax = new(3, 1), _activators = [new() { _roots = [narrow], _isActive = false }] },
        ];
        home.Active = true;
        Assert.Equal(isNarrow, narrow.Active);
        Assert.Equal(size, grown.LocalScale.X, 0.05f);
    }

    [Theory]
    [InlineData(1024, 768, 1, 200)]
    [InlineData(768, 1024, 2, 200 * 1024 / 768f)]
    public void Portrait_windows_have_their_own_scale(int width, int height, float scale, float tall)
    {
        using var fixture = new WidgetFixture(width, height);
        var home = new Node("Home") { Active = false };
        var it = home.Add<OrientationSpecificScaler>();
        (it._orientation, it._scale) = (OrientationSpecificScaler.Orientation.Portrait, new(2));
        home.Active = true;
        Assert.Equal(scale, home.LocalScale.X);
        var page = new Node("Page", rect: true);
        page.Rect!.ExtraSize = new(100, 200);
        page.Add<AspectRatioHeightScaler>();
        Assert.Equal(tall, page.Rect.ExtraSize.Y, 0.01f);
    }

    [Fact]
    public void Heights_follow_container_and_parent()
    {
        using var fixture = new ToolkitFixture();
        var box = ToolkitFixture.Box(fixture.Root, 0, 0, 300, 200);
        var part = ToolkitFixture.Box(box, 0, 0, 50, 50);
        var scaler = part.Add<RelativeHeightScaler>();
        scaler._containerRect = box;
        scaler.CacheCurrentValues();
        var whole = ToolkitFixture.Box(box, 0, 0, 50, 10);
        var fitted = whole.Add<UIScaleToParent>();
        box.Rect!.ExtraSize = new(300, 400);
        scaler.Scale();
        fitted.FitToParent();
        Assert.Equal((100, 400), (part.Rect!.ExtraSize.Y, whole.Rect!.ExtraSize.Y));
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
        var asked = Vorel.Permissions.Permissions.NativePopupBounds;
        float area = 0;
        foreach (var box in boxes)
        {
            Vector3 apart = Vector3.Abs(box.Node.Position - asked.Center), reach = (box.Size + asked.Size) / 2;
            Assert.True(apart.X > reach.X - 1 || apart.Y > reach.Y - 1);
            area += box.Size.X * box.Size.Y;
        }
        Assert.Equal(1024 * 768 - asked.Size.X * asked.Size.Y, area, 1f);
        var offset = Vorel.Permissions.Permissions.NativeOkButtonBounds.Center - guide.Arrow.Position;
        Assert.Equal(1, Vector3.Dot(guide.Arrow.Up, Vector3.Normalize(offset with { Z = 0 })), 1e-4f);
    }

    /// The font size may depend on the language and the window's orientation.
    [Theory]
    [InlineData("en", 18), InlineData("de", 40)]
    public void A_language_may_have_its_own_font(string language, int size)
    {
        using var fixture = new ToolkitFixture();
        CoreServices.Set<ILocalizationService>(new LocalizationService(null) { Locale = Locale.Parse(language)! });
        var node = ToolkitFixture.Box(fixture.Root, 0, 0);
        node.Active = false;
        var label = node.Add<Engine.Canvases.Label>();
        label.FontSize = 40;
        var it = node.Add<AdjustTextBasedOnLocale>();
        it._textToAdjust = label;
        it._overrideData =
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
        var page = ToolkitFixture.Box(fixture.Root, 0, 0);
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
        var purse = node.Add<ConditionalElement>();
        var growth = DataAsset.Make<ScaleTransitionAsset>();
        growth._target = new(2);
        growth._duration = 0.2f;
        purse._showTransition = growth;
        node.Active = true;
        int shown = 0;
        purse.Shown += _ => shown++;
        purse.IsMet = true;
        purse.Refresh();
        game.Seconds(0.1f);
        Assert.InRange(node.LocalScale.X, 0.2f, 1.8f);
        game.Seconds(0.2f);
        Assert.Equal((1, 2), (shown, node.LocalScale.X));
        purse.IsMet = false;
        purse.Refresh();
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
        FakeElement[] all = [new("Heart"), new("Ember"), new("Pause")];
        foreach (var it in all) service.Add(it);
        service.ShowAll();
        service.HideAllExcept([all[1]]);
        Assert.Equal([false, true, false], all.Select(it => it.IsShown));
        service.Show(service.Get("heart")!);
        Assert.True(all[0].IsShown);
        service.Remove(all[0]);
        Assert.Null(service.Get("Heart"));
    }

    /// A title without a message is centered. A line break in the data stays one.
    [Theory]
    [InlineData("Hello", "", "", "", "Hello")]
    [InlineData("Hello", "How are\\nyou?", "Hello", "How are\nyou?", "")]
    public void A_dialog_shows_the_texts_of_its_parameters(string title, string message, string first, string second, string single)
    {
        using var game = Headless.Start();
        var node = new Node("Dialog") { Active = false };
        var dialog = node.Add<DialogView>();
        WorldText Words(string name) => new Node(name, node).Add<WorldText>();
        (dialog.Title, dialog.Message, dialog.SingleMessage, dialog.YesButton) = (Words("Title"), Words("Message"), Words("Single"), Words("Yes"));
        node.Active = true;
        dialog.OnViewLoaded(new() { [DialogView.TitleKey] = title, [DialogView.MessageKey] = message, [DialogView.YesButtonKey] = "Yes" });
        Assert.Equal((first, second, single, "Yes"), (dialog.Title.Text, dialog.Message.Text, dialog.SingleMessage.Text, dialog.YesButton.Text));
    }
}
