using Vorel.UI.Scrollers.Behaviours;

namespace Vorel.CrossPromo;

/// <summary>Scrolls the row of icons automatically while nobody touches it.</summary>
public sealed partial class CrossPromoController
{
    public bool PauseScrolling
    {
        get => m_PauseScrolling;
        set
        {
            if (value) StopScrolling();
            m_PauseScrolling = value;
        }
    }

    void ResetScroller()
    {
        m_ResetScrollControllerUponVisible = m_CrossPromoUI is { IsVisible: false };
        if (!m_ResetScrollControllerUponVisible && m_ScrollItemController is { ScrollData: { } data } scroller) scroller.ScrollData = data;
    }

    void AutoScroll()
    {
        if (m_PauseScrolling || m_CrossPromoUI is not { IsVisible: true } || m_ScrollItemController is not { IsScrollable: true, IsScrolling: false } scroller)
            return;
        m_ScrollTimer += Time.Delta;
        if (m_ScrollTimer <= SCROLL_TIMEOUT || scroller.CurrentScrollBehaviour is not MomentumScrollBehaviour behaviour) return;
        m_ScrollTimer = 0;
        m_Coroutine?.Stop();
        m_Coroutine = Run(AccelerateScrolling(behaviour, m_ScrollSpeed, SCROLL_ACCELERATION_TIME));
    }

    IEnumerator AccelerateScrolling(MomentumScrollBehaviour scrollBehaviour, float velocity, float timeToVelocity)
    {
        float speed = scrollBehaviour.ScrollVelocity, acceleration = (velocity - speed) / timeToVelocity;
        for (float time = 0; time < timeToVelocity && !m_PauseScrolling && m_CrossPromoUI is not { IsVisible: false };)
        {
            time += Time.Delta;
            speed += acceleration * Time.Delta;
            scrollBehaviour.ScrollLoop(speed, velocity >= 0);
            yield return null;
        }
    }

    public void StopScrolling()
    {
        m_Coroutine?.Stop();
        m_ScrollItemController?.CurrentScrollBehaviour?.StopScroll();
        m_ScrollTimer = 0;
    }

    void OnTrayScaleChange(float trayScaler)
    {
        if (m_ScrollItemController == null) return;
        m_ScrollItemController.FixedPadding = m_InitialScrollItemPadding * trayScaler;
        ResetScroller();
    }
}
