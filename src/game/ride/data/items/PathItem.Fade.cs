namespace Velmora;

/// <summary>Fades items in and out. Items share their materials, so a fade works on the item's own copies.</summary>
public partial class PathItem
{
    const float Tolerance = 1e-5f;                                        // summed frame times fall just short of whole seconds

    protected readonly List<Renderer> m_Renderers = [];
    static readonly List<Particles> particleBuffer = [];
    static readonly Stack<Material> materialPool = [];
    static readonly Stack<List<(Renderer renderer, Material original, Material copy)>> listPool = [];
    List<(Renderer renderer, Material original, Material copy)>? m_RendererMaterials;  // materials before and during the fade
    bool isFadingOut;
    int fadeStartFrame;
    float fadeDelay, fadeTime, fadeProgress;

    internal bool IsFading { get; private set; }

    public void StartRendererFade(float delay, bool hide) => StartRendererFade(FadeOutTime, delay, hide);

    public void StartRendererFade(float duration, float delay, bool hide)
    {
        InterruptFading();
        IsFading = true;
        isFadingOut = hide;
        fadeStartFrame = Time.Frame;
        fadeDelay = delay;
        fadeTime = duration;
        fadeProgress = 0;
        GatherRenderers();
        if (duration > 0) CopyMaterials();
        if (!hide) UpdateRenderers(0, true);
        if (delay <= 0) UpdateFade();
    }

    public void InterruptFading()
    {
        if (IsFading) EndFade(true);
    }

    [Pausable] protected override void OnFrame()
    {
        if (!IsFading || Time.Frame == fadeStartFrame) return;
        if (fadeDelay > 0)
        {
            fadeDelay -= Time.Delta;
            if (fadeDelay > Tolerance) return;
            fadeDelay = 0;
        }
        else fadeProgress += Time.Delta / Math.Max(fadeTime, float.Epsilon);
        if (fadeProgress < 1) UpdateFade();
        else EndFade(!isFadingOut);
    }

    void UpdateFade()
    {
        UpdateRenderers(isFadingOut ? GetFadeOutAlpha(fadeProgress) : fadeProgress, true);
        if (isFadingOut) OnFadeOutUpdate(fadeProgress);
    }

    /// <summary>Called in each frame of a fade-out; progress runs from 0 to 1.</summary>
    protected virtual void OnFadeOutUpdate(float progress) { }
    protected virtual float GetFadeOutAlpha(float progress) => 1 - progress;

    /// <summary>Sets a property on the copies that only this item uses while it fades.</summary>
    protected void SetFadeProperty(string property, float value)
    {
        foreach (var (_, _, copy) in m_RendererMaterials ?? []) copy.Set(property, value);
    }

    void CopyMaterials()
    {
        if (!listPool.TryPop(out m_RendererMaterials)) m_RendererMaterials = [];
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer.SharedMaterial is not { } original) continue;
            if (materialPool.TryPop(out Material? copy)) copy.CopyFrom(original);
            else copy = new(original);
            m_RendererMaterials.Add((renderer, original, copy));
            renderer.SharedMaterial = copy;
        }
    }

    void EndFade(bool enableRenderer)
    {
        IsFading = false;
        foreach (Renderer renderer in m_Renderers)
            if (renderer != null && renderer.SharedMaterial != null) renderer.Enabled = enableRenderer;
        if (m_RendererMaterials is null) return;
        foreach (var (renderer, original, copy) in m_RendererMaterials)
        {
            if (renderer != null) renderer.SharedMaterial = original;
            materialPool.Push(copy);
        }
        m_RendererMaterials.Clear();
        listPool.Push(m_RendererMaterials);
        m_RendererMaterials = null;
    }

    public void ResetRenderer() => UpdateRenderers(1, true);

    public void UpdateRenderers(float alpha, bool enabled)
    {
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer == null || renderer.SharedMaterial is not { } material || !material.HasTint) continue;
            renderer.Enabled = enabled;
            Color color = material.Tint;
            if (color.A != alpha) material.Tint = color with { A = alpha };
        }
    }

    // Leaves out particles, so that hit effects stay visible while the item itself fades.
    void GatherRenderers()
    {
        Node.FindAll(m_Renderers, true);
        if (m_RemoveParticlesFromRendererList) RemoveParticlesFromRendererList();
    }

    public virtual void RemoveParticlesFromRendererList() => m_Renderers.RemoveAll(static it => it is Particles);

    protected void RemoveFromRendererList(Particles? effect)
    {
        if (effect == null) return;
        effect.Node.FindAll(particleBuffer, true);
        RemoveParticlesFromRendererList(particleBuffer);
    }

    public void RemoveParticlesFromRendererList(IReadOnlyList<Particles> particleSystems)
    {
        for (int i = 0; i < particleSystems.Count; i++) m_Renderers.Remove(particleSystems[i]);
    }
}
