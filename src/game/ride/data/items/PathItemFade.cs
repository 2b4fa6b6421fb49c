using System.Collections;
using Engine;
using Vorel.Types.Coroutines;

namespace Velmora;

/// How an item appears and disappears. Items share their materials, so a fade works on the item's own copies.
public partial class PathItem
{
    const string ColorProperty = "_Color";

    protected readonly List<Renderer> m_Renderers = [];
    readonly Dictionary<Renderer, Material> m_RendererMaterials = [];     // what the renderers had before the fade
    StoppableCoroutine? m_FadingCoroutine;

    public void StartRendererFade(float delay, bool hide) => StartRendererFade(FadeOutTime, delay, hide);

    public void StartRendererFade(float fadeOutTime, float delay, bool hide)
    {
        InterruptFading();
        m_FadingCoroutine = this.StartStoppableCoroutine(Fade(hide, delay, fadeOutTime), true);
    }

    public void InterruptFading()
    {
        if (m_FadingCoroutine is null) return;
        m_FadingCoroutine.Stop();
        m_FadingCoroutine = null;
        ResetSharedMaterials(true);
    }

    IEnumerator Fade(bool hide, float delay, float fadeTime)
    {
        GatherRenderers();
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer.SharedMaterial is not { } shared) continue;
            m_RendererMaterials[renderer] = shared;
            _ = renderer.Material;                                        // from now on its own copy
        }
        if (!hide) UpdateRenderers(0, true);
        if (delay > 0) yield return Wait.Seconds(delay);

        for (float t = 0; t < 1; t += Time.Delta / Math.Max(fadeTime, float.Epsilon))
        {
            UpdateRenderers(Math.Clamp(hide ? 1 - t : t, 0, 1), true);
            if (hide) OnHiding(t);
            yield return null;
        }
        ResetSharedMaterials(!hide);
        m_FadingCoroutine = null;
    }

    /// Each frame on its way out; part runs from 0 to 1.
    protected virtual void OnHiding(float part) { }

    void ResetSharedMaterials(bool enableRenderer)
    {
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer == null || renderer.SharedMaterial is not { } current) continue;
            renderer.Enabled = enableRenderer;
            if (!m_RendererMaterials.TryGetValue(renderer, out Material? own) || own == current) continue;
            renderer.SharedMaterial = own;                                // the renderer keeps its copy for the next time
        }
        m_RendererMaterials.Clear();
    }

    public void ResetRenderer() => UpdateRenderers(1, true);

    public void UpdateRenderers(float alpha, bool enabled)
    {
        foreach (Renderer renderer in m_Renderers)
        {
            if (renderer == null || renderer.SharedMaterial is not { } material || !material.Has(ColorProperty)) continue;
            renderer.Enabled = enabled;
            Color color = material.Color(ColorProperty);
            if (color.A != alpha) material.Set(ColorProperty, color with { A = alpha });
        }
    }

    /// What flies from a hit stays to be seen when the item itself fades.
    void GatherRenderers()
    {
        Node.All(m_Renderers, true);
        if (m_RemoveParticlesFromRendererList) RemoveParticlesFromRendererList();
    }

    public virtual void RemoveParticlesFromRendererList() => m_Renderers.RemoveAll(static it => it is Particles);

    public void RemoveParticlesFromRendererList(IReadOnlyList<Particles> particleSystems)
    {
        for (int i = 0; i < particleSystems.Count; i++) m_Renderers.Remove(particleSystems[i]);
    }
}
