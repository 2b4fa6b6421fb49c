using Vorel.Utilities;

namespace Velmora;

/// <summary>Scrolls text that is too long for its box back and forth. The text must be left-aligned, at the left edge of the box.</summary>
public class ScrollingText : Component
{
    public const string SHADER_SCROLLING_TEXT = "VelMora/Banner/TextScrolling", SHADER_SCROLLING_TEXT_CLIPHEIGHT = "VelMora/Banner/TextScrollingClipHeight";
    public const string SHADER_PROPERTY_LEFT = "_PositionLeft", SHADER_PROPERTY_RIGHT = "_PositionRight";

    [Stored] public WorldText m_TextMesh = null!;
    [Stored] public float m_InitialDelay = 2, m_LoopingDelay = 0.8f, m_ScrollingSpeed = 1;  // speed in units per second
    [Stored] public bool m_PingPong = true;
    [Stored] public int m_Direction = -1;
    [Stored] public FlatCollider? m_ScrollLimits;
    [Stored] public Renderer? m_TextAsset;
    readonly Timer m_ScrollingDelay = new();
    System.Numerics.Vector3 m_TextPosition;
    float m_ScrollLength;
    bool m_IsScrolling, m_IsInitialized;

    public Bounds Limits => m_ScrollLimits == null ? default : m_ScrollLimits.Bounds;

    public void Initialize()
    {
        if (m_IsInitialized) return;
        m_IsInitialized = true;
        if (m_ScrollLimits == null) m_ScrollLimits = Node.Get<FlatCollider>();
        if (m_TextAsset == null) m_TextAsset = m_TextMesh;
        m_TextPosition = m_TextMesh.Node.LocalPosition;
        m_ScrollingDelay.OnDone = TryScrolling;
        m_ScrollingDelay.Start(m_InitialDelay);
    }

    public void TryScrolling()
    {
        if (m_TextAsset != null) m_ScrollLength = m_TextAsset.Bounds.Size.X;
        m_IsScrolling = m_ScrollLength >= Limits.Size.X;
    }

    public void UpdateText(string text)
    {
        Initialize();
        m_TextMesh.Text = text;
        if (m_TextAsset != null) m_ScrollLength = m_TextAsset.Bounds.Size.X;
        SnapToStart();
    }

    public void SnapToStart()
    {
        m_Direction = -1;
        m_TextPosition.X = 0;
        UpdatePosition();
    }

    public void UpdatePosition() => m_TextMesh.Node.LocalPosition = m_TextPosition;

    protected override void OnFrame()
    {
        m_ScrollingDelay.Update();
        if (!m_IsScrolling || m_TextAsset == null) return;
        float step = Time.Delta * m_ScrollingSpeed * m_Direction, x = m_TextAsset.Node.Position.X, left = Limits.Min.X, right = Limits.Max.X;
        if (m_Direction > 0 && left <= x + step) OnEndReached(left - x);
        else if (m_Direction < 0 && right >= x + step + m_ScrollLength) OnEndReached(right - x - m_ScrollLength);
        else
        {
            m_TextPosition.X += step;
            UpdatePosition();
        }
    }

    // Moves the last bit to the end, then pauses.
    void OnEndReached(float step)
    {
        m_IsScrolling = false;
        m_TextPosition.X += step;
        if (m_PingPong)
        {
            m_Direction = -m_Direction;
            UpdatePosition();
        }
        else SnapToStart();
        m_ScrollingDelay.Start(m_LoopingDelay);
    }

    public void OnScrollingStarted()
    {
        Initialize();
        m_IsScrolling = false;
        m_ScrollingDelay.Stop();
        SnapToStart();
    }

    public void OnScrollingDone()
    {
        Initialize();
        m_ScrollingDelay.Start(m_InitialDelay);
    }

    /// <summary>All banners of a list share one material, which its owner must destroy.</summary>
    public void SetTextMaterial(ref Material? sharedMaterial, bool clipHeight)
    {
        Initialize();
        if (m_TextAsset is not { SharedMaterial: { } own }) return;
        if (sharedMaterial == null)
        {
            sharedMaterial = new Material(own);
            if (Shader.Find(clipHeight ? SHADER_SCROLLING_TEXT_CLIPHEIGHT : SHADER_SCROLLING_TEXT) is { } shader) sharedMaterial.Shader = shader;
            sharedMaterial.Set(SHADER_PROPERTY_LEFT, Limits.Min.X);
            sharedMaterial.Set(SHADER_PROPERTY_RIGHT, Limits.Max.X);
        }
        m_TextAsset.SharedMaterial = sharedMaterial;
    }
}
