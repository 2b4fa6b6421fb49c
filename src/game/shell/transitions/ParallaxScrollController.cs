// An endless sky: the textures of its layers scroll while the cameras stand still in front of them.

namespace Velmora;

/// <summary>Drives the layers. Speeds and offsets are in repetitions of the texture.</summary>
public class ParallaxScrollController : Component
{
    [Stored] public List<ParallaxTextureScroller> m_ParallaxScrollers = [];
    [Stored] public float m_TextureWidth = 1366, m_TextureHeight = 1536, m_VerticalTextureTiling = 1;
    float m_HorizontalCyclesPerSecond = 1, m_VerticalCyclesPerSecond = 1, m_RemainingOffsetBeforeStop;
    bool m_IsScrolling, m_StopOnNextCycle;
    Vector2 m_TotalOffset;
    Action? m_OnScrollerStoppedCallback;

    public float ScrollWidth => m_TextureWidth;
    public float ScrollHeight => m_TextureHeight / m_VerticalTextureTiling;
    public bool StopOnNextCycle => m_StopOnNextCycle;

    public void StartScrolling() => m_IsScrolling = true;

    public void StartScrolling(float horizontalCyclesPerSecond, float verticalCyclesPerSecond, float initialHorizontalOffset, float initialVerticalOffset)
    {
        (m_HorizontalCyclesPerSecond, m_VerticalCyclesPerSecond, m_IsScrolling) = (horizontalCyclesPerSecond, verticalCyclesPerSecond, true);
        UpdateOffset(initialHorizontalOffset, initialVerticalOffset);
    }

    /// <summary>Stops immediately, or when the texture is back at its initial vertical position.</summary>
    public void StopScrolling(bool stopOnNextVerticalCycle, Action? onDone)
    {
        (m_OnScrollerStoppedCallback, m_StopOnNextCycle) = (onDone, stopOnNextVerticalCycle);
        if (!stopOnNextVerticalCycle || m_VerticalCyclesPerSecond == 0) OnScrollerStopped();
        else m_RemainingOffsetBeforeStop = 1 - MathF.Abs(m_TotalOffset.Y) % 1;
    }

    protected override void OnFrame()
    {
        if (!m_IsScrolling) return;
        UpdateOffset(0, 0);
        if (m_StopOnNextCycle && m_RemainingOffsetBeforeStop <= 0) OnScrollerStopped();
    }

    public void UpdateOffset(float extraHorizontalOffset, float extraVerticalOffset)
    {
        Vector2 step = new(Time.Delta * m_HorizontalCyclesPerSecond + extraHorizontalOffset, Time.Delta * m_VerticalCyclesPerSecond + extraVerticalOffset);
        if (m_StopOnNextCycle)
        {
            float remaining = m_RemainingOffsetBeforeStop - MathF.Abs(step.Y);
            if (remaining < 0) step.Y = MathF.CopySign(m_RemainingOffsetBeforeStop, step.Y);
            m_RemainingOffsetBeforeStop = MathF.Max(remaining, 0);
        }
        foreach (var layer in m_ParallaxScrollers) layer.UpdateOffset(step);
        m_TotalOffset += step;
    }

    public void ResetOffset()
    {
        foreach (var layer in m_ParallaxScrollers) layer.ResetOffset();
    }

    void OnScrollerStopped()
    {
        (m_IsScrolling, m_StopOnNextCycle) = (false, false);
        Pending.Take(ref m_OnScrollerStoppedCallback)?.Invoke();
    }
}

/// <summary>One layer: a quad with a repeating texture.</summary>
public class ParallaxTextureScroller : Component
{
    [Stored] public float m_HorizontalParallaxRatio = 1, m_VerticalParallaxRatio = 1;
    [Stored] public Vector2 m_InitialOffset;
    Renderer? m_Renderer;
    Vector2 m_Offset;

    protected override void OnCreated()
    {
        m_Renderer = Node.Get<Renderer>();
        UpdateOffset(m_InitialOffset);
    }

    public void UpdateOffset(Vector2 deltaOffset)
    {
        m_Offset += deltaOffset * new Vector2(m_HorizontalParallaxRatio, m_VerticalParallaxRatio);
        if (m_Renderer == null || m_Renderer.SharedMaterial == null) return;
        var material = m_Renderer.Material;
        material.TextureOffset = m_Offset;
    }

    public void ResetOffset()
    {
        m_Offset = default;
        UpdateOffset(m_InitialOffset);
    }
}
