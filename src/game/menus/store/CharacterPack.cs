// The picture of a horse in the store: it sways in a window of its own.
using System.Numerics;
using Engine;

namespace Velmora;

public class CharacterPackZoomController : Component
{
    [Stored] public ZoomParallaxController m_InitialAnimation = null!, m_ZoomOutLoop = null!, m_ZoomInLoop = null!;
    bool m_IsInitialized;

    public void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        m_ZoomOutLoop.OnSequenceEnded = ZoomIn;
        m_ZoomInLoop.OnSequenceEnded = ZoomOut;
    }

    void ZoomIn() => m_ZoomInLoop.StartSequence(ZoomOut);
    void ZoomOut() => m_ZoomOutLoop.StartSequence(ZoomIn);

    public void StartSequence()
    {
        Initialize();
        m_InitialAnimation.StartSequence(ZoomOut);
    }
}

/// <summary>Shows everything below only through one masked window.</summary>
public class StorePackWorldSpaceMask : Component
{
    public const string DEFAULT_MASK_SHADER_NAME = "Vorel Works/World Space Mask";
    static readonly Property picture = "_MaskTex", center = "_MaskCenter", rotation = "_MaskRotationMatrix", size = "_MaskSize";

    [Stored] public string m_MaskShaderName = DEFAULT_MASK_SHADER_NAME;
    [Stored] public Node? m_MaskAnchor;
    [Stored] public Texture? m_MaskTexture;
    [Stored] public bool m_UseWorldScale = true, m_UseAnchorScale;
    readonly List<Material> m_DuplicateMaterials = [];

    public Node? MaskAnchor { get => m_MaskAnchor; set => m_MaskAnchor = value; }

    public Texture? MaskTexture
    {
        get => m_MaskTexture;
        set
        {
            if (m_MaskTexture == value) return;
            m_MaskTexture = value;
            foreach (var material in m_DuplicateMaterials) material.Set(picture, value);
        }
    }

    protected override void OnCreated()
    {
        var shader = m_MaskShaderName.Length > 0 ? Shader.Find(m_MaskShaderName) : null;
        Dictionary<Material, Material> copies = [];
        foreach (var renderer in Node.All<Renderer>(inactive: true))
        {
            if (renderer.SharedMaterial is not { } material) continue;
            if (!copies.TryGetValue(material, out var copy))
            {
                copies.Add(material, copy = new Material(material));
                if (shader != null) copy.Shader = shader;
                copy.Set(picture, m_MaskTexture);
                m_DuplicateMaterials.Add(copy);
            }
            renderer.SharedMaterial = copy;
        }
    }

    public void SetMask(Node? maskAnchor, Texture? maskTexture) => (MaskAnchor, MaskTexture) = (maskAnchor, maskTexture);

    protected override void OnLateFrame()
    {
        if (MaskAnchor == null || MaskTexture == null) return;
        foreach (var material in m_DuplicateMaterials) UpdateMask(material);
    }

    public void UpdateMask(Material material)
    {
        if (MaskAnchor is not { } anchor || MaskTexture is not { } mask) return;
        var own = Node.WorldScale;
        var scale = m_UseWorldScale ? own : m_UseAnchorScale ? anchor.WorldScale : Vector3.One;
        var turn = anchor.Rotation;
        turn.Z *= MathF.Sign(own.X) * MathF.Sign(own.Y);
        material.Set(center, new Vector4(anchor.Position, 0));
        material.Set(rotation, Matrix4x4.CreateFromQuaternion(turn));
        material.Set(size, new Vector4(mask.Width * scale.X, mask.Height * scale.Y, 0, 0));
    }

    protected override void OnDestroyed()
    {
        foreach (var material in m_DuplicateMaterials) Destroy(material);
        m_DuplicateMaterials.Clear();
        (m_MaskAnchor, m_MaskTexture) = (null, null);
    }
}

/// <summary>For the makers of a pack: turns the place where the picture stands now into a point of its zooms.</summary>
public class StorePackSetup : Component
{
    public const string InitialZoom = "InitialZoom", ZoomOut = "ZoomOut", ZoomIn = "ZoomIn";

    ZoomParallaxInfo? Find(string kind) => Array.Find(Node.All<ZoomParallaxInfo>(inactive: true), it => it.ID.EndsWith(kind, StringComparison.Ordinal));

    public void SetName()
    {
        foreach (var info in Node.All<ZoomParallaxInfo>(inactive: true))
        {
            string kind = info.Node.Name.Contains(ZoomOut) ? ZoomOut : info.Node.Name.Contains(ZoomIn) ? ZoomIn : InitialZoom;
            info.ID = info.Node.Name = Node.Name + kind;
            info.Target = Node;
        }
    }

    void Start(string kind)
    {
        if (Find(kind) is { } info) (info.StartPosition, info.StartScale) = (Node.LocalPosition, Node.LocalScale);
    }

    void End(string kind)
    {
        if (Find(kind) is { } info) (info.EndPosition, info.EndScale) = (Node.LocalPosition, Node.LocalScale);
    }

    public void SetInitialPoint() => Start(InitialZoom);

    public void SetMidPoint()
    {
        End(InitialZoom);
        Start(ZoomOut);
        End(ZoomIn);
    }

    public void SetEndPoint()
    {
        End(ZoomOut);
        Start(ZoomIn);
    }

    public void ResetToInitialValues()
    {
        if (Find(InitialZoom) is { } info) (Node.LocalPosition, Node.LocalScale) = (info.StartPosition, info.StartScale);
    }
}
