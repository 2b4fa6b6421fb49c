// Collecting trophies: the banner burns, the others move up. Also the fairy's tutorial.
using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Curves;
using Vorel.Flow;

namespace Velmora;

public partial class TrophyMenuView
{
    public const float BANNER_SPACING = 10, DIVIDER_SPACING = 30, REPOSITION_SPEED = 420, BURN_SFX_DELAY = 0.75f;

    readonly List<MenuTrophyBanner> m_BannersToRemove = [];
    readonly Dictionary<MenuTrophyBanner, float> m_ToCollectBannerRepositionning = [];     // distance that each still has to move
    float m_TotalRepositionDistance, m_CurrentRepositionDistance, m_DividerSpace;
    int m_BannersTapped;
    bool m_TrophyFtux;
    Vector3 m_ButtonLoctaion;

    /// <summary>Leaves half a banner and a gap on both sides of the divider.</summary>
    public void UpdateDivider(bool isVisible, ref Vector3 position, float step, Bounds? bannerBounds)
    {
        m_DividerSpace = isVisible ? DIVIDER_SPACING * 2 : 0;
        if (m_Divider == null) return;
        m_Divider.Active = isVisible;
        if (!isVisible) return;
        if (bannerBounds is { } bounds && m_Divider.Find<Renderer>(includeInactive: true) is { } line && line.Bounds.Size.X > 0)
            m_Divider.LocalScale *= MathF.Min(1, bounds.Size.X / line.Bounds.Size.X);
        float distance = (step - BANNER_SPACING) * 0.5f + DIVIDER_SPACING;
        m_Divider.LocalPosition = m_Divider.LocalPosition with { Y = position.Y + step - distance };
        position.Y = m_Divider.LocalPosition.Y - distance;
    }

    public void UpdateScroller(int scrollableCount, Bounds? scrollableItemBounds, bool snapToTop)
    {
        if (m_Collider != null && scrollableItemBounds is { } bounds)
        {
            float height = bounds.Size.Y * scrollableCount + (scrollableCount + 1) * BANNER_SPACING + (m_DividerSpace > 0 ? m_DividerSpace - BANNER_SPACING : 0);
            m_Collider.Size = new(bounds.Size.X, height, m_Collider.Size.Z);
            m_Collider.Center = new(0, -height / 2, 0);
        }
        if (m_Scroller == null) return;
        if (snapToTop) m_Scroller.RefreshAndSnapToBegin();
        else m_Scroller.Refresh();
        m_ScrollBar?.Active = m_Scroller.CanScroll;
    }

    public void OnBurnBegin()
    {
        // not PlaySFX with a delay: the next banner's sound would replace this one
        Run(GenericFunctions.DelayedCallback(BURN_SFX_DELAY, () => AudioManager.Instance.PlaySFX(m_BurnSFX)));
        m_BannersTapped++;
        HighlightFirstReward();
        UpdateReminder();
    }

    public void OnCollectBurnEnd(MenuTrophyBanner banner, int amount)
    {
        m_EmberUI?.UpdateEmberCounter(1);
        m_BannersTapped--;
        int index = m_ToCollectBanners.IndexOf(banner);
        if (index < 0)
        {
            Log.Warning("Collected incomplete achievement!");
            return;
        }
        m_CompletedTrophyCount++;
        m_Shelf?.Add(banner.Trophy, banner.m_TierIcon.Node.Position);
        ShowTotal();
        m_BannersToRemove.Add(banner);
        float step = (m_BannerBounds?.Size.Y ?? 0) + BANNER_SPACING;
        foreach (var below in m_ToCollectBanners.Skip(index + 1))
            m_ToCollectBannerRepositionning[below] = m_ToCollectBannerRepositionning.GetValueOrDefault(below) + step;
        m_TotalRepositionDistance += step;
        if (m_BannersTapped < 1 && m_BannersToRemove.Count == m_ToCollectBanners.Count) m_TotalRepositionDistance += DIVIDER_SPACING * 2 - BANNER_SPACING * 2;
    }

    protected override void OnFrame()
    {
        if (m_TotalRepositionDistance <= 0) return;
        float step = MathF.Min(Time.Delta * REPOSITION_SPEED, m_TotalRepositionDistance - m_CurrentRepositionDistance);
        m_CurrentRepositionDistance += step;
        foreach (var banner in m_ToCollectBanners)
        {
            float distance = MathF.Min(step, m_ToCollectBannerRepositionning.GetValueOrDefault(banner));
            if (distance <= 0) continue;
            m_ToCollectBannerRepositionning[banner] -= distance;
            MoveUp(banner.Node, distance);
        }
        if (m_Divider != null) MoveUp(m_Divider, step);
        foreach (var banner in m_IncompleteBanners) MoveUp(banner.Node, step);
        ShrinkScrollArea(step);
        if (m_CurrentRepositionDistance >= m_TotalRepositionDistance) FinishSliding();
    }

    // Keeps a player at the end of the list there. Never shrinks below the viewport: a shorter list would drop to its bottom.
    void ShrinkScrollArea(float step)
    {
        if (m_Collider == null) return;
        if (m_Scroller != null) step = Math.Clamp(m_Collider.Size.Y - m_Scroller.ViewportLength, 0, step);
        m_Collider.Size -= new Vector3(0, step, 0);
        m_Collider.Center += new Vector3(0, step / 2, 0);
    }

    static void MoveUp(Node node, float distance) => node.LocalPosition += new Vector3(0, distance, 0);

    void FinishSliding()
    {
        foreach (var banner in m_BannersToRemove) DestroyBanner(banner);
        m_BannersToRemove.Clear();
        m_ToCollectBannerRepositionning.Clear();
        (m_TotalRepositionDistance, m_CurrentRepositionDistance) = (0, 0);
        if (m_ToCollectBanners.Count == 0)
        {
            m_Divider?.Active = false;
            m_DividerSpace = 0;
        }
        UpdateScroller(RowCount, m_BannerBounds, false);
        if (m_ToCollectBanners.Count + m_IncompleteBanners.Count > 0) return;
        Telemetry.Achievement_Complete();
        MakeRoomForCup(isAnimated: true);
        Run(GenericFunctions.DelayedCallback(ShelfTime, () => { if (!isLeaving) LoadFinalAchievement(true); }));
    }

    public void DestroyBanner(MenuTrophyBanner banner)
    {
        m_ToCollectBanners.Remove(banner);
        Destroy(banner.Node);
    }

    FairyGuideContext? guide;

    void PrepareFtux()
    {
        m_FairyGuide!.Initialize();
        guide = m_FairyGuide.Node.Find<FairyGuideContext>();
        m_TrophyFtux = guide != null;
        if (guide == null) return;
        guide.ResizeFairyGuide(MainMenuFairyGuideBehaviour.FAIRY_GUIDE_SCALE);
        guide.FlightSpeed = MainMenuFairyGuideBehaviour.FAIRY_GUIDE_SPEED;
        guide.IdleAt(OffscreenPosition, true);
        guide.Node.SetLayer(Layers.IndexOf("UI"), includeChildren: true);
    }

    Vector3 OffscreenPosition => m_FairyGuide!.Node.Position;

    // The list cannot scroll while she points at the first button.
    void StartFtux()
    {
        m_Touchblocker?.Node.Active = true;
        m_ButtonLoctaion = m_ToCollectBanners[0].m_CollectButton.Node.Position;
        guide!.TapMeAt(m_ButtonLoctaion + m_FairyGuidOffsetX, false,
            m_FairyGuidOffsetX.X < 0 ? FairyGuideContext.ePointDirection.RIGHT : FairyGuideContext.ePointDirection.LEFT, PlayFTUXVo);
    }

    public void PlayFTUXVo()
    {
        if (!m_TrophyFtux) return;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(COLLECT_TROHPY_FTUX));
        PlayPulseHint();
    }

    public void PlayPulseHint()
    {
        if (m_PulseHint == null) return;
        m_PulseHint.OnDoneDelegate = StartHint;
        StartHint();
    }

    public void StartHint() => m_PulseHint?.StartHint(m_ButtonLoctaion);

    public void StopPulseHint()
    {
        if (m_PulseHint == null) return;
        m_PulseHint.OnDoneDelegate = null;
        m_PulseHint.StopHint();
    }

    public void StopFtux()
    {
        if (!m_TrophyFtux) return;
        m_TrophyFtux = false;
        Reminder.Task = null;
        m_Touchblocker?.Node.Active = false;
        guide?.MoveToPosition(OffscreenPosition, eFairyGuideStateId.IDLE_STATE, null, Space.World);
        StopPulseHint();
    }

    public override void GainFocus(FlowParameters? parameters)
    {
        ShowFtux(true);
        if (m_EmberUI != null)
        {
            m_EmberUI.Node.Active = true;
            m_EmberUI.UpdateEmberCounter(0);
        }
        base.GainFocus(parameters);
    }

    protected override void OnFocusLost()
    {
        ShowFtux(false);
        m_EmberUI?.Node.Active = false;
        base.OnFocusLost();
    }

    void ShowFtux(bool isShown)
    {
        if (!m_TrophyFtux) return;
        guide?.EnableFairyBody(isShown);
        m_PulseHint?.Node.Active = isShown;
    }
}
