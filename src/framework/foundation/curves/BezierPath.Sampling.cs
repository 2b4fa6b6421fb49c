// The three ways to sample the curve.

namespace Vorel.Curves;

public partial class BezierPath
{
    void ForEachSample(SampleHandler consumer)
    {
        switch (CurveDefinition)
        {
            case CurveDefinition.Legacy: LegacyForPointPerSegment(consumer); break;
            case CurveDefinition.Segment: ForPointPerSegment(consumer); break;
            case CurveDefinition.Distance: ForPointPerDistance(consumer); break;
        }
    }

    /// <summary>Samples at equal steps of the parameter and leaves out shared anchors.</summary>
    protected void LegacyForPointPerSegment(SampleHandler consumer)
    {
        for (int s = 0; s + BezierIncrement < _points.Count; s += BezierIncrement)
            for (int i = 1; i < SegmentCount; i++)
            {
                float t = (float)i / SegmentCount;
                consumer(CubicAt(_points, s, t), s, t);
            }
    }

    protected void ForPointPerSegment(SampleHandler consumer)
    {
        PointDistance = GetSegmentLength(0, _points.Count - 1) / SegmentCount;
        ForPointPerDistance(consumer);
    }

    /// <summary>Samples at equal distances along a fine polyline.</summary>
    protected void ForPointPerDistance(SampleHandler consumer)
    {
        if (PointDistance <= 0) return;
        var samples = GeneratePointsForPerDistance(_points);
        samples.Add(_points[^1]);
        var cursor = samples[0];
        float carried = 0;
        for (int i = 0; i < samples.Count - 1; i++)
        {
            var next = samples[i + 1];
            float needed = PointDistance - carried;
            float chord = Vector3.Distance(next, samples[i]);
            float startRatio = (float)i / Precision % 1;
            float endRatio = (float)(i + 1) / Precision % 1;
            if (endRatio == 0) endRatio = 1;
            bool isLast = i + 1 == samples.Count - 1;
            float remaining;
            while (true)
            {
                remaining = Vector3.Distance(next, cursor);
                // On the last step no point may coincide with the end.
                if (remaining < needed || (isLast && Math.Abs(remaining - needed) < 1e-5f)) break;
                cursor += (next - cursor).Normalized() * needed;
                float chordRatio = chord > 0 ? Math.Min(Vector3.Distance(cursor, samples[i]) / chord, 1) : 1;
                consumer(cursor, i / Precision * BezierIncrement, startRatio + (endRatio - startRatio) * chordRatio);
                needed = PointDistance;
                carried = 0;
            }
            carried += remaining;
            cursor = next;
        }
    }

    protected virtual List<Vector3> GeneratePointsForPerDistance(List<Vector3> points)
    {
        var samples = new List<Vector3>();
        for (int s = 0; s + BezierIncrement < _points.Count; s += BezierIncrement)
            for (int i = 0; i < Precision; i++) samples.Add(CubicAt(points, s, (float)i / Precision));
        return samples;
    }

    /// <summary>Finds the sample nearest to a local point. Returns the index of its segment's first control point, or -1 if there are no samples.</summary>
    public int GetIndexBeforePoint(Vector3 point, out float pointQuadRatio)
    {
        int index = -1;
        float bestRatio = 0;
        float best = float.MaxValue;
        ForEachSample((sample, segmentStart, ratio) =>
        {
            float distance = Vector3.Distance(sample, point);
            if (distance < best) (best, index, bestRatio) = (distance, segmentStart, ratio);
        });
        pointQuadRatio = bestRatio;
        return index;
    }
}
