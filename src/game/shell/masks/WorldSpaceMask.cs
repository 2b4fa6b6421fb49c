namespace Velmora;

/// <summary>Shows an object only where a mask texture in the world covers it.</summary>
public class WorldSpaceMask : Component
{
    public const string DEFAULT_MASK_SHADER_NAME = "Vorel Works/World Space Mask";
    static readonly Property texture = "_MaskTex", center = "_MaskCenter", rotation = "_MaskRotationMatrix", size = "_MaskSize";

    [Stored] public Renderer? m_Renderer;
    [Stored] public Node? m_MaskAnchor;
    [Stored] public Texture? m_MaskTexture;
    [Stored] public string m_MaskShaderName = DEFAULT_MASK_SHADER_NAME;

    public Node? MaskAnchor { get => m_MaskAnchor; set => m_MaskAnchor = value; }

    public Texture? MaskTexture
    {
        get => m_MaskTexture;
        set
        {
            if (m_Renderer == null || m_Renderer.SharedMaterial == null) return;
            m_MaskTexture = value;
            m_Renderer.Material.Set(texture, value);
        }
    }

    protected override void OnCreated()
    {
        if (m_Renderer == null) m_Renderer = Node.Find<Renderer>();
        if (m_Renderer != null && m_Renderer.SharedMaterial != null && m_MaskShaderName.Length > 0 && Shader.Find(m_MaskShaderName) is { } shader)
            m_Renderer.Material.Shader = shader;
        SetMask(m_MaskAnchor, m_MaskTexture);
    }

    protected override void OnDestroyed() => (m_MaskAnchor, m_MaskTexture) = (null, null);

    public virtual void SetMask(Node? maskAnchor, Texture? maskTexture)
    {
        MaskAnchor = maskAnchor;
        MaskTexture = maskTexture;
    }

    protected override void OnLateFrame()
    {
        if (m_Renderer == null || m_Renderer.SharedMaterial == null || MaskAnchor is not { } anchor || MaskTexture is not { } mask) return;
        var scale = Node.WorldScale;
        var maskRotation = anchor.Rotation;
        if (scale.X < 0 != scale.Y < 0) maskRotation.Z = -maskRotation.Z;  // mirrored
        var material = m_Renderer.Material;
        material.Set(center, new Vector4(anchor.Position, 0));
        material.Set(rotation, Matrix4x4.CreateFromQuaternion(maskRotation));
        material.Set(size, new Vector4(scale.X * mask.Width, scale.Y * mask.Height, 0, 0));
    }
}
