using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Underlines a text over its full width.</summary>
public class UnderlineText : Component
{
    [Stored] public Color m_LineColor = new(1, 1, 1);
    [Stored] public float m_SpaceBetweenLineAndText, m_LineWidth = 1;
    WorldText? m_Text;
    Line? m_LineRenderer;
    string m_CurrentText = "";

    protected override void OnFirstFrame()
    {
        m_Text = Node.Get<WorldText>();
        m_LineRenderer = Node.Get<Line>();
        if (m_LineRenderer != null && Shader.Find("Vorel Works/Unlit Transparent") is { } shader) m_LineRenderer.Material = new(shader);
        SetLine();
    }

    protected override void OnFrame()
    {
        if (m_Text != null && m_Text.Text != m_CurrentText) SetLine();
    }

    void SetLine()
    {
        if (m_Text == null || m_LineRenderer == null) return;
        m_CurrentText = m_Text.Text;
        Vector3 low = m_Text.Bounds.Min, high = m_Text.Bounds.Max;
        low.Y -= m_SpaceBetweenLineAndText;
        m_LineRenderer.InWorldSpace = false;
        m_LineRenderer.StartWidth = m_LineRenderer.EndWidth = m_LineWidth;
        m_LineRenderer.Material.Tint = m_LineColor;
        m_LineRenderer.Points = [m_Text.Node.ToLocal(low), m_Text.Node.ToLocal(high with { Y = low.Y })];
    }
}

/// <summary>Doubles the resolution of texts on high-density screens, at the same size.</summary>
public class HDDynamicFont : Component
{
    const float ReferenceDpi = 132;                                     // dots per inch

    [Stored] public List<WorldText> m_TextMeshes = [];

    protected override void OnFirstFrame()
    {
        if (CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is not { } display || display.DensityDpi <= ReferenceDpi) return;
        foreach (var text in m_TextMeshes)
        {
            if (text == null) continue;
            text.Scale /= 2;
            text.FontSize *= 2;
            if (text.Node.Get<BoundedText>() is { } bounded) bounded.DefaultCharacterSize = text.Scale;
        }
    }
}
