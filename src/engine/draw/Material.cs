using System.Numerics;

namespace Engine;

// of a material or an animator
public readonly struct Property
{
    public static implicit operator Property(string name) => default!;
    public static implicit operator Property(int hash) => default!;
}

public sealed class Material : EngineObject
{
    public Material(Shader shader) { }
    public Material(Material source) { }
    public Shader Shader { get; set; } = null!;                                           // a new shader keeps the values of equal-named properties
    public bool Has(Property p) => default!;
    public float Number(Property p) => default!;
    public void Set(Property p, float value) { }
    public Color Color(Property p) => default!;
    public void Set(Property p, Color value) { }                                          // clamped on drawing, not on writing
    public Vector4 Vector(Property p) => default!;
    public void Set(Property p, Vector4 value) { }
    public void Set(Property p, Matrix4x4 value) { }
    public Texture? Texture(Property p) => default!;
    public void Set(Property p, Texture? value) { }
    public void SetTiling(Property p, Vector2 scale, Vector2 offset) { }
    public Vector2 Scale(Property p) => default!;
    public Vector2 Offset(Property p) => default!;
    public void SetKeyword(string name, bool on) { }
}
