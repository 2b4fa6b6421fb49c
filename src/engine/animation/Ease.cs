namespace Engine;

/// <summary>Easing curves. Default is OutQuad.</summary>
public enum Ease { Default, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack, OutBack, OutCirc, OutQuint }

internal static class Easing
{
    const float Overshoot = 1.70158f;

    public static float Evaluate(this Ease ease, float t)
    {
        float left = 1 - t;
        return ease switch
        {
            Ease.Linear => t,
            Ease.InQuad => t * t,
            Ease.InOutQuad => t < 0.5f ? 2 * t * t : 1 - 2 * left * left,
            Ease.InCubic => t * t * t,
            Ease.OutCubic => 1 - left * left * left,
            Ease.InOutCubic => t < 0.5f ? 4 * t * t * t : 1 - 4 * left * left * left,
            Ease.InBack => t * t * ((Overshoot + 1) * t - Overshoot),
            Ease.OutBack => 1 - left * left * ((Overshoot + 1) * left - Overshoot),
            Ease.OutCirc => MathF.Sqrt(MathF.Max(0, 1 - left * left)),
            Ease.OutQuint => 1 - left * left * left * left * left,
            _ => 1 - left * left,
        };
    }
}
