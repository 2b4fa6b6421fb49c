using Vorel.Extensions;

namespace Vorel.Utilities;

/// <summary>Replaces the shader of an object tree, and does so again if anything changes it back.</summary>
public class ShaderSwitcher : Component
{
    [Stored] public string OriginalShaderName = "";
    [Stored] public string NewShaderName = "";
    [Stored] public Color MainColor = new(1, 1, 1);
    Renderer? _renderer;

    protected override void OnFirstFrame()
    {
        _renderer = Node.Get<Renderer>();
        SwitchShader();
    }

    protected override void OnLateFrame()
    {
        if (_renderer == null) return;
        var material = _renderer.Material;
        if (material.Shader.Name != NewShaderName || !material.Tint.AlmostEquals(MainColor)) SwitchShader();
    }

    public void SwitchShader()
    {
        Node.ReplaceShader(Shader.Find(OriginalShaderName), Shader.Find(NewShaderName));
        Node.ChangeShaderMainColor(MainColor);
    }
}
