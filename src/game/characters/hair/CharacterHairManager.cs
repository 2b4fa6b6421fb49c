using System.Collections;
using Vorel.Json;

namespace Velmora;

/// <summary>Hair settings of all horses, read from one file.</summary>
public class CharacterHairManager : DataAsset
{
    public const string RESOURCES_FILE_PATH = "Gameplay/CharacterHair", FULL_FILE_PATH = "Assets/Resources/Gameplay/CharacterHair.json";

    static CharacterHairManager? m_Instance;
    readonly Dictionary<string, Hashtable> m_HairDatas = [];

    static CharacterHairManager() => Statics.OnReset(() => m_Instance = null);

    public static bool IsInstanceNull => m_Instance is not { Exists: true };
    public static CharacterHairManager Instance => m_Instance is { Exists: true } ? m_Instance : m_Instance = Make<CharacterHairManager>();

    public static void Kill()
    {
        if (m_Instance is { Exists: true }) Destroy(m_Instance);
        m_Instance = null;
    }

    public void Initialize()
    {
        m_HairDatas.Clear();
        foreach (var (horse, entry) in Load("")) m_HairDatas[horse] = entry;
    }

    public Hashtable GetCharacterHairData(string characterId) => m_HairDatas.GetValueOrDefault(characterId) ?? new JsonTable();

    /// <summary>Loads one horse, or all of them for an empty name.</summary>
    public static Dictionary<string, Hashtable> Load(string requestedCharacter)
    {
        var horses = new Dictionary<string, Hashtable>();
        foreach (DictionaryEntry entry in DecodeJsonFile(RESOURCES_FILE_PATH))
        {
            string horse = entry.Key.ToString()!;
            if (requestedCharacter == "" || requestedCharacter == horse) horses[horse] = GetHashtable(entry.Value);
        }
        return horses;
    }

    public static Hashtable LoadImmediate(string requestedCharacter) =>
        requestedCharacter != "" && Load(requestedCharacter).TryGetValue(requestedCharacter, out var entry) ? entry : new JsonTable();

    /// <summary>For authoring only.</summary>
    public static void Save(string characterId, Hashtable newData)
    {
        var all = new JsonTable();
        foreach (var (horse, entry) in Load("")) all[horse] = entry;
        all[characterId] = newData;
        Directory.CreateDirectory(Path.GetDirectoryName(FULL_FILE_PATH)!);
        File.WriteAllText(FULL_FILE_PATH, all.ToJson());
    }

    public static Hashtable DecodeJsonFile(string filePath) =>
        Resources.LoadRequired<TextAsset>(filePath) is { } file ? JsonUtility.ReadTable(filePath, file.Text) : new JsonTable();

    public static Hashtable GetHashtable(object? value) => value as Hashtable ?? new JsonTable();
}
