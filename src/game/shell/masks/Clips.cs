namespace Velmora;

/// <summary>Shows an object only between two heights.</summary>
public class ClipHeight : Component
{
    public const string DEFAULT_MASK_SHADER_NAME = "Vorel Works/Clip Height Alpha";
    public const float DEFAULT_TOP_LIMIT = -200, DEFAULT_BOTTOM_LIMIT = 200;
    static readonly Property top = "_PositionTop", bottom = "_PositionBottom";

    [Stored] public string m_MaskShaderName = DEFAULT_MASK_SHADER_NAME;
    [Stored] public Node? m_TopClipTransform, m_BottomClipTransform;
    Node? m_TargetObject;
    Renderer? m_Renderer;
    float m_TopLimit = DEFAULT_TOP_LIMIT, m_BottomLimit = DEFAULT_BOTTOM_LIMIT;
    bool m_IsActive;

    public Node? TopClip => m_TopClipTransform;
    public Node? BottomClip => m_BottomClipTransform;
    public bool IsActive { get => m_IsActive; set => m_IsActive = value; }

    public void SetTargetObject(Node obj)
    {
        (m_TargetObject, m_IsActive, m_Renderer) = (obj, true, obj.Get<Renderer>());
        if (m_Renderer != null && Shader.Find(m_MaskShaderName) is { } shader) m_Renderer.Material.Shader = shader;
    }

    protected override void OnLateFrame()
    {
        if (!m_IsActive || m_Renderer == null) return;
        if (TopClip is { } high) m_TopLimit = high.Position.Y;
        if (BottomClip is { } low) m_BottomLimit = low.Position.Y;
        m_Renderer.Material.Set(top, m_TopLimit);
        m_Renderer.Material.Set(bottom, m_BottomLimit);
    }
}

/// <summary>Shows several objects only between a left and a right edge.</summary>
public class ClipWidth : Component
{
    public const string DEFAULT_MASK_SHADER_NAME = "Vorel Works/Clip Width Alpha";
    public const float DEFAULT_LEFT_LIMIT = -1000, DEFAULT_RIGHT_LIMIT = 1000;
    static readonly Property left = "_PositionLeft", right = "_PositionRight";

    [Stored] public Node? m_TargetObject;
    [Stored] public string m_MaskShaderName = DEFAULT_MASK_SHADER_NAME;
    [Stored] public Node? m_LeftClipTransform, m_RightClipTransform;
    [Stored] public List<Renderer> m_Renderers = [];
    float m_LeftLimit = DEFAULT_LEFT_LIMIT, m_RightLimit = DEFAULT_RIGHT_LIMIT;
    bool m_IsActive = true;

    public Node? LeftClipTransform => m_LeftClipTransform;
    public Node? RightClipTransform => m_RightClipTransform;
    public bool IsActive { get => m_IsActive; set => m_IsActive = value; }

    protected override void OnCreated() => AssignShader();

    public void SetTargetObject(Node obj)
    {
        (m_TargetObject, m_IsActive) = (obj, true);
        AssignShader();
    }

    void AssignShader()
    {
        if (m_TargetObject != null) m_Renderers.AddRange(m_TargetObject.FindAll<Renderer>(includeInactive: true));
        if (Shader.Find(m_MaskShaderName) is not { } shader) return;
        foreach (var it in m_Renderers)
            it?.Material.Shader = shader;
    }

    protected override void OnLateFrame()
    {
        if (!m_IsActive) return;
        if (LeftClipTransform is { } from) m_LeftLimit = from.Position.X;
        if (RightClipTransform is { } to) m_RightLimit = to.Position.X;
        foreach (var it in m_Renderers)
        {
            if (it == null) continue;
            it.Material.Set(left, m_LeftLimit);
            it.Material.Set(right, m_RightLimit);
        }
    }
}
