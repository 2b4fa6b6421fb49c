using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>Caches the color and depth of static objects while the camera rests. A software renderer copies them in a tenth of the time it takes to
/// draw them. One strip is redrawn in each frame: leaves keep swaying, and no frame has to draw everything at once.</summary>
sealed class BackgroundCache
{
    const int StripCount = 8;

    RenderTexture? texture;
    int lastHash, drawnStrips;                       // strips drawn since the last change
    bool isUnsupported;                              // a window with another depth format cannot be copied to

    /// <summary>Discards the cache when static objects, view or light have changed since the previous frame. Returns true if it can be used.</summary>
    internal bool Validate(View view, Camera camera)
    {
        var hasher = new HashCode();
        int count = 0;
        foreach (var it in Renderer.LiveRenderers.Items)
        {
            if (it is not MeshRenderer { IsStatic: true } renderer) continue;
            count++;
            hasher.Add(renderer.Mesh.IfExists()?.Id);
            foreach (var material in renderer.SharedMaterials) hasher.Add(material.IfExists()?.StateHash);
            hasher.Add(renderer.Node.ToWorldMatrix);
        }
        if (count > 0)
        {
            var uniforms = new ViewUniforms(view);
            (uniforms.FogRange.Z, uniforms.FogRange.W) = (0, 0);                          // these hold the time
            hasher.AddBytes(MemoryMarshal.AsBytes(new ReadOnlySpan<ViewUniforms>(in uniforms)));
            hasher.Add(camera.Mask);
            hasher.Add(camera.Sky.IfExists()?.StateHash);
        }
        int hash = hasher.ToHashCode();
        bool isSame = count > 0 && hash == lastHash;
        lastHash = hash;
        if (isSame && !isUnsupported) return true;
        texture?.Return();
        (texture, drawnStrips) = (null, 0);
        return false;
    }

    /// <summary>Copies the cache to a framebuffer, in place of clearing it. Returns false if that is unsupported, or the cache incomplete.</summary>
    internal bool TryCopyTo(uint framebuffer, int x, int y)
    {
        if (drawnStrips < StripCount) return false;
        var (w, h) = texture!.UsedSize;
        while (Gpu.Gl.GetError() != GLEnum.NoError) { }
        Gpu.Blit(texture.DepthFramebuffer, 0, 0, w, h, framebuffer, x, y, w, h, withDepth: true);
        isUnsupported = Gpu.Gl.GetError() != GLEnum.NoError;
        return !isUnsupported;
    }

    /// <summary>Returns the framebuffer and the range of the strip to redraw. Draw it after the copy, which would otherwise wait for it.</summary>
    internal (uint framebuffer, int left, int right) NextStrip(int w, int h)
    {
        texture ??= RenderTexture.Rent(Window.Width | 1, Window.Height | 1, (w, h));
        int strip = drawnStrips++ % StripCount;
        return (texture.DepthFramebuffer, w * strip / StripCount, w * (strip + 1) / StripCount);
    }
}
