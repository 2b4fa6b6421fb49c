using Vorel.Extensions;
using Vorel.Sprites;

namespace Velmora;

/// <summary>The front of a horse's stable: its signs, its vine and its scoreboard.</summary>
public partial class StableAssetController : Component
{
    public const string SYMBOL_FORMAT = "Symbol{0}", SYMBOL_DEFAULT = "SymbolLily",
        CHARACTER_FLOWER_FORMAT = "Overlay_{0}", CHARACTER_FLOWER_DEFAULT = "Overlay_Lily";

    [Stored] public StableScoreboard? m_Scoreboard;
    [Stored] public ProgressionVine? m_Vine;
    [Stored] public VorelSprite? m_Symbol, m_TopLeaf, m_CharacterFlower;
    [Stored] public List<string> m_TopLeafNames = [];
    [Stored] public List<CarouselParallaxLayer> m_ParallaxLayers = [];
    [Stored] public Node? m_ParallaxAnchor;
    [Stored] public List<Node> m_ForegroundLeftPresets = [], m_ForegroundRightPresets = [];
    eCharacterId m_CharacterId = eCharacterId.LILY;

    public void Initialize(int index, eCharacterId characterId, Action? onHighScoreStartUpdating, Action? onEndlessModeUnlocked)
    {
        m_CharacterId = characterId;
        m_Vine?.Initialize(characterId);
        CheckIfEndlessMode(characterId);
        (m_OnHighScoreStartUpadting, m_OnEndlessModeUnlocked) = (onHighScoreStartUpdating, onEndlessModeUnlocked);
        string horse = characterId.Value.EnumToAssetName();
        Switch(m_Symbol, string.Format(SYMBOL_FORMAT, horse), SYMBOL_DEFAULT);
        if (m_TopLeafNames.Count > 0 && m_TopLeaf is { AtlasData: { } atlas }
            && m_TopLeafNames[Rng.Range(0, m_TopLeafNames.Count)] is var leaf && atlas.Sprites.Contains(leaf))
            m_TopLeaf.SwitchSprite(leaf);
        m_Scoreboard?.Initialize(characterId);
        foreach (var layer in m_ParallaxLayers)
            layer?.Initialize(m_ParallaxAnchor);
        ChooseForegrounds();
        Switch(m_CharacterFlower, string.Format(CHARACTER_FLOWER_FORMAT, horse), CHARACTER_FLOWER_DEFAULT);
    }

    static void Switch(VorelSprite? sprite, string name, string fallback)
    {
        if (sprite is not { AtlasData: { } atlas }) return;
        if (!atlas.Sprites.Contains(name))
        {
            Log.Warning($"Could not find '{name}' in {atlas.Name}.");
            name = fallback;
        }
        sprite.SwitchSprite(name);
    }

    // Picks a random preset for each side, never the same on both.
    void ChooseForegrounds()
    {
        int left = Rng.Range(0, m_ForegroundLeftPresets.Count), right = Rng.Range(0, m_ForegroundRightPresets.Count);
        if (right == left && m_ForegroundRightPresets.Count > 0) right = (left + 1) % m_ForegroundRightPresets.Count;
        ActivateOnly(m_ForegroundLeftPresets, left);
        ActivateOnly(m_ForegroundRightPresets, right);

        static void ActivateOnly(List<Node> presets, int activeIndex)
        {
            for (int i = 0; i < presets.Count; i++)
                if (presets[i] != null) presets[i].Active = i == activeIndex;
        }
    }

    public void Refresh(eCharacterId characterId)
    {
        m_Vine?.Refresh(characterId);
        m_Scoreboard?.Refresh(characterId);
    }

    /// <summary>Used when the scene is built.</summary>
    public void SetupAllAssets(eCharacterId character) => m_Vine?.PlaceAllItems(character);
}
