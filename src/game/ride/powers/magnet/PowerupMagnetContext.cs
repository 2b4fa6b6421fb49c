namespace Velmora;

/// <summary>MAGNET: petals near the horse fly to it.</summary>
public class PowerupMagnetContext : TimeBasedPowerupContext
{
    [Stored] public Node? m_Effects;

    readonly List<Particles> m_ParticleEffects = [];

    public float PowerupRadius => GetFloatProperty("Radius", 15);
    public float PetalSpeedToPlayerSpeedRatio => GetFloatProperty("PetalSpeedToPlayerSpeedRatio", 0.25f);

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        if (m_Effects == null) return;
        m_Effects.SetParent(characterBehaviour.Node.Parent?.Parent, false);
        (m_Effects.LocalPosition, m_Effects.LocalRotation, m_Effects.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        m_Effects.FindAll(m_ParticleEffects, true);
    }

    public void ToggleEffect(bool isEnabled)
    {
        for (int i = 0; i < m_ParticleEffects.Count; i++)
        {
            if (isEnabled) m_ParticleEffects[i]?.Play(false);
            else m_ParticleEffects[i]?.Stop(false);
        }
    }
}

public class PowerupMagnetBeginState : TimeBasedPowerupBeginState
{
    public override void OnBegin()
    {
        ((PowerupMagnetContext)Power).ToggleEffect(true);
        base.OnBegin();
        Power.PlayLoopingSFX();
    }
}

public class PowerupMagnetLoopState : TimeBasedPowerupLoopState
{
    static readonly Vector3 TARGET_OFFSET = new(0, 0, 2);

    [Stored] public float m_EffectFadeOutTime = 1;

    PowerupMagnetContext Magnet => (PowerupMagnetContext)Power;

    public override void UpdateState()
    {
        base.UpdateState();
        if (Power.CharacterBehaviour is { } horse) Pull(horse.Node.Position);
        if (Magnet.PowerupTimeLeft <= m_EffectFadeOutTime) Magnet.ToggleEffect(false);
    }

    void Pull(Vector3 horsePosition)
    {
        PlayerContext rider = Power.PlayerContext;
        Vector3 target = horsePosition + TARGET_OFFSET;
        float speed = rider.BaseMaxSpeed * rider.MaxSpeedScale * rider.CurrentSpeedRatio * Magnet.PetalSpeedToPlayerSpeedRatio, radius = Magnet.PowerupRadius;
        var lists = Power.PetalGenerator.AllInUse;
        for (int listIndex = 0; listIndex < lists.Count; listIndex++)
            for (int i = 0; i < lists[listIndex].Count; i++)
            {
                if (lists[listIndex][i] is not Petal petal) continue;
                Node item = petal.ItemTransform;
                Vector3 position = item.Position;
                float distance = Vector3.Distance(position, horsePosition);
                if (distance > radius) continue;
                if (petal.TimeStartedLerping < 0) (petal.TimeStartedLerping, petal.TimeToPlayer) = (Time.Now, distance / speed);
                float progress = Math.Clamp((Time.Now - petal.TimeStartedLerping) / petal.TimeToPlayer, 0, 1);
                if (progress > 0) item.Position = position + progress * (target - position);
            }
    }
}

public class PowerupMagnetEndState : PowerupEndState
{
    public override void OnBegin()
    {
        ((PowerupMagnetContext)Power).ToggleEffect(false);
        base.OnBegin();
    }
}

public class PowerupMagnetNoPowerupState : PowerupNoPowerupState
{
    public override void OnBegin()
    {
        base.OnBegin();
        ((PowerupMagnetContext)Power).ToggleEffect(false);
    }
}
