using VelMora.Extensions;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Presents one meter before the ride begins, and slides it in and out.</summary>
public class RideIntroUI : Component
{
    [Stored] public UIPanel? m_Panel;
    [Stored] public Renderer? m_IntroSprite;                              // the rotating glow behind the meter
    [Stored] public float m_TurnSpeed = 50, m_FadeTime = 0.25f, m_IntroTime = 1;
    [Stored] public RideIntroMultiplierText? m_MultiplerText;
    [Stored] public Node? m_ScaleGameobject;
    [Stored] public Vector3 m_BigScale = Vector3.One, m_ShrinkScale = Vector3.One;
    [Stored] public float m_BigTime, m_ShrinkTime;

    readonly Timer m_IntroTimer = new();
    Action<float>? m_OnIntroUpdate;
    Action? m_OnShowComplete;

    protected override void OnCreated()
    {
        if (m_IntroSprite == null) return;
        FadeExtensions.SetRendererAlpha(m_IntroSprite, 0, false);
        m_IntroSprite.Node.Active = false;
    }

    public void Initialize(float multiplier) => m_MultiplerText?.Initialize(multiplier);

    [Pausable] protected override void OnFrame()
    {
        m_IntroTimer.Update();
        if (m_IntroSprite != null && m_IntroSprite.Node.Active) m_IntroSprite.Node.LocalAngles += new Vector3(0, 0, m_TurnSpeed * Time.Delta);
    }

    public void RideIntro(Action<float>? onIntroUpdate)
    {
        m_OnIntroUpdate = onIntroUpdate;
        if (m_Panel == null) return;
        m_Panel.PanelAnimationComplete -= OnIntroShown;
        m_Panel.PanelAnimationComplete += OnIntroShown;
        m_Panel.Show();
    }

    void OnIntroShown(bool isHidden)
    {
        if (isHidden) return;
        m_Panel!.PanelAnimationComplete -= OnIntroShown;
        if (m_IntroSprite != null)
        {
            m_IntroSprite.Node.Active = true;
            Run(FadeExtensions.FadeRenderer(m_IntroSprite, 1, m_FadeTime));
        }
        m_IntroTimer.OnUpdate = () => m_OnIntroUpdate?.Invoke(m_IntroTimer.Ratio);
        m_IntroTimer.OnDone = () => m_OnIntroUpdate?.Invoke(1);
        m_IntroTimer.Start(m_IntroTime);
        m_MultiplerText?.Show();
    }

    public void EndRideIntro()
    {
        if (m_IntroSprite != null) Run(FadeExtensions.FadeRenderer(m_IntroSprite, 0, m_FadeTime));
        Hide();
        m_MultiplerText?.Hide();
    }

    /// <summary>onShowDone is called only if the panel was hidden.</summary>
    public void Show(Action? onShowDone)
    {
        if (m_Panel is not { IsHidden: true }) return;
        m_OnShowComplete = onShowDone;
        m_Panel.PanelAnimationComplete -= OnShown;
        m_Panel.PanelAnimationComplete += OnShown;
        m_Panel.Show();
    }

    void OnShown(bool isHidden)
    {
        if (isHidden) return;
        m_Panel!.PanelAnimationComplete -= OnShown;
        Pending.Take(ref m_OnShowComplete)?.Invoke();
    }

    public void Hide()
    {
        if (m_Panel is { IsHidden: false }) m_Panel.Hide();
    }

    /// <summary>Enlarges a meter, to draw attention to it in the first ride.</summary>
    public void FtuxScale(bool grow)
    {
        if (m_ScaleGameobject != null) Tween.Scale(m_ScaleGameobject, grow ? m_BigScale : m_ShrinkScale, grow ? m_BigTime : m_ShrinkTime);
    }
}
