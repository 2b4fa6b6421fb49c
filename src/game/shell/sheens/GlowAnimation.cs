using Vorel.Sprites;

namespace Velmora;

/// <summary>Pulses in opacity and size; the size is absolute.</summary>
public class GlowAnimation : Component
{
    [Stored] public float m_MinAlpha, m_MaxAlpha = 1, m_MinScale = 0.8f, m_MaxScale = 1.2f, m_Speed = 1;

    VorelSprite? m_SpriteToAnimate;
    float m_AnimationTime;

    protected override void OnCreated() => m_SpriteToAnimate = Node.Get<VorelSprite>();

    protected override void OnFrame()
    {
        m_AnimationTime += Time.Delta * m_Speed;
        if (m_AnimationTime > MathF.PI) m_AnimationTime = 0;
        float level = MathF.Abs(MathF.Sin(m_AnimationTime));
        m_SpriteToAnimate?.Alpha = m_MinAlpha + (m_MaxAlpha - m_MinAlpha) * level;
        Node.LocalScale = new Vector3(m_MinScale + (m_MaxScale - m_MinScale) * level);
    }
}

/// <summary>Scrolls the texture of water.</summary>
public class WaterFlowAnimation : Component
{
    [Stored] public float m_RippleSpeed = 1;

    Material? m_Material;
    Vector2 m_TextureOffset;

    protected override void OnCreated() => m_Material = Node.Get<MeshRenderer>()?.Material;

    protected override void OnFrame()
    {
        if (m_Material == null) return;
        m_TextureOffset.Y += m_RippleSpeed * Time.Delta;
        if (m_TextureOffset.Y >= 1) m_TextureOffset.Y = 0;
        m_Material.TextureOffset = m_TextureOffset;
    }
}
