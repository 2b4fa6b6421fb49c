using VelMora.Extensions;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>A horse's care and equipment, as its scene object reads them. Notifies its observers after a refresh.</summary>
[Record]
public class CharacterData : BaseSubject
{
    public const string EVENT_DATA_UPDATED = "CharacterDataUpdated";

    /// <summary>An armor piece set by hand, for debug rides.</summary>
    [Record]
    public struct sDebugArmour(eArmourId.eEnhancement enhancement, bool isActive)
    {
        [Stored] public eArmourId.eEnhancement Ehancement = enhancement;
        [Stored] public bool IsActive = isActive;
    }

    readonly List<eArmourId> m_EquippedArmours = [];
    readonly List<eArmourId.eEnhancement> m_Enhancements = [];
    eCharacterId? _characterID;
    [Stored] public sDebugArmour m_HeadArmour, m_BodyArmour, m_LegsArmour;
    [Stored] public string m_BrushId = eBrushId.DEFAULT;
    Dictionary<eBodyPartId, float> m_CleanlinessDetails = [];
    float m_Cleanliness;
    [Stored] public float m_CleanlinessHead, m_CleanlinessBody, m_CleanlinessLegs;
    [Stored] public float m_Appetite;
    float m_Happiness;

    public CharacterData() { }
    public CharacterData(eCharacterId characterId) => Update(characterId, true);

    public List<eArmourId> EquippedArmours => m_EquippedArmours;
    public List<eArmourId.eEnhancement> Enhancements => m_Enhancements;
    public eBrushId BrushId => m_BrushId;
    public float Happiness => m_Happiness;
    public float Cleanliness => m_Cleanliness;
    public eCharacterId CharacterId => _characterID!;

    /// <summary>False for a horse that is still to be bought. It shows no dirt.</summary>
    public bool IsUnlocked { get; private set; } = true;

    public float GetCleanliness(eBodyPartId bodyPartId) => m_CleanlinessDetails.GetValueOrDefault(bodyPartId, 1);

    public void Update(eCharacterId characterId, bool notifyObservers)
    {
        var stable = StableDataManager.Instance;
        _characterID = characterId;
        IsUnlocked = !StoreExtensions.IsItemLocked(characterId);
        m_EquippedArmours.Clear();
        m_EquippedArmours.AddRange(stable.GetEquippedArmours(characterId));
        SetEnhancements();
        m_CleanlinessDetails = stable.GetDetailedCleanliness(characterId);
        m_BrushId = stable.GetSelectedBrush(characterId);
        m_Appetite = stable.GetAppetite(characterId);
        CalculateCleaniness();
        CalculateHappiness();
        if (notifyObservers) NotifyObservers(EVENT_DATA_UPDATED);
    }

    /// <summary>Reads the values set by hand.</summary>
    public void Initialize(eCharacterId characterId)
    {
        m_EquippedArmours.Clear();
        ParseDebugArmor(characterId, m_HeadArmour, eBodyPartId.HEAD);
        ParseDebugArmor(characterId, m_BodyArmour, eBodyPartId.BODY);
        ParseDebugArmor(characterId, m_LegsArmour, eBodyPartId.LEGS);
        SetEnhancements();
        m_CleanlinessDetails = new()
        {
            [eBodyPartId.HEAD] = m_CleanlinessHead,
            [eBodyPartId.BODY] = m_CleanlinessBody,
            [eBodyPartId.LEGS] = m_CleanlinessLegs,
        };
        CalculateCleaniness();
        CalculateHappiness();
    }

    /// <summary>Equips the full set of one enhancement, as worn by extra guardians that the player does not own.</summary>
    public void SetArmorSet(eCharacterId characterId, eArmourId.eEnhancement enhancement)
    {
        m_EquippedArmours.Clear();
        m_EquippedArmours.AddRange(eArmourId.GetCharacterArmours(characterId, enhancement));
        SetEnhancements();
    }

    void ParseDebugArmor(eCharacterId characterId, sDebugArmour armour, eBodyPartId part)
    {
        if (armour.IsActive) m_EquippedArmours.Add(string.Format(eArmourId.ARMOUR_ID_FORMAT, characterId, armour.Ehancement, part));
    }

    void SetEnhancements()
    {
        m_Enhancements.Clear();
        foreach (var piece in m_EquippedArmours) m_Enhancements.Add(eArmourId.GetArmourEnhancement(piece));
    }

    void CalculateCleaniness() => m_Cleanliness = m_CleanlinessDetails.Count == 0 ? 0 : m_CleanlinessDetails.Values.Average();
    void CalculateHappiness() => m_Happiness = m_Appetite;
}
