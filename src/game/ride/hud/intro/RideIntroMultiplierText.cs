using System.Globalization;
using VelMora.Extensions;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A text such as "x2" that grows and glides to its place beside the meter.</summary>
public class RideIntroMultiplierText : Component
{
    const string MULTIPLIER_FORMAT = "x{0}";

    [Stored] public WorldText? m_MultiplerText;
    [Stored] public Vector3 m_StartPosition, m_EndPosition;
    [Stored] public float m_StartFontSize, m_EndFontSize, m_StartFadeTime, m_StartMoveTime, m_EndFadeTime;

    readonly Timer m_Timer = new();

    public void Initialize(float multiplier)
    {
        if (m_MultiplerText == null) return;
        m_MultiplerText.Text = string.Format(CultureInfo.InvariantCulture, MULTIPLIER_FORMAT, multiplier);
        FadeOut(0);
    }

    public void Show()
    {
        if (m_MultiplerText == null) return;
        UpdateLayout(0);
        m_MultiplerText.Enabled = true;
        Run(FadeExtensions.FadeTextMeshPro(m_MultiplerText, m_StartFadeTime, 1));
        m_Timer.OnUpdate = () => UpdateLayout(m_Timer.Ratio);
        m_Timer.OnDone = () => UpdateLayout(1);
        m_Timer.Start(m_StartMoveTime);
    }

    void UpdateLayout(float ratio)
    {
        if (m_MultiplerText == null) return;
        m_MultiplerText.Node.LocalPosition = Vector3.Lerp(m_StartPosition, m_EndPosition, ratio);
        m_MultiplerText.FontSize = Maths.Lerp(m_StartFontSize, m_EndFontSize, ratio);
    }

    public void Hide() => FadeOut(m_EndFadeTime);

    void FadeOut(float time) => Run(FadeExtensions.FadeTextMeshPro(m_MultiplerText, time, 0, () => m_MultiplerText!.Enabled = false));

    [Pausable] protected override void OnFrame() => m_Timer.Update();
}
