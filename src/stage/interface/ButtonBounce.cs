namespace Velmora.Stage;

/// <summary>A button gives way under the finger and springs back, a little beyond its size.</summary>
sealed class ButtonBounce : Vorel.UI.Components.UIButtonEffects.UIButtonEffect
{
    const float Pressed = 0.9f, Pointed = 1.06f, Stiffness = 700, Damping = 22;

    Vector3 whole;
    float size = 1, speed, wanted = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        whole = Target.LocalScale;
        Enabled = false;
    }

    /// <summary>The mouse is over it.</summary>
    public bool IsPointedAt
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (wanted != Pressed) Spring(Rest);
        }
    }

    float Rest => IsPointedAt ? Pointed : 1;

    protected override void OnButtonDown() => Spring(Pressed);
    protected override void OnButtonUp() => Spring(Rest);
    protected override void OnButtonFire() => Spring(Rest);
    protected override void OnButtonCancel() => Spring(Rest);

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
