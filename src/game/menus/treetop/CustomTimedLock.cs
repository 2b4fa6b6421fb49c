using Vorel.Flow;
using Vorel.Networking;
using Vorel.Ntp;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Opens at a given time. If a time server is configured, internet time counts, so that setting the clock forward does not help.
/// Responses are stored and handled in the next frame.</summary>
public class CustomTimedLock : ViewComponent
{
    public const int NULL_DATE_YEAR = 1900;                                                // year of a response that carries no time
    public const float TIMEOUT_TIME = 5;

    static readonly NtpClient NtpClient = new();

    public event Action<CustomTimedLock>? OnInternetTimeReceived;
    readonly Timer m_CountdownTimer = new();
    DateTime m_UnlockTime;
    DateTime? m_InternetTime;
    bool m_IsUnlocked, m_HasReceivedInternetTime, m_TimedOut;
    string m_CurrentTimeRemaining = "";

    public bool IsUnlocked => m_IsUnlocked && m_HasReceivedInternetTime;
    public bool HasExpired => !m_HasReceivedInternetTime || m_IsUnlocked;
    public string CurrentTimeRemaining => m_CurrentTimeRemaining;
    public bool HasInternetTime => m_InternetTime is not null;
    public DateTime EndTime => m_UnlockTime;

    public void Initialize(DateTime unlockTime)
    {
        m_UnlockTime = unlockTime;
        RefreshStatus();
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        RefreshStatus();
    }

    public override void OnFocusGain()
    {
        base.OnFocusGain();
        RefreshStatus();
    }

    /// <summary>The countdown stood still in the background; the days did not.</summary>
    protected override void OnFocused(bool on)
    {
        if (on) RefreshStatus();
    }

    protected override void OnSuspended(bool on) => OnFocused(!on);

    public void RefreshStatus()
    {
        if (CanRequestTime) NtpClient.RequestInternetTime(OnReceiveInternetTime, OnConnectionTimeOut, TIMEOUT_TIME);
        else m_HasReceivedInternetTime = false;
    }

    static bool CanRequestTime => NtpClient.UsesDeviceClock || VorelInternetReachability.Instance.IsInternetReachable;

    public void OnReceiveInternetTime(DateTime time) => m_InternetTime = time;
    public void OnConnectionTimeOut() => m_TimedOut = true;

    protected override void OnFrame()
    {
        if (m_TimedOut)
        {
            m_TimedOut = false;
            RefreshStatus();
        }
        if (m_InternetTime is { } internetTime)
        {
            m_InternetTime = null;
            ApplyTime(internetTime);
        }
        m_CountdownTimer.Update();
        if (!m_CountdownTimer.IsDone) UpdateCountdownText();
    }

    void ApplyTime(DateTime time)
    {
        m_HasReceivedInternetTime = time.Year != NULL_DATE_YEAR;
        if (!m_HasReceivedInternetTime)
        {
            RefreshStatus();
            return;
        }
        CustomSaveManager.Instance.DeviceTimeToGMTDifference = time - Time.Local;
        SetStatus(Time.Local + CustomSaveManager.Instance.DeviceTimeToGMTDifference);
        OnInternetTimeReceived?.Invoke(this);
    }

    public void SetStatus(DateTime currentTime)
    {
        if (!m_HasReceivedInternetTime) return;
        m_UnlockTime = DailyRewardSchedule.GetUnlockTime(m_UnlockTime, currentTime);
        if (currentTime >= m_UnlockTime)
        {
            OnUnlocked();
            return;
        }
        m_IsUnlocked = false;
        m_CountdownTimer.OnDone = OnUnlocked;
        m_CountdownTimer.Start((float)(m_UnlockTime - currentTime).TotalSeconds);
        UpdateCountdownText();
    }

    public void UpdateCountdownText()
    {
        if (m_CountdownTimer.TimeLeft > 0)
        {
            m_CurrentTimeRemaining = GenericFunctions.GetFormattedTime(m_CountdownTimer.TimeLeft, true, true);
            return;
        }
        bool isTimeKnown = m_HasReceivedInternetTime && CanRequestTime;
        if (!isTimeKnown || m_IsUnlocked) m_CurrentTimeRemaining = "";
        if (!isTimeKnown || !m_IsUnlocked) RefreshStatus();
    }

    public void OnUnlocked()
    {
        if (!m_HasReceivedInternetTime)
        {
            RefreshStatus();
            return;
        }
        m_IsUnlocked = true;
        m_CurrentTimeRemaining = "";
    }
}
