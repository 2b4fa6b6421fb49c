namespace Engine;

/// <summary>Keys and gamepad buttons that move between buttons and press them.</summary>
public static class NavigationKeys
{
    public static readonly (Vector2 direction, Keys key)[] Directions =
    [
        (new(-1, 0), Keys.Left), (new(-1, 0), Keys.A), (new(-1, 0), Keys.PadLeft),
        (new(1, 0), Keys.Right), (new(1, 0), Keys.D), (new(1, 0), Keys.PadRight),
        (new(0, 1), Keys.Up), (new(0, 1), Keys.W), (new(0, 1), Keys.PadUp),
        (new(0, -1), Keys.Down), (new(0, -1), Keys.S), (new(0, -1), Keys.PadDown),
    ];

    public static readonly Keys[] Submit = [Keys.Return, Keys.Space, Keys.PadA];

    /// <summary>Seconds. A press this soon after a change was meant for what was there before.</summary>
    public const float ReactionTime = 0.6f;

    /// <summary>Turn to the previous or next page.</summary>
    public static readonly Keys[] TurnPage = [Keys.Q, Keys.E, Keys.PadShoulderLeft, Keys.PadShoulderRight];
}
