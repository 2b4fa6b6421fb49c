using Vorel.AgeGates.Challenges;
using Vorel.AgeGates.Legacy.UI;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;

namespace Vorel.AgeGates.Legacy.Views;

/// <summary>An older age gate view that adds its own components.</summary>
public abstract class AgeGateView : Vorel.AgeGates.AgeGateView, IObserver
{
    [Stored] public UIButton? CloseButton, FullScreenCloseButton;
    [Stored] public Node? LeavingNote;
    [Stored] public int NumberOfFailsAllowed = 1;

    /// <summary>An age is submitted after its second digit, because there is no OK key.</summary>
    public const int AgeDigits = 2;

    protected override void OnCreated()
    {
        var gate = Node.Get<AgeGate>() ?? Node.Add<FixedChallengeGate>();
        gate.CurrentChallengeType = GetChallengeType();
        gate.MaxRetryCount = NumberOfFailsAllowed;
        var controls = Node.Add<LegacyAgeGateViewUi>();
        controls.CloseButton = CloseButton;
        controls.FullScreenCloseButton = FullScreenCloseButton;
        controls.LeavingAppTextObject = LeavingNote;
        (UI, AgeGate) = (controls, gate);
        ConfigureChallenge();
        base.OnCreated();
    }

    protected override void OnEnabled() => AgeGate?.ResultReceived += OnResult;
    protected override void OnDisabled() => AgeGate?.ResultReceived -= OnResult;

    void OnResult(AgeGateChallengeResult result)
    {
        if (result == AgeGateChallengeResult.Success) OnSuccess();
        else if (result == AgeGateChallengeResult.Failed) OnFailed();
        else OnCancelled();
    }

    /// <summary>Blocks nothing, because its own buttons are world objects and not canvas elements.</summary>
    protected override void BlockWorldTouches(bool on) { }

    public abstract AgeGateChallengeType GetChallengeType();
    protected virtual void ConfigureChallenge() { }
    protected virtual void OnCancelled() { }
    protected virtual void OnFailed() { }
    protected virtual void OnSuccess() { }

    /// <summary>Keeps the challenge type chosen by the view, whatever is configured for other gates.</summary>
    sealed class FixedChallengeGate : AgeGate
    {
        protected override void OnFirstFrame() { }

        protected override void OnButtonReleased(string value, string localizedValue)
        {
            base.OnButtonReleased(value, localizedValue);
            if (Challenge is MixedAudienceChallenge && UserInput.Length == AgeDigits) OnOkButtonPressed();
        }
    }
}

public abstract class NumberAgeGateView : AgeGateView
{
    [Stored] public WorldText? CodeText, InputText;
    [Stored] public List<UIButton> NumberPadButtons = [];
    [Stored] public bool AddSpaceAfterInput;

    protected override void OnCreated()
    {
        Node.Add<LegacyAgeGateKeypad>().SetButtons(NumberPadButtons);
        var labels = Node.Add<LegacyAgeGateLabels>();
        (labels.ChallengePromptText, labels.UserInputText) = (CodeText, InputText);
        base.OnCreated();
    }
}

public class BirthYearAgeGateView : NumberAgeGateView
{
    public override AgeGateChallengeType GetChallengeType() => AgeGateChallengeType.BirthYear;
}

public class MultiplicationAgeGateView : NumberAgeGateView
{
    public override AgeGateChallengeType GetChallengeType() => AgeGateChallengeType.Multiplication;
}

public class SequenceAgeGateView : NumberAgeGateView
{
    [Stored] public int InputLength = 4;
    public override AgeGateChallengeType GetChallengeType() => AgeGateChallengeType.Sequence;

    protected override void ConfigureChallenge()
    {
        if (AgeGate?.Challenge is not SequenceChallenge challenge) return;
        challenge.Length = InputLength;
        AgeGate.InitializeChallenge();
    }
}

public class YearsAgeOldGateView : NumberAgeGateView
{
    [Stored] public int _minimumAge = 13;
    public override AgeGateChallengeType GetChallengeType() => AgeGateChallengeType.Age;

    protected override void ConfigureChallenge()
    {
        if (AgeGate?.Challenge is MixedAudienceChallenge challenge) challenge.MinAge = _minimumAge;
    }
}
