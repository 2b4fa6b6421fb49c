namespace Velmora;

/// <summary>Keeps the fog at a monument's base level with the terrain.</summary>
public sealed class MonumentFogController : Component, ITieredOptimization
{
    static readonly string[] MONUMENT_SHADER_NAMES = ["VelMora/Scenery/Monuments", "VelMora/Scenery/Particles"];
    static readonly Property MONUMENT_SHADER_FOG_HEIGHT_PROPERTY = "_FogHeight", MONUMENT_SHADER_FOG_GRADIENT_PROPERTY = "_Gradient";

    [Stored] public float m_LowEndFogHeight, m_LowEndFogGradient;

    readonly Dictionary<Material, float> m_MaterialFogHeight = [];
    readonly List<Material> m_MaterialKeys = [];
    float m_CurrentWorldHeight, m_FogHeightAdjustment, m_FogGradientAdjustment;

    protected override void OnCreated()
    {
        TieredOptimizationHelper.Optimize(this);
        var copies = new Dictionary<Material, Material>();
        foreach (var renderer in Node.FindAll<Renderer>(includeInactive: true))
        {
            if (renderer.SharedMaterial is not { } source || !MONUMENT_SHADER_NAMES.Contains(source.Shader?.Name)) continue;
            if (!copies.TryGetValue(source, out var copy))
            {
                copies[source] = copy = new Material(source) { Name = source.Name };
                float height = copy.GetFloat(MONUMENT_SHADER_FOG_HEIGHT_PROPERTY) + m_FogHeightAdjustment;
                copy.Set(MONUMENT_SHADER_FOG_HEIGHT_PROPERTY, height);
                copy.Set(MONUMENT_SHADER_FOG_GRADIENT_PROPERTY, copy.GetFloat(MONUMENT_SHADER_FOG_GRADIENT_PROPERTY) + m_FogGradientAdjustment);
                m_MaterialFogHeight[copy] = height;
                m_MaterialKeys.Add(copy);
            }
            renderer.SharedMaterial = copy;
        }
    }

    protected override void OnFrame()
    {
        if (FrameUpdateVariables.CenteredWorldElevation == m_CurrentWorldHeight) return;
        m_CurrentWorldHeight = FrameUpdateVariables.CenteredWorldElevation;
        foreach (var material in m_MaterialKeys) material.Set(MONUMENT_SHADER_FOG_HEIGHT_PROPERTY, m_MaterialFogHeight[material] + m_CurrentWorldHeight);
    }

    protected override void OnDestroyed()
    {
        foreach (var material in m_MaterialKeys) Destroy(material);
        m_MaterialKeys.Clear();
        m_MaterialFogHeight.Clear();
    }

    public void LowEndOptimization() => (m_FogHeightAdjustment, m_FogGradientAdjustment) = (m_LowEndFogHeight, m_LowEndFogGradient);
    public void LowEndAndroidOptimization() => LowEndOptimization();
    public void MidEndOptimization() { }
    public void HighEndOptimization() { }
}
