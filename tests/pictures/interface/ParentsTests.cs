using Engine;
using Engine.Canvases;
using Velmora.Stage;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Settings.ButtonEffects;
using Vorel.Settings.Configurations;
using Vorel.Settings.Initialization;
using Vorel.Settings.Views;
using Vorel.Settings.Views.Sections;
using Vorel.UI;

namespace Velmora.Tests.Pictures;

/// The grown-ups' corner, used by finger and by keys.
public class ParentsTests
{
    static Headless Start(int width = 1280, int height = 720)
    {
        var game = Headless.Start(options => (options.Stage, options.Width, options.Height) = (StageModule.Of(typeof(Ui).Assembly), width, height));
        foreach (var root in Scenes.Loaded[0].Roots) EngineObject.Destroy(root);                // whichever scene happens to be the first
        Scenes.LoadNow("GateTrial");
        game.Until(() => FlowManager.Instance.CurrentView?.State == ViewStateId.Opened);
        Rest(game);
        return game;
    }

    static void Rest(Headless game)
    {
        game.Frame(3);
        game.Until(() => !FlowManager.Instance.IsBusy);
        game.Frame(3);
    }

    static Node View => FlowManager.Instance.CurrentView!.Node;

    static void Tap(Headless game, string name)
    {
        var place = CameraManager.Instance.GUICamera!.ToScreen(View.All<Node>().First(it => it.Name == name).Position);
        game.Tap(place.X, place.Y);
        Rest(game);
    }

    static AgeGate Gate => View.Find<AgeGate>()!;

    [Fact]
    public void Who_reads_the_numbers_passes_and_who_guesses_is_sent_back()
    {
        using var game = Start();
        Tap(game, "Sequence");
        string answer = ((SequenceChallenge)Gate.Challenge!).Answer;
        foreach (char digit in answer) Tap(game, $"Key{digit}");
        Assert.Equal(AgeGateChallengeResult.Success, Gate.Result);
        game.Seconds(1.2f);
        Rest(game);
        Assert.Equal("Sequence: Success", View.Find<VUIText>()!.Value);

        Tap(game, "Sequence");
        for (int attempt = 0; attempt < 2; attempt++)
        {
            string wrong = ((SequenceChallenge)Gate.Challenge!).Answer == "1111" ? "Key2" : "Key1";
            for (int i = 0; i < 4; i++) Tap(game, wrong);
            game.Seconds(1.2f);
            Rest(game);
        }
        Assert.Equal("Sequence: Failed", View.Find<VUIText>()!.Value);
        Tap(game, "Shape");
        game.Press(Keys.Escape);
        Rest(game);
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
        var card = View.All<Node>().First(it => it.Name == "Paper").Rect!.Corners();
        VUIButton[] keys = [.. Gate.Node.Find<Vorel.AgeGates.UI.AgeGateKeypad>()!.Buttons.Where(it => it.Node.ActiveInTree)];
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
    public void A_text_for_parents_opens_only_behind_the_gate()
    {
        using var game = Start();
        SettingsInitializer.Configuration!.LoadFromJsonString("""{"DisabledSections": []}""");
        Tap(game, "Settings");
        Assert.All(View.Find<SettingsView>()!._content!.Children.ToArray(), row => Assert.Equal(row.Get<AdvertisementsSection>() == null, row.Active));
        var policy = View.Find<PrivacyPolicyButtonEffect>()!;
        TapSystem.Current!.Press(policy.Node.Get<VUIButton>()!);
        Rest(game);
        foreach (char digit in ((SequenceChallenge)Gate.Challenge!).Answer) Tap(game, $"Key{digit}");
        game.Seconds(1.2f);
        Rest(game);
        Assert.Equal("DIALOG_PROMPT", FlowManager.Instance.CurrentView!.Key);
        Assert.Contains(View.All<VUIText>(), text => text.Value == policy.Title);
    }

    [Fact]
    public void Switches_are_kept_and_a_language_changes_the_page()
    {
        using var game = Start();
        Tap(game, "Settings");
        var music = View.All<VUIToggleSwitch>()[0];
        Assert.True(music.IsOn);
        game.Press(Keys.Down);                                      // shows where one is
        Assert.Equal(music, TapSystem.Current!.Selected);
        game.Press(Keys.Return);
        Assert.False(UserPreferences.MusicEnabled);
        for (int i = 0; i < 3; i++) game.Press(Keys.Down);
        game.Press(Keys.Return);
        game.Seconds(0.6f);
        Tap(game, "de");
        Assert.Contains(View.All<VUIText>(), text => text.Value == "Musik");

        game.Press(Keys.Escape);
        Rest(game);
        Tap(game, "Settings");
        Assert.False(View.All<VUIToggleSwitch>()[0].IsOn);
    }
}
