namespace Vorel.Animations.Interpolation;

public enum InterpolationEaseInOutType { Linear, Quad, Expo, Cubique, QuadEaseOut }

/// <summary>The numbers behind the tween, also used on their own.</summary>
public partial class InterpolationAnimation
{
    const float HalfTurn = 180, FullTurn = 360;

    /// <summary>How far along the curve the current value lies, 0 to 1. An end below the start makes a step.</summary>
    public static float GetInterpolationRatio(float startValue, float endValue, float currentValue, InterpolationEaseInOutType type)
    {
        float way = Math.Max(startValue, endValue) - startValue, gone = currentValue - startValue;
        float t = way > 0 ? Math.Clamp(gone / way, 0, 1) : gone > 0 ? 1 : 0;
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

    /// <summary>An angle brought back by one turn when it lies outside 0 to 360.</summary>
    public static float GetUniversalAngle(float currentAngle) =>
        currentAngle < 0 ? currentAngle + FullTurn : currentAngle > FullTurn ? currentAngle - FullTurn : currentAngle;

    /// <summary>The same angle, written so that the way to the other one is the shorter one.</summary>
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
