using Vorel.Analytics;

namespace Vorel.UI.ButtonEffects;

/// <summary>Logs a button's events.</summary>
public class TelemetryButtonEffect : VUIButtonEffect
{
    public static class EventTypeNames
    {
        public const string Pressed = "Tapped", Released = "Released", Selected = "Selected", Deselected = "Deselected";
    }

    public static class EventParameters
    {
        public const string Toggled = "Toggled";
    }

    public const string StateDelimiter = "_";

    [Stored] public string _eventName = "";
    [Stored] public bool _logDeselectedEvent, _logPressedEvent, _logReleasedEvent, _logSelectedEvent, _ignoreWhitelist = true;
    readonly Dictionary<string, string> _parameters = [];

    public Dictionary<string, string> Parameters => _parameters;

    public override void OnButtonDeselected(IVUIButton button) => LogIf(_logDeselectedEvent, EventTypeNames.Deselected);
    public override void OnButtonPressed(IVUIButton button) => LogIf(_logPressedEvent, EventTypeNames.Pressed);
    public override void OnButtonReleased(IVUIButton button) => LogIf(_logReleasedEvent, EventTypeNames.Released);
    public override void OnButtonSelected(IVUIButton button) => LogIf(_logSelectedEvent, EventTypeNames.Selected);

    void LogIf(bool isWanted, string eventTypeName)
    {
        if (isWanted) LogEvent(eventTypeName);
    }

    public void LogEvent(string eventTypeName)
    {
        if (string.IsNullOrEmpty(eventTypeName)) return;
        // the toggle changes only after the click, so its new state is the opposite of IsOn
        if (Button is VUIToggle toggle) _parameters[EventParameters.Toggled] = toggle.IsOn ? bool.FalseString : bool.TrueString;
        LogEvent(FormatEventName(_eventName, eventTypeName), _parameters, _ignoreWhitelist);
    }

    public static void LogEvent(string eventName, Dictionary<string, string> eventParameters, bool ignoreWhitelist)
    {
        if (!string.IsNullOrEmpty(eventName)) VorelTelemetry.LogEvent(eventName, eventParameters, ignoreWhitelist);
    }

    public static string FormatEventName(string eventName, string eventType) => eventName + StateDelimiter + eventType;
}
