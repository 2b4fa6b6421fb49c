using System.Globalization;
using TrophySystem;
using Vorel.Sprites;

namespace Velmora;

/// <summary>A text such as "+300" that grows out of a collected reward and fades.</summary>
public class TrophyCollectionCounter : Component
{
    public const string FORMATTED_AMOUNT = "+{0}";

    [Stored] public WorldText m_Text = null!;
    [Stored] public Color m_TextColor = new(1, 1, 1);
    [Stored] public float m_Duration = 1;
    [Stored] public Vector3 m_TargetScale = Vector3.One;
    [Stored] public InterpolateValue.EaseType m_EaseType;
    readonly InterpolateValue m_Interpolation = new();
    Vector3 m_StartScale;

    protected override void OnCreated()
    {
        m_StartScale = Node.LocalScale;
        m_TextColor = m_Text.Color;
        Node.Active = false;
    }

    public void Initialize(int amount)
    {
        Node.Active = true;                                                                // twice: the first runs OnCreated, which deactivates it
        Node.Active = true;
        m_Text.Text = string.Format(CultureInfo.InvariantCulture, FORMATTED_AMOUNT, amount);
        Node.LocalScale = m_StartScale;
        m_Text.Color = m_TextColor with { A = 1 };
        m_Interpolation.StartDurationInterpolation(0, 1, m_Duration, m_EaseType);
    }

    protected override void OnFrame()
    {
        if (!m_Interpolation.IsInterpolating)
        {
            Node.Active = false;
            return;
        }
        float value = m_Interpolation.GetValue();
        Node.LocalScale = m_StartScale + (m_TargetScale - m_StartScale) * value;
        m_Text.Color = m_TextColor with { A = 1 - value };
    }
}

/// <summary>Main menu button to the trophies, with the number of those waiting to be collected.</summary>
public class TrophyButton : VelmoraUIButton
{
    const int MaxShown = 9;

    [Stored] public WorldText? m_NotificationText;
    [Stored] public VorelSprite? m_NotificationSprite;

    protected override void OnCreated()
    {
        base.OnCreated();
        int waiting = TrophyManager.Instance.GetEarnedUncollectedTrophies().Count;
        m_NotificationSprite?.Node.Active = waiting > 0;
        m_NotificationText?.Text = waiting > MaxShown ? "+" : waiting.ToString(CultureInfo.InvariantCulture);
    }
}
