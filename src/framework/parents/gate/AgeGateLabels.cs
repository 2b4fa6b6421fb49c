using Vorel.AgeGates.Challenges;
using Vorel.UI;

namespace Vorel.AgeGates.UI;

public interface IAgeGateLabels
{
    string ChallengePrompt { get; set; }
    string Title { get; set; }
    string TopTitle { get; set; }
    string MiddleTitle { get; set; }
    string BottomTitle { get; set; }
    string UserInput { get; set; }
}

/// <summary>The texts of the panel. Empty ones are hidden.</summary>
public class AgeGateLabels : Component, IAgeGateLabels
{
    [Stored] public VUIText? _challengePromptText, _titleText, _topTitleText, _middleTitleText, _bottomTitleText, _userInputText;

    public VUIText? TitleText => _titleText;
    public VUIText? TopTitleText => _topTitleText;
    public string ChallengePrompt { get => Read(_challengePromptText); set => Write(_challengePromptText, value); }
    public string Title { get => Read(_titleText); set => Write(_titleText, value); }
    public string TopTitle { get => Read(_topTitleText); set => Write(_topTitleText, value); }
    public string MiddleTitle { get => Read(_middleTitleText); set => Write(_middleTitleText, value); }
    public string BottomTitle { get => Read(_bottomTitleText); set => Write(_bottomTitleText, value); }
    public string UserInput { get => Read(_userInputText); set => Write(_userInputText, value); }

    static string Read(VUIText? text) => text == null ? "" : text.Value;

    static void Write(VUIText? text, string value)
    {
        if (text == null) return;
        text.Node.Active = !string.IsNullOrEmpty(value);
        text.SetValue(value);
    }
}

/// <summary>Shows developers the answer, once they have turned it on.</summary>
public class ChallengePromptDebugUI : Component
{
    [Stored] public VUIText? _text;

    protected override void OnCreated() => Node.Active = false;

    public void SetDebugDisplay(AgeGateChallenge? challenge)
    {
        if (!Node.ActiveInTree) return;
        if (challenge is not IAnswerableChallenge { Answer: { } answer }) Node.Active = false;
        else if (answer != "" && _text != null) _text.SetValue(answer);
    }
}
