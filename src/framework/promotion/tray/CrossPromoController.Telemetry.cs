using Vorel.Analytics;

namespace Vorel.CrossPromo;

public sealed partial class CrossPromoController
{
    static string Text(int value) => value.ToString(CultureInfo.InvariantCulture);

    void SendTrayOpenTelemetry(eTelemetryOpenReason openReason)
    {
        (m_CurrentOpenReason, m_TrayOpenTime) = (openReason, Time.Local);
        VorelTelemetry.LogEvent(DISPLAY_CROSS_PROMO_DRAWER_EVENT_NAME, new()
        {
            ["location"] = CurrentLocationName, ["open_reason"] = openReason.ToString(), ["nb_icon_displayed"] = Text(m_CurrentNumberOfActiveItems),
        });
    }

    void SendTrayCloseTelemetry(eTelemetryCloseReason closeReason) => VorelTelemetry.LogEvent(CLOSE_CROSS_PROMO_DRAWER_EVENT_NAME, new()
    {
        ["location"] = CurrentLocationName, ["duration"] = Text((int)MathF.Round((float)(Time.Local - m_TrayOpenTime).TotalSeconds)),
        ["open_reason"] = m_CurrentOpenReason.ToString(),
        ["close_reason"] = closeReason.ToString(), ["nb_icon_displayed"] = Text(m_CurrentNumberOfActiveItems),
        ["nb_icon_tapped"] = Text(m_CurrentAppNamesTapped.Count),
    });
}
