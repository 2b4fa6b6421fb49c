using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>Code sees straight alpha, row 0 at the bottom; the GPU holds premultiplied alpha, so that soft edges keep their color.</summary>
public unsafe class Texture : EngineObject
{
    const int MaxSize = 8192;

    Color32[]? pixels;                               // straight alpha; kept once they have been read
    Color32[]? premultiplied;                        // waiting for the upload
    LazyImage? lazyImage;                            // the source of the pixels until they are changed
    byte[]? coverage;                                // one value per pixel instead of a color
    bool isDirty = true, hasSampler, isFiltered = true, repeats;
    readonly bool hasMipmaps;
    int lastUsedFrame;
    bool isHalfSize;

    /// <summary>In windows lower than this, the finest pixels are never seen: half the width and height will do.</summary>
    internal int FullSizeFrom { get; init; }
    bool CanBeHalfSize => Host.ViewportHeight < FullSizeFrom && Width % 2 == 0 && Height % 2 == 0;

    internal Gpu.Handle? Handle;
    internal Material? CanvasMaterial;               // shared by all graphics that show this texture

    public Texture(int width, int height, bool mipmaps = false) => (Width, Height, hasMipmaps) = (Math.Max(width, 1), Math.Max(height, 1), mipmaps);

    internal Texture(LazyImage image, int width, int height, bool mipmaps) : this(width, height, mipmaps) => this.lazyImage = image;

    internal Texture(int width, int height, byte[] coverage) : this(width, height) => this.coverage = coverage;

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public bool Repeats { get => repeats; set { hasSampler &= repeats == value; repeats = value; } }
    public bool IsFiltered { get => isFiltered; set { hasSampler &= isFiltered == value; isFiltered = value; } }

    /// <summary>After writing to them, call MarkDirty. Render targets return a copy.</summary>
    public Color32[] Pixels => IsRenderTarget ? ReadPixels() : pixels ??= ReadPixels();
    private protected virtual bool IsRenderTarget => false;
    public void MarkDirty() => isDirty = true;

    /// <summary>Draws with the origin at the top left.</summary>
    internal static Texture Paint(int width, int height, Action<SKCanvas> paint, bool mipmaps = false)
    {
        var it = new Texture(width, height, mipmaps);
        var data = new Color32[it.Width * it.Height];
        fixed (Color32* p = data)
        {
            using var surface = SKSurface.Create(new SKImageInfo(it.Width, it.Height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)p, it.Width * 4);
            surface.Canvas.Translate(0, it.Height);
            surface.Canvas.Scale(1, -1);
            paint(surface.Canvas);
            surface.Canvas.Flush();
        }
        it.premultiplied = data;
        return it;
    }

    /// <summary>Premultiplied alpha, bottom row first: the format of baked images.</summary>
    internal Color32[] GetPremultiplied() => premultiplied ?? Premultiply(Pixels);

    internal static Texture From(byte[] file)
    {
        var it = new Texture(1, 1, mipmaps: true);
        if (!it.Decode(file)) throw new InvalidDataException($"not an image, or larger than {MaxSize} x {MaxSize} pixels");
        return it;
    }

    /// <summary>False when the file is not an image, or larger than MaxSize. Pixels are decoded when they are needed.</summary>
    public bool Decode(byte[] file)
    {
        var info = SKBitmap.DecodeBounds(file);
        if (info.Width is < 1 or > MaxSize || info.Height is < 1 or > MaxSize) return false;
        (int width, int height) = (Width, Height) = (info.Width, info.Height);
        Handle?.Free();
        lazyImage = new(width, height, _ => LazyImage.Decode(file, width, height), () => new Color32[width * height]);
        premultiplied = pixels = null;
        coverage = null;
        isDirty = true;
        isHalfSize = false;
        Handle = null;
        return true;
    }

    public byte[] EncodePng()
    {
        var source = pixels ?? ReadPixels();         // not cached
        var data = new Color32[Width * Height];
        for (int y = 0; y < Height; y++) Array.Copy(source, y * Width, data, (Height - 1 - y) * Width, Width);
        fixed (Color32* p = data)
        {
            using var map = new SKPixmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)p, Width * 4);
            using var file = map.Encode(SKEncodedImageFormat.Png, 100)
                ?? throw new InvalidOperationException($"Texture \"{Name}\" cannot be encoded as PNG");
            return file.ToArray();
        }
    }

    public Color Sample(float u, float v)
    {
        float x = u * Width - 0.5f, y = v * Height - 0.5f;
        int left = (int)MathF.Floor(x), low = (int)MathF.Floor(y);
        float fx = x - left, fy = y - low;
        Color a = GetPixel(left, low), b = GetPixel(left + 1, low), c = GetPixel(left, low + 1), d = GetPixel(left + 1, low + 1);
        return new(Mix(a.R, b.R, c.R, d.R), Mix(a.G, b.G, c.G, d.G), Mix(a.B, b.B, c.B, d.B), Mix(a.A, b.A, c.A, d.A));
        float Mix(float p, float q, float r, float s) => (p + (q - p) * fx) * (1 - fy) + (r + (s - r) * fx) * fy;
    }

    Color GetPixel(int x, int y)
    {
        x = Repeats ? (x % Width + Width) % Width : Math.Clamp(x, 0, Width - 1);
        y = Repeats ? (y % Height + Height) % Height : Math.Clamp(y, 0, Height - 1);
        var c = Pixels[y * Width + x];
        return new(c.R / 255f, c.G / 255f, c.B / 255f, c.A / 255f);
    }

    private protected virtual Color32[] ReadPixels()
    {
        var data = new Color32[Width * Height];
        if (coverage != null)
        {
            for (int i = 0; i < data.Length; i++) data[i] = new(255, 255, 255, coverage[i]);
            return data;
        }
        if (premultiplied != null) Array.Copy(premultiplied, data, data.Length);
        else if (CurrentImage is { } image)
        {
            var colors = image.Take();
            colors.All.CopyTo(data);
            colors.Free();
        }
        else if (Handle is { IsValid: true })
        {
            Gpu.BindTextureForUpload(Handle.Id);
            fixed (Color32* p = data) Gpu.Gl.GetTexImage(TextureTarget.Texture2D, 0, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        }
        Unpremultiply(data);
        return data;
    }

    private protected static void Unpremultiply(Color32[] data)
    {
        for (int i = 0; i < data.Length; i++)
        {
            var c = data[i];
            if (c.A is 0 or 255) continue;
            data[i] = new(Part(c.R, c.A), Part(c.G, c.A), Part(c.B, c.A), c.A);
        }
        static byte Part(byte v, byte a) => (byte)Math.Min(255, (v * 255 + a / 2) / a);
    }

    static Color32[] Premultiply(Color32[] data)
    {
        var result = new Color32[data.Length];
        for (int i = 0; i < data.Length; i++)
        {
            var c = data[i];
            result[i] = c.A == 255 ? c : new(Part(c.R, c.A), Part(c.G, c.A), Part(c.B, c.A), c.A);
        }
        return result;
        static byte Part(byte v, byte a) => (byte)((v * a + 127) / 255);
    }

    /// <summary>For the glyph atlas, which grows.</summary>
    internal void SetCoverage(int size, byte[] values)
    {
        Width = size;
        Height = size;
        coverage = values;
        pixels = null;
        isDirty = true;
    }

    internal int SamplerKey => (hasMipmaps && !CanBeHalfSize ? 1 : 0) + (isFiltered ? 2 : 0) + (repeats ? 4 : 0) + (coverage != null ? 8 : 0)
        + (int.IsPow2(Width) ? 16 : 0) + (int.IsPow2(Height) ? 32 : 0);

    /// <summary>False while an upload is due before the next draw.</summary>
    internal bool IsUploaded => Handle is { IsValid: true } && !isDirty || IsDestroyed;
    internal bool IsDecoded => CurrentImage is not { IsDecoded: false };
    internal bool IsLazy => CurrentImage is not null;

    /// <summary>Starts decoding on a worker thread, for a draw that comes soon.</summary>
    public void Preload() { if (Gpu.IsInitialized && !IsUploaded) CurrentImage?.BeginDecode(CanBeHalfSize, NeedsCpuMipmaps(CanBeHalfSize)); }
    internal void EnsureUploaded()
    {
        if (isDirty || isHalfSize && !CanBeHalfSize || Handle is not { IsValid: true }) Upload();
        if (!hasSampler) SetSampler();
    }

    /// <summary>Counts as drawn in this frame.</summary>
    internal void MarkUsed() => lastUsedFrame = Time.Frame;

    internal virtual void Bind(int unit)
    {
        EnsureUploaded();
        MarkUsed();
        Gpu.BindTexture(unit, Handle!.Id);
    }

    void Upload()
    {
        (isDirty, lastUsedFrame) = (false, Time.Frame);
        if (isHalfSize)                              // the next upload may have the full size
        {
            Handle?.Free();
            (Handle, isHalfSize) = (null, false);
        }
        bool isNew = Handle is not { IsValid: true };
        if (isNew) { Handle = new(GpuResourceType.Texture, Gpu.Gl.GenTexture()); hasSampler = false; }
        else Gpu.FencePass();
        Gpu.BindTextureForUpload(Handle!.Id);
        if (coverage != null)
        {
            fixed (byte* p = coverage) Gpu.Gl.TexImage2D(TextureTarget.Texture2D,
                0, InternalFormat.R8, (uint)Width, (uint)Height, 0, PixelFormat.Red, PixelType.UnsignedByte, p);
            return;
        }
        if (CurrentImage is { } image)
        {
            isHalfSize = CanBeHalfSize;
            var colors = image.Take(isHalfSize, NeedsCpuMipmaps(isHalfSize));
            Upload(colors.Start, isHalfSize ? 2 : 1, isNew, hasMipmapData: true);
            ThreadPool.UnsafeQueueUserWorkItem(static it => it.Free(), colors, false);         // freeing large memory takes the system a while
            if (isNew && Width * Height >= MinEvictedSize) evictable.Add(new(this));
        }
        else
            fixed (Color32* p = pixels != null ? Premultiply(pixels) : premultiplied ?? new Color32[Width * Height]) Upload(p, 1, isNew);
        premultiplied = null;                        // read back in the rare case that someone asks
    }

    // Half-size textures are never shown smaller. A software renderer first
    // compiles a program to generate mipmaps, which takes longer than two frames.
    bool NeedsCpuMipmaps(bool isHalf) => hasMipmaps && !isHalf && Gpu.IsSoftware;

    void Upload(Color32* from, int divisor, bool isNew, bool hasMipmapData = false)
    {
        int w = Width / divisor, h = Height / divisor;
        if (isNew) Put(0);
        else Gpu.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, (uint)w, (uint)h, PixelFormat.Rgba, PixelType.UnsignedByte, from);
        if (hasMipmaps && !isHalfSize && !Gpu.IsSoftware) Gpu.Gl.GenerateMipmap(TextureTarget.Texture2D);
        for (int level = 1; NeedsCpuMipmaps(isHalfSize) && (w > 1 || h > 1); level++)
        {
            if (hasMipmapData) from += w * h;
            else LazyImage.Downsample((uint*)from, (uint*)from, w, h);
            (w, h) = (Math.Max(w / 2, 1), Math.Max(h / 2, 1));
            Put(level);
        }

        void Put(int level) => Gpu.Gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)w, (uint)h, 0, PixelFormat.Rgba,
            PixelType.UnsignedByte, from);
    }

    /// <summary>Frees large textures that have not been drawn for a while, checking one per call. They are loaded again from their files.</summary>
    internal static void EvictUnused()
    {
        if (evictable.Count == 0) return;
        Evict(Time.Frame % evictable.Count, MaxIdleFrames);
    }

    /// <summary>Frees all large textures that have not been drawn for this many frames.</summary>
    internal static void Evict(int maxIdleFrames)
    {
        for (int at = evictable.Count - 1; at >= 0; at--) Evict(at, maxIdleFrames);
    }

    static void Evict(int at, int maxIdleFrames)
    {
        if (evictable[at].TryGetTarget(out var it) && it.Handle is { IsValid: true })
        {
            if (Time.Frame - it.lastUsedFrame <= maxIdleFrames && it.isHalfSize == it.CanBeHalfSize) return;  // kept until the window needs the other size
            it.Handle.Free();
            it.Handle = null;
        }
        evictable.RemoveAt(at);
    }
    static readonly List<WeakReference<Texture>> evictable = [];
    static Texture() => Statics.OnReset(evictable.Clear);
    const int MinEvictedSize = 1 << 17, MaxIdleFrames = 900;  // pixels, frames

    // Null once the pixels have been changed.
    LazyImage? CurrentImage => pixels == null && premultiplied == null && coverage == null ? lazyImage : null;

    private protected void SetSampler()
    {
        hasSampler = true;
        Gpu.BindTextureForUpload(Handle!.Id);
        int wrap = (int)(repeats ? GLEnum.Repeat : GLEnum.ClampToEdge), filter = (int)(isFiltered ? GLEnum.Linear : GLEnum.Nearest);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        // half-size textures are shown at about their size: mipmaps would only blur them, and cost a software renderer a fifth of the time
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter,
            hasMipmaps && isFiltered && !isHalfSize ? (int)GLEnum.LinearMipmapNearest : filter);
    }

    internal override void ReleaseResources()
    {
        Handle?.Free();
        pixels = premultiplied = null;
        coverage = null;
        Handle = null;
    }

    internal override EngineObject? Duplicate() =>
        new Texture(Width, Height, hasMipmaps)
        { lazyImage = CurrentImage, pixels = CurrentImage == null ? (Color32[])Pixels.Clone() : null, Repeats = Repeats, IsFiltered = IsFiltered };

    static Texture? white;
    internal static Texture White => white ??= new(1, 1) { pixels = [new(255, 255, 255, 255)] };
}
