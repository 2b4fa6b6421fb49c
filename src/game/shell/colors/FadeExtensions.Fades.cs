using System.Collections;
using Vorel.Sprites;

namespace VelMora.Extensions;

/// <summary>Fades over time. Each returns a coroutine; nothing happens until a component runs it.</summary>
public static partial class FadeExtensions
{
    public const string SHADER_PROPERTY_UNDERLAY_COLOR = "_UnderlayColor";

    static readonly Property underlayColor = SHADER_PROPERTY_UNDERLAY_COLOR;

    public static IEnumerator ColorSwap(Renderer? renderer, Color targetColor, float time, Action? onComplete = null) =>
        FadeOne(renderer, _ => targetColor, time, onComplete);

    public static IEnumerator FadeRenderer(Renderer? renderer, float targetAlpha, float time, Action? onComplete = null) =>
        FadeOne(renderer, color => color with { A = targetAlpha }, time, onComplete);

    public static IEnumerator ColorSwap(IReadOnlyList<Renderer?> renderers, Color targetColor, float time, Action? onComplete = null) =>
        FadeAll(renderers, color => (color, targetColor), false, time, onComplete);

    public static IEnumerator FadeRenderer(IReadOnlyList<Renderer?> renderers, float targetAlpha, float time, Action? onComplete = null) =>
        FadeAll(renderers, color => (color, color with { A = targetAlpha }), true, time, onComplete);

    public static IEnumerator FadeInRenderer(IReadOnlyList<Renderer?> renderers, float time, Action? onComplete = null) =>
        FadeAll(renderers, color => (color with { A = 0 }, color), true, time, onComplete);

    static IEnumerator FadeOne(Renderer? renderer, Func<Color, Color> target, float time, Action? onComplete) => Begin(() =>
    {
        if (renderer is WorldText text && text.SharedMaterial?.HasTint != true)      // text has a color of its own
        {
            Color from = text.Color, to = target(from);
            return Interpolate(time, t => text.Color = Color.Lerp(from, to, t), onComplete);
        }
        if (renderer == null || renderer.SharedMaterial is not { } shared || !shared.HasTint) return null;
        var material = renderer.Material;
        var start = material.Tint;
        var end = target(start);
        return Interpolate(time, t => AdjustColor(material, start, end, t), onComplete);
    });

    static IEnumerator FadeAll(IReadOnlyList<Renderer?> renderers, Func<Color, (Color, Color)> ends, bool withTrails, float time,
        Action? onComplete) => Begin(() =>
    {
        var colors = new Dictionary<Material, Color[]>();
        var materials = new List<Material>();
        foreach (var renderer in renderers)
        {
            if (renderer == null || renderer.SharedMaterial == null) continue;
            AddMaterial(renderer.Material);
            if (withTrails && renderer is Particles { TrailMaterial: { } trail }) AddMaterial(trail);
        }
        return Interpolate(renderers.Count == 0 ? 0 : time, t => AdjustColor(materials, colors, t), onComplete);

        void AddMaterial(Material material)
        {
            if (colors.ContainsKey(material) || !material.HasTint) return;
            var (start, end) = ends(material.Tint);
            colors[material] = [start, end];
            materials.Add(material);
        }
    });

    public static IEnumerator FadeVorelSprite(VorelSprite? sprite, float time, float targetAlpha, Action? onComplete = null) => Begin(() =>
    {
        if (sprite == null) return Interpolate(0, _ => { }, onComplete);
        var start = sprite.Color;
        return Interpolate(time, t =>
        {
            sprite.IfExists()?.Color = Color.Lerp(start, start with { A = targetAlpha }, t);
        }, onComplete);
    });

    public static IEnumerator FadeVorelSprites(IReadOnlyList<VorelSprite>? sprites, float time, float targetAlpha, Action? onComplete = null) => Begin(() =>
    {
        if (sprites is not { Count: > 0 }) return Interpolate(0, _ => { }, onComplete);
        var starts = sprites.Select(sprite => sprite == null ? default : sprite.Color).ToArray();
        return Interpolate(time, t =>
        {
            for (int i = 0; i < sprites.Count; i++)
                if (sprites[i] is { Exists: true } sprite)
                    sprite.Color = Color.Lerp(starts[i], (t >= 1 ? starts[i] : sprite.Color) with { A = targetAlpha }, t);
        }, onComplete);
    });

    public static IEnumerator FadeTextMeshPro(WorldText? label, float time, float alpha, Action? onComplete = null) => Begin(() =>
    {
        if (label == null) return null;
        var faceColor = label.Color;
        var material = label.SharedMaterial == null ? null : label.Material;
        var underlay = material?.GetColor(underlayColor) ?? default;
        return Interpolate(time, t =>
        {
            if (!label.Exists) return;
            label.Color = Color.Lerp(faceColor, faceColor with { A = alpha }, t);
            material?.Set(underlayColor, Color.Lerp(underlay, underlay with { A = alpha }, t));
        }, onComplete);
    });

    public static IEnumerator FadeTextMesh(IReadOnlyList<WorldText>? texts, float delay, float alpha, float time)
    {
        if (texts is not { Count: > 0 }) yield break;
        for (float t = 0; delay > 0 && t < 1; t += Time.Delta / delay) yield return null;
        float[] starts = texts.Select(text => text == null ? 0 : text.Color.A).ToArray();
        var steps = Interpolate(time, t =>
        {
            for (int i = 0; i < texts.Count; i++)
                if (texts[i] is { Exists: true } text) text.Color = text.Color with { A = Maths.Lerp(starts[i], alpha, t) };
        }, null);
        while (steps.MoveNext()) yield return steps.Current;
    }

    public static IEnumerator FadeTextMesh(WorldText? text, float delay, float alpha, float time)
    {
        if (text == null) yield break;
        for (float t = 0; delay > 0 && t < 1; t += Time.Delta / delay) yield return null;
        var start = text.Color;
        var steps = Interpolate(time, t =>
        {
            text.IfExists()?.Color = start with { A = Maths.Lerp(start.A, alpha, t) };
        }, null);
        while (steps.MoveNext()) yield return steps.Current;
    }

    public static void AdjustColor(Material? material, Color startColor, Color targetColor, float ratio) =>
        material?.Tint = Color.Lerp(startColor, targetColor, Math.Clamp(ratio, 0, 1));

    public static void AdjustColor(Material? material, Color[] colors, float ratio) => AdjustColor(material, colors[0], colors[1], ratio);

    public static void AdjustColor(IReadOnlyList<Material> materials, Dictionary<Material, Color[]> colors, float ratio)
    {
        for (int i = 0; i < materials.Count; i++) AdjustColor(materials[i], colors[materials[i]], ratio);
    }

    // Reads the current colors when the fade starts, not when it is created.
    static IEnumerator Begin(Func<IEnumerator?> fade)
    {
        if (fade() is not { } steps) yield break;
        while (steps.MoveNext()) yield return steps.Current;
    }

    // Runs from 0 to exactly 1, one step per frame; immediately if time is 0.
    static IEnumerator Interpolate(float time, Action<float> set, Action? onComplete)
    {
        for (float t = 0; time > 0 && t < 1; t += Time.Delta / time)
        {
            set(t);
            yield return null;
        }
        set(1);
        onComplete?.Invoke();
    }
}
