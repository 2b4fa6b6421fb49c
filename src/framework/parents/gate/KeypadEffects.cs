using Vorel.UI;

namespace Vorel.AgeGates.UI;

/// <summary>Turns a black key gray while it is pressed.</summary>
public class PressedButtonEffect : VUIButtonEffect
{
    static readonly Color black = new(0, 0, 0);

    [Stored] public VUIImage? VUIImage;
    [Stored] public Color32 HighlightedColor = new(53, 53, 53);
    Color _previousColor = new(1, 1, 1);

    public override void OnButtonPressed(IVUIButton button)
    {
        if (VUIImage == null || !VUIImage.Color.AlmostEquals(black)) return;
        _previousColor = black;
        VUIImage.Color = HighlightedColor;
    }

    public override void OnButtonReleased(IVUIButton button) => Restore();
    public override void OnButtonDeselected(IVUIButton button) => Restore();

    // Only once: the next question may give this key another color.
    void Restore()
    {
        if (VUIImage != null && _previousColor.AlmostEquals(black)) VUIImage.Color = black;
        _previousColor = new(1, 1, 1);
    }
}

/// <summary>Shakes the button in a small circle while it is selected.</summary>
public class ShakeButtonEffect : VUIButtonEffect
{
    [Stored] public float HorizontalShakeDistance = 2, HorizontalShakeMultiplier = 15, VerticalShakeDistance = 2, VerticalShakeMultiplier = 15;
    [Stored] public Vector3 InitialPosition, CurrentPosition;
    [Stored] public float HorizontalShakeTimer, VerticalShakeTimer;
    bool _shakeEnabled;

    protected override void OnCreated()
    {
        base.OnCreated();
        Enabled = false;
    }

    public override void OnButtonSelected(IVUIButton button) => _shakeEnabled = true;
    public override void OnButtonDeselected(IVUIButton button) => Shake(false);

    public void Shake(bool enable)
    {
        _shakeEnabled = enable;
        if (enable) return;
        HorizontalShakeTimer = VerticalShakeTimer = 0;
        Node.LocalPosition = InitialPosition;
    }

    protected override void OnFrame()
    {
        if (!_shakeEnabled) return;
        HorizontalShakeTimer = (HorizontalShakeTimer + Time.Delta * HorizontalShakeMultiplier) % MathF.Tau;
        VerticalShakeTimer = (VerticalShakeTimer + Time.Delta * VerticalShakeMultiplier) % MathF.Tau;
        Node.LocalPosition = CurrentPosition = InitialPosition
            + new Vector3(MathF.Cos(HorizontalShakeTimer) * HorizontalShakeDistance, MathF.Sin(VerticalShakeTimer) * VerticalShakeDistance, 0);
    }
}
