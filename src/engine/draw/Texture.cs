using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine;

/// <summary>A picture. Code sees plain colours, row 0 at the bottom; the graphics memory holds them multiplied by their
/// opacity, so that soft edges keep their colour.</summary>
public unsafe class Texture : EngineObject
{
    const int Widest = 8192;

    Color32[]? pixels;                               // as code sees them; kept once someone asked for them
    Color32[]? ready;                                // multiplied, waiting to be sent
    StoredPicture? stored;                           // where they come from as long as nobody changes them
    byte[]? coverage;                                // one number a pixel instead of a colour
    bool isStale = true, isSet, isSmooth = true, repeats;
    readonly bool hasCopies;
    int seen;                                        // the frame that drew it last
    bool isHalf;

    /// <summary>In lower windows the picture is drawn so small that its finest pixels are never seen: half of them each way will do.</summary>
    internal int FineFrom { get; init; }
    bool CanBeHalf => Host.PictureHeight < FineFrom && Width % 2 == 0 && Height % 2 == 0;

    internal Gpu.Handle? Handle;
    internal Material? OnCanvas;                     // shared by all that show it there

    public Texture(int width, int height, bool mipmaps = false) => (Width, Height, hasCopies) = (Math.Max(width, 1), Math.Max(height, 1), mipmaps);

    internal Texture(StoredPicture stored, int width, int height, bool mipmaps) : this(width, height, mipmaps) => this.stored = stored;

    internal Texture(int width, int height, byte[] coverage) : this(width, height) => this.coverage = coverage;

    public int Width { get; private protected set; }
    public int Height { get; private protected set; }
    public bool Repeats { get => repeats; set { isSet &= repeats == value; repeats = value; } }
    public bool IsSmooth { get => isSmooth; set { isSet &= isSmooth == value; isSmooth = value; } }

    /// <summary>The colours themselves: write, then call Changed.</summary>
    public Color32[] Pixels => IsDrawnInto ? Fetch() : pixels ??= Fetch();
    private protected virtual bool IsDrawnInto => false;
    public void Changed() => isStale = true;

    /// <summary>Paints with the top at the top.</summary>
    internal static Texture Painted(int width, int height, Action<SKCanvas> paint, bool mipmaps = false)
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
        it.ready = data;
        return it;
    }

    /// <summary>Colours multiplied by their opacity, bottom row first: what baking stores.</summary>
    internal Color32[] Multiplied() => ready ?? Multiply(Pixels);

    internal static Texture From(byte[] file)
    {
        var it = new Texture(1, 1, mipmaps: true);
        if (!it.Decode(file)) throw new InvalidDataException("This file is no picture");
        return it;
    }

    /// <summary>False when it is no picture, or one that no machine can show. Its colours are read when they are needed.</summary>
    public bool Decode(byte[] file)
    {
        var head = SKBitmap.DecodeBounds(file);
        if (head.Width is < 1 or > Widest || head.Height is < 1 or > Widest) return false;
        (int width, int height) = (Width, Height) = (head.Width, head.Height);
        Handle?.Free();
        stored = new(width, height, _ => StoredPicture.Decode(file, width, height), () => new Color32[width * height]);
        ready = pixels = null;
        coverage = null;
        isStale = true;
        isHalf = false;
        Handle = null;
        return true;
    }

    public byte[] EncodePng()
    {
        var source = pixels ?? Fetch();              // not kept
        var data = new Color32[Width * Height];
        for (int y = 0; y < Height; y++) Array.Copy(source, y * Width, data, (Height - 1 - y) * Width, Width);
        fixed (Color32* p = data)
        {
            using var map = new SKPixmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)p, Width * 4);
            using var file = map.Encode(SKEncodedImageFormat.Png, 100)
                ?? throw new InvalidOperationException($"The picture \"{Name}\" could not be written as PNG");
            return file.ToArray();
        }
    }

    public Color At(float u, float v)
    {
        float x = u * Width - 0.5f, y = v * Height - 0.5f;
        int left = (int)MathF.Floor(x), low = (int)MathF.Floor(y);
        float fx = x - left, fy = y - low;
        Color a = Pixel(left, low), b = Pixel(left + 1, low), c = Pixel(left, low + 1), d = Pixel(left + 1, low + 1);
        return new(Mix(a.R, b.R, c.R, d.R), Mix(a.G, b.G, c.G, d.G), Mix(a.B, b.B, c.B, d.B), Mix(a.A, b.A, c.A, d.A));
        float Mix(float p, float q, float r, float s) => (p + (q - p) * fx) * (1 - fy) + (r + (s - r) * fx) * fy;
    }

    Color Pixel(int x, int y)
    {
        x = Repeats ? (x % Width + Width) % Width : Math.Clamp(x, 0, Width - 1);
        y = Repeats ? (y % Height + Height) % Height : Math.Clamp(y, 0, Height - 1);
        var c = Pixels[y * Width + x];
        return new(c.R / 255f, c.G / 255f, c.B / 255f, c.A / 255f);
    }

    private protected virtual Color32[] Fetch()
    {
        var data = new Color32[Width * Height];
        if (coverage != null)
        {
            for (int i = 0; i < data.Length; i++) data[i] = new(255, 255, 255, coverage[i]);
            return data;
        }
        if (ready != null) Array.Copy(ready, data, data.Length);
        else if (Stored is { } file)
        {
            var colors = file.Take();
            colors.All.CopyTo(data);
            colors.Free();
        }
        else if (Handle is { IsValid: true })
        {
            Gpu.EditTexture(Handle.Id);
            fixed (Color32* p = data) Gpu.Gl.GetTexImage(TextureTarget.Texture2D, 0, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        }
        Divide(data);
        return data;
    }

    private protected static void Divide(Color32[] data)
    {
        for (int i = 0; i < data.Length; i++)
        {
            var c = data[i];
            if (c.A is 0 or 255) continue;
            data[i] = new(Part(c.R, c.A), Part(c.G, c.A), Part(c.B, c.A), c.A);
        }
        static byte Part(byte v, byte a) => (byte)Math.Min(255, (v * 255 + a / 2) / a);
    }

    static Color32[] Multiply(Color32[] data)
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

    /// <summary>For the picture of all letters, which grows.</summary>
    internal void Refill(int size, byte[] numbers)
    {
        Width = size;
        Height = size;
        coverage = numbers;
        pixels = null;
        isStale = true;
    }

    internal int Kind => (hasCopies && !CanBeHalf ? 1 : 0) + (isSmooth ? 2 : 0) + (repeats ? 4 : 0) + (coverage != null ? 8 : 0)
        + (int.IsPow2(Width) ? 16 : 0) + (int.IsPow2(Height) ? 32 : 0);

    /// <summary>Before it is drawn for the first time.</summary>
    internal bool IsSent => Handle is { IsValid: true } && !isStale || IsGone;
    internal bool IsHere => Stored is not { IsHere: false };
    internal bool IsStored => Stored is not null;

    /// <summary>It will be drawn soon: a worker unpacks it now.</summary>
    public void Begin() { if (Gpu.IsUp && !IsSent) Stored?.Fetch(CanBeHalf, NeedsCopies(CanBeHalf)); }
    internal void Prepare()
    {
        if (isStale || isHalf && !CanBeHalf || Handle is not { IsValid: true }) Send();
        if (!isSet) SetUp();
    }

    /// <summary>As if it had been drawn with this frame.</summary>
    internal void See() => seen = Time.Frame;

    internal virtual void Bind(int unit)
    {
        Prepare();
        See();
        Gpu.BindTexture(unit, Handle!.Id);
    }

    void Send()
    {
        (isStale, seen) = (false, Time.Frame);
        if (isHalf)                                  // others may follow that are whole
        {
            Handle?.Free();
            (Handle, isHalf) = (null, false);
        }
        bool fresh = Handle is not { IsValid: true };
        if (fresh) { Handle = new(GpuKind.Texture, Gpu.Gl.GenTexture()); isSet = false; }
        else Gpu.KeepPass();
        Gpu.EditTexture(Handle!.Id);
        if (coverage != null)
        {
            fixed (byte* p = coverage) Gpu.Gl.TexImage2D(TextureTarget.Texture2D,
                0, InternalFormat.R8, (uint)Width, (uint)Height, 0, PixelFormat.Red, PixelType.UnsignedByte, p);
            return;
        }
        if (Stored is { } file)
        {
            isHalf = CanBeHalf;
            var colors = file.Take(isHalf, NeedsCopies(isHalf));
            Send(colors.Start, isHalf ? 2 : 1, fresh, hasAll: true);
            ThreadPool.UnsafeQueueUserWorkItem(static it => it.Free(), colors, false);         // the system takes its time over large memory
            if (fresh && Width * Height >= Large) fromFiles.Add(new(this));
        }
        else
            fixed (Color32* p = pixels != null ? Multiply(pixels) : ready ?? new Color32[Width * Height]) Send(p, 1, fresh);
        ready = null;                                // read back in the rare case that someone asks
    }

    // Half of it is never shown smaller. A software renderer first writes itself a program to make the copies, which takes longer than two frames.
    bool NeedsCopies(bool half) => hasCopies && !half && Gpu.IsSoftware;

    void Send(Color32* from, int part, bool fresh, bool hasAll = false)
    {
        int w = Width / part, h = Height / part;
        if (fresh) Put(0);
        else Gpu.Gl.TexSubImage2D(TextureTarget.Texture2D, 0, 0, 0, (uint)w, (uint)h, PixelFormat.Rgba, PixelType.UnsignedByte, from);
        if (hasCopies && !isHalf && !Gpu.IsSoftware) Gpu.Gl.GenerateMipmap(TextureTarget.Texture2D);
        for (int level = 1; NeedsCopies(isHalf) && (w > 1 || h > 1); level++)
        {
            if (hasAll) from += w * h;
            else StoredPicture.Halve((uint*)from, (uint*)from, w, h);
            (w, h) = (Math.Max(w / 2, 1), Math.Max(h / 2, 1));
            Put(level);
        }

        void Put(int level) => Gpu.Gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)w, (uint)h, 0, PixelFormat.Rgba,
            PixelType.UnsignedByte, from);
    }

    /// <summary>Large pictures that have not been drawn for a while leave the graphics memory. Their files bring them back.</summary>
    internal static void SendBackUnseen()
    {
        if (fromFiles.Count == 0) return;
        SendBack(Time.Frame % fromFiles.Count, Patience);
    }

    /// <summary>All of them that have not been drawn for so many frames.</summary>
    internal static void SendBack(int frames)
    {
        for (int at = fromFiles.Count - 1; at >= 0; at--) SendBack(at, frames);
    }

    static void SendBack(int at, int frames)
    {
        if (fromFiles[at].TryGetTarget(out var it) && it.Handle is { IsValid: true })
        {
            if (Time.Frame - it.seen <= frames && it.isHalf == it.CanBeHalf) return;         // or the window has become lower
            it.Handle.Free();
            it.Handle = null;
        }
        fromFiles.RemoveAt(at);
    }
    static readonly List<WeakReference<Texture>> fromFiles = [];
    static Texture() => Statics.OnReset(fromFiles.Clear);
    const int Large = 1 << 17, Patience = 900;       // pixels, frames

    // Null once somebody has written other colours.
    StoredPicture? Stored => pixels == null && ready == null && coverage == null ? stored : null;

    private protected void SetUp()
    {
        isSet = true;
        Gpu.EditTexture(Handle!.Id);
        int wrap = (int)(repeats ? GLEnum.Repeat : GLEnum.ClampToEdge), filter = (int)(isSmooth ? GLEnum.Linear : GLEnum.Nearest);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        // half of it is about as large as it is shown: smaller copies would only blur it, and cost a software renderer a fifth of the time
        Gpu.Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter,
            hasCopies && isSmooth && !isHalf ? (int)GLEnum.LinearMipmapNearest : filter);
    }

    internal override void Released()
    {
        Handle?.Free();
        pixels = ready = null;
        coverage = null;
        Handle = null;
    }

    internal override EngineObject? Duplicate() =>
        new Texture(Width, Height, hasCopies) { stored = Stored, pixels = Stored == null ? (Color32[])Pixels.Clone() : null, Repeats = Repeats, IsSmooth = IsSmooth };

    static Texture? white;
    internal static Texture White => white ??= new(1, 1) { pixels = [new(255, 255, 255, 255)] };
}
