using Vorel.Types;

namespace Velmora;

/// <summary>The armor pieces: for each horse four enhancements, each with a piece for the head, the body and the legs.</summary>
public sealed class eArmourId : TypeSafeEnum
{
    public enum eEnhancement { PETAL, POWERUP, HEART, EMBER }

    public const char ID_SEPARATOR = '_';
    public const string ARMOUR_ID_FORMAT = "{0}_{1}_{2}";

    public static readonly eArmourId
        LILY_PETAL_HEAD = new(), LILY_PETAL_BODY = new(), LILY_PETAL_LEGS = new(),
        LILY_POWERUP_HEAD = new(), LILY_POWERUP_BODY = new(), LILY_POWERUP_LEGS = new(),
        LILY_HEART_HEAD = new(), LILY_HEART_BODY = new(), LILY_HEART_LEGS = new(),
        LILY_EMBER_HEAD = new(), LILY_EMBER_BODY = new(), LILY_EMBER_LEGS = new(),
        CRIMSON_PETAL_HEAD = new(), CRIMSON_PETAL_BODY = new(), CRIMSON_PETAL_LEGS = new(),
        CRIMSON_POWERUP_HEAD = new(), CRIMSON_POWERUP_BODY = new(), CRIMSON_POWERUP_LEGS = new(),
        CRIMSON_HEART_HEAD = new(), CRIMSON_HEART_BODY = new(), CRIMSON_HEART_LEGS = new(),
        CRIMSON_EMBER_HEAD = new(), CRIMSON_EMBER_BODY = new(), CRIMSON_EMBER_LEGS = new(),
        MAPLE_PETAL_HEAD = new(), MAPLE_PETAL_BODY = new(), MAPLE_PETAL_LEGS = new(),
        MAPLE_POWERUP_HEAD = new(), MAPLE_POWERUP_BODY = new(), MAPLE_POWERUP_LEGS = new(),
        MAPLE_HEART_HEAD = new(), MAPLE_HEART_BODY = new(), MAPLE_HEART_LEGS = new(),
        MAPLE_EMBER_HEAD = new(), MAPLE_EMBER_BODY = new(), MAPLE_EMBER_LEGS = new(),
        OAKHEART_PETAL_HEAD = new(), OAKHEART_PETAL_BODY = new(), OAKHEART_PETAL_LEGS = new(),
        OAKHEART_POWERUP_HEAD = new(), OAKHEART_POWERUP_BODY = new(), OAKHEART_POWERUP_LEGS = new(),
        OAKHEART_HEART_HEAD = new(), OAKHEART_HEART_BODY = new(), OAKHEART_HEART_LEGS = new(),
        OAKHEART_EMBER_HEAD = new(), OAKHEART_EMBER_BODY = new(), OAKHEART_EMBER_LEGS = new(),
        ROSE_PETAL_HEAD = new(), ROSE_PETAL_BODY = new(), ROSE_PETAL_LEGS = new(),
        ROSE_POWERUP_HEAD = new(), ROSE_POWERUP_BODY = new(), ROSE_POWERUP_LEGS = new(),
        ROSE_HEART_HEAD = new(), ROSE_HEART_BODY = new(), ROSE_HEART_LEGS = new(),
        ROSE_EMBER_HEAD = new(), ROSE_EMBER_BODY = new(), ROSE_EMBER_LEGS = new(),
        STAR_FLOWER_PETAL_HEAD = new(), STAR_FLOWER_PETAL_BODY = new(), STAR_FLOWER_PETAL_LEGS = new(),
        STAR_FLOWER_POWERUP_HEAD = new(), STAR_FLOWER_POWERUP_BODY = new(), STAR_FLOWER_POWERUP_LEGS = new(),
        STAR_FLOWER_HEART_HEAD = new(), STAR_FLOWER_HEART_BODY = new(), STAR_FLOWER_HEART_LEGS = new(),
        STAR_FLOWER_EMBER_HEAD = new(), STAR_FLOWER_EMBER_BODY = new(), STAR_FLOWER_EMBER_LEGS = new(),
        THORN_PETAL_HEAD = new(), THORN_PETAL_BODY = new(), THORN_PETAL_LEGS = new(),
        THORN_POWERUP_HEAD = new(), THORN_POWERUP_BODY = new(), THORN_POWERUP_LEGS = new(),
        THORN_HEART_HEAD = new(), THORN_HEART_BODY = new(), THORN_HEART_LEGS = new(),
        THORN_EMBER_HEAD = new(), THORN_EMBER_BODY = new(), THORN_EMBER_LEGS = new(),
        VIOLET_PETAL_HEAD = new(), VIOLET_PETAL_BODY = new(), VIOLET_PETAL_LEGS = new(),
        VIOLET_POWERUP_HEAD = new(), VIOLET_POWERUP_BODY = new(), VIOLET_POWERUP_LEGS = new(),
        VIOLET_HEART_HEAD = new(), VIOLET_HEART_BODY = new(), VIOLET_HEART_LEGS = new(),
        VIOLET_EMBER_HEAD = new(), VIOLET_EMBER_BODY = new(), VIOLET_EMBER_LEGS = new(),
        MINT_PETAL_HEAD = new(), MINT_PETAL_BODY = new(), MINT_PETAL_LEGS = new(),
        MINT_POWERUP_HEAD = new(), MINT_POWERUP_BODY = new(), MINT_POWERUP_LEGS = new(),
        MINT_HEART_HEAD = new(), MINT_HEART_BODY = new(), MINT_HEART_LEGS = new(),
        MINT_EMBER_HEAD = new(), MINT_EMBER_BODY = new(), MINT_EMBER_LEGS = new(),
        ORCHID_PETAL_HEAD = new(), ORCHID_PETAL_BODY = new(), ORCHID_PETAL_LEGS = new(),
        ORCHID_POWERUP_HEAD = new(), ORCHID_POWERUP_BODY = new(), ORCHID_POWERUP_LEGS = new(),
        ORCHID_HEART_HEAD = new(), ORCHID_HEART_BODY = new(), ORCHID_HEART_LEGS = new(),
        ORCHID_EMBER_HEAD = new(), ORCHID_EMBER_BODY = new(), ORCHID_EMBER_LEGS = new();

    static Dictionary<eCharacterId, OrderedDictionary<eEnhancement, List<eArmourId>>>? m_CharacterArmoursByType;

    static eArmourId() { }

    public static implicit operator eArmourId(string value) => CastedImplicitOperator<eArmourId>(value);

    /// <summary>Splits from the end, as a horse's id may contain the separator too.</summary>
    public static eBodyPartId GetBodyPart(eArmourId armourId) => armourId.Value.Split(ID_SEPARATOR)[^1];
    public static eEnhancement GetArmourEnhancement(eArmourId armourId) => Enum.Parse<eEnhancement>(armourId.Value.Split(ID_SEPARATOR)[^2]);
    static eCharacterId GetCharacter(eArmourId armourId) => string.Join(ID_SEPARATOR, armourId.Value.Split(ID_SEPARATOR)[..^2]);

    public static List<eArmourId> GetCharacterArmours(eCharacterId characterId)
    {
        PopulateCharacterArmourDictionary();
        if (m_CharacterArmoursByType!.TryGetValue(characterId, out var armours)) return [.. armours.Values.SelectMany(it => it)];
        Log.Warning("No armours defined for " + characterId);
        return [];
    }

    public static List<eArmourId> GetCharacterArmours(eCharacterId characterId, eEnhancement enhancement)
    {
        PopulateCharacterArmourDictionary();
        if (!m_CharacterArmoursByType!.TryGetValue(characterId, out var armours)) Log.Warning("No armours defined for " + characterId);
        else if (!armours.TryGetValue(enhancement, out var pieces)) Log.Warning($"No {enhancement} armours defined for {characterId}");
        else return [.. pieces];
        return [];
    }

    public static void PopulateCharacterArmourDictionary()
    {
        if (m_CharacterArmoursByType != null) return;
        m_CharacterArmoursByType = [];
        foreach (eArmourId armour in LILY_PETAL_HEAD.Values.Cast<eArmourId>())
        {
            eCharacterId horse = GetCharacter(armour);
            if (!m_CharacterArmoursByType.TryGetValue(horse, out var armours)) m_CharacterArmoursByType.Add(horse, armours = []);
            eEnhancement enhancement = GetArmourEnhancement(armour);
            if (!armours.TryGetValue(enhancement, out var pieces)) armours.Add(enhancement, pieces = []);
            pieces.Add(armour);
        }
    }
}
