using Vorel.AgeGates.UI;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.AgeGates.Challenges;

/// <summary>Spells out digits as words; the answer is typed in digits.</summary>
public class SequenceChallenge : AgeGateChallenge, IAnswerableChallenge
{
    const string DigitKeyFormat = "AGEGATE_{0}", TitleKey = "AGEGATE_NUMBERS";
    string _answer = "";

    public int Length = 4;
    public string Answer => _answer;

    public SequenceChallenge(AgeGateViewUi? ui, Dictionary<string, object?>? challengeParameters)
    {
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.GateType, "Sequence");
        MoveToLayer(ui, challengeParameters);
        Reset();
    }

    public override void Reset()
    {
        _answer = string.Concat(Enumerable.Range(0, Length).Select(_ => Rng.Range(0, 10).ToString(CultureInfo.InvariantCulture)));
        _prompt = string.Join(", ", _answer.Select(digit => Text(string.Format(DigitKeyFormat, digit))).Where(word => word != ""));
        _title = Text(TitleKey);
    }

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (_answer != "" && value.Length == _answer.Length) base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input) => input == _answer;
}

public class MultiplicationChallenge : AgeGateChallenge, IAnswerableChallenge
{
    public const int MaxGenerationLoop = 200;
    static readonly int[] s_equationPart1 = [2, 3, 4, 6, 7, 8, 9], s_equationPart2 = [2, 10];
    string _answer = "";

    public string Answer => _answer;

    public MultiplicationChallenge() => Reset();

    public override void Reset()
    {
        int a = 0, b = 0;
        for (int i = 0; i < MaxGenerationLoop; i++)
        {
            (a, b) = (s_equationPart1[Rng.Range(0, s_equationPart1.Length)], s_equationPart2[Rng.Range(0, s_equationPart2.Length)]);
            if ((a * b).ToString(CultureInfo.InvariantCulture) != _answer) break;
        }
        _answer = (a * b).ToString(CultureInfo.InvariantCulture);
        if (Rng.Range(0, 2) == 0) (a, b) = (b, a);
        _prompt = $"{LocalizeNumber(a)} x {LocalizeNumber(b)} = ?";
        _title = Text("AGEGATE_MULTIPLICATION");
    }

    static string LocalizeNumber(int number)
    {
        string plain = number.ToString(CultureInfo.InvariantCulture);
        if (CoreServices.Get<ILocalizationService>() is not { } service) return plain;
        string words = string.Concat(plain.Select(digit => service.GetText(AgeGate.KeypadNumberLocalizedKey + digit)));
        return words == "" ? plain : words;
    }

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (_answer != "" && value.Length == _answer.Length) base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input) => input == _answer;
}

public class BirthYearChallenge : AgeGateChallenge
{
    public const int YearStringLength = 4;

    public int AdultAge = 14, MaxAge = DefaultMaxAge, MinAge = DefaultMinAge;

    /// <summary>Accepts any plausible year and saves it.</summary>
    public bool MixedAudienceChallenge;

    public override int MaxInputLength => YearStringLength;

    public BirthYearChallenge(AgeGateViewUi? ui)
    {
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.GateType, "BirthYear");
        AgeGateViewUi.Show(ui?.ChallengePromptText, false);
        Reset();
    }

    public override void Reset() => _title = Text("AGEGATE_YOB");

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (value.Length == YearStringLength) base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input)
    {
        if (!int.TryParse(input, out int year)) return false;
        int age = Time.Local.Year - year;
        if (!MixedAudienceChallenge) return AdultAge <= age && age <= MaxAge;
        if (age < MinAge || age > MaxAge) return false;
        SaveBirthYear(AgeGate.UserInfo, year);
        return true;
    }

    public static void SaveBirthYear(UserInfo info, int year) => SaveYear(info, year);
}

/// <summary>Asks for the age, accepts any plausible one and saves the year of birth.</summary>
public class MixedAudienceChallenge : AgeGateChallenge
{
    public const int AgeStringLength = 3, MaxAgeStringLength = 3;

    public int MinAge, MaxAge = DefaultMaxAge;
    public override bool EnableResetInputButton => true;
    public override bool EnableOkButton => true;
    public override bool ChallengeOnButtonPress => false;
    public override int MaxInputLength => MaxAgeStringLength;

    public MixedAudienceChallenge() => Reset();

    public override void Reset() => (_title, _prompt) = (Text("AGEGATE_DISABLE_ADS"), Text("AGEGATE_AGE"));
    public override bool IsValidResponse(string input) => input.Length is >= 1 and <= MaxAgeStringLength;

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (!IsValidResponse(value) || !int.TryParse(value, out int age)) return;
        bool isPlausible = MinAge <= age && age <= MaxAge;
        if (isPlausible) SaveBirthYear(AgeGate.UserInfo, Time.Local.Year - age);
        responseCallback?.Invoke(isPlausible ? AgeGateChallengeResponse.Success : AgeGateChallengeResponse.Fail);
    }

    public static void SaveBirthYear(UserInfo info, int year) => SaveYear(info, year);
}

public class AccessCodeChallenge : AgeGateChallenge, IAnswerableChallenge
{
    string _answer = "";

    public int Length = 5;

    /// <summary>Empty: the developers' prompt must not reveal the access code.</summary>
    public string Answer => "";

    /// <summary>One wrong code ends the gate, whatever its caller allows.</summary>
    public override int MaxRetryCount { get => 0; set { } }

    public AccessCodeChallenge() => Reset();

    public override void Reset()
    {
        _answer = AccessCodeAgeGate.AccessCode;
        _attemptsCount = 1;
        _prompt = "";
        _title = "Please Enter Access Code";
    }

    public override void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        if (value.Length == Length) base.Attempt(value, responseCallback);
    }

    public override bool IsValidResponse(string input) => _answer != "" && input == _answer;
}
