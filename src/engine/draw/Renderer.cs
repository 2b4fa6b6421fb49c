namespace Engine;

public abstract class Renderer : Component
{
    public Bounds Bounds { get; }                                                         // world, on demand, also while inactive; of skins: from the bones
    public Material? SharedMaterial { get; set; }
    public Material?[] SharedMaterials { get; set; } = [];
    public Material Material { get; set; } = null!;                                       // first read makes an own copy (see below)
    public Material[] Materials { get; set; } = [];
    public int Order { get; set; }                                                        // decides between equal depths
}

public class MeshRenderer : Renderer
{
    public Mesh? Mesh { get; set; }
}

public sealed class SkinRenderer : MeshRenderer
{
    public Node[] Bones { get; set; } = [];
    public Node? RootBone { get; set; }
}
