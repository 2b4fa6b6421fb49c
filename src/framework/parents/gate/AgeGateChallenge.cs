using Vorel.AgeGates.UI;
using Vorel.Debugging;
using Vorel.Downloads.Requests;
using Vorel.Saving;

namespace Vorel.AgeGates.Challenges;

public enum AgeGateChallengeResponse { None, Fail, Success, Retry }

/// <summary>Has a single correct answer, which can be shown to developers.</summary>
public interface IAnswerableChallenge
{
    string Answer { get; }
}

/// <summary>A question for adults. Creates a new one on each reset, checks answers and counts attempts.</summary>
public abstract class AgeGateChallenge
{
    public const int DefaultMinAge = 0, DefaultMaxAge = 114;
    public const string Succeeded = "Succeed", Failed = "Failed", ChangeToLayer = "ChangeToLayer", DebugTag = "AgeGate";

    protected int _attemptsCount, _failedAttemptsCount, _maxRetryCount = 2;
    protected string _prompt = "", _title = "", _topTitle = "", _middleTitle = "";
    protected float _messageDisplayDelayDuration = -1;
    readonly DurationTracker _attemptDurationTracker = new();

    protected AgeGateChallenge() => _attemptDurationTracker.Begin();

    public virtual int MaxRetryCount { get => _maxRetryCount; set => _maxRetryCount = value; }
    public virtual bool EnableResetInputButton => false;
    public virtual bool EnableOkButton => false;

    /// <summary>True if every key press submits the whole input.</summary>
    public virtual bool ChallengeOnButtonPress => true;
    public virtual int MaxInputLength => -1;
    public int AttemptsCount => _attemptsCount;
    public int FailedAttemptsCount => _failedAttemptsCount;
    public string Prompt => _prompt;
    public string Title => _title;
    public string TopTitle => _topTitle;
    public string MiddleTitle => _middleTitle;
    public float MessageDisplayDelayDuration => _messageDisplayDelayDuration;

    public virtual void Attempt(string value, Action<AgeGateChallengeResponse>? responseCallback)
    {
        _attemptsCount++;
        var response = AgeGateChallengeResponse.Success;
        if (!IsValidResponse(value))
            response = ++_failedAttemptsCount < MaxRetryCount ? AgeGateChallengeResponse.Retry : AgeGateChallengeResponse.Fail;

        AgeGateTelemetry.AddProperty(AgeGateTelemetry.Duration, ((int)_attemptDurationTracker.CurrentTimeElapsed()).ToString(CultureInfo.InvariantCulture));
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.Attempts, _attemptsCount.ToString(CultureInfo.InvariantCulture));
        if (response != AgeGateChallengeResponse.Retry) _attemptDurationTracker.End();
        AgeGateTelemetry.AddProperty(AgeGateTelemetry.AttemptResult, response == AgeGateChallengeResponse.Success ? Succeeded : Failed);
        AgeGateTelemetry.AttemptAgeGate(null);
        responseCallback?.Invoke(response);
    }

    public abstract void Reset();
    public abstract bool IsValidResponse(string input);

    protected static string Text(string key) => AgeGateUtilities.GetLocalizedText(key, key);

    public static void ChangeLayers(Node transform, string layer)
    {
        int layerIndex = Layers.IndexOf(layer);
        if (layerIndex >= 0) transform.SetLayer(layerIndex, includeChildren: true);
        else Devorel.LogError(DebugTag, $"\"{layer}\" can't be found at the correct position in your list of layers. Please add it at position 31.");
    }

    protected static void MoveToLayer(AgeGateViewUi? ui, Dictionary<string, object?>? parameters)
    {
        if (ui != null && parameters?.GetValueOrDefault(ChangeToLayer) is string { Length: > 0 } layer) ChangeLayers(ui.Node, layer);
    }

    protected static void SaveYear(UserInfo info, int year)
    {
        ArgumentNullException.ThrowIfNull(info);
        info.BirthYear = year;
        info.Save(SaveManager.Instance);
    }
}
