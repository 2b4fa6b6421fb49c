using System.Collections;
using VelMora.Extensions;

namespace Velmora;

/// <summary>Showing and hiding parts of the interface.</summary>
public static partial class GenericFunctions
{
    /// <summary>What is hidden cannot be touched either.</summary>
    public static IEnumerator DisplayUI(IReadOnlyList<Node> uiElements, bool enableColliders, float fadeTime, bool immediate,
        IReadOnlyList<string>? layersToIgnore = null, IReadOnlyList<string>? tagsToIgnore = null)
    {
        var renderers = new List<Renderer>();
        foreach (Node element in uiElements)
        {
            if (element == null) continue;
            foreach (var collider in element.All<Collider>(true)) collider.Enabled = enableColliders;
            foreach (var renderer in element.All<Renderer>(true))
                if (layersToIgnore?.Contains(Layers.NameOf(renderer.Node.Layer)) != true && tagsToIgnore?.Contains(renderer.Node.Tag) != true)
                    renderers.Add(renderer);
        }
        yield return FadeExtensions.FadeRenderer(renderers, enableColliders ? 1 : 0, immediate ? 0 : fadeTime);
    }
}
