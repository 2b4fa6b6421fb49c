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

    static void Build()
    {
        var root = new Node("Settings");
        var view = root.Add<SettingsView>();
        var sheet = CanvasUi.AddCanvas(view);
        CanvasUi.Image(sheet, "Ground", "", color: Styles.Page).Node.Rect!.Fill();

        var scroll = CanvasUi.ScrollView(sheet, "Rows", 0, -HeaderHeight / 2, Width + 40, 768 - HeaderHeight);
        (scroll.Node.Rect!.AnchorMin, scroll.Node.Rect.AnchorMax) = (new(0.5f, 0), new(0.5f, 1));
        (scroll.Node.Rect.ExtraSize, scroll.Node.Rect.AnchorOffset) = (new(Width + 40, -HeaderHeight), new(0, -HeaderHeight / 2));
        (scroll.Content!.Get<StackLayout>()!.Padding, scroll.Content.Get<StackLayout>()!.Spacing) = (new(0, 14, 0, 12), RowSpacing);  // no row is cut
        scroll.Node.Add<VUIAutoScroller>()._edgePadding = HeaderHeight + RowHeight;
        var rows = view._content = scroll.Content;

        Switch<MusicSection>(rows, Ids.AudioMusic, "note", "SETTINGS_MUSIC_LABEL");
        Switch<SoundEffectsSection>(rows, Ids.Audio, "sound", "SETTINGS_SOUND_LABEL");
        Switch<VoiceoversSection>(rows, Ids.AudioVoiceovers, "voice", "SETTINGS_VOICE_LABEL");
        Switch<AdvertisementsSection>(rows, Ids.Advertisements, "games", "SETTINGS_ADVERTISEMENTS_LABEL");
        Switch<FullScreenSection>(rows, "FullScreen", "screen", "SETTINGS_FULL_SCREEN_LABEL");
        // above all texts: when one of them folds up, this row must not slide under the finger
        Begin<SettingsSection>(rows, "Close", out var close);
        Press(close, "moon", "SETTINGS_CLOSE_LABEL").Node.Add<QuitButtonEffect>();
        Languages(rows);
        Text<HowToPlaySection>(rows, Ids.HowToPlay, "info", "SETTINGS_HOW_TO_PLAY_LABEL");
        LinkRow<HelpAndFaqOpenUrlButtonEffect>(rows, Ids.HelpAndFaq, "voice", "SETTINGS_HELP_BUTTON", SettingsUrlType.MoreFaq);
        Text<CreditsSection>(rows, Ids.Credits, "heart", "SETTINGS_CREDITS_LABEL");
        LinkRow<PrivacyPolicyButtonEffect>(rows, Ids.PrivacyPolicy, "lock", "SETTINGS_PRIVACY_POLICY_BUTTON", SettingsUrlType.PrivacyPolicy);
        LinkRow<UserAgreementButtonEffect>(rows, Ids.UserAgreement, "check", "SETTINGS_USER_AGREEMENT_BUTTON", SettingsUrlType.UserAgreement);
        LinkRow<RateThisAppButtonEffect>(rows, Ids.RateThisApp, "star", "SETTINGS_RATE_LABEL");
        LinkRow<OpenUrlButtonEffect>(rows, Ids.SocialWebsite, "home", "SETTINGS_WEBSITE_LABEL", SettingsUrlType.Vorel);
        LinkRow<OpenUrlButtonEffect>(rows, Ids.SocialFacebook, "grown", "SETTINGS_FACEBOOK_LABEL", SettingsUrlType.Facebook);
        LinkRow<OpenUrlButtonEffect>(rows, Ids.SocialYoutube, "play", "SETTINGS_YOUTUBE_LABEL", SettingsUrlType.Youtube);
        rows.Add<ESRBTag>()._tag = AgeRating(rows);
        Reset(rows);

        AddHeader(sheet);
        var links = sheet.Add<VorelSettingsNavigationLayout>();
        var home = sheet.FindChild("Head/HomeButton")!;
        links._navigationGroups = [home.Add<NavigationGroup>(), .. rows.Children.Select(row => row.Add<NavigationGroup>())];
        CanvasUi.Finish(root);
    }

    static void AddHeader(Node sheet)
    {
        var head = CanvasUi.Image(sheet, "Head", "", takesTaps: true, color: Panels.PaperColor).Node;
        (head.Rect!.AnchorMin, head.Rect.AnchorMax, head.Rect.Pivot) = (new(0, 1), new(1, 1), new(0.5f, 1));
        (head.Rect.ExtraSize, head.Rect.AnchorOffset) = (new(0, HeaderHeight), default);
        var rule = CanvasUi.Image(head, "Rule", "", color: Panels.PaperLineColor).Node.Rect!;
        rule.AnchorMin = default;
        rule.AnchorMax = new(1, 0);
        rule.ExtraSize = new(0, 2);
        rule.AnchorOffset = default;

        var home = CanvasUi.RoundButton(head, "HomeButton", "Home", 0, 0, "CLOSE");
        AnchorToSide(home.Node, 0, 82, -13);                           // where other screens have their back button
        var title = CanvasUi.Label(head, "Title", "", 0, 0, 500, 60, 28);
        var version = CanvasUi.Label(head, "VersionText", "", 0, 0, 180, 30, 14, Styles.Quiet, isBold: false, anchor: Alignment.Right);
        AnchorToSide(version.Node, 1, -118);
        version.Node.Add<SettingsVersionText>()._text = version;
        var header = head.Add<SettingsHeader>();
        header._title = title;
        header._homeButton = home.Node.Get<FlowButtonEffect>();
    }

    static void AnchorToSide(Node piece, float side, float x, float y = 0)
    {
        var rect = piece.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.AnchorOffset) = (new(side, 0.5f), new(side, 0.5f), new(x, y));
    }

    static T Begin<T>(Node rows, string id, out Node row) where T : SettingsSection, new()
    {
        row = CanvasUi.Box(rows, $"Row{rows.Children.Length:00}", 0, 0, Width, RowHeight);
        var section = row.Add<T>();
        (section.SectionId, section.SectionContainer) = (id, row);
        return section;
    }

    static void Label(Node row, string key) => row.FindChild("Label")!.Get<VUIText>()!._localizationKey = key;

    static void Switch<T>(Node rows, string id, string icon, string key) where T : ToggleSwitchSection, new()
    {
        var section = Begin<T>(rows, id, out var row);
        section._toggleSwitch = CanvasUi.Switch(row, "Toggle", icon, "", width: Width);
        Label(section._toggleSwitch.Node, key);
        Count(section._toggleSwitch.Node, id);
    }

    // Reports each change, to show which settings families need.
    static void Count(Node button, string id)
    {
        var report = button.Add<TelemetryButtonEffect>();
        (report._eventName, report._logReleasedEvent) = ("Settings_" + id, true);
    }

    // A link out of the game, behind the age gate.
    static void LinkRow<T>(Node rows, string id, string icon, string key, SettingsUrlType page = SettingsUrlType.None) where T : AgeGateButtonEffect, new()
    {
        Begin<SettingsSection>(rows, id, out var row);
        var effect = Press(row, icon, key).Node.Add<T>();
        if (effect is OpenUrlButtonEffect way) way._urlType = page;
    }

    static Node AgeRating(Node rows)
    {
        var row = CanvasUi.Box(rows, $"Row{rows.Children.Length:00}", 0, 0, Width, RowHeight);
        Press(row, "grown", "SETTINGS_AGE_RATING_LABEL").Node.Add<ESRBButtonEffect>();
        return row;
    }

    static VUIButton Press(Node row, string icon, string key)
    {
        var face = CanvasUi.IconRow(row, "Button", icon, "", 0, 0, Width, RowHeight);
        Label(face.Node, key);
        var button = face.Node.Add<VUIButton>();
        button.StateGraphic = face;
        return button;
    }

    // A heading that expands the content below it.
    static Node Expander(SettingsSection section, Node row, string icon, string key)
    {
        var column = row.Add<StackLayout>();
        (column.IsVertical, column.Stretches) = (true, true);
        var whole = CanvasUi.Image(row, "Ground", "Round");
        whole.Color = new(1, 1, 1, 0.85f);
        whole.Node.Rect!.Fill();
        whole.Node.Add<PreferredSize>().IgnoresLayout = true;

        var head = CanvasUi.IconRow(row, "Toggle", icon, "", 0, 0, Width, RowHeight);
        head.Color = new(1, 1, 1, 0);
        Label(head.Node, key);
        section._toggle = head.Node.Add<VUIToggleButton>();
        section._toggle.StateGraphic = head;
        section._toggle.DefaultStyleMask = 0;
        var sign = section._stateIndicator = head.Node.Add<SpriteSwapper>();
        sign._image = CanvasUi.Image(head.Node, "Sign", "Closed", Width / 2 - 58, color: Styles.Quiet);
        sign._sprites = [CanvasUi.Sprite("Closed"), CanvasUi.Sprite("Open")];

        var inside = CanvasUi.Box(row, "Inside", 0, 0, Width, 0);
        inside.Add<CanvasElementEvents>();
        inside.Add<VUIRectMask2D>();
        var fold = section._expandable = inside.Add<VUIExpandableLayoutElement>();
        fold._matchContentHeight = true;
        fold._openedWidth = Width;
        fold._closedWidth = Width;
        fold.Height = 0;
        var content = CanvasUi.Box(inside, "Content", 0, 0, Width - 80, 100);
        content.Rect!.AnchorMin = new(0.5f, 1);
        content.Rect.AnchorMax = new(0.5f, 1);
        content.Rect.Pivot = new(0.5f, 1);
        content.Rect.AnchorOffset = default;
        content.Active = false;
        fold._toggleObjects = [content];
        inside.Add<ScrollIntoView>().Row = row;
        return content;
    }

    static void Languages(Node rows)
    {
        var section = Begin<LanguageSection>(rows, Ids.Language, out var row);
        var content = Expander(section, row, "flag", "SETTINGS_LANGUAGE_LABEL");
        CanvasUi.Label(section._toggle!.Node, "Now", "", 190, 0, 200, RowHeight, 17, Styles.Quiet, isBold: false,
            anchor: Alignment.Right)._localizationKey = "SETTINGS_LANGUAGE_NOW";
        var grid = content.Add<Grid>();
        grid.Columns = 2;
        grid.CellSize = new(320, CanvasUi.MinTouchSize);
        grid.Spacing = new(20, 14);
        grid.Padding = new(0, 24, 0, 6);
        grid.Alignment = Alignment.Top;
        content.Add<AutoSize>().Height = true;
        section._toggleGroup = content.Add<VUIToggleGroup>();
        // outside the group, whose children are created anew
        var template = CanvasUi.ToggleButton<LanguageToggleButton>(row, "LanguageButton", "", width: 320);
        Count(template.Node, Ids.Language);
        template.Node.Active = false;
        section._buttonTemplate = template;
    }

    static void Text<T>(Node rows, string id, string icon, string key) where T : TextSection, new()
    {
        var section = Begin<T>(rows, id, out var row);
        var content = Expander(section, row, icon, key);
        var column = content.Add<StackLayout>();
        column.IsVertical = true;
        column.Stretches = true;
        column.Padding = new(0, 24, 0, 4);
        content.Add<AutoSize>().Height = true;
        var text = section._text = content.Add<VUITextContent>();
        text._textAlignment = section is CreditsSection ? Alignment.Top : Alignment.TopLeft;
        text._fontData = new() { Font = Resources.LoadRequired<Font>("Fonts/VelmoraRound-Regular"), Size = 23 };
        var pools = CanvasUi.Box(row, "Pools", 0, 0, 0, 0);
        pools.Add<PreferredSize>().IgnoresLayout = true;
        (text._textPool, text._imagePool) = (pools.Add<VUITextPool>(), pools.Add<VUIImagePool>());
        text._textPool._color = ToColor(Hex(Paints.Letters));
    }

    static void Reset(Node rows)
    {
        SettingsConfiguration.ResetHandler ??= new(GenericFunctions.ResetGame);
        var section = Begin<ResetSection>(rows, Ids.Reset, out var row);
        section._button = Press(row, "again", "SETTINGS_RESET_LABEL");
    }
}

/// <summary>Scrolls the page so that a section that has opened begins at the top.</summary>
sealed class ScrollIntoView : Component
{
    const float Time = 0.25f, RowSpacing = 4;                       // same as between the rows

    [Stored] public Node Row = null!;

    protected override void OnEnabled() => Node.Get<VUIExpandableLayoutElement>()!.Opened += Move;
    protected override void OnDisabled() => Node.Get<VUIExpandableLayoutElement>()!.Opened -= Move;

    void Move()
    {
        if (Node.FindUp<VUIScrollRect>() is not { Content.Rect: { } page } scroll) return;
        Vector3[] whole = page.Corners(), window = scroll.Node.Rect!.Corners(), row = Row.Rect!.Corners();
        float hidden = whole[2].Y - whole[0].Y - (window[2].Y - window[0].Y);
        if (hidden <= 0) return;
        float gap = RowSpacing * (whole[2].Y - whole[0].Y) / page.Size.Y;
        float to = 1 - Math.Clamp((whole[2].Y - row[2].Y - gap) / hidden, 0, 1);
        Tween.Value(this, () => scroll.Position.Y, it => scroll.Position = scroll.Position with { Y = it }, to, Time).With(Ease.OutQuad);
    }
}

public class FullScreenSection : ToggleSwitchSection
{
    const float Pause = 0.5f;                                       // a double click is over by then

    bool isFullScreen;
    float left;

    public override bool LoadState() => isFullScreen = Host.IsFullScreen;

    // Delayed, because the window moves under the mouse: the rest of a double click would hit the switch again and turn it back.
    public override void SaveState(bool isOn) => left = isOn == Host.IsFullScreen ? 0 : Pause;

    // F11 changes it too. Reacts only to changes, since a window takes a moment to do what the switch says.
    protected override void OnFrame()
    {
        if (left > 0 && (left -= Time.RealDelta) <= 0) Apply();
        if (isFullScreen != Host.IsFullScreen) _toggleSwitch?.IsOn = LoadState();
    }

    void Apply() => Host.IsFullScreen = _toggleSwitch!.IsOn;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (left > 0) Apply();
    }
}

/// <summary>Ends the game. In full screen a parent with only a mouse has no other way.</summary>
public class QuitButtonEffect : VUIButtonEffect
{
    public override void OnButtonReleased(IVUIButton button) => Host.Quit();
}
