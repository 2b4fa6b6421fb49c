namespace Velmora;

/// <summary>Shakes the camera after a collision and calms down by itself.</summary>
public sealed class CameraShake : Component
{
    const float INITIAL_TRAUMA_LEVEL = 1;

    [Stored] public float m_Amplitutde = 2, m_Recovery = 1, m_SmoothStep;                  // degrees; per second; per second, 0 does not smooth
    [Stored] public bool m_LockXAxis, m_LockYAxis, m_LockZAxis;

    float m_TraumaLevel;
    bool m_IsRunning;

    public Vector3 LockedAxes => new(m_LockXAxis ? 0 : 1, m_LockYAxis ? 0 : 1, m_LockZAxis ? 0 : 1);

    public void StartShake()
    {
        m_TraumaLevel += INITIAL_TRAUMA_LEVEL;
        m_IsRunning = true;
    }

    protected override void OnFrame()
    {
        if (m_TraumaLevel > 0)
        {
            Vector3 angles = Rng.InSphere * m_TraumaLevel * m_Amplitutde * LockedAxes;
            Quaternion shaken = Maths.FromEuler(angles.X, angles.Y, angles.Z);
            Node.LocalRotation = m_SmoothStep > 0 ? Maths.Nlerp(Node.LocalRotation, shaken, Time.Delta * m_SmoothStep) : shaken;
            m_TraumaLevel = Math.Clamp(m_TraumaLevel - m_Recovery * Time.Delta, 0, 1);
        }
        else if (m_IsRunning)
        {
            m_IsRunning = false;
            Node.LocalRotation = Quaternion.Identity;
        }
    }
}
