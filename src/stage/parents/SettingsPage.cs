using Engine.Canvases;
using Vorel.Settings.ButtonEffects;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.Settings.Languages;
using Vorel.Settings.LocalizedTextFile;
using Vorel.Settings.Navigation;
using Vorel.Settings.UI;
using Vorel.Settings.Views;
using Vorel.Settings.Views.Sections;
using Vorel.UI;
using Vorel.UI.ButtonEffects;
using Vorel.UI.Navigation;
using Vorel.UI.Utilities;
using Ids = Vorel.Settings.Configurations.SettingsConfiguration.SectionIds;

namespace Velmora.Stage;

/// <summary>The settings page for parents: one list of rows, without subpages.</summary>
sealed class SettingsPage : StageModule
{
    const float Width = 760, RowHeight = 84, HeaderHeight = 138, RowSpacing = 4;

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Settings", Build);
        registry.AddAsset(SettingsInitializer.OverrideConfigPath, () =>
        {
            var settings = DataAsset.Make<SettingsConfiguration>();
            settings.HomeButtonFlowAction = "GO_TO_MAIN_MENU";
            settings._privacyPolicy = DataAsset.Make<PrivacyPolicyConfiguration>();
            settings._userAgreement = DataAsset.Make<UserAgreementConfiguration>();
            settings._helpAndFaq = DataAsset.Make<HelpAndFaqConfiguration>();
            return settings;
        });
    }

    // A heading has no background of its own: it darkens that of its section as much as other rows darken theirs.
    static StateColors HeadingColors => new()
    {
        Normal = default, Focused = default, Disabled = default, Hovered = new(1, 1, 1, 0.04f), Pressed = new(1, 1, 1, 0.2f)
    };

    static void Build()
    {
        var root = new Node("Settings");
        var view = root.Add<SettingsView>();
        var canvas = CanvasUi.AddCanvas(view);
        CanvasUi.Image(canvas, "Ground", "", color: Styles.Page).Node.Rect!.Fill();

        var scroll = CanvasUi.ScrollView(canvas, "Rows", 0, -HeaderHeight / 2, Width + 40, 768 - HeaderHeight);
        (scroll.Node.Rect!.AnchorMin, scroll.Node.Rect.AnchorMax) = (new(0.5f, 0), new(0.5f, 1));
        (scroll.Node.Rect.ExtraSize, scroll.Node.Rect.AnchorOffset) = (new(Width + 40, -HeaderHeight), new(0, -HeaderHeight / 2));
        (scroll.Content!.Get<StackLayout>()!.Padding, scroll.Content.Get<StackLayout>()!.Spacing) = (new(0, 14, 0, 12), RowSpacing);  // no row is cut
        scroll.Node.Add<VUIAutoScroller>()._edgePadding = HeaderHeight + RowHeight;
        var rows = view._content = scroll.Content;

        AddSwitch<MusicSection>(rows, Ids.AudioMusic, "note", "SETTINGS_MUSIC_LABEL");
        AddSwitch<SoundEffectsSection>(rows, Ids.Audio, "sound", "SETTINGS_SOUND_LABEL");
        AddSwitch<VoiceoversSection>(rows, Ids.AudioVoiceovers, "voice", "SETTINGS_VOICE_LABEL");
        AddSwitch<AdvertisementsSection>(rows, Ids.Advertisements, "games", "SETTINGS_ADVERTISEMENTS_LABEL");
        AddSwitch<FullScreenSection>(rows, "FullScreen", "screen", "SETTINGS_FULL_SCREEN_LABEL");
        // above all texts: when one of them folds up, this row must not slide under the finger
        AddSection<SettingsSection>(rows, "Close", out var close);
        AddButton(close, "moon", "SETTINGS_CLOSE_LABEL").Node.Add<QuitButtonEffect>();
        AddLanguages(rows);
        AddText<HowToPlaySection>(rows, Ids.HowToPlay, "info", "SETTINGS_HOW_TO_PLAY_LABEL");
        AddLink<HelpAndFaqOpenUrlButtonEffect>(rows, Ids.HelpAndFaq, "voice", "SETTINGS_HELP_BUTTON", SettingsUrlType.MoreFaq);
        AddText<CreditsSection>(rows, Ids.Credits, "heart", "SETTINGS_CREDITS_LABEL");
        AddLink<PrivacyPolicyButtonEffect>(rows, Ids.PrivacyPolicy, "lock", "SETTINGS_PRIVACY_POLICY_BUTTON", SettingsUrlType.PrivacyPolicy);
        AddLink<UserAgreementButtonEffect>(rows, Ids.UserAgreement, "check", "SETTINGS_USER_AGREEMENT_BUTTON", SettingsUrlType.UserAgreement);
        AddLink<RateThisAppButtonEffect>(rows, Ids.RateThisApp, "star", "SETTINGS_RATE_LABEL");
        AddLink<OpenUrlButtonEffect>(rows, Ids.SocialWebsite, "home", "SETTINGS_WEBSITE_LABEL", SettingsUrlType.Vorel);
        AddLink<OpenUrlButtonEffect>(rows, Ids.SocialFacebook, "grown", "SETTINGS_FACEBOOK_LABEL", SettingsUrlType.Facebook);
        AddLink<OpenUrlButtonEffect>(rows, Ids.SocialYoutube, "play", "SETTINGS_YOUTUBE_LABEL", SettingsUrlType.Youtube);
        rows.Add<ESRBTag>()._tag = AddAgeRating(rows);
        AddReset(rows);

        AddHeader(canvas);
        var navigation = canvas.Add<VorelSettingsNavigationLayout>();
        var home = canvas.FindChild("Head/HomeButton")!;
        navigation._navigationGroups = [home.Add<NavigationGroup>(), .. rows.Children.Select(row => row.Add<NavigationGroup>())];
        CanvasUi.Finish(root);
    }

    static void AddHeader(Node canvas)
    {
        var head = CanvasUi.Image(canvas, "Head", "", takesTaps: true, color: Panels.PaperColor).Node;
        (head.Rect!.AnchorMin, head.Rect.AnchorMax, head.Rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (head.Rect.ExtraSize, head.Rect.AnchorOffset) = (new(0, HeaderHeight), default);
        var line = CanvasUi.Image(head, "Rule", "", color: Panels.PaperLineColor).Node.Rect!;
        line.AnchorMin = default;
        line.AnchorMax = new(1, 0);
        line.ExtraSize = new(0, 2);
        line.AnchorOffset = default;

        var home = CanvasUi.RoundButton(head, "HomeButton", "Home", 0, 0, "CLOSE");
        AnchorToSide(home.Node, 0, 82, -13);                           // where other screens have their back button
        var title = CanvasUi.Label(head, "Title", "", 0, 0, 500, 60, 28);
        var version = CanvasUi.Label(head, "VersionText", "", 0, 0, 180, 30, 14, Styles.Quiet, isBold: false, alignment: Alignment.Right);
        AnchorToSide(version.Node, 1, -118);
        version.Node.Add<SettingsVersionText>()._text = version;
        var header = head.Add<SettingsHeader>();
        header._title = title;
        header._homeButton = home.Node.Get<FlowButtonEffect>();
    }

    static void AnchorToSide(Node node, float side, float x, float y = 0)
    {
        var rect = node.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.AnchorOffset) = (new(side, 0.5f), new(side, 0.5f), new(x, y));
    }

    static T AddSection<T>(Node rows, string id, out Node row) where T : SettingsSection, new()
    {
        row = CanvasUi.Box(rows, $"Row{rows.Children.Length:00}", 0, 0, Width, RowHeight);
        var section = row.Add<T>();
        (section.SectionId, section.SectionContainer) = (id, row);
        return section;
    }

    static void SetLabel(Node row, string key) => row.FindChild("Label")!.Get<VUIText>()!._localizationKey = key;

    static void AddSwitch<T>(Node rows, string id, string icon, string key) where T : ToggleSwitchSection, new()
    {
        var section = AddSection<T>(rows, id, out var row);
        section._toggleSwitch = CanvasUi.Switch(row, "Toggle", icon, "", width: Width);
        SetLabel(section._toggleSwitch.Node, key);
        AddTelemetry(section._toggleSwitch.Node, id);
    }

    // Reports each change, to show which settings families need.
    static void AddTelemetry(Node button, string id)
    {
        var telemetry = button.Add<TelemetryButtonEffect>();
        (telemetry._eventName, telemetry._logReleasedEvent) = ("Settings_" + id, true);
    }

    // A link out of the game, behind the age gate.
    static void AddLink<T>(Node rows, string id, string icon, string key, SettingsUrlType page = SettingsUrlType.None) where T : AgeGateButtonEffect, new()
    {
        AddSection<SettingsSection>(rows, id, out var row);
        var effect = AddButton(row, icon, key).Node.Add<T>();
        if (effect is OpenUrlButtonEffect link) (link._urlType, link._useNativeWebView) = (page, true);
    }

    static Node AddAgeRating(Node rows)
    {
        var row = CanvasUi.Box(rows, $"Row{rows.Children.Length:00}", 0, 0, Width, RowHeight);
        AddButton(row, "grown", "SETTINGS_AGE_RATING_LABEL").Node.Add<ESRBButtonEffect>()._useNativeWebView = true;
        return row;
    }

    static VUIButton AddButton(Node row, string icon, string key)
    {
        var graphic = CanvasUi.IconRow(row, "Button", icon, "", 0, 0, Width, RowHeight);
        SetLabel(graphic.Node, key);
        var button = CanvasUi.AddControl<VUIButton>(graphic.Node);
        button.StateGraphic = graphic;
        return button;
    }

    // A heading that expands the content below it.
    static Node AddExpander(SettingsSection section, Node row, string icon, string key)
    {
        var column = row.Add<StackLayout>();
        (column.IsVertical, column.Stretches) = (true, true);
        var background = CanvasUi.Image(row, "Ground", "Round");
        background.Color = new(1, 1, 1, 0.85f);
        background.Node.Rect!.Fill();
        background.Node.Add<PreferredSize>().IgnoresLayout = true;

        var head = CanvasUi.IconRow(row, "Toggle", icon, "", 0, 0, Width, RowHeight);
        head.Color = new(0, 0, 0);
        SetLabel(head.Node, key);
        section._toggle = CanvasUi.AddControl<VUIToggleButton>(head.Node);
        section._toggle.StateGraphic = head;
        section._toggle.DefaultStyleMask = 0;
        section._toggle.Colors = HeadingColors;
        var indicator = section._stateIndicator = head.Node.Add<SpriteSwapper>();
        indicator._image = CanvasUi.Image(head.Node, "Sign", "Closed", Width / 2 - 58, color: Styles.Quiet);
        indicator._sprites = [CanvasUi.Sprite("Closed"), CanvasUi.Sprite("Open")];

        var inside = CanvasUi.Box(row, "Inside", 0, 0, Width, 0);
        inside.Add<CanvasElementEvents>();
        inside.Add<VUIRectMask2D>();
        var expandable = section._expandable = inside.Add<VUIExpandableLayoutElement>();
        expandable._matchContentHeight = true;
        expandable._openedWidth = Width;
        expandable._closedWidth = Width;
        expandable.Height = 0;
        var content = CanvasUi.Box(inside, "Content", 0, 0, Width - 80, 100);
        content.Rect!.AnchorMin = new(0.5f, 1);
        content.Rect.AnchorMax = new(0.5f, 1);
        content.Rect.Pivot = new(0.5f, 1);
        content.Rect.AnchorOffset = default;
        content.Active = false;
        expandable._toggleObjects = [content];
        inside.Add<ScrollIntoView>().Row = row;
        return content;
    }

    static void AddLanguages(Node rows)
    {
        var section = AddSection<LanguageSection>(rows, Ids.Language, out var row);
        var content = AddExpander(section, row, "flag", "SETTINGS_LANGUAGE_LABEL");
        CanvasUi.Label(section._toggle!.Node, "Now", "", 190, 0, 200, RowHeight, 17, Styles.Quiet, isBold: false,
            alignment: Alignment.Right)._localizationKey = "SETTINGS_LANGUAGE_NOW";
        var grid = content.Add<Grid>();
        grid.Columns = 2;
        grid.CellSize = new(320, CanvasUi.MinTouchSize);
        grid.Spacing = new(20, 14);
        grid.Padding = new(0, 24, 0, 6);
        grid.Alignment = Alignment.Top;
        content.Add<AutoSize>().FitsHeight = true;
        section._toggleGroup = content.Add<VUIToggleGroup>();
        // outside the group, whose children are created anew
        var template = CanvasUi.ToggleButton<LanguageToggleButton>(row, "LanguageButton", "", width: 320);
        AddTelemetry(template.Node, Ids.Language);
        template.Node.Active = false;
        section._buttonTemplate = template;
    }

    static void AddText<T>(Node rows, string id, string icon, string key) where T : TextSection, new()
    {
        var section = AddSection<T>(rows, id, out var row);
        var content = AddExpander(section, row, icon, key);
        var column = content.Add<StackLayout>();
        column.IsVertical = true;
        column.Stretches = true;
        column.Padding = new(0, 24, 0, 4);
        content.Add<AutoSize>().FitsHeight = true;
        var text = section._text = content.Add<VUITextContent>();
        text._textAlignment = section is CreditsSection ? Alignment.Top : Alignment.TopLeft;
        text._fontData = new() { Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Regular"), Size = 23 };
        var pools = CanvasUi.Box(row, "Pools", 0, 0, 0, 0);
        pools.Add<PreferredSize>().IgnoresLayout = true;
        (text._textPool, text._imagePool) = (pools.Add<VUITextPool>(), pools.Add<VUIImagePool>());
        text._textPool._color = ToColor(Hex(Paints.TextColor));
    }

    static void AddReset(Node rows)
    {
        SettingsConfiguration.ResetHandler ??= new(GenericFunctions.ResetGame);
        var section = AddSection<ResetSection>(rows, Ids.Reset, out var row);
        section._button = AddButton(row, "again", "SETTINGS_RESET_LABEL");
    }
}

/// <summary>Scrolls the page so that a section that has opened begins at the top.</summary>
sealed class ScrollIntoView : Component
{
    const float Duration = 0.25f, RowSpacing = 4;                   // same as between the rows

    [Stored] public Node Row = null!;

    protected override void OnEnabled() => Node.Get<VUIExpandableLayoutElement>()!.Opened += Scroll;
    protected override void OnDisabled() => Node.Get<VUIExpandableLayoutElement>()!.Opened -= Scroll;

    void Scroll()
    {
        if (Node.FindUp<VUIScrollRect>() is not { Content.Rect: { } page } scroll) return;
        Layout.Rebuild(scroll.Content!);                            // after long frames the last step is not yet laid out
        Vector3[] content = page.Corners(), window = scroll.Node.Rect!.Corners(), row = Row.Rect!.Corners();
        float scrollRange = content[2].Y - content[0].Y - (window[2].Y - window[0].Y);
        if (scrollRange <= 0) return;
        float gap = RowSpacing * (content[2].Y - content[0].Y) / page.Size.Y;
        float target = 1 - Math.Clamp((content[2].Y - row[2].Y - gap) / scrollRange, 0, 1);
        Tween.Value(this, () => scroll.Position.Y, it => scroll.Position = scroll.Position with { Y = it }, target, Duration).With(Ease.OutQuad);
    }
}

public class FullScreenSection : ToggleSwitchSection
{
    const float ApplyDelay = 0.5f;                                  // a double click is over by then

    bool isFullScreen;
    float remainingDelay;

    public override bool LoadState() => isFullScreen = Host.IsFullScreen;

    // Delayed, because the window moves under the mouse: the rest of a double click would hit the switch again and turn it back.
    public override void SaveState(bool isOn) => remainingDelay = isOn == Host.IsFullScreen ? 0 : ApplyDelay;

    // F11 changes it too. Reacts only to changes, since a window takes a moment to do what the switch says.
    protected override void OnFrame()
    {
        if (remainingDelay > 0 && (remainingDelay -= Time.RealDelta) <= 0) Apply();
        if (isFullScreen != Host.IsFullScreen) _toggleSwitch?.IsOn = LoadState();
    }

    void Apply() => Host.IsFullScreen = _toggleSwitch!.IsOn;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (remainingDelay > 0) Apply();
    }
}

/// <summary>Ends the game. In full screen a parent with only a mouse has no other way.</summary>
public class QuitButtonEffect : VUIButtonEffect
{
    public override void OnButtonReleased(IVUIButton button) => Host.Quit();
}
