using System.Globalization;
using TrophySystem;
using Vorel.Sprites;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Trophy banner with a bar that fills from the progress before the ride to the current one.</summary>
public class PayoffTrophyBanner : TrophyBannerBase
{
    public const string MENU_ICON_NAME = "Medallion{0}", FRACTION_FORMAT = "{0}/{1}";
    public static readonly Color32 NORMAL_BLUE = new(84, 239, 242, 255), COMPLETED_GOLD = new(255, 207, 105, 255);

    [Stored] public ScrollingText m_Description = null!;
    [Stored] public Node m_RewardAnchor = null!, m_MiddleUncompletedBar = null!, m_Bar = null!, m_Centre = null!, m_Right = null!;
    [Stored] public BoundedText? m_RewardValue;
    [Stored] public BoundedText m_Fraction = null!;
    [Stored] public List<VorelSprite> m_Borders = [];
    [Stored] public Node? m_CompletedText;
    [Stored] public Renderer m_EdgeAssetRenderer = null!, m_MiddleBarAssetRenderer = null!;
    [Stored] public float m_TimeToComplete = 0.5f;
    protected float m_CompletionRatio, m_StartCompletionRatio, m_TargetCompletionRatio = 1, m_EdgeSize, m_MiddleBarInitialSize;
    protected bool m_UpdateCompletionRatio;

    protected override string FormattedIconSpriteName => MENU_ICON_NAME;
    public ScrollingText Description => m_Description;
    public float CompletionRatio { get => m_CompletionRatio; set => m_CompletionRatio = Math.Clamp(value, 0, 1); }
    public bool IsRevealed => m_Trophy.IsRevealed;

    public override void Initialize(Trophy trophy)
    {
        SetProgression(trophy);
        SetBarColor(m_CompletionRatio);
        InitializeAssetSizes();
        UpdateProgressBar(m_CompletionRatio);
        m_Description.Initialize();
        base.Initialize(trophy);
        SetReward();
        SetBorderColor(trophy.IsEarned ? 1 : 0);
    }

    public void SetProgression(Trophy trophy)
    {
        bool hasFraction = trophy.TotalRequirement >= 2 && !trophy.IsSingleRunTrophy;
        m_Fraction.Node.Active = hasFraction;
        if (hasFraction)
        {
            m_Fraction.UpdateText(string.Format(CultureInfo.InvariantCulture,
                FRACTION_FORMAT, Math.Min(trophy.CurrentTotal, trophy.TotalRequirement), trophy.TotalRequirement));
            CompletionRatio = trophy.CurrentTotal / (float)trophy.TotalRequirement;
        }
        else CompletionRatio = trophy.CompletionRatio;
        if (trophy.IsEarned) CompletionRatio = 1;                                          // also if its ride was cut off and not counted
        m_TargetCompletionRatio = m_CompletionRatio;
    }

    /// <summary>Sets where the bar starts. It still fills up to the trophy's own progress.</summary>
    public void SetProgression(float ratio)
    {
        CompletionRatio = ratio;
        UpdateProgressBar(m_CompletionRatio);
    }

    public void InitializeAssetSizes()
    {
        m_EdgeSize = m_EdgeAssetRenderer.Bounds.Size.X;
        m_MiddleBarInitialSize = m_MiddleBarAssetRenderer.Bounds.Size.X;
    }

    public void UpdateProgressBar(float ratio)
    {
        float scale = m_MiddleUncompletedBar.LocalScale.X, width = m_MiddleBarInitialSize * scale * ratio;
        Show(width > m_EdgeSize);
        if (width <= m_EdgeSize) return;
        m_Centre.LocalScale = new(scale * ratio, 1, 1);
        m_Right.Position = m_Right.Position with { X = m_Centre.Position.X + width };
    }

    public void Show(bool isVisible)
    {
        if (m_Bar.Active != isVisible) m_Bar.Active = isVisible;
    }

    public void SetBarColor(float ratio)
    {
        foreach (var sprite in m_Bar.FindAll<VorelSprite>(includeInactive: true)) sprite.Color = ratio >= 1 ? COMPLETED_GOLD : NORMAL_BLUE;
    }

    public void SetBorderColor(float ratio)
    {
        byte Lerp(byte from, byte to) => (byte)(from + (to - from) * ratio);
        Color32 color = new(Lerp(NORMAL_BLUE.R, COMPLETED_GOLD.R), Lerp(NORMAL_BLUE.G, COMPLETED_GOLD.G), Lerp(NORMAL_BLUE.B, COMPLETED_GOLD.B), 255);
        foreach (var border in m_Borders) border.Color = color;
    }

    protected override void SetTexts()
    {
        base.SetTexts();
        if (TextOf(m_Trophy.LocalizationKey_Info, "_DESC") is { } description) m_Description.UpdateText(description);
    }

    public virtual void SetReward()
    {
        m_CompletedText?.Active = m_Trophy.IsEarned;
        if (m_Trophy.IsEarned) m_RewardAnchor.Active = false;
        else m_RewardValue?.UpdateText(EmberValue.ToString(CultureInfo.InvariantCulture));
    }

    public void FillProgressBar()
    {
        m_StartCompletionRatio = m_CompletionRatio;
        m_UpdateCompletionRatio = true;
    }

    [Pausable] protected override void OnFrame()
    {
        if (!m_UpdateCompletionRatio) return;
        float step = (m_TargetCompletionRatio - m_StartCompletionRatio) * Time.Delta / m_TimeToComplete;
        CompletionRatio = Math.Clamp(m_CompletionRatio + step, 0, m_TargetCompletionRatio);
        UpdateProgressBar(m_CompletionRatio);
        if (m_CompletionRatio < m_TargetCompletionRatio) return;
        m_UpdateCompletionRatio = false;
        OnFillComplete();
    }

    protected virtual void OnFillComplete() { }
}
