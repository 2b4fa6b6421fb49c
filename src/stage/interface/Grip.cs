namespace Velmora.Stage;

/// <summary>To the finger that holds it a button reaches farther: small fingers slip over its rim when they tap. Whoever goes on from there pulls, and presses nothing.</summary>
sealed class Grip : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    Vector3? whole;                                                 // as large as it is while nobody holds it

    protected override void OnButtonDown()
    {
        if (Input.Touches.Length == 0) return;                      // keys do not slip
        _button!.CancelThreshold = Input.PullHere;
        var (area, scale) = (Node.Get<BoxCollider>()!, Node.WorldScale);
        whole ??= area.Size;
        // thinner, too: where it now overlaps its neighbour, another finger means that one
        area.Size = whole.Value + V(2 * Input.TapSlip / scale.X, 2 * Input.TapSlip / scale.Y, -0.5f);
    }

    protected override void OnButtonUp()
    {
        if (whole is { } size) Node.Get<BoxCollider>()!.Size = size;
        whole = null;
    }

    protected override void OnButtonFire() => OnButtonUp();
    protected override void OnButtonCancel() => OnButtonUp();
}
