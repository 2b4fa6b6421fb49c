using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI;

namespace Vorel.AgeGates;

public enum AgeGateChallengeResult { Success, Failed, Cancelled }

public enum AgeGateChallengeType
{
    Default, Age, BirthYear, Multiplication, Sequence, Shape, CustomMixedAudienceGate, ShapeImage, AccessCode, ExitGate, ExitShapeImage
}

/// <summary>Requests an age gate: set its properties, add the handlers, then show it.</summary>
public class AgeGateBuilder
{
    public AgeGateChallengeType ChallengeType { get; set; }          // Default: the gate decides
    public VUIStyleResource? Style { get; set; }
    public bool SaveBirthYear { get; set; }
    public bool ShowChallengeMessage { get; set; } = true;
    public bool ShowTitle { get; set; } = true;
    public bool ShowCloseButton { get; set; } = true;
    public bool ShowResultMessage { get; set; } = true;
    public bool ShowLeavingAgeGate { get; set; } = true;
    public bool FullScreenCloseButtonEnabled { get; set; } = true;
    public int MaxAttempts { get; set; } = 2;
    public string? FlowAction { get; set; } = "GO_TO_AGE_GATE";
    public string NoteMessage { get; set; } = "AGEGATE_LEAVING_APP";
    public Dictionary<string, object?> ChallengeParameters { get; } = [];

    /// <summary>Applied last, so they override the properties above.</summary>
    public FlowParameters FlowParameters { get; } = [];

    public event Action? Succeeded, Failed, Cancelled, Opened;
    public event Action<AgeGateChallengeResult>? Closed;

    public FlowParameters CreateFlowParameters()
    {
        FlowParameters parameters = new()
        {
            [AgeGateView.FlowParameterKeys.Style] = Style,
            [AgeGateView.FlowParameterKeys.Actions.Closed] = OnClosed + Closed,
            [AgeGateView.FlowParameterKeys.Actions.Opened] = (Action)OnOpened,
            [AgeGateView.FlowParameterKeys.MaxAttempts] = MaxAttempts,
            [AgeGateView.FlowParameterKeys.SaveBirthYear] = SaveBirthYear,
            [AgeGateView.FlowParameterKeys.ShowChallengeMessage] = ShowChallengeMessage,
            [AgeGateView.FlowParameterKeys.ShowTitle] = ShowTitle,
            [AgeGateView.FlowParameterKeys.ShowCloseButton] = ShowCloseButton,
            [AgeGateView.FlowParameterKeys.ShowResultMessage] = ShowResultMessage,
            [AgeGateView.FlowParameterKeys.ShowNoteMessage] = ShowLeavingAgeGate,
            [AgeGateView.FlowParameterKeys.FullScreenCloseButton] = FullScreenCloseButtonEnabled,
            [AgeGateView.FlowParameterKeys.ChallengeParameters] = ChallengeParameters,
            [AgeGateView.FlowParameterKeys.NoteMessage] = NoteMessage
        };
        if (ChallengeType != AgeGateChallengeType.Default) parameters[AgeGateView.FlowParameterKeys.ChallengeType] = ChallengeType;
        foreach (var (key, value) in FlowParameters) parameters[key] = value;
        return parameters;
    }

    void OnClosed(AgeGateChallengeResult result)
    {
        if (result == AgeGateChallengeResult.Success) Succeeded?.Invoke();
        else if (result == AgeGateChallengeResult.Failed) Failed?.Invoke();
        else if (result == AgeGateChallengeResult.Cancelled) Cancelled?.Invoke();
    }

    void OnOpened() => Opened?.Invoke();

    public void ShowAgeGate() => ShowAgeGate(CreateFlowParameters());
    public void ShowAgeGate(FlowParameters? parameters) => AgeGateView.TriggerFlowAction(FlowAction, parameters);
}

public static class AgeGateUtilities
{
    public static string GetLocalizedText(string key, string defaultValue) =>
        CoreServices.Get<ILocalizationService>()?.GetText(key.ToUpperInvariant(), defaultValue) ?? defaultValue;
}
