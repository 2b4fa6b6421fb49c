using System.Numerics;
using Engine;
using Vorel.Types;

namespace Velmora;

/// Does something just before the rider arrives.
public class TimeToReachObstacle : LethalObstacle
{
    [Stored] public float m_MinSpeedMultiplier = 1, m_MaxSpeedMultiplier = 1;
    public virtual void OnPlayerDisplacement(Vector3 movementVector) { }
    protected virtual void UpdateTimeValues() { }
    protected virtual void LerpTimeThresholdOnSpeed() { }
    protected virtual void TryTriggerObstacle() { }
    protected virtual void TriggerObstacle() { }
}

public class FallingObstacle : TimeToReachObstacle
{
    public enum eFallingType { FALL, SHAKE }
    public void OnObstacleFallen() { }
}

public class AsteroidObstacle : TimeToReachObstacle
{
    public void OnAsteroidLanded() { }
}

public class LightningObstacle : TimeToReachObstacle
{
    public void OnDestructionTimerDone() { }
}

public class FallingObstacleSkin : LethalObstacleSkin
{
    [Stored] public Particles? m_FallParticles;
}

public class AsteroidObstacleSkin : LethalObstacleSkin
{
    [Stored] public Node? m_Item;
    [Stored] public MinMaxFloat m_ShakeInensity = new();
    [Stored] public float m_Time = 1;
    public void ShakeObject() { }
}

public class Asteroid : Component
{
    public void StartFalling(Vector3 target, Action onImpact) { }
}
