// Debug tool: every trophy with its three switches.
using Engine.Canvases;
using TrophySystem;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Components;

namespace Velmora;

public class TrophyDebugBanner : Component
{
    public const string TITLE_FORMAT = "{0}. {1}";

    [Stored] public WorldText m_Title = null!, m_Desc = null!;
    [Stored] public Toggle m_IsEarned = null!, m_IsCollected = null!, m_IsRevealed = null!;
    Trophy? m_Trophy;

    public void Initialize(Trophy? trophy)
    {
        m_Trophy = trophy;
        if (m_Trophy is null) return;
        if (CoreServices.Get<ILocalizationService>() is { } texts)
        {
            m_Title.Text = string.Format(TITLE_FORMAT, m_Trophy.Index + 1, texts.GetText(m_Trophy.LocalizationKey_Title));
            m_Desc.Text = texts.GetText(m_Trophy.LocalizationKey_Info) ?? "";
        }
        UpdateSwitches();
    }

    void UpdateSwitches() => (m_IsEarned.IsOn, m_IsCollected.IsOn, m_IsRevealed.IsOn) = (m_Trophy!.IsEarned, m_Trophy.IsCollected, m_Trophy.IsRevealed);

    public void ToggleIsEarned(bool isOn)
    {
        if (m_Trophy is null) return;
        m_Trophy.IsEarned = isOn;
        if (!isOn) (m_Trophy.IsCollected, m_Trophy.IsRevealed) = (false, false);
        UpdateSwitches();
    }

    public void ToggleIsCollected(bool isOn)
    {
        if (m_Trophy is null) return;
        m_Trophy.IsCollected = isOn;
        if (isOn) (m_Trophy.IsEarned, m_Trophy.IsRevealed) = (true, true);
        UpdateSwitches();
    }

    public void ToggleIsRevealed(bool isOn)
    {
        if (m_Trophy is null) return;
        m_Trophy.IsRevealed = isOn;
        if (isOn) m_Trophy.IsEarned = true;
        UpdateSwitches();
    }
}

public class TrophyMenuDebugView : View
{
    [Stored] public TrophyDebugBanner m_BaseTrophy = null!;
    [Stored] public Vector3 m_TrophySize = Vector3.One, m_FirstBannerPos;
    [Stored] public ScrollableView? m_Scroller;
    [Stored] public BoxCollider? m_ScrollableCollider;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        var parent = m_Scroller == null ? Node : m_Scroller.ScrollingObject;
        List<Trophy>? all = [];
        TrophyManager.Instance.PopulateTrophyLists(ref all, ref all, ref all);
        for (int i = 0; i < all!.Count; i++)
        {
            var row = Copy(m_BaseTrophy, parent);
            row.Node.LocalPosition = m_FirstBannerPos - new Vector3(0, m_TrophySize.Y * i, 0);
            row.Initialize(all[i]);
        }
        m_BaseTrophy.Node.Active = false;
        UpdateScroller(all.Count);
    }

    public void UpdateScroller(int scrollableCount)
    {
        if (m_ScrollableCollider == null) return;
        float height = m_TrophySize.Y * scrollableCount;
        m_ScrollableCollider.Size = new(m_TrophySize.X, height, m_ScrollableCollider.Size.Z);
        m_ScrollableCollider.Center = new(0, -height / 2, 0);
        m_Scroller?.Refresh();
    }
}
