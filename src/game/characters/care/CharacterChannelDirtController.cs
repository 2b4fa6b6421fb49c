namespace Velmora;

/// <summary>Attached to the collider of one body part; measures how far the brush moves over it.</summary>
public class CharacterChannelDirtController : Component
{
    public const string BASE_SPEED_CONFIGURATION = "Base_Brush_Speed";

    public float m_Speed = 0.3f;

    bool m_BeginBrush;
    Vector3 m_PreviosPos;
    float m_DeltaDrag;

    public eBodyPartId BodyPart { get; set; } = eBodyPartId.LEGS;
    public bool IsBrushing => m_BeginBrush;

    protected override void OnFirstFrame() => m_Speed = DataParser.GetSetting(BASE_SPEED_CONFIGURATION, m_Speed);

    public void BeginBrush(Vector3 position)
    {
        m_PreviosPos = position;
        m_BeginBrush = true;
    }

    public float UpdateBrush(Vector3 position)
    {
        m_DeltaDrag = new Vector2(position.X - m_PreviosPos.X, position.Y - m_PreviosPos.Y).Length() * m_Speed;
        m_PreviosPos = position;
        return m_DeltaDrag;
    }

    public void EndBrush() => m_BeginBrush = false;
}
