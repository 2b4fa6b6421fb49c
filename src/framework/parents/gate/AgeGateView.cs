using Vorel.AgeGates.UI;
using Vorel.Analytics;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.TouchInput;
using Vorel.UI.Views;

namespace Vorel.AgeGates
{
    /// <summary>The popup in which an adult solves a challenge before the game continues.</summary>
    public class AgeGateView : VUIView
    {
        public const string DebugTag = "AgeGate", TelemetryUserPropertyAgeGateSuccess = "{0}_AgeGateSuccess";
        const string SuccessesKey = "AGE_GATE_SUCCESSES_";

        public static new class FlowParameterKeys
        {
            public static class Actions
            {
                public const string Closed = "CLOSED_ACTION", Opened = "OPENED_ACTION";
            }

            public const string Style = "STYLE", MaxAttempts = "MAX_ATTEMPTS",
                SaveBirthYear = "SAVE_BIRTHYEAR", ShowChallengeMessage = "SHOW_CHALLENGE_MESSAGE",
                ShowTitle = "SHOW_TITLE", ShowCloseButton = "SHOW_CLOSE_MESSAGE",
                ShowResultMessage = "SHOW_RESULT_MESSAGE", ShowNoteMessage = "SHOW_NOTE_MESSAGE",
                FullScreenCloseButton = "FULL_SCREEN_CLOSE_BUTTON", ChallengeParameters = "CHALLENGE_PARAMETERS", NoteMessage = "NOTE_MESSAGE",
                ChallengeType = "CHALLENGE_TYPE", FiringLocation = "AGE_GATE_FIRING_LOCATION", Parameter = "PARAMETER", Result = "RESULT";
        }

        public static class FlowActionKeys
        {
            public const string Success = "SUCCESS", Close = "CLOSE";
        }

        [Stored] public AgeGate? AgeGate;
        protected IAgeGateViewUi? UI;

        readonly Dictionary<string, int> _ageGateSuccessesTracker = [];
        Action? _opened;
        Action<AgeGateChallengeResult>? _closed;
        AgeGateChallengeResult _result = AgeGateChallengeResult.Cancelled;
        bool _inputMultitouchEnabledValue;
        object? _viewLoadedParameters;
        ulong? _randomState;
        string _firingLocation = "", _location = "";

        protected override void OnCreated()
        {
            base.OnCreated();
            UI ??= Node.Find<IAgeGateViewUi>(includeInactive: true);
            _inputMultitouchEnabledValue = Input.IsMultiTouch;
            Input.IsMultiTouch = false;
            // the finger that opened the gate may still be down
            TouchManager.Current?.CancelAllTouches();
        }

        public override void OnViewLoaded(FlowParameters? parameters)
        {
            base.OnViewLoaded(parameters);
            // new questions each time, without changing the game's own random sequence
            _randomState = Rng.State;
            Rng.Seed(unchecked((int)Time.Local.Ticks));

            _opened = GetParameterValue<Action>(FlowParameterKeys.Actions.Opened);
            _closed = GetParameterValue<Action<AgeGateChallengeResult>>(FlowParameterKeys.Actions.Closed);
            _location = FromViewKey;
            _viewLoadedParameters = GetParameter(FlowParameterKeys.Parameter);
            if (parameters != null) Apply(parameters);
            if (AgeGate == null) return;

            var type = GetParameter(FlowParameterKeys.ChallengeType) switch
            {
                string name => AgeGates.AgeGate.GetChallengeType(name),
                AgeGateChallengeType given => given,
                int number => (AgeGateChallengeType)number,
                _ => AgeGateChallengeType.Default
            };
            if (_firingLocation != "") AgeGate.CheckOverrideLocation(_firingLocation);
            if (type != AgeGateChallengeType.Default) AgeGate.CurrentChallengeType = type;
            if (GetParameterValue<int>(FlowParameterKeys.MaxAttempts) is > 0 and var attempts) AgeGate.MaxRetryCount = attempts;

            string prefix = _firingLocation == "" ? "" : _firingLocation + ".";
            VorelTelemetry.LogEvent($"{prefix}AgeGate.{AgeGate.CurrentChallengeType}.Open", null, true);
            AgeGate.ResultReceived += OnAgeGateResultReceived;
            UI?.CloseButtonAction += OnCloseButtonReleased;
        }

        void Apply(FlowParameters parameters)
        {
            void Set(string key, Action<bool> apply) { if (parameters.GetValueOrDefault(key) is bool value) apply(value); }
            if (UI is { } ui)
            {
                Set(FlowParameterKeys.ShowChallengeMessage, on => ui.ShowChallengeMessage = on);
                Set(FlowParameterKeys.ShowCloseButton, on => ui.ShowCloseButton = on);
                Set(FlowParameterKeys.FullScreenCloseButton, on => ui.FullScreenCloseButtonEnabled = on);
                Set(FlowParameterKeys.ShowNoteMessage, on => ui.ShowLeavingAppDisclaimer = on);
                Set(FlowParameterKeys.ShowTitle, on => ui.ShowTitle = on);
            }
            _firingLocation = (parameters.GetValueOrDefault(FlowParameterKeys.FiringLocation) as string ?? "").ToUpperInvariant();
            if (AgeGate is not { Exists: true } gate) return;
            Set(FlowParameterKeys.SaveBirthYear, on => gate.SaveBirthYear = on);
            Set(FlowParameterKeys.ShowResultMessage, on => gate.ShowResultMessage = on);
            if (parameters.TryGetValue(FlowParameterKeys.ChallengeParameters, out object? challengeParameters))
                gate.ChallengeParameters = challengeParameters as Dictionary<string, object?>;
            const string defaultKey = "AGEGATE_LEAVING_APP";
            string note = AgeGateUtilities.GetLocalizedText(defaultKey, defaultKey);
            if (parameters.GetValueOrDefault(FlowParameterKeys.NoteMessage) is string key) note = AgeGateUtilities.GetLocalizedText(key, note);
            if (gate.Labels is { } labels) labels.BottomTitle = note;
        }

        public override void OpenView(FlowParameters? parameters)
        {
            base.OpenView(parameters);
            _opened?.Invoke();
        }

        public override void CloseView(FlowParameters? parameters)
        {
            AgeGate?.ResultReceived -= OnAgeGateResultReceived;
            UI?.CloseButtonAction -= OnCloseButtonReleased;
            base.CloseView(parameters);
            if (AgeGate != null)
                VorelTelemetry.LogEvent("AgeGate", new()
                {
                    ["result"] = AgeGate.Result.ToString(), ["type"] = AgeGate.CurrentChallengeType.ToString(),
                    ["location"] = _firingLocation == "" ? _location : _firingLocation,
                    ["failedAttempts"] = (AgeGate.Challenge?.AttemptsCount ?? 0).ToString(CultureInfo.InvariantCulture)
                });
            _closed?.Invoke(_result);
            Input.IsMultiTouch = _inputMultitouchEnabledValue;
        }

        protected override void OnViewClosed()
        {
            // before the next screen starts: it uses the game's own random sequence again
            if (_randomState is { } state) Rng.State = state;
            _randomState = null;
            base.OnViewClosed();
        }

        public void OnAgeGateResultReceived(AgeGateChallengeResult result)
        {
            _result = result;
            FlowParameters parameters = new() { [FlowParameterKeys.Parameter] = _viewLoadedParameters, [FlowParameterKeys.Result] = result };
            if (result == AgeGateChallengeResult.Success && _firingLocation != "") CountSuccess();
            TriggerFlowAction(result == AgeGateChallengeResult.Success ? FlowActionKeys.Success : FlowActionKeys.Close, parameters);
        }

        void CountSuccess()
        {
            string key = SuccessesKey + _firingLocation;
            int count = _ageGateSuccessesTracker[_firingLocation] = SaveManager.Instance.Load(key, 0) + 1;
            SaveManager.Instance.Save(key, count, true);
            VorelTelemetry.SetUserProperties(new Dictionary<string, string>
            {
                [string.Format(TelemetryUserPropertyAgeGateSuccess, _firingLocation)] = count.ToString(CultureInfo.InvariantCulture)
            });
        }

        public void OnCloseButtonReleased() => TriggerFlowAction(FlowActionKeys.Close, null);

        public static void TriggerFlowAction(string? action, FlowParameters? parameters)
        {
            if (!string.IsNullOrEmpty(action)) FlowManager.Current?.TriggerAction(action, parameters);
        }
    }
}

namespace Vorel.AgeGates.UI
{
    /// <summary>The parts that the view shows and hides.</summary>
    public interface IAgeGateViewUi
    {
        Action? CloseButtonAction { get; set; }
        bool ShowChallengeMessage { get; set; }
        bool ShowCloseButton { get; set; }
        bool ShowLeavingAppDisclaimer { get; set; }
        bool FullScreenCloseButtonEnabled { get; set; }
        bool ShowTitle { get; set; }
    }
}
