using VelMora.Extensions;

namespace Velmora;

/// <summary>Draws the dirt that matches the horse's cleanliness, and dust clouds when it is very dirty.</summary>
public class CharacterDirtControllerComponent : CharacterComponent
{
    public const string PARTICLE_PATH = "Prefabs/Scenes/Stable/Dirt/DirtCloudParticleSystemBody";
    public const float DIRT_CLOUD_ACTIVATE_VALUE = 0.4f, MAX_COLOUR_VALUE_FOR_DIRT = 180 / 255f;
    public const string HAIR_SUFFIX = "_Hair", TAIL_SUFFIX = "_Tail", SHADER_DIRT = "_Dirt", SHADER_DIRT_TEX = "_SrcTex";

    static readonly Property mask = "_Color2", cloudColor = "_Color3";

    [Stored] public Texture? m_DirtPattern;
    [Stored] public string m_BodyAnchor = "";
    [Stored] public bool m_UseDirtClouds;

    Renderer? m_DirtRenderer, m_HairRenderer;
    Node? m_DirtParticleSystem;
    readonly Dictionary<Particles, float> m_ParticleSystems = [];

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        var root = Node.Parent ?? Node;
        m_HairRenderer = (root.FindTransform(m_BodyAnchor + HAIR_SUFFIX, exactMatch: false)
            ?? root.FindTransform(m_BodyAnchor + TAIL_SUFFIX, exactMatch: false))?.Get<Renderer>();
        if (m_DirtPattern != null) m_HairRenderer?.SharedMaterial?.Set(SHADER_DIRT_TEX, m_DirtPattern);
        base.Initialize(characterId, characterData);
        if (root.FindTransform(m_BodyAnchor) is { } body) m_DirtRenderer = body.Get<Renderer>();
        else Log.Error(m_BodyAnchor + " was not found");
        LoadDirt();
    }

    /// <summary>For the very first ride: the player does not know the horse yet and would take the spots for its coat.</summary>
    public bool IsDirtHidden { get; set; }

    public override void Refresh() => LoadDirt();
    protected override void OnDataUpdated() => LoadDirt();

    public void LoadDirt()
    {
        if (m_CharacterData == null) return;
        float body = 1 - m_CharacterData.GetCleanliness(eBodyPartId.BODY), legs = 1 - m_CharacterData.GetCleanliness(eBodyPartId.LEGS),
            head = 1 - m_CharacterData.GetCleanliness(eBodyPartId.HEAD);
        if (IsDirtHidden || !m_CharacterData.IsUnlocked) body = legs = head = 0;
        var dustColor = new Color(body, legs, head);
        if (m_DirtRenderer != null)
        {
            const float max = MAX_COLOUR_VALUE_FOR_DIRT;
            m_DirtRenderer.Material.Set(mask, new Color(body * max, legs * max, head * max, max));
            dustColor = m_DirtRenderer.Material.GetColor(cloudColor);
        }
        m_HairRenderer?.SharedMaterial?.Set(SHADER_DIRT, head);

        if (m_CharacterData.Cleanliness < DIRT_CLOUD_ACTIVATE_VALUE && m_UseDirtClouds) RaiseDust(dustColor);
        else
            foreach (var system in m_ParticleSystems.Keys)
                if (system != null && system.IsPlaying) system.Stop();
    }

    void RaiseDust(Color dustColor)
    {
        if (m_DirtParticleSystem == null && !CreateCloud()) return;
        float strength = 1 - m_CharacterData!.Cleanliness / DIRT_CLOUD_ACTIVATE_VALUE;
        foreach (var (system, rate) in m_ParticleSystems)
        {
            if (system == null) continue;
            system.EmissionRate = MathF.Round(strength * rate);
            if (system.SharedMaterial is { } shared && shared.HasTint) system.Material.Tint = dustColor;
            if (!system.IsPlaying) system.Play();
        }
    }

    bool CreateCloud()
    {
        if (m_DirtRenderer == null || Resources.Load<Node>(PARTICLE_PATH) is not { } template) return false;
        m_DirtParticleSystem = Copy(template, m_DirtRenderer.Node);
        m_DirtParticleSystem.SetLayer(m_DirtRenderer.Node.Layer, includeChildren: true);
        foreach (var system in m_DirtParticleSystem.FindAll<Particles>(true)) m_ParticleSystems[system] = system.EmissionRate.Max;
        return true;
    }
}
