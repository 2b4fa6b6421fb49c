using TrophySystem;
using Vorel.Patterns.Pooling.Generic;

namespace Velmora;

/// <summary>Shows the trophies won in a ride, one after the other.</summary>
public class TrophyNotificationManager
{
    readonly Queue<InGameTrophyBanner> m_BannerQueue = [];
    readonly Pool<InGameTrophyBanner> m_BannerPool;
    readonly InGameTrophyBanner m_OriginalObject;
    bool m_IsFreeToShowNext = true;

    public TrophyNotificationManager(InGameTrophyBanner originalBanner)
    {
        m_OriginalObject = originalBanner;
        m_BannerPool = new(CreateBanner, OnBannerCreated);
    }

    InGameTrophyBanner CreateBanner() => EngineObject.Copy(m_OriginalObject);

    void OnBannerCreated(InGameTrophyBanner banner)
    {
        Node original = m_OriginalObject.Node, node = banner.Node;
        node.SetParent(original.Parent);
        (node.LocalPosition, node.LocalRotation, node.LocalScale) = (original.LocalPosition, original.LocalRotation, original.LocalScale);
        node.Active = true;
    }

    public void QueueBanner(List<Trophy> trophies)
    {
        foreach (var trophy in trophies) Enqueue(trophy);
        if (m_IsFreeToShowNext) ShowNextBanner(null);
    }

    public void QueueBanner(Trophy trophy)
    {
        Enqueue(trophy);
        if (m_IsFreeToShowNext) ShowNextBanner(null);
    }

    void Enqueue(Trophy trophy)
    {
        var banner = m_BannerPool.Get();
        banner.Initialize(trophy);
        m_BannerQueue.Enqueue(banner);
    }

    public void ShowNextBanner(InGameTrophyBanner? trophyBanner)
    {
        if (trophyBanner != null) m_BannerPool.Release(trophyBanner);
        m_IsFreeToShowNext = !m_BannerQueue.TryDequeue(out var next);
        next?.Show(ShowNextBanner);
    }
}
