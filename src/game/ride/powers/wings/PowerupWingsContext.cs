namespace Velmora;

/// <summary>WINGS: the horse flies, and the pickups on the road rise with it.</summary>
public class PowerupWingsContext : TimeBasedPowerupContext
{
    public const float FLATTENED_ITEM_HEIGHT = 0.5f;

    [Stored] public float m_FlightSpeed = 2;              // climbing and sinking, in units per second

    float m_MaxFlightOffset, m_CurrentFlightOffset;
    CharacterWings? m_CharacterWings;
    Vector3 m_AnchorPosition;

    public float FlightSpeed => m_FlightSpeed;
    public float MaxFlightOffset => m_MaxFlightOffset;
    public float FlightOffset => m_CurrentFlightOffset;
    public float FlightRatio => m_MaxFlightOffset > 0 ? m_CurrentFlightOffset / m_MaxFlightOffset : 0;
    public CharacterWings? Wings => m_CharacterWings;

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_MaxFlightOffset = GetFloatProperty("FlightHeight", 3.6f);
        m_FlightSpeed = MathF.Max(GetFloatProperty("FlightSpeed", m_FlightSpeed), 0.1f);
        m_CharacterWings = playerContext.Node.Find<CharacterWings>(true);
        m_CharacterWings?.WarmUp();
    }

    public void UpdateFlightOffset(float offset)
    {
        m_CurrentFlightOffset = offset;
        if (m_CharacterBehaviour != null) m_CharacterBehaviour.FlightOffset = offset;
    }

    /// <summary>Moves the horse one frame closer to its flight height, or to the ground.</summary>
    public void Fly(bool isUp)
    {
        float step = m_FlightSpeed * Time.Delta;
        UpdateFlightOffset(isUp ? MathF.Min(m_CurrentFlightOffset + step, MathF.Max(m_MaxFlightOffset, 0)) : MathF.Max(m_CurrentFlightOffset - step, 0));
        m_CharacterWings?.SetWingAlpha(FlightRatio);
        UpdatePathItemPositions();
    }

    public void UpdatePathItemPositions()
    {
        Lift(m_PetalGenerator);
        Lift(m_EmberGenerator);
        Lift(m_PlayerContext.m_HeartGenerator);
    }

    void Lift(PathItemGenerator generator)
    {
        m_AnchorPosition = generator.ItemAnchor.Position with { Y = m_CurrentFlightOffset };
        generator.ItemAnchor.Position = m_AnchorPosition;
        Flatten(generator, FlightRatio);
    }

    /// <summary>Moves all pickups toward one common height; at ratio 1 they have reached it.</summary>
    public static void Flatten(PathItemGenerator generator, float ratio)
    {
        var lists = generator.AllInUse;
        for (int listIndex = 0; listIndex < lists.Count; listIndex++)
            for (int i = 0; i < lists[listIndex].Count; i++)
            {
                PathItem item = lists[listIndex][i];
                Vector3 original = item.OriginalOffsetPosition;
                item.ItemTransform.LocalPosition = original with { Y = original.Y + (FLATTENED_ITEM_HEIGHT - original.Y) * ratio };
            }
    }
}
