using VelMora.Extensions;

namespace Velmora;

/// <summary>Keeps the wings hidden until the ride shows them.</summary>
public class CharacterWings : CharacterComponent
{
    public const string DEFAULT_WING_BONE_NAME = "Wings", IGNORED_RENDERER_TAG = "IgnoreRendererCollection";

    [Stored] public string m_WingBone = DEFAULT_WING_BONE_NAME;

    Node? m_Wings;
    Renderer[] m_WingRenderers = [];

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        m_Wings = Node.FindTransform(m_WingBone);
        if (m_Wings == null) return;
        m_WingRenderers = m_Wings.FindAll<Renderer>(includeInactive: true);                   // they start hidden
        foreach (var renderer in m_WingRenderers) renderer.Node.Tag = IGNORED_RENDERER_TAG;
        SetWingAlpha(0);
        Enable(false);
    }

    /// <summary>Enables the wings briefly behind the loading screen: their meshes are built on first use, which would stall a flight.</summary>
    public void WarmUp()
    {
        Enable(true);
        Enable(false);
    }

    public void Enable(bool enable) => m_Wings?.Active = enable;

    public void SetWingAlpha(float targetAlpha) => FadeExtensions.SetRendererAlpha(m_WingRenderers, targetAlpha, false);
}
