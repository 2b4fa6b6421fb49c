using System.Numerics;
using Engine;
using Engine.Canvases;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.UI;
using Vorel.Cameras;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Settings.ButtonEffects;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.Settings.Views.Sections;
using Vorel.UI;
using Vorel.UI.ButtonEffects;

namespace Velmora.Tests.Pictures;

/// The parents' pages, used by finger and by keyboard.
public class ParentsTests
{
    static Headless Start(int width = 1280, int height = 720)
    {
        var game = Headless.Start(options => (options.Stage, options.Width, options.Height) = (Trial.Stage, width, height));
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);                // whichever scene comes first
        Scenes.LoadNow("GateTrial");
        game.Until(() => FlowManager.Instance.CurrentView?.State == ViewStateId.Opened);
        RunUntilIdle(game);
        return game;
    }

    static void RunUntilIdle(Headless game)
    {
        game.Frame(3);
        game.Until(() => !FlowManager.Instance.IsBusy);
        game.Seconds(NavigationKeys.ReactionTime);                  // players look first
    }

    static Node View => FlowManager.Instance.CurrentView!.Node;

    static void Tap(Headless game, string name)
    {
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(View.FindAll<Node>().First(it => it.Name == name).Position);
        game.Tap(position.X, position.Y);
        RunUntilIdle(game);
    }

    static AgeGate Gate => View.Find<AgeGate>()!;

    [Fact]
    public void The_gate_lets_correct_answers_pass_and_sends_wrong_ones_back()
    {
        using var game = Start();
        Tap(game, "Sequence");
        string answer = ((SequenceChallenge)Gate.Challenge!).Answer;
        foreach (char digit in answer) Tap(game, $"Key{digit}");
        Assert.Equal(AgeGateChallengeResult.Success, Gate.Result);
        game.Seconds(1.2f);
        RunUntilIdle(game);
        Assert.Equal("Sequence: Success", View.Find<VUIText>()!.Value);

        Tap(game, "Sequence");
        for (int attempt = 0; attempt < 2; attempt++)
        {
            string wrong = ((SequenceChallenge)Gate.Challenge!).Answer == "1111" ? "Key2" : "Key1";
            for (int i = 0; i < 4; i++) Tap(game, wrong);
            game.Seconds(1.2f);
            RunUntilIdle(game);
        }
        Assert.Equal("Sequence: Failed", View.Find<VUIText>()!.Value);
        Tap(game, "Shape");
        game.Press(Keys.Escape);
        RunUntilIdle(game);
        Assert.Equal("Shape: Cancelled", View.Find<VUIText>()!.Value);
    }

    [Theory]
    [InlineData("Shape", 1024, 768)]
    [InlineData("ShapeImage", 1280, 720)]
    [InlineData("ExitGate", 1680, 720)]
    [InlineData("ExitShapeImage", 1024, 768)]
    [InlineData("Age", 1280, 720)]
    public void Every_question_has_its_keys_on_the_card(string type, int width, int height)
    {
        using var game = Start(width, height);
        Tap(game, type);
        var card = View.FindAll<Node>().First(it => it.Name == "Paper").Rect!.Corners();
        VUIButton[] keys = [.. Gate.Node.Find<AgeGateKeypad>()!.Buttons.Where(it => it.Node.ActiveInTree)];
        Assert.Equal(type == "Age" ? 10 : type.StartsWith("Exit", StringComparison.Ordinal) ? 3 : 4, keys.Length);
        foreach (var corners in keys.Select(key => key.Node.Rect!.Corners()))
        {
            Assert.InRange(corners[0].X, card[0].X, card[2].X);
            Assert.InRange(corners[2].Y, card[0].Y, card[2].Y);
            Assert.True(corners[2].X - corners[0].X >= 80);
        }
        if (Gate.Challenge is IAnswerableChallenge shapes) Assert.Single(keys, key => key.Text!.Value == shapes.Answer);
    }

    [Fact]
    public void The_card_shakes_at_a_wrong_shirt()
    {
        using var game = Start();
        Tap(game, "ExitGate");
        var ui = View.Find<AgeGateViewUi>()!;
        float before = ui.Background!.Position.X;
        ui.DoFailFeedback();
        game.Frame(3);
        Assert.NotEqual(before, ui.Background.Position.X, 0.01f);
    }

    /// The page is already behind the parental gate, and its content needs no internet.
    [Theory]
    [InlineData("en"), InlineData("de"), InlineData("fr"), InlineData("es")]
    public void Parents_read_every_text_offline(string language)
    {
        using var game = Start();
        Web.IsReachable = false;
        Tap(game, "Settings");
        var texts = CoreServices.Get<ILocalizationService>()!;
        texts.PreferredLocale = texts.Locale = Locale.Parse(language)!;
        RunUntilIdle(game);
        string[] titles = [.. View.FindAll<UrlAltPopupButtonEffect>().Where(it => it.Text != "").Select(it => it.Title)];
        Assert.Equal(3, titles.Distinct().Count());
        foreach (string title in titles)
        {
            var row = View.FindAll<UrlAltPopupButtonEffect>().Single(it => it.Title == title);
            InputDispatcher.Current!.Press(row.Node.Get<VUIButton>()!);
            RunUntilIdle(game);
            Assert.Equal("DIALOG_PROMPT", FlowManager.Instance.CurrentView!.Key);
            Assert.Contains(View.FindAll<VUIText>(), text => text.Value == title);
            Assert.True(View.FindAll<VUIText>().Sum(text => text.Value.Length) > 200);
            game.Press(Keys.Escape);
            RunUntilIdle(game);
        }
    }

    [Fact]
    public void A_web_page_opens_only_behind_the_parental_gate()
    {
        using var game = Start();
        SettingsInitializer.Configuration!.LoadFromJsonString("""{"PrivacyPolicyUrl": {"DEFAULT": "https://parents.invalid"}}""");
        Tap(game, "Settings");
        InputDispatcher.Current!.Press(View.Find<PrivacyPolicyButtonEffect>()!.Node.Get<VUIButton>()!);
        RunUntilIdle(game);
        Assert.Equal("AGE_GATE", FlowManager.Instance.CurrentView!.Key);
    }

    [Fact]
    public void Every_row_of_the_settings_clicks()
    {
        using var game = Start();
        Tap(game, "Settings");
        Assert.All(View.FindAll<Control>(), it => Assert.NotNull(it.Node.Get<SoundButtonEffect>()));
    }

    [Fact]
    public void The_page_scrolls_to_what_the_keys_focus()
    {
        using var game = Start();
        Tap(game, "Settings");
        var window = View.Find<VUIScrollRect>()!.Node.Rect!;
        for (int i = 0; i < 11; i++)
        {
            game.Press(Keys.Down);
            game.Seconds(0.6f);
            if (InputDispatcher.Current!.Focused is not { } row || row.Node.FindUp<VUIScrollRect>() == null) continue;
            Vector3[] visibleArea = window.Corners(), rowCorners = row.Node.Rect!.Corners();
            Assert.InRange(rowCorners[0].Y, visibleArea[0].Y - 1, visibleArea[2].Y);
            Assert.InRange(rowCorners[2].Y, visibleArea[0].Y, visibleArea[2].Y + 1);
        }
        Assert.True(View.Find<VUIScrollRect>()!.Position.Y < 0.5f);
    }

    /// The list gets shorter, so another row is under the finger.
    [Theory, InlineData(typeof(HowToPlaySection)), InlineData(typeof(CreditsSection))]
    public void A_second_press_after_collapsing_a_text_does_not_quit_the_game(Type sectionType)
    {
        using var game = Start();
        Tap(game, "Settings");
        var heading = View.FindAll<SettingsSection>().Single(it => it.GetType() == sectionType)._toggle!;
        heading.IsOn = true;
        game.Seconds(1);
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(heading.Node.Position);
        for (int i = 0; i < 2; i++)
        {
            game.Tap(position.X, position.Y);
            game.Seconds(0.6f);
        }
        Assert.False(Headless.IsOver);
    }

    [Fact]
    public void Switches_are_kept_and_a_language_changes_the_page()
    {
        using var game = Start();
        Tap(game, "Settings");
        var music = View.FindAll<VUIToggleSwitch>()[0];
        Assert.True(music.IsOn);
        game.Press(Keys.Down);                                      // shows the focus
        Assert.Equal(music, InputDispatcher.Current!.Focused);
        game.Press(Keys.Return);
        Assert.False(UserPreferences.MusicEnabled);
        for (int i = 0; i < 5; i++) game.Press(Keys.Down);
        game.Press(Keys.Return);
        game.Seconds(0.6f);
        Tap(game, "de");
        Assert.Contains(View.FindAll<VUIText>(), text => text.Value == "Musik");

        game.Press(Keys.Escape);
        RunUntilIdle(game);
        Tap(game, "Settings");
        Assert.False(View.FindAll<VUIToggleSwitch>()[0].IsOn);
    }
}
