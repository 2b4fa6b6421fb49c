namespace Vorel.Analytics.TimedEvents;

/// <summary>Writes each measured activity as one line of a CSV file.</summary>
public class TimedEventsLogger(string fileName)
{
    public const string LogFileExtension = ".csv";
    public const string LogLineFormat = "\"{0:yyyy/MM/dd}\",\"{0:hh:mm:ss}\",\"{1}\",\"{2}\",\"{3}\",\"{4}\"";

    readonly string _logFileName = Path.ChangeExtension(fileName, LogFileExtension);

    public bool IsEnabled { get; set; } = true;
    public string LogFilePath => Path.Join(Host.DataFolder, _logFileName);

    public void LogEvent(TelemetryTimer? timer)
    {
        if (!IsEnabled || _logFileName is null or LogFileExtension || timer == null) return;
        File.AppendAllText(LogFilePath, string.Format(CultureInfo.CurrentCulture, LogLineFormat,
            Time.Local, EscapeQuotes(timer.EventName), timer.AccumulatedTime, EscapeQuotes(timer.EventId),
            EscapeQuotes(timer.ParametersString)) + Environment.NewLine);
    }

    public void DeleteLogFile() => File.Delete(LogFilePath);

    static string EscapeQuotes(string? text) => (text ?? "").Replace("\"", "\"\"");
}
