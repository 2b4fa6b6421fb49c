namespace Engine;

/// <summary>The name of a value: of a material or an animator.</summary>
public readonly struct Property
{
    internal readonly int Hash;
    Property(int hash) => Hash = hash;
    public static implicit operator Property(string name) => new(Maths.HashOf(name));
    public static implicit operator Property(int hash) => new(hash);
}

/// <summary>A shader and the values it draws with. Values that the shader does not know are kept for the next one.</summary>
public sealed class Material : EngineObject
{
    internal static readonly int MainTexture = Maths.HashOf("_MainTex");
    static readonly Property tint = "_Color";
    static readonly Vector4 plain = new(1, 1, 0, 0);

    readonly Dictionary<int, Vector4> values = [];
    readonly Dictionary<int, Texture?> textures = [];
    Dictionary<int, Vector4>? tilings;
    Dictionary<int, Matrix4x4>? matrices;
    string[] keywords = [];                          // replaced as a whole: copies share it
    Shader shader;

    public Material(Shader shader) => (this.shader, Name) = (shader, shader.Name);

    public Material(Material source)
    {
        shader = source.shader;
        Take(source);
    }

    /// <summary>Becomes the same as another once more.</summary>
    public void Take(Material source)
    {
        shader = source.shader;
        Name = source.Name;
        values.Clear();
        textures.Clear();
        tilings?.Clear();
        matrices?.Clear();
        values.EnsureCapacity(source.values.Count);
        foreach (var (k, v) in source.values) values[k] = v;
        foreach (var (k, v) in source.textures) textures[k] = v;
        if (source.tilings != null) foreach (var (k, v) in source.tilings) (tilings ??= [])[k] = v;
        if (source.matrices != null) foreach (var (k, v) in source.matrices) (matrices ??= [])[k] = v;
        keywords = source.keywords;
        Variant = source.Variant;
        CustomQueue = source.CustomQueue;
        Change++;
    }

    internal int Change { get; private set; } = 1;
    Material? again;
    int againAt;

    /// <summary>With the same values, what its things are drawn with a second time.</summary>
    internal Material? Again
    {
        get
        {
            if (shader.Again is not { } name || Shader.Find(name) is not { } other) return null;
            if (againAt == Change) return again;
            (again ??= new(this)).Take(this);
            again.Shader = other;
            againAt = Change;
            return again;
        }
    }

    int lookAt;
    ulong look, bareLook;

    /// <summary>Materials that draw alike have the same number, whoever made them.</summary>
    internal ulong Look => lookAt == Change ? look : Compare().look;

    /// <summary>The same, without what the corners know themselves.</summary>
    internal ulong BareLook => lookAt == Change ? bareLook : Compare().bareLook;

    Material Compare()
    {
        ulong all = 0;
        Mix(ref all, (uint)shader.Id, (uint)Variant);
        ulong bare = ~all;
        foreach (var slot in shader.Slots)
        {
            ulong own = (uint)slot.Hash;
            switch (slot.Kind)
            {
                case Shader.Kind.Texture:
                    Mix(ref own, (uint)(TextureOf(slot.Hash)?.Id ?? 0), 0);
                    if (tilings != null) Mix(ref own, TilingOf(slot.Hash));
                    break;
                case Shader.Kind.Matrix:
                    var m = MatrixOf(slot.Hash);
                    for (int i = 0; i < 4; i++) Mix(ref own, new(m[i, 0], m[i, 1], m[i, 2], m[i, 3]));
                    break;
                default: Mix(ref own, ValueOf(slot.Hash, slot.Default)); break;
            }
            Mix(ref all, (uint)own, (uint)(own >> 32));
            if (slot.Hash != shader.Ink && slot.Hash != shader.Glow) Mix(ref bare, (uint)own, (uint)(own >> 32));
        }
        (look, bareLook, lookAt) = (all, bare, Change);
        return this;
    }

    static void Mix(ref ulong sum, uint a, uint b)
    {
        sum = (sum ^ ((ulong)a << 32 | b)) * 0x9E3779B97F4A7C15;
        sum ^= sum >> 29;
    }

    static void Mix(ref ulong sum, Vector4 v)
    {
        Mix(ref sum, BitConverter.SingleToUInt32Bits(v.X), BitConverter.SingleToUInt32Bits(v.Y));
        Mix(ref sum, BitConverter.SingleToUInt32Bits(v.Z), BitConverter.SingleToUInt32Bits(v.W));
    }
    internal int Variant { get; private set; }
    internal int? CustomQueue;

    /// <summary>Faded out. What covers the whole screen costs as much when nothing is seen of it.</summary>
    internal bool IsUnseen => shader.Fades is var hash and not 0 && values.TryGetValue(hash, out var color) && color.W <= 0;

    public Shader Shader
    {
        get => shader;
        set
        {
            if (value == null! || ReferenceEquals(shader, value)) return;
            shader = value;
            Sort();
        }
    }

    /// <summary>Where in the order of drawing; the shader's own unless set.</summary>
    public int Queue { get => CustomQueue ?? shader.Queue; set => CustomQueue = value; }

    /// <summary>What nearly every shader has: a colour over all, and a picture.</summary>
    public Color Tint { get => Color(tint); set => Set(tint, value); }
    public bool HasTint => Has(tint);
    public Texture? Picture { get => TextureOf(MainTexture); set => Set(MainTexture, value); }
    /// <summary>How often that picture repeats on a thing, and how far it has moved.</summary>
    public Vector2 PictureScale { get => Scale(MainTexture); set => SetTiling(MainTexture, value, PictureOffset); }
    public Vector2 PictureOffset { get => Offset(MainTexture); set => SetTiling(MainTexture, PictureScale, value); }

    public bool Has(Property p) => shader.Has(p.Hash);
    public float Number(Property p) => ValueOf(p.Hash).X;
    public void Set(Property p, float value) => Store(p, new(value, 0, 0, 0));
    public Color Color(Property p)
    {
        var v = ValueOf(p.Hash);
        return new(v.X, v.Y, v.Z, v.W);
    }
    public void Set(Property p, Color value) => Store(p, new(value.R, value.G, value.B, value.A));      // clamped on drawing, not here
    public void Set(Property p, Vector4 value) => Store(p, value);
    public void Set(Property p, Matrix4x4 value)
    {
        (matrices ??= [])[p.Hash] = value;
        Change++;
    }
    public Texture? Texture(Property p) => TextureOf(p.Hash);
    public void Set(Property p, Texture? value)
    {
        if (textures.TryGetValue(p.Hash, out var old) && ReferenceEquals(old, value)) return;
        textures[p.Hash] = value;
        Change++;
    }
    public void SetTiling(Property p, Vector2 scale, Vector2 offset)
    {
        (tilings ??= [])[p.Hash] = new(scale.X, scale.Y, offset.X, offset.Y);
        Change++;
    }
    public Vector2 Scale(Property p) { var t = TilingOf(p.Hash); return new(t.X, t.Y); }
    public Vector2 Offset(Property p) { var t = TilingOf(p.Hash); return new(t.Z, t.W); }

    public void SetKeyword(string name, bool on)
    {
        if (keywords.Contains(name) == on) return;
        keywords = on ? [.. keywords, name] : [.. keywords.Where(word => word != name)];
        Sort();
    }

    void Store(Property p, Vector4 value)
    {
        if (values.TryGetValue(p.Hash, out var old) && old.Equals(value)) return;
        values[p.Hash] = value;
        if (shader.RareWord != 0) Sort();
        else Change++;
    }

    void Sort()
    {
        Variant = 0;
        for (int i = 0; i < shader.Keywords.Count; i++)
            if (keywords.Contains(shader.Keywords[i])) Variant |= 1 << i;
        if (shader.RareWord != 0 && shader.IsRare(this)) Variant |= shader.RareWord;
        Change++;
    }

    internal IEnumerable<Texture> Pictures => textures.Values.OfType<Texture>();

    /// <summary>Without waiting for one of them.</summary>
    internal bool CanBeDrawn
    {
        get
        {
            bool can = true;
            foreach (var it in textures.Values)
                if (it is { IsStored: true, IsSent: false })
                {
                    Rehearsal.Miss(it);
                    can = false;
                }
            return can;
        }
    }

    /// <summary>What a software renderer's code depends on, beside the shader.</summary>
    internal int KindOfPictures
    {
        get
        {
            int all = 0;
            foreach (var slot in shader.Slots)
                if (slot.Kind == Shader.Kind.Texture) all = all * 31 + (TextureOf(slot.Hash) ?? Engine.Texture.White).Kind;
            return all;
        }
    }

    internal Vector4 ValueOf(int hash) => values.TryGetValue(hash, out var v) ? v : shader.DefaultOf(hash);
    internal Vector4 ValueOf(int hash, Vector4 otherwise) => values.TryGetValue(hash, out var v) ? v : otherwise;
    internal Texture? TextureOf(int hash) => textures.GetValueOrDefault(hash).IfExists();
    internal Vector4 TilingOf(int hash) => tilings != null && tilings.TryGetValue(hash, out var v) ? v : plain;
    internal Matrix4x4 MatrixOf(int hash) => matrices != null && matrices.TryGetValue(hash, out var v) ? v : Matrix4x4.Identity;

    internal override EngineObject? Duplicate() => new Material(this);

    static Material? missing;
    internal static Material Missing => missing ??= new(Shader.Find("missing")!);
}
