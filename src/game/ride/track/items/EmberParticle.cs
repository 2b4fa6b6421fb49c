namespace Velmora;

/// <summary>Simplified ember sparks for slow machines: two or three nodes that circle it without a particle system.</summary>
public class EmberParticle : Component
{
    const float PARTICLE_SPEED = 3, FULL_ROTATION = 360, HALF_ROTATION = 135, THIRD_ROTATION = 90;
    const float SMALL_EMBER_TRAIL_OFFSET = 0.65f, LARGE_EMBER_TRAIL_OFFSET = 0.45f;
    const float SMALL_EMBER_ELLIPSE_MAJOR = 0.3f, LARGE_EMBER_ELLIPSE_MAJOR = 0.525f, ELLIPSE_MAJOR_TRAIL_OFFSET = 0.03f;
    const float DepthOffset = 0.01f;

    [Stored] public Node? m_Particle1, m_Particle2, m_Particle3, m_TrailObject1, m_TrailObject2, m_TrailObject3;

    bool m_IsLargeEmber;
    float m_Alpha, m_EllipseMajor, m_TrailOffset, m_EllipseMajorTrailOffset, m_Step;

    protected override void OnCreated()
    {
        m_IsLargeEmber = m_Particle3 != null && m_TrailObject3 != null;
        m_EllipseMajor = m_IsLargeEmber ? LARGE_EMBER_ELLIPSE_MAJOR : SMALL_EMBER_ELLIPSE_MAJOR;
        m_TrailOffset = m_IsLargeEmber ? LARGE_EMBER_TRAIL_OFFSET : SMALL_EMBER_TRAIL_OFFSET;
        m_EllipseMajorTrailOffset = m_EllipseMajor - ELLIPSE_MAJOR_TRAIL_OFFSET;
        m_Step = m_IsLargeEmber ? THIRD_ROTATION : HALF_ROTATION;
    }

    /// <summary>m_Step looks like degrees but is added to radians as it is: the resulting spacing looks right.</summary>
    protected override void OnFrame()
    {
        m_Alpha -= Time.Delta * PARTICLE_SPEED % FULL_ROTATION;
        Circle(m_Particle1, m_TrailObject1, m_Alpha);
        Circle(m_Particle2, m_TrailObject2, m_Alpha + m_Step);
        if (m_IsLargeEmber) Circle(m_Particle3, m_TrailObject3, m_Alpha + 2 * m_Step);
    }

    void Circle(Node? spark, Node? trail, float angle)
    {
        Vector3 center = Node.Position;
        if (spark != null) spark.Position = RotateParticle(center, angle, m_EllipseMajor);
        if (trail == null) return;
        trail.Position = RotateParticle(center, angle + m_TrailOffset, m_EllipseMajorTrailOffset);
        trail.Up = (center - trail.Position).Normalized();
    }

    static Vector3 RotateParticle(Vector3 center, float angle, float radius)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return center + new Vector3(cos * radius, sin * radius, -DepthOffset);
    }
}
