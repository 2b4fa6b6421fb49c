namespace Velmora.Tests.Engine;

public class MaterialTests
{
    [Fact]
    public void Reading_the_material_copies_it_once_and_leaves_the_shared_one_alone()
    {
        using var game = Headless.Start();
        var shared = new Material(Shader.Find("lit")!);
        MeshRenderer a = new Node("A").Add<MeshRenderer>(), b = new Node("B").Add<MeshRenderer>();
        a.SharedMaterial = b.SharedMaterial = shared;

        a.Material.Set("_Color", new Color(1, 0, 0));

        Assert.NotSame(shared, a.SharedMaterial);
        Assert.Same(a.Material, a.SharedMaterial);
        Assert.Same(shared, b.SharedMaterial);
        Assert.Equal(new Color(1, 1, 1), shared.GetColor("_Color"));
        Assert.Same(shared, EngineObject.Copy(a.Node).Get<MeshRenderer>()!.SharedMaterial);
        a.SharedMaterial = shared;
        Assert.Same(shared, a.SharedMaterial);
    }

    [Fact]
    public void A_new_shader_keeps_the_values_of_equal_names()
    {
        using var game = Headless.Start();
        var material = new Material(Shader.Find("particles")!);
        Assert.Equal(2, material.GetFloat("_NearFade"));
        material.Set("_Color", new Color(0.2f, 3, 0));
        material.Set("_NearFade", 3);
        material.Shader = Shader.Find("unlit")!;
        Assert.Equal(new Color(0.2f, 3, 0), material.GetColor("_Color"));
        Assert.False(material.Has("_NearFade"));
        material.Shader = Shader.Find("particles")!;
        Assert.Equal(3, material.GetFloat("_NearFade"));
        Assert.Null(Shader.Find("no such thing"));
    }
}
