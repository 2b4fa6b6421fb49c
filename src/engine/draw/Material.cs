namespace Engine;

/// <summary>The name of a material's or an animator's value, as a hash.</summary>
public readonly struct Property
{
    internal readonly int Hash;
    Property(int hash) => Hash = hash;
    public static implicit operator Property(string name) => new(Maths.HashOf(name));
    public static implicit operator Property(int hash) => new(hash);
}

/// <summary>A shader and its values. Values that the shader does not have are kept for the next one.</summary>
public sealed class Material : EngineObject
{
    internal static readonly int MainTexture = Maths.HashOf("_MainTex");
    static readonly Property tint = "_Color";
    static readonly Vector4 defaultTiling = new(1, 1, 0, 0);

    readonly Dictionary<int, Vector4> values = [];
    readonly Dictionary<int, Texture?> textures = [];
    Dictionary<int, Vector4>? tilings;
    Dictionary<int, Matrix4x4>? matrices;
    string[] keywords = [];                          // replaced on changes: copies share it
    Shader shader;

    public Material(Shader shader) => (this.shader, Name) = (shader, shader.Name);

    public Material(Material source)
    {
        shader = source.shader;
        CopyFrom(source);
    }

    /// <summary>Overwrites everything with the state of another material.</summary>
    public void CopyFrom(Material source)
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
        Version++;
    }

    internal int Version { get; private set; } = 1;
    Material? secondPass;
    int secondPassVersion;

    /// <summary>The material of the shader's second pass, with the same values.</summary>
    internal Material? SecondPass
    {
        get
        {
            if (shader.SecondPass is not { } name || Shader.Find(name) is not { } other) return null;
            if (secondPassVersion == Version) return secondPass;
            (secondPass ??= new(this)).CopyFrom(this);
            secondPass.Shader = other;
            secondPassVersion = Version;
            return secondPass;
        }
    }

    int hashVersion;
    ulong stateHash, batchHash;

    /// <summary>Equal for all materials that render alike.</summary>
    internal ulong StateHash => hashVersion == Version ? stateHash : ComputeHashes().stateHash;

    /// <summary>Like StateHash, but without tint and glow, which vertices can contain.</summary>
    internal ulong BatchHash => hashVersion == Version ? batchHash : ComputeHashes().batchHash;

    Material ComputeHashes()
    {
        ulong all = 0;
        Mix(ref all, (uint)shader.Id, (uint)Variant);
        ulong bare = ~all;
        foreach (var uniform in shader.Uniforms)
        {
            ulong valueHash = (uint)uniform.Hash;
            switch (uniform.Type)
            {
                case Shader.UniformType.Texture:
                    Mix(ref valueHash, (uint)(TextureOf(uniform.Hash)?.Id ?? 0), 0);
                    if (tilings != null) Mix(ref valueHash, TilingOf(uniform.Hash));
                    break;
                case Shader.UniformType.Matrix:
                    var m = MatrixOf(uniform.Hash);
                    for (int i = 0; i < 4; i++) Mix(ref valueHash, new(m[i, 0], m[i, 1], m[i, 2], m[i, 3]));
                    break;
                default: Mix(ref valueHash, ValueOf(uniform.Hash, uniform.Default)); break;
            }
            Mix(ref all, (uint)valueHash, (uint)(valueHash >> 32));
            if (uniform.Hash != shader.VertexTintProperty && uniform.Hash != shader.VertexGlowProperty) Mix(ref bare, (uint)valueHash, (uint)(valueHash >> 32));
        }
        (stateHash, batchHash, hashVersion) = (all, bare, Version);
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

    /// <summary>True when faded out. What covers the whole screen would cost as much when invisible.</summary>
    internal bool IsInvisible => shader.OpacityProperty is var hash and not 0 && values.TryGetValue(hash, out var color) && color.W <= 0;

    public Shader Shader
    {
        get => shader;
        set
        {
            if (value == null! || ReferenceEquals(shader, value)) return;
            shader = value;
            UpdateVariant();
        }
    }

    /// <summary>Position in the draw order; the shader's own unless set.</summary>
    public int Queue { get => CustomQueue ?? shader.Queue; set => CustomQueue = value; }

    /// <summary>Nearly every shader has these: a color that multiplies everything, and a texture.</summary>
    public Color Tint { get => GetColor(tint); set => Set(tint, value); }
    public bool HasTint => Has(tint);
    public Texture? Texture { get => TextureOf(MainTexture); set => Set(MainTexture, value); }
    /// <summary>How often that texture repeats, and how far it is shifted.</summary>
    public Vector2 TextureScale { get => GetTextureScale(MainTexture); set => SetTiling(MainTexture, value, TextureOffset); }
    public Vector2 TextureOffset { get => GetTextureOffset(MainTexture); set => SetTiling(MainTexture, TextureScale, value); }

    public bool Has(Property p) => shader.Has(p.Hash);
    public float GetFloat(Property p) => ValueOf(p.Hash).X;
    public void Set(Property p, float value) => Store(p, new(value, 0, 0, 0));
    public Color GetColor(Property p)
    {
        var v = ValueOf(p.Hash);
        return new(v.X, v.Y, v.Z, v.W);
    }
    public void Set(Property p, Color value) => Store(p, new(value.R, value.G, value.B, value.A));      // clamped on drawing, not here
    public void Set(Property p, Vector4 value) => Store(p, value);
    public void Set(Property p, Matrix4x4 value)
    {
        (matrices ??= [])[p.Hash] = value;
        Version++;
    }
    public Texture? GetTexture(Property p) => TextureOf(p.Hash);
    public void Set(Property p, Texture? value)
    {
        if (textures.TryGetValue(p.Hash, out var old) && ReferenceEquals(old, value)) return;
        textures[p.Hash] = value;
        Version++;
    }
    public void SetTiling(Property p, Vector2 scale, Vector2 offset)
    {
        (tilings ??= [])[p.Hash] = new(scale.X, scale.Y, offset.X, offset.Y);
        Version++;
    }
    public Vector2 GetTextureScale(Property p) { var t = TilingOf(p.Hash); return new(t.X, t.Y); }
    public Vector2 GetTextureOffset(Property p) { var t = TilingOf(p.Hash); return new(t.Z, t.W); }

    public void SetKeyword(string name, bool on)
    {
        if (keywords.Contains(name) == on) return;
        keywords = on ? [.. keywords, name] : [.. keywords.Where(word => word != name)];
        UpdateVariant();
    }

    void Store(Property p, Vector4 value)
    {
        if (values.TryGetValue(p.Hash, out var old) && old.Equals(value)) return;
        values[p.Hash] = value;
        if (shader.RareKeyword != 0) UpdateVariant();
        else Version++;
    }

    void UpdateVariant()
    {
        Variant = 0;
        for (int i = 0; i < shader.Keywords.Count; i++)
            if (keywords.Contains(shader.Keywords[i])) Variant |= 1 << i;
        if (shader.RareKeyword != 0 && shader.IsRare(this)) Variant |= shader.RareKeyword;
        Version++;
    }

    internal IEnumerable<Texture> Textures => textures.Values.OfType<Texture>();

    /// <summary>True if all textures are uploaded. Missing ones are left to ShaderWarmup, without waiting for them.</summary>
    internal bool IsReady
    {
        get
        {
            bool isReady = true;
            foreach (var it in textures.Values)
                if (it is { IsLazy: true, IsUploaded: false })
                {
                    ShaderWarmup.AddMissing(it);
                    isReady = false;
                }
            return isReady;
        }
    }

    /// <summary>What a software renderer's compiled code depends on, besides the shader.</summary>
    internal int SamplerKey
    {
        get
        {
            int all = 0;
            foreach (var uniform in shader.Uniforms)
                if (uniform.Type == Shader.UniformType.Texture) all = all * 31 + (TextureOf(uniform.Hash) ?? Engine.Texture.White).SamplerKey;
            return all;
        }
    }

    internal Vector4 ValueOf(int hash) => values.TryGetValue(hash, out var v) ? v : shader.DefaultOf(hash);
    internal Vector4 ValueOf(int hash, Vector4 defaultValue) => values.TryGetValue(hash, out var v) ? v : defaultValue;
    internal Texture? TextureOf(int hash) => textures.GetValueOrDefault(hash).IfExists();
    internal Vector4 TilingOf(int hash) => tilings != null && tilings.TryGetValue(hash, out var v) ? v : defaultTiling;
    internal Matrix4x4 MatrixOf(int hash) => matrices != null && matrices.TryGetValue(hash, out var v) ? v : Matrix4x4.Identity;

    internal override EngineObject? Duplicate() => new Material(this);

    static Material? missing;
    internal static Material Missing => missing ??= new(Shader.Find("missing")!);
}
