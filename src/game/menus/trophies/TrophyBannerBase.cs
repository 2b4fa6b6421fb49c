using TrophySystem;
using Vorel.Core;
using Vorel.Extensions;
using Vorel.Localization.Services;
using Vorel.Sprites;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A banner that shows one trophy.</summary>
public class TrophyBannerBase : Component
{
    [Stored] public VorelSprite m_TierIcon = null!;
    [Stored] public BoundedText m_Title = null!;
    protected Trophy m_Trophy = null!;

    protected virtual string FormattedIconSpriteName => "{0}";
    public Trophy Trophy => m_Trophy;
    public int EmberValue => m_Trophy.GetEmberValue();

    public virtual void Initialize(Trophy trophy)
    {
        m_Trophy = trophy;
        m_TierIcon.SwitchSprite(string.Format(FormattedIconSpriteName, trophy.Tier.ToString().EnumToAssetName()));
        SetTexts();
    }

    protected virtual void SetTexts()
    {
        if (TextOf(m_Trophy.LocalizationKey_Title, "_TITLE") is { } title) m_Title.UpdateText(title);
    }

    /// <summary>Returns null while there is no localization service.</summary>
    protected string? TextOf(string key, string suffix) => key.Length == 0 ? m_Trophy.Id + suffix : CoreServices.Get<ILocalizationService>()?.GetText(key, key);
}

/// <summary>Slides in during a ride, stays a moment, slides out.</summary>
public class InGameTrophyBanner : TrophyBannerBase
{
    public const string IN_GAME_ICON = "InGameAchievement_{0}";

    [Stored] public float m_OnScreenTime = 1;
    [Stored] public UIPanel? m_UIPanel;
    readonly Timer m_OnScreenTimer = new();
    Action<InGameTrophyBanner>? m_OnComplete;

    protected override string FormattedIconSpriteName => IN_GAME_ICON;

    protected override void OnCreated()
    {
        if (m_UIPanel == null) m_UIPanel = Node.Get<UIPanel>();
        m_UIPanel?.PanelAnimationComplete += OnPanelAnimationComplete;
        m_OnScreenTimer.OnDone = OnShown;
    }

    protected override void OnDestroyed() => m_UIPanel?.PanelAnimationComplete -= OnPanelAnimationComplete;

    [Pausable] protected override void OnFrame() => m_OnScreenTimer.Update();               // pauses, as a popup would hide it

    public void Show(Action<InGameTrophyBanner>? onComplete)
    {
        m_OnComplete = onComplete;
        m_UIPanel!.Show();
    }

    void OnShown() => m_UIPanel!.Hide();

    void OnPanelAnimationComplete(bool isHidden)
    {
        if (!isHidden) m_OnScreenTimer.Start(m_OnScreenTime);
        else Pending.Take(ref m_OnComplete)?.Invoke(this);
    }
}
