namespace Velmora;

/// <summary>How an item appears and disappears. Items share their materials, so a fade works on the item's own copies.</summary>
public partial class PathItem
{
    const float Slack = 1e-5f;                                            // sums of frames fall just short of whole seconds

    protected readonly List<Renderer> m_Renderers = [];
    static readonly List<Particles> found = [];
    static readonly Stack<Material> spareCopies = [];
    static readonly Stack<List<(Renderer renderer, Material own, Material copy)>> spareLists = [];
    List<(Renderer renderer, Material own, Material copy)>? m_RendererMaterials;     // what the renderers had before the fade, and have meanwhile
    bool isHiding;
    int fadeBegan;                                                        // the frame
    float fadeDelay, fadeTime, faded;

    internal bool IsFading { get; private set; }

    public void StartRendererFade(float delay, bool hide) => StartRendererFade(FadeOutTime, delay, hide);

    public void StartRendererFade(float fadeOutTime, float delay, bool hide)
    {
        InterruptFading();
        IsFading = true;
        isHiding = hide;
        fadeBegan = Time.Frame;
        fadeDelay = delay;
        fadeTime = fadeOutTime;
        faded = 0;
        GatherRenderers();
        if (fadeOutTime > 0) TakeOwnMaterials();
        if (!hide) UpdateRenderers(0, true);
        if (delay <= 0) ShowFade();
    }

    public void InterruptFading()
    {
        if (IsFading) EndFade(true);
    }

    [Pausable] protected override void OnFrame()
    {
        if (!IsFading || Time.Frame == fadeBegan) return;
        if (fadeDelay > 0)
        {
            fadeDelay -= Time.Delta;
            if (fadeDelay > Slack) return;
            fadeDelay = 0;
        }
        else faded += Time.Delta / Math.Max(fadeTime, float.Epsilon);
        if (faded < 1) ShowFade();
        else EndFade(!isHiding);
    }

    void ShowFade()
    {
        UpdateRenderers(isHiding ? OpacityWhileHiding(faded) : faded, true);
        if (isHiding) OnHiding(faded);
    }

    /// <summary>Each frame on its way out; part runs from 0 to 1.</summary>
    protected virtual void OnHiding(float part) { }
    protected virtual float OpacityWhileHiding(float part) => 1 - part;

    /// <summary>Changes the copies that this item wears while it fades, and nobody else.</summary>
    protected void SetOwn(string property, float value)
    {
        foreach (var (_, _, copy) in m_RendererMaterials ?? []) copy.Set(property, value);
    }

    void TakeOwnMaterials()
    {
        if (!spareLists.TryPop(out m_RendererMaterials)) m_RendererMaterials = [];
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer.SharedMaterial is not { } own) continue;
            if (spareCopies.TryPop(out Material? copy)) copy.Take(own);
            else copy = new(own);
            m_RendererMaterials.Add((renderer, own, copy));
            renderer.SharedMaterial = copy;
        }
    }

    void EndFade(bool enableRenderer)
    {
        IsFading = false;
        foreach (Renderer renderer in m_Renderers)
            if (renderer != null && renderer.SharedMaterial != null) renderer.Enabled = enableRenderer;
        if (m_RendererMaterials is null) return;
        foreach (var (renderer, own, copy) in m_RendererMaterials)
        {
            if (renderer != null) renderer.SharedMaterial = own;
            spareCopies.Push(copy);
        }
        m_RendererMaterials.Clear();
        spareLists.Push(m_RendererMaterials);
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

    // What flies from a hit stays to be seen when the item itself fades.
    void GatherRenderers()
    {
        Node.All(m_Renderers, true);
        if (m_RemoveParticlesFromRendererList) RemoveParticlesFromRendererList();
    }

    public virtual void RemoveParticlesFromRendererList() => m_Renderers.RemoveAll(static it => it is Particles);

    protected void RemoveFromRendererList(Particles? effect)
    {
        if (effect == null) return;
        effect.Node.All(found, true);
        RemoveParticlesFromRendererList(found);
    }

    public void RemoveParticlesFromRendererList(IReadOnlyList<Particles> particleSystems)
    {
        for (int i = 0; i < particleSystems.Count; i++) m_Renderers.Remove(particleSystems[i]);
    }
}
