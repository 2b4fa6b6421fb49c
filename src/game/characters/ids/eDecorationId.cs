using Vorel.Types;

namespace Velmora;

/// <summary>The stable decorations, eight for each horse. An id begins with its horse's id.</summary>
public sealed class eDecorationId : TypeSafeEnum
{
    public const char ID_SEPARATOR = '_';

    public static readonly eDecorationId
        LILY_01 = new(), LILY_02 = new(), LILY_03 = new(), LILY_04 = new(),
        LILY_05 = new(), LILY_06 = new(), LILY_07 = new(), LILY_08 = new(),
        CRIMSON_01 = new(), CRIMSON_02 = new(), CRIMSON_03 = new(), CRIMSON_04 = new(),
        CRIMSON_05 = new(), CRIMSON_06 = new(), CRIMSON_07 = new(), CRIMSON_08 = new(),
        MAPLE_01 = new(), MAPLE_02 = new(), MAPLE_03 = new(), MAPLE_04 = new(),
        MAPLE_05 = new(), MAPLE_06 = new(), MAPLE_07 = new(), MAPLE_08 = new(),
        OAKHEART_01 = new(), OAKHEART_02 = new(), OAKHEART_03 = new(), OAKHEART_04 = new(),
        OAKHEART_05 = new(), OAKHEART_06 = new(), OAKHEART_07 = new(), OAKHEART_08 = new(),
        ROSE_01 = new(), ROSE_02 = new(), ROSE_03 = new(), ROSE_04 = new(),
        ROSE_05 = new(), ROSE_06 = new(), ROSE_07 = new(), ROSE_08 = new(),
        STAR_FLOWER_01 = new(), STAR_FLOWER_02 = new(), STAR_FLOWER_03 = new(), STAR_FLOWER_04 = new(),
        STAR_FLOWER_05 = new(), STAR_FLOWER_06 = new(), STAR_FLOWER_07 = new(), STAR_FLOWER_08 = new(),
        THORN_01 = new(), THORN_02 = new(), THORN_03 = new(), THORN_04 = new(),
        THORN_05 = new(), THORN_06 = new(), THORN_07 = new(), THORN_08 = new(),
        VIOLET_01 = new(), VIOLET_02 = new(), VIOLET_03 = new(), VIOLET_04 = new(),
        VIOLET_05 = new(), VIOLET_06 = new(), VIOLET_07 = new(), VIOLET_08 = new(),
        MINT_01 = new(), MINT_02 = new(), MINT_03 = new(), MINT_04 = new(),
        MINT_05 = new(), MINT_06 = new(), MINT_07 = new(), MINT_08 = new(),
        ORCHID_01 = new(), ORCHID_02 = new(), ORCHID_03 = new(), ORCHID_04 = new(),
        ORCHID_05 = new(), ORCHID_06 = new(), ORCHID_07 = new(), ORCHID_08 = new();

    static Dictionary<eCharacterId, List<eDecorationId>>? m_CharacterDecorations;

    static eDecorationId() { }

    public static implicit operator eDecorationId(string value) => CastedImplicitOperator<eDecorationId>(value);

    public static List<eDecorationId> GetCharacterDecorations(eCharacterId characterId)
    {
        PopulateCharacterDecorationDictionary();
        if (m_CharacterDecorations!.TryGetValue(characterId, out var decorations)) return [.. decorations];
        Log.Warning("No decorations defined for " + characterId);
        return [];
    }

    public static void PopulateCharacterDecorationDictionary()
    {
        if (m_CharacterDecorations != null) return;
        m_CharacterDecorations = [];
        foreach (eDecorationId decoration in LILY_01.Values.Cast<eDecorationId>())
        {
            string text = decoration;
            eCharacterId horse = text[..text.LastIndexOf(ID_SEPARATOR)];
            if (!m_CharacterDecorations.TryGetValue(horse, out var list)) m_CharacterDecorations.Add(horse, list = []);
            list.Add(decoration);
        }
    }
}
