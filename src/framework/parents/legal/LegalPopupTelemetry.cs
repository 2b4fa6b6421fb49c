using Vorel.Analytics;

public static class LegalPopupTelemetry
{
    public static class Events
    {
        public const string PopupShown = "LegalPopup.PopupShown", LinkPressed = "LegalPopup.LinkPressed", ConfirmPressed = "LegalPopup.ConfirmPressed";
    }

    public static void LogEvent(string name, Dictionary<string, string>? parameters) => VorelTelemetry.LogEvent(name, parameters);
}
