using System.Collections;
using VelMora.Extensions;

namespace Velmora;

/// <summary>Shows and hides parts of the UI.</summary>
public static partial class GenericFunctions
{
    /// <summary>Fades the elements in if enableColliders is true, otherwise out, as hidden ones must not be touchable.</summary>
    public static IEnumerator DisplayUI(IReadOnlyList<Node> uiElements, bool enableColliders, float fadeTime, bool immediate,
        IReadOnlyList<string>? layersToIgnore = null, IReadOnlyList<string>? tagsToIgnore = null)
    {
        var renderers = new List<Renderer>();
        foreach (Node element in uiElements)
        {
            if (element == null) continue;
            foreach (var collider in element.FindAll<Collider>(true)) collider.Enabled = enableColliders;
            foreach (var renderer in element.FindAll<Renderer>(true))
                if (layersToIgnore?.Contains(Layers.NameOf(renderer.Node.Layer)) != true && tagsToIgnore?.Contains(renderer.Node.Tag) != true)
                    renderers.Add(renderer);
        }
        yield return FadeExtensions.FadeRenderer(renderers, enableColliders ? 1 : 0, immediate ? 0 : fadeTime);
    }
}
