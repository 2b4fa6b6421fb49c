namespace VelMora.Extensions;

/// <summary>Sets and fades the opacity of renderers.</summary>
public static partial class FadeExtensions
{
    public static void SetRendererAlpha(Renderer? renderer, float targetAlpha, bool useSharedMaterial)
    {
        if (renderer is WorldText text && text.SharedMaterial?.HasTint != true) text.Color = text.Color with { A = targetAlpha };
        if (renderer == null || renderer.SharedMaterial == null || !renderer.SharedMaterial.HasTint) return;
        var material = useSharedMaterial ? renderer.SharedMaterial : renderer.Material;
        material.Tint = material.Tint with { A = targetAlpha };
    }

    public static void SetRendererAlpha(IReadOnlyList<Renderer> renderers, float targetAlpha, bool useSharedMaterial)
    {
        for (int i = 0; i < renderers.Count; i++) SetRendererAlpha(renderers[i], targetAlpha, useSharedMaterial);
    }
}
