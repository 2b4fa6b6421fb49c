using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>What hardly moves before a camera that rests, kept with its depth. A software renderer copies it in a tenth of the time that it takes to draw it.
/// One strip of it is drawn anew with each frame: so leaves go on swaying, and no frame has to draw it all at once.</summary>
sealed class StillPicture
{
    const int Strips = 8;

    RenderTexture? picture;
    int before, done;                                // strips since something has changed
    bool isRefused;                                  // a window with another kind of depth takes no copies

    /// <summary>Whether all looks as it did in the frame before. What one sees is the view with its light.</summary>
    internal bool Rests(View view, Camera camera)
    {
        var now = new HashCode();
        int count = 0;
        foreach (var it in Renderer.Shown.Items)
        {
            if (it is not MeshRenderer { IsStill: true } still) continue;
            count++;
            now.Add(still.Mesh.IfExists()?.Id);
            foreach (var material in still.SharedMaterials) now.Add(material.IfExists()?.Look);
            now.Add(still.Node.ToWorldMatrix);
        }
        if (count > 0)
        {
            var seen = new ViewBlock(view);
            (seen.Haze.Z, seen.Haze.W) = (0, 0);                                          // the time goes on
            now.AddBytes(MemoryMarshal.AsBytes(new ReadOnlySpan<ViewBlock>(in seen)));
            now.Add(camera.Mask);
            now.Add(camera.Sky.IfExists()?.Look);
        }
        int hash = now.ToHashCode();
        bool isSame = count > 0 && hash == before;
        before = hash;
        if (isSame && !isRefused) return true;
        picture?.Return();
        (picture, done) = (null, 0);
        return false;
    }

    /// <summary>Puts it into a frame, instead of clearing that one. False where this cannot be had, or not yet.</summary>
    internal bool Lay(uint frame, int x, int y)
    {
        if (done < Strips) return false;
        var (w, h) = picture!.Used;
        while (Gpu.Gl.GetError() != GLEnum.NoError) { }
        Gpu.Blit(picture.DeepFrame, 0, 0, w, h, frame, x, y, w, h, isDeep: true);
        isRefused = Gpu.Gl.GetError() != GLEnum.NoError;
        return !isRefused;
    }

    /// <summary>The strip that is due, and where it is drawn. After the copy, which would else wait for it.</summary>
    internal (uint frame, int from, int to) Next(int w, int h)
    {
        picture ??= RenderTexture.Borrow(Window.Width | 1, Window.Height | 1, (w, h));
        int strip = done++ % Strips;
        return (picture.DeepFrame, w * strip / Strips, w * (strip + 1) / Strips);
    }
}
