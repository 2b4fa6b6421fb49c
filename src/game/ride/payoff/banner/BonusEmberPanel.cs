using System.Globalization;
using Vorel.Audio;
using Vorel.UI.Components.Text;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Shows a number of embers that rises to the center, stays a moment and burns away into the counter.</summary>
public class BonusEmberPanel : Component
{
    [Record]
    public sealed class EmberBonusLayout
    {
        [Stored] public Node ParentObject = null!;
        [Stored] public WorldText m_NumberTextMesh = null!;
        [Stored] public LocalizedText? m_TitleText;

        public int StartEmberCount { get; private set; }

        public void Show(int embers, string titleKey)
        {
            ParentObject.Active = true;
            StartEmberCount = embers;
            m_NumberTextMesh.Text = embers.ToString(CultureInfo.InvariantCulture);
            if (m_TitleText != null && titleKey.Length > 0) m_TitleText.SetKey(titleKey);
        }
    }

    [Stored] public Vector3 m_StartPosition, m_DisplayedPosition;
    [Stored] public float m_MoveToDisplayedTime = 0.6f, m_CenterWaitTime = 1, m_DepleteDelay = 1, m_BurnSFXDelay = 0.4f;
    [Stored] public Ease m_MoveToDisplayedEaseType = Ease.OutBack;
    [Stored] public EmberBonusLayout m_NoTitleLayout = new(), m_TitleLayout = new();
    [Stored] public RenderTextureBanner m_RenderBanner = null!;
    [Stored] public Sound? m_PanelUpSFX, m_PanelBurnSFX;

    readonly Timer m_Timer = new();
    Action<int>? m_OnEmbersRewarded;
    Action? m_OnComplete;
    EmberBonusLayout? m_CurrentBonusLayout;

    protected override void OnCreated() => Node.Position = m_StartPosition;

    [Pausable] protected override void OnFrame() => m_Timer.Update();

    public void Initialize(int emberAmount, Action<int>? onEmbersRewarded, Action? onComplete, string localizedTitleKey)
    {
        if (emberAmount <= 0)
        {
            onComplete?.Invoke();
            return;
        }
        Node.Position = m_StartPosition;
        (m_OnEmbersRewarded, m_OnComplete) = (onEmbersRewarded, onComplete);
        bool hasTitle = localizedTitleKey.Length > 0;
        m_CurrentBonusLayout = hasTitle ? m_TitleLayout : m_NoTitleLayout;
        (hasTitle ? m_NoTitleLayout : m_TitleLayout).ParentObject.Active = false;
        foreach (var renderer in m_CurrentBonusLayout.ParentObject.FindAll<Renderer>(includeInactive: true)) renderer.Enabled = true;
        m_CurrentBonusLayout.Show(emberAmount, localizedTitleKey);
    }

    public void MoveToCenter()
    {
        Tween.Move(Node, m_DisplayedPosition, m_MoveToDisplayedTime).With(m_MoveToDisplayedEaseType).OnComplete(() => StartTimer(m_CenterWaitTime, Burn));
        AudioManager.Instance.PlaySFX(m_PanelUpSFX);
    }

    void StartTimer(float seconds, Action step)
    {
        m_Timer.OnDone = step;
        m_Timer.Start(seconds);
    }

    void Burn()
    {
        if (m_CurrentBonusLayout is not { } layout) return;
        m_RenderBanner.Initialize(layout.ParentObject, null);
        m_RenderBanner.BurnOut(OnBurnDone);
        AudioManager.Instance.PlaySFX(m_PanelBurnSFX, m_BurnSFXDelay);
        StartTimer(m_DepleteDelay, () => m_OnEmbersRewarded?.Invoke(layout.StartEmberCount));
    }

    void OnBurnDone()
    {
        Node.Position = m_StartPosition;
        m_OnComplete?.Invoke();
    }

    protected override void OnDestroyed() => Tween.KillAll(Node);
}
