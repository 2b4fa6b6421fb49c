namespace Vorel.Analytics.Debugging;

/// <summary>Debug panel that opens and closes telemetry contexts by hand.</summary>
public class GuiTelemetryTest : Component
{
    [Stored] public bool m_IsTracked = true;

    Rect windowRect = new(20, 60, 320, 260);

    protected override void OnFrame() => DebugGui.Window("Telemetry test", ref windowRect, () =>
    {
        m_IsTracked = DebugGui.Toggle("Log events", m_IsTracked);
        if (DebugGui.Button("Push context")) Push();
        if (DebugGui.Button("Log test event")) VorelTelemetry.LogEvent("Test.Event");
        if (DebugGui.Button("End context")) VorelTelemetry.EndContext();
        if (DebugGui.Button("Clear contexts")) VorelTelemetry.ClearContext();
        if (DebugGui.Button("Print contexts")) Log.Info(VorelTelemetry.GetFullContext());
        if (DebugGui.Button("Log button event")) VorelTelemetry.LogEvent("Test.Button", new() { ["context"] = VorelTelemetry.GetFullContext() });
    });

    void Push()
    {
        string name = $"Context{Rng.Range(0, 10000)}";
        VorelTelemetry.StartContext(new(name, m_IsTracked));
        if (m_IsTracked) VorelTelemetry.LogEvent(name);
    }
}
