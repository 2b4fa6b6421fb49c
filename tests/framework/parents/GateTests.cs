using System.Globalization;
using Engine;
using Vorel.AgeGates;
using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.Configurations;
using Vorel.AgeGates.Legacy.Views;
using Vorel.AgeGates.UI;
using Vorel.Saving;
using Vorel.UI;

namespace Velmora.Tests.Framework.Parents;

public class GateTests
{
    static List<AgeGateChallengeResponse> Answer(AgeGateChallenge challenge, params string[] answers)
    {
        List<AgeGateChallengeResponse> responses = [];
        foreach (string answer in answers) challenge.Attempt(answer, responses.Add);
        return responses;
    }

    [Fact]
    public void Digits_are_asked_for_in_words_and_two_wrong_answers_fail()
    {
        using var game = Headless.Start();
        SequenceChallenge challenge = new(null, null);
        string answer = challenge.Answer;
        Assert.Equal(string.Join(", ", answer.Select(digit => $"AGEGATE_{digit}")), challenge.Prompt);
        string wrong = answer == "0000" ? "1111" : "0000";
        Assert.Equal([AgeGateChallengeResponse.Success], Answer(challenge, answer[..1], answer[..3], answer));
        Assert.Equal([AgeGateChallengeResponse.Retry, AgeGateChallengeResponse.Fail], Answer(challenge, wrong, wrong));
        Assert.Equal(3, challenge.AttemptsCount);
    }

    [Fact]
    public void A_product_is_never_asked_twice_in_a_row()
    {
        using var game = Headless.Start();
        MultiplicationChallenge challenge = new();
        for (int i = 0; i < 200; i++)
        {
            string before = challenge.Answer;
            challenge.Reset();
            Assert.NotEqual(before, challenge.Answer);
            int[] factors = [.. challenge.Prompt[..^4].Split(" x ").Select(int.Parse)];
            Assert.Equal(challenge.Answer, (factors[0] * factors[1]).ToString(CultureInfo.InvariantCulture));
        }
    }

    [Fact]
    public void One_shape_has_the_requested_color()
    {
        using var game = Headless.Start();
        ShapeChallenge challenge = new(null, null);
        for (int i = 0; i < 4; i++)
        {
            var button = new Node("Button").Add<VUIButton>();
            new Node("Shape", button.Node).Add<VUIImage>();
            challenge.ShapeButtons.Add(button);
        }
        for (int i = 0; i < 40; i++)
        {
            challenge.Reset();
            float brightness = challenge.Answer.StartsWith("White", StringComparison.Ordinal)
                ? 1 : challenge.Answer.StartsWith("Grey", StringComparison.Ordinal) ? 0.6f : 0;
            Assert.Contains(challenge.ShapeButtons, it => MathF.Abs(((Color)it.Node.FindChild("Shape")!.Get<VUIImage>()!.Color).R - brightness) < 0.01f);
        }
    }

    [Fact]
    public void A_key_that_was_black_keeps_its_next_color()
    {
        using var game = Headless.Start();
        PressedButtonEffect key = new Node("Key").Add<PressedButtonEffect>();
        key.VUIImage = new Node("Shape").Add<VUIImage>();
        key.VUIImage.Color = new(0, 0, 0);
        key.OnButtonPressed(null!);
        key.OnButtonReleased(null!);
        Assert.Equal(0, key.VUIImage.Color.R);
        key.VUIImage.Color = new(1, 1, 1);
        key.OnButtonDeselected(null!);
        Assert.Equal(1, key.VUIImage.Color.R);
    }

    [Theory]
    [InlineData(false, 30, true, 0)]
    [InlineData(false, 10, false, 0)]
    [InlineData(true, 10, true, 10)]
    [InlineData(true, 115, false, 0)]
    public void A_year_of_birth_is_saved_only_if_requested(bool shouldSave, int age, bool isValid, int savedAge)
    {
        using var game = Headless.Start();
        BirthYearChallenge challenge = new(null) { MixedAudienceChallenge = shouldSave, AdultAge = 18 };
        int year = Time.Local.Year - age;
        Assert.Equal(isValid, challenge.IsValidResponse(year.ToString(CultureInfo.InvariantCulture)));
        Assert.Equal(savedAge == 0 ? 0 : year, SaveManager.Instance.Load("BIRTHYEAR", 0));
        Assert.False(challenge.IsValidResponse("zero"));
    }

    [Fact]
    public void Without_settings_no_code_opens_the_gate()
    {
        using var game = Headless.Start();
        AccessCodeChallenge challenge = new() { MaxRetryCount = 2 };
        Assert.Equal([AgeGateChallengeResponse.Fail], Answer(challenge, "8613", "86139"));
        Assert.Equal("", challenge.Answer);
    }

    [Theory]
    [InlineData("12", AgeGateChallengeResult.Failed)]
    [InlineData("30", AgeGateChallengeResult.Success)]
    public void The_legacy_age_gate_always_asks_for_the_age_and_needs_no_confirmation(string age, AgeGateChallengeResult result)
    {
        using var game = Headless.Start();
        var view = new Node("YearsOld").Add<YearsAgeOldGateView>();
        game.Frame(2);
        foreach (char digit in age) view.AgeGate!.Keypad!.ButtonReleased!(digit.ToString(), "");
        Assert.Equal((AgeGateChallengeType.Age, result), (view.AgeGate!.CurrentChallengeType, view.AgeGate.Result));
    }

    [Fact]
    public void A_refused_age_cannot_be_corrected()
    {
        using var game = Headless.Start();
        Node node = new("Gate");
        var keys = node.Add<AgeGateKeypad>();
        var gate = node.Add<MixedAudienceAgeGate>();
        game.Frame(2);
        foreach (char digit in "130") keys.ButtonReleased!(digit.ToString(), "");
        gate.OnValidateButtonReleased(null!);
        Assert.Equal(AgeGateChallengeResult.Failed, gate.Result);
        gate.OnClearButtonReleased(null!);
        Assert.False(keys.IsInteractable);
    }

    [Fact]
    public void Locations_may_override_the_challenge_and_the_last_entry_wins()
    {
        using var game = Headless.Start();
        var settings = DataAsset.Make<AgeGateConfiguration>();
        settings.LoadFromJsonString("""
            {"DefaultAgeGateChallengeType": "Age", "AgeGateOverrides": [{"Location": "shop", "OverrideChallengeType": "Shape"}, {"Location": "x"},
             {"Location": "SHOP", "OverrideChallengeType": "Multiplication"}]}
            """);
        Assert.Equal(AgeGateChallengeType.Default, settings.AgeGateChallengeType);
        Assert.Equal(AgeGateChallengeType.Multiplication, settings.GetLocationOverride("SHOP"));
        settings.LoadFromJsonString("""{"DefaultAgeGateChallengeType": "Shape"}""");
        Assert.Equal((AgeGateChallengeType.Multiplication, AgeGateChallengeType.Shape),
            (settings.GetLocationOverride("SHOP"), settings.GetLocationOverride("ELSEWHERE")));
    }

    [Fact]
    public void Parameters_of_the_caller_override_those_of_the_builder()
    {
        using var game = Headless.Start();
        AgeGateBuilder gate = new();
        gate.FlowParameters["MAX_ATTEMPTS"] = 5;
        List<string> events = [];
        gate.Closed += result => events.Add($"closed {result}");
        gate.Cancelled += () => events.Add("cancelled");
        gate.Succeeded += () => events.Add("succeeded");
        var parameters = gate.CreateFlowParameters();
        Assert.Equal(5, parameters["MAX_ATTEMPTS"]);
        Assert.False(parameters.ContainsKey("CHALLENGE_TYPE"));
        ((Action<AgeGateChallengeResult>)parameters["CLOSED_ACTION"]!)(AgeGateChallengeResult.Cancelled);
        Assert.Equal(["cancelled", "closed Cancelled"], events);
    }
}
