using System.Numerics;

namespace Engine;

[Flags]
public enum MeshPart { Points = 1, Normals = 2, Colors = 4, Uv = 8, Triangles = 16, All = 31 }

public sealed class Mesh : EngineObject
{
    public Vector3[] Points = [];
    public Vector3[]? Normals;
    public Color32[]? Colors;
    public int[] Triangles = [];                                                          // the arrays themselves: write, then Changed
    public Vector2[]? Uv(int channel = 0) => default!;
    public void SetUv(int channel, Vector2[] values) { }                                  // 8 channels
    public (int first, int count)[]? Parts;                                               // of Triangles, one per material
    public (Vector4 bones, Vector4 weights)[]? Skin;
    public Matrix4x4[]? Rest;                                                             // skinned meshes
    public Bounds Bounds { get; }
    public bool IsDynamic { get; set; }
    public void Changed(MeshPart parts) { }                                               // sends these parts, measures bounds; never recomputes normals
    public void MakeNormals() { }
    public void Clear() { }
    public static Mesh Quad { get; } = null!;                                             // 1 x 1, centred, shared by all
    public void Merge(List<(Mesh mesh, Matrix4x4 place, Vector2[]? uv)> parts) { }        // refills this mesh; turns the winding of mirrored parts
}
