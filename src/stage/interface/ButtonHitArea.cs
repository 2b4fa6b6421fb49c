namespace Velmora.Stage;

/// <summary>Enlarges a button while it is held: small fingers slip over its edge when they tap. Moving further cancels the press.</summary>
sealed class ButtonHitArea : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    Vector3? normalSize;                                            // size while it is not held

    protected override void OnButtonDown()
    {
        if (Input.Touches.Length == 0) return;                      // keys do not slip
        _button!.CancelThreshold = Input.TapCancelDistance;
        var (area, scale) = (Node.Get<BoxCollider>()!, Node.WorldScale);
        normalSize ??= area.Size;
        // also thinner: where it now overlaps its neighbor, another finger hits that one
        area.Size = normalSize.Value + V(2 * Input.TouchSlop / scale.X, 2 * Input.TouchSlop / scale.Y, -0.5f);
    }

    protected override void OnButtonUp()
    {
        if (normalSize is { } size) Node.Get<BoxCollider>()!.Size = size;
        normalSize = null;
    }

    protected override void OnButtonFire() => OnButtonUp();
    protected override void OnButtonCancel() => OnButtonUp();
}
