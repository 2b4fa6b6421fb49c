// A chain of cubic segments: anchors at 0, 3, 6 ..., with two handles between them. The sampled points and the length are cached.
using Vorel.Attributes;
using Vorel.Mathematics;

namespace Vorel.Curves;

public enum CurveType { Smooth, Broken }
public enum CurveDefinition { Legacy, Segment, Distance }
public enum Space { World, Self }

public partial class BezierPath : Component
{
    public const int MinPointCount = 4;
    public const int SegmentCountDefault = 50;
    public const int BezierIncrement = 3;
    public const float RatioIncrement = 0.01f;
    public const float ExtendOffsetDefault = 1;
    public const float DefaultDistance = 1;
    public const int LengthCalculationSegments = 100;
    public const string ConditionalSourceField = "_isSegmentBased";

    /// <summary>Receives a local point, the index of the first control point of its segment, and the ratio within that segment.</summary>
    protected delegate void SampleHandler(Vector3 point, int segmentStart, float ratio);

    public Action? OnBezierUpdated;

    [Stored] public CurveType CurveType = CurveType.Smooth;
    [Stored] public CurveDefinition CurveDefinition = CurveDefinition.Legacy;
    [Stored, ConditionalShow(ConditionalSourceField)] public int SegmentCount = SegmentCountDefault;
    [Stored, ConditionalHide(ConditionalSourceField)] public float PointDistance = DefaultDistance;
    [Stored] public float ExtendOffset = ExtendOffsetDefault;
    [Stored] public List<Vector3> _points = [];
    [Stored] public List<Vector3> _pathPoints = [];
    [Stored] public float _length;
    [Stored] public int Precision = LengthCalculationSegments;
    [Stored] public bool _isSegmentBased = true;

    public List<Vector3> Points { get => _points; set => _points = value; }
    public List<Vector3> PathPoints { get => _pathPoints; set => _pathPoints = value; }
    public float Length { get => _length; set => _length = value; }
    public List<Vector3> PathWorldPoints => _pathPoints.ConvertAll(Node.ToWorld);
    public bool IsPreCalculated => _pathPoints.Count > 0;

    protected override void OnCreated() => CreateDefaultControlPoints();
    protected override void OnDestroyed() => OnBezierUpdated = null;

    /// <summary>Call it after changing CurveDefinition.</summary>
    public virtual void OnSettingsEdited() => _isSegmentBased = CurveDefinition is CurveDefinition.Legacy or CurveDefinition.Segment;

    /// <summary>The sampled points are never updated automatically: call this after changing control points.</summary>
    public virtual void PreCalculatePoints()
    {
        _pathPoints.Clear();
        _pathPoints.Add(_points[0]);
        ForEachSample((point, _, _) => _pathPoints.Add(point));
        _pathPoints.Add(_points[^1]);
    }

    /// <summary>Returns the point at a ratio of the length.</summary>
    public virtual Vector3 GetPointOnPath(float ratio, Space space = Space.World)
    {
        var point = LocalPointAt(ratio);
        return space == Space.World ? Node.ToWorld(point) : point;
    }

    Vector3 LocalPointAt(float ratio)
    {
        if (ratio >= 1) return _pathPoints[^1];
        if (ratio <= 0) return _pathPoints[0];
        float target = ratio * _length;
        float sum = 0;
        for (int i = 1; i < _pathPoints.Count; i++)
        {
            float chord = Vector3.Distance(_pathPoints[i], _pathPoints[i - 1]);
            if (sum + chord >= target)
                return chord > 0 ? Vector3.Lerp(_pathPoints[i - 1], _pathPoints[i], Math.Clamp((target - sum) / chord, 0, 1)) : _pathPoints[i];
            sum += chord;
        }
        return _pathPoints[^1];
    }

    public virtual void UpdateLength() => _length = GetSegmentLength(0, _points.Count - 1);
    public virtual void OnPathUpdated() => UpdateLength();

    /// <summary>Returns the ratio of the nearest point, or the smallest one if several are equally near.</summary>
    public virtual float GetNearestPoint(Vector3 point, float ratioIncrement = RatioIncrement, Space space = Space.World)
    {
        float best = 0;
        float bestDistance = float.PositiveInfinity;
        for (float ratio = 0; ratio < 1 + ratioIncrement; ratio += ratioIncrement)
        {
            float distance = Vector3.DistanceSquared(GetPointOnPath(ratio, space), point);
            if (distance >= bestDistance) continue;
            (best, bestDistance) = (ratio, distance);
        }
        return Math.Min(best, 1);
    }

    public virtual float GetPointDistance(float ratio, float ratioIncrement = RatioIncrement)
    {
        float sum = 0;
        for (float at = ratioIncrement; at <= ratio; at += ratioIncrement)
            sum += Vector3.Distance(GetPointOnPath(at), GetPointOnPath(at - ratioIncrement));
        return sum;
    }

    public virtual void CreateDefaultControlPoints()
    {
        if (_points.Count > 0) return;
        _points.AddRange([new(0, 0, 0), new(0.25f, 1, 0), new(0.75f, 1, 0), new(1, 0, 0)]);
        UpdateLength();
    }

    /// <summary>Counts only 99 of 100 chords per segment: the game's distances are tuned to that.</summary>
    public float GetSegmentLength(int startIndex, int endIndex)
    {
        float sum = 0;
        for (int s = startIndex; s + BezierIncrement <= endIndex; s += BezierIncrement)
        {
            var previous = _points[s];
            for (int i = 1; i < Precision; i++)
            {
                var point = CubicAt(_points, s, (float)i / Precision);
                sum += Vector3.Distance(point, previous);
                previous = point;
            }
        }
        return sum;
    }

    public void OnBezierFinishedUpdatedInEditor() => OnBezierUpdated?.Invoke();

    protected static Vector3 CubicAt(List<Vector3> points, int start, float t) =>
        Bezier.Cubic(t, points[start], points[start + 1], points[start + 2], points[start + 3]);
}
