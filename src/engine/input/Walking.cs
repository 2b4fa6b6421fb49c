namespace Engine;

/// <summary>What walks over buttons and presses them, on keyboard and gamepad.</summary>
public static class Walking
{
    public static readonly (Vector2 way, Keys key)[] Steps =
    [
        (new(-1, 0), Keys.Left), (new(-1, 0), Keys.A), (new(-1, 0), Keys.PadLeft),
        (new(1, 0), Keys.Right), (new(1, 0), Keys.D), (new(1, 0), Keys.PadRight),
        (new(0, 1), Keys.Up), (new(0, 1), Keys.W), (new(0, 1), Keys.PadUp),
        (new(0, -1), Keys.Down), (new(0, -1), Keys.S), (new(0, -1), Keys.PadDown),
    ];

    public static readonly Keys[] Presses = [Keys.Return, Keys.Space, Keys.PadA];

    /// <summary>Seconds. A press so soon after a change was meant for what was there before.</summary>
    public const float Surprise = 0.6f;

    /// <summary>What turns to the next or former of a few pages.</summary>
    public static readonly Keys[] Turns = [Keys.Q, Keys.E, Keys.PadShoulderLeft, Keys.PadShoulderRight];
}
