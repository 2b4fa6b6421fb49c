namespace Vorel.Animations.Interpolation;

public enum InterpolationEaseInOutType { Linear, Quad, Expo, Cubique, QuadEaseOut }

/// <summary>The math behind the tween, also usable on its own.</summary>
public partial class InterpolationAnimation
{
    const float HalfTurn = 180, FullTurn = 360;

    /// <summary>Returns the eased progress of the current value, 0 to 1. If the end is not above the start, values above the start give 1, others 0.</summary>
    public static float GetInterpolationRatio(float startValue, float endValue, float currentValue, InterpolationEaseInOutType type)
    {
        float range = Math.Max(startValue, endValue) - startValue, offset = currentValue - startValue;
        float t = range > 0 ? Math.Clamp(offset / range, 0, 1) : offset > 0 ? 1 : 0;
        float ratio = type switch
        {
            InterpolationEaseInOutType.Quad => 0.5f - 0.5f * MathF.Cos(MathF.PI * t),
            InterpolationEaseInOutType.Expo => t * t,
            InterpolationEaseInOutType.Cubique => t * t * t,
            InterpolationEaseInOutType.QuadEaseOut => 2 * t - t * t,
            _ => t
        };
        return Math.Clamp(ratio, 0, 1);
    }

    public static float GetInterpolationFloat(float oldValue, float newValue, float ratio) =>
        oldValue + (newValue - oldValue) * Math.Clamp(ratio, 0, 1);

    public static Vector3 GetInterpolationVector3(Vector3 oldValue, Vector3 newValue, float ratio) =>
        oldValue + (newValue - oldValue) * Math.Clamp(ratio, 0, 1);

    /// <summary>Corrects an angle outside 0 to 360 by a single turn.</summary>
    public static float GetUniversalAngle(float currentAngle) =>
        currentAngle < 0 ? currentAngle + FullTurn : currentAngle > FullTurn ? currentAngle - FullTurn : currentAngle;

    /// <summary>Returns an equivalent angle from which the other one is reached the short way round.</summary>
    public static float GetUniversalAngle(float currentAngle, float otherAngle)
    {
        float angle = GetUniversalAngle(currentAngle);
        if (Math.Abs(angle - otherAngle) <= HalfTurn) return angle;
        return angle > HalfTurn ? angle - FullTurn : angle < HalfTurn ? angle + FullTurn : angle;
    }

    public static Vector3 GetUniversalAngles(Vector3 currentAngle) =>
        new(GetUniversalAngle(currentAngle.X), GetUniversalAngle(currentAngle.Y), GetUniversalAngle(currentAngle.Z));

    public static Vector3 GetUniversalAngles(Vector3 currentAngle, Vector3 otherAngle) =>
        new(GetUniversalAngle(currentAngle.X, otherAngle.X), GetUniversalAngle(currentAngle.Y, otherAngle.Y), GetUniversalAngle(currentAngle.Z, otherAngle.Z));
}
