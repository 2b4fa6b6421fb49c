using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Who was steering a moment ago goes on swiping: a page that comes in mid-ride hears a no beside its panel only
/// after the fingers have come to rest, or nobody would ever see what it offers.</summary>
sealed class QuietTap : Component
{
    const float Rest = 1.5f, Swipe = 0.04f;                              // seconds; part of the picture's height

    [Stored] public UIButton m_Button = null!;

    float quiet, way;

    public static void Guard(UIButton button)
    {
        button.IsEnabled = false;
        button.Node.Add<QuietTap>().m_Button = button;
    }

    protected override void OnFrame()
    {
        quiet += Time.RealDelta;
        if (Input.Touches.Length == 0) way = 0;
        foreach (var touch in Input.Touches) way += touch.Delta.Length();
        if (way > Swipe * Host.PictureHeight) quiet = 0;
        m_Button.IsEnabled = quiet > Rest;
    }
}
