// Helpers for renderers, materials, meshes, textures and colors.
using Engine.Canvases;

namespace Vorel.Extensions;

public static class RendererExtensions
{
    public static void AddSharedMaterials(this Renderer self, IList<Material> materials)
    {
        Check(self, materials);
        var list = self.SharedMaterials.ToList();
        foreach (var material in materials)
            if (!list.Contains(material)) list.Add(material);
        self.SharedMaterials = [.. list];
    }

    public static void RemoveSharedMaterials(this Renderer self, IList<Material> materials)
    {
        Check(self, materials);
        var list = self.SharedMaterials.ToList();
        foreach (var material in materials) list.Remove(material);
        self.SharedMaterials = [.. list];
    }

    static void Check(Renderer self, IList<Material> materials)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        ArgumentNullException.ThrowIfNull(materials);
    }
}

public static class MaterialExtensions
{
    public static void SetSrcBlendMode(this Material self, int mode) => Set(self, "_SrcBlend", mode);
    public static void SetDstBlendMode(this Material self, int mode) => Set(self, "_DstBlend", mode);

    static void Set(Material self, string property, int mode)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        self.Set(property, (float)mode);
    }
}

public static class MeshExtensions
{
    const int MaxUvChannels = 8;

    /// <summary>Returns a copy with u mirrored in the given UV channels.</summary>
    public static Mesh MirrorU(this Mesh self, int startChannel = 0, int endChannel = 0)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        if (startChannel is < 0 or >= MaxUvChannels) throw new ArgumentOutOfRangeException(nameof(startChannel));
        if (endChannel is < 0 or >= MaxUvChannels) throw new ArgumentOutOfRangeException(nameof(endChannel));
        var copy = EngineObject.Copy(self);
        for (int channel = startChannel; channel <= endChannel; channel++)
            if (self.GetUv(channel) is { } uv) copy.SetUv(channel, Array.ConvertAll(uv, static it => it with { X = 1 - it.X }));
        copy.MarkDirty(MeshAttributes.Uv);
        return copy;
    }

    public static void SetVertexColors(this Mesh self, Color32 value)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        if (self.Colors?.Length != self.Positions.Length) self.Colors = new Color32[self.Positions.Length];
        Array.Fill(self.Colors, value);
        self.MarkDirty(MeshAttributes.Colors);
    }
}

public static class Texture2DExtensions
{
    public static HashSet<Color> GetPalette(this Texture self, int mipLevel = 0) => [.. self.GetPalette32(mipLevel).Select(static it => (Color)it)];

    /// <summary>Only mip level 0 is kept in memory.</summary>
    public static HashSet<Color32> GetPalette32(this Texture self, int mipLevel = 0)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        ArgumentOutOfRangeException.ThrowIfNotEqual(mipLevel, 0);
        return [.. self.Pixels];
    }

    public static Sprite ToSprite(this Texture self)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        return new Sprite(self) { Name = self.Name };
    }

    public static void WriteFile(this Texture self, string path, Func<Texture, byte[]?> encoder)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        ArgumentNullException.ThrowIfNull(path);
        ArgumentNullException.ThrowIfNull(encoder);
        if (encoder(self) is { } bytes) File.WriteAllBytes(path, bytes);
    }
}

public static class RenderTextureExtensions
{
    /// <summary>Cameras have their own depth buffer, so only the color is cleared.</summary>
    public static void Clear(this RenderTexture self, bool clearDepth = true, bool clearColor = true, Color backgroundColor = default, float depth = 1)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        if (clearColor) RenderTexture.Clear(self, backgroundColor);
    }

    public static Texture ToTexture2D(this RenderTexture self, bool mipChain = false)
    {
        if (self == null) throw new ArgumentNullException(nameof(self));
        var texture = new Texture(self.Width, self.Height, mipChain);
        self.Pixels.CopyTo(texture.Pixels, 0);
        texture.MarkDirty();
        return texture;
    }
}

public static class ColorExtensions
{
    public static Color Invert(this Color self, bool includeAlpha = false) => new(1 - self.R, 1 - self.G, 1 - self.B, includeAlpha ? 1 - self.A : self.A);
    public static Color Premultiply(this Color self) => new(self.R * self.A, self.G * self.A, self.B * self.A, self.A);
}

public static class Color32Extensions
{
    public static Color32 Invert(this Color32 self, bool includeAlpha = false) =>
        new((byte)(255 - self.R), (byte)(255 - self.G), (byte)(255 - self.B), includeAlpha ? (byte)(255 - self.A) : self.A);
}

public static class EngineEventExtensions
{
    /// <summary>Always throws: only the code that builds templates sets up persistent listeners. A running game adds ordinary ones.</summary>
    public static void AddPersistentListener(this Signal self, Action action, object? callState = null) => ThrowNotSupported(self, action);
    public static void AddPersistentListener<T>(this Signal<T> self, Action<T> action, object? callState = null) => ThrowNotSupported(self, action);
    public static void AddPersistentListener<T, TMore>(this Signal<T, TMore> self, Action<T, TMore> action, object? callState = null) =>
        ThrowNotSupported(self, action);

    static void ThrowNotSupported(object self, Delegate action)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(action);
        throw new InvalidOperationException("Persistent listeners cannot be added at runtime.");
    }
}
