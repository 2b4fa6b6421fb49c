namespace Velmora;

/// <summary>A colored outline for a title: its image is captured once and shown on a quad behind it.</summary>
public class TextOutline : Component
{
    public static readonly Vector3 CAMERA_OFFSET = new(0, 0, -10), RENDERER_OFFSET = new(0, 0, 0.001f);

    [Stored] public WorldText? m_TextMesh;
    [Stored] public Color m_OutlineColor = new(1, 1, 1);
    [Stored] public Renderer? m_OutlineRenderer;
    [Stored] public Camera? m_OutlineCamera;
    [Stored] public string m_OutlineLayerName = "";
    [Stored] public Vector3 m_Padding, m_RendererOffset = RENDERER_OFFSET;
    RenderTexture? m_RenderTexture;

    public void TakeOutline()
    {
        if (m_TextMesh == null || m_OutlineRenderer == null) return;
        var text = m_TextMesh.Node;
        int layer = text.Layer;
        text.Layer = Layers.IndexOf(m_OutlineLayerName);

        var size = m_TextMesh.Bounds.Size;
        int width = Math.Max(1, Maths.NearestPowerOfTwo((int)size.X)), height = Math.Max(1, Maths.NearestPowerOfTwo((int)size.Y));
        var quad = m_OutlineRenderer.Node;
        if (m_RenderTexture == null || m_RenderTexture.Width != width || m_RenderTexture.Height != height)
        {
            Destroy(m_RenderTexture);
            m_RenderTexture = new(width, height);
            m_OutlineRenderer.Material.Texture = m_RenderTexture;
            m_OutlineRenderer.Material.Tint = m_OutlineColor;
            quad.Position = text.Position + m_RendererOffset;
            quad.LocalScale = new(size.X + m_Padding.X, size.Y + m_Padding.Y, m_Padding.Z + 1);
        }
        if (m_OutlineCamera != null)
        {
            m_OutlineCamera.Target = m_RenderTexture;
            m_OutlineCamera.Node.Position = text.Position + CAMERA_OFFSET;
            m_OutlineCamera.Size = quad.LocalScale.Y / 2;
            m_OutlineCamera.Aspect = quad.LocalScale.X / quad.LocalScale.Y;
            m_OutlineCamera.Render();
        }
        text.Layer = layer;
    }

    protected override void OnDestroyed() => Destroy(m_RenderTexture);
}
