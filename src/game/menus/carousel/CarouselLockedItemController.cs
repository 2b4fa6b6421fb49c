using Velmora.Analytics;

namespace Velmora;

/// <summary>Keeps the locks up to date, except while the store is open: unlocking has its own sequence.</summary>
public class CarouselLockedItemController : CarouselScrollItemController
{
    bool m_BlockLockUpdates;

    IEnumerable<LockableCarouselScrollDataItem> Lockables => Horses.OfType<LockableCarouselScrollDataItem>();

    public void UpdateLocks()
    {
        if (m_BlockLockUpdates) return;
        foreach (var item in Lockables) item.UpdateLock();
    }

    public void ForceRefresh() => UpdateLocks();

    protected override void OnFocused(bool on)
    {
        if (on) UpdateLocks();
    }

    public void OnStorePopupOpened()
    {
        m_BlockLockUpdates = true;
        if (GetSelectedComponent() is not CarouselScrollDataItem item) return;
        item.PauseTimer(true);
        string horse = item.CharacterId.Value;
        if (!VelmoraAnalyticsEvents.GuardiansTapped.Contains(horse)) VelmoraAnalyticsEvents.GuardiansTapped.Add(horse);
        Telemetry.MainMenu_LockedBox_Clicked(horse);
    }

    /// <summary>Called while the store closes: prepares the unlocking of a horse that was bought, or shows its price again.</summary>
    public void OnStorePopupClosing(List<string> unlockedProductIds)
    {
        if (GetSelectedComponent() is not LockableCarouselScrollDataItem item) return;
        if (unlockedProductIds.Contains(item.ItemID!)) item.PrepareUnlocking();
        else item.UpdateLock();
    }

    public void OnStorePopupClosed(List<string>? unlockedProductIds)
    {
        var selected = GetSelectedComponent();
        if (unlockedProductIds is { Count: > 0 })
        {
            foreach (var item in Lockables)
                if (unlockedProductIds.Contains(item.ItemID!)) item.StartUnlockingSequence(item == selected);
        }
        m_BlockLockUpdates = false;
        UpdateLocks();
    }
}
