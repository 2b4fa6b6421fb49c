namespace Velmora.Stage;

/// <summary>A button gives way under the finger and springs back, a little beyond its size.</summary>
sealed class ButtonBounce : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    const float Pressed = 0.9f, Stiffness = 700, Damping = 22;

    Vector3 whole;
    float size = 1, speed, wanted = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        whole = Target.LocalScale;
        Enabled = false;
    }

    protected override void OnButtonDown() => Spring(Pressed);
    protected override void OnButtonUp() => Spring(1);
    protected override void OnButtonFire() => Spring(1);
    protected override void OnButtonCancel() => Spring(1);

    void Spring(float to)
    {
        wanted = to;
        Enabled = true;
    }

    /// <summary>In real time: buttons of a paused game are alive.</summary>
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
