namespace Vorel.Downloads.Requests;

/// <summary>A stopwatch based on the device clock. Begin and end have to use the same unit.</summary>
public class DurationTracker
{
    double m_StartTime;
    double m_EndTime;

    public void Begin(bool unTruncated = false) => m_StartTime = Timestamp.GetUnixTimestamp();

    public double End(bool unTruncated = false) => Finish(Timestamp.GetUnixTimestamp());

    public double CurrentTimeElapsed(bool unTruncated = false)
    {
        m_EndTime = Timestamp.GetUnixTimestamp();
        return m_EndTime - m_StartTime;
    }

    public void BeginInMilliseconds() => m_StartTime = Timestamp.GetUnixTimestampMilliseconds();

    public double EndInMilliseconds() => Finish(Timestamp.GetUnixTimestampMilliseconds());

    double Finish(double now)
    {
        double duration = now - m_StartTime;
        m_StartTime = m_EndTime = 0;
        return duration;
    }
}
