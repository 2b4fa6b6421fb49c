namespace Velmora.Stage;

/// <summary>Shrinks a button under the finger and lets it spring back, slightly beyond its size.</summary>
sealed class ButtonBounce : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    const float Pressed = 0.9f, Hovered = 1.06f, Stiffness = 700, Damping = 22;

    Vector3 whole;
    float size = 1, speed, wanted = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        whole = Target.LocalScale;
        Enabled = false;
    }

    public bool IsHovered
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (wanted != Pressed) AnimateTo(RestScale);
        }
    }

    float RestScale => IsHovered ? Hovered : 1;

    protected override void OnButtonDown() => AnimateTo(Pressed);
    protected override void OnButtonUp() => AnimateTo(RestScale);
    protected override void OnButtonFire() => AnimateTo(RestScale);
    protected override void OnButtonCancel() => AnimateTo(RestScale);

    void AnimateTo(float to)
    {
        wanted = to;
        Enabled = true;
    }

    /// <summary>Runs in real time, since buttons also work while the game is paused.</summary>
    protected override void OnFrame()
    {
        const float Step = 1 / 120f;
        for (float left = MathF.Min(Time.RealDelta, 0.05f); left > 0; left -= Step)
        {
            float seconds = MathF.Min(left, Step);
            speed += ((wanted - size) * Stiffness - speed * Damping) * seconds;
            size += speed * seconds;
        }
        if (MathF.Abs(wanted - size) < 0.001f && MathF.Abs(speed) < 0.01f)
        {
            (size, speed) = (wanted, 0);
            Enabled = false;
        }
        Target.LocalScale = whole * size;
    }
}
