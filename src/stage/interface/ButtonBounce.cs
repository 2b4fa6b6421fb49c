namespace Velmora.Stage;

/// <summary>Shrinks a button under the finger and lets it spring back, slightly beyond its size.</summary>
sealed class ButtonBounce : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    const float PressedScale = 0.9f, HoveredScale = 1.06f, Stiffness = 700, Damping = 22;

    Vector3 originalScale;
    float scale = 1, speed, targetScale = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        originalScale = Target.LocalScale;
        Enabled = false;
    }

    public bool IsHovered
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (targetScale != PressedScale) AnimateTo(RestScale);
        }
    }

    float RestScale => IsHovered ? HoveredScale : 1;

    protected override void OnButtonDown() => AnimateTo(PressedScale);
    protected override void OnButtonUp() => AnimateTo(RestScale);
    protected override void OnButtonFire() => AnimateTo(RestScale);
    protected override void OnButtonCancel() => AnimateTo(RestScale);

    void AnimateTo(float to)
    {
        targetScale = to;
        Enabled = true;
    }

    /// <summary>Runs in real time, since buttons also work while the game is paused.</summary>
    protected override void OnFrame()
    {
        const float Step = 1 / 120f;
        for (float remaining = MathF.Min(Time.RealDelta, 0.05f); remaining > 0; remaining -= Step)
        {
            float seconds = MathF.Min(remaining, Step);
            speed += ((targetScale - scale) * Stiffness - speed * Damping) * seconds;
            scale += speed * seconds;
        }
        if (MathF.Abs(targetScale - scale) < 0.001f && MathF.Abs(speed) < 0.01f)
        {
            (scale, speed) = (targetScale, 0);
            Enabled = false;
        }
        Target.LocalScale = originalScale * scale;
    }
}
