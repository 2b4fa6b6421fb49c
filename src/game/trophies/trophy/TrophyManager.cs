using System.Collections;
using Velmora;
using Vorel.Configurations;
using Vorel.Json;

namespace TrophySystem;

/// <summary>All trophies, in the order of their file.</summary>
public sealed class TrophyManager
{
    public const string TROPHY_FILE_NAME = "Trophies", JSON_MAIN_KEY = "ORDERED_LIST";

    static TrophyManager? m_Instance;
    static TrophyManager() => Statics.OnReset(Kill);

    List<Trophy> m_Trophies = [];

    public static TrophyManager Instance => m_Instance ??= new();
    public static bool IsInstanceNull => m_Instance is null;
    public static void PrewarmInstance() => m_Instance ??= new();
    public static void Kill() => m_Instance = null;

    TrophyManager() => Initialize();

    void Initialize()
    {
        List<Trophy> trophies = Load(RemoteFile.LoadLocal(TROPHY_FILE_NAME, DataServerCallback));
        m_Trophies = trophies.Count > 0 ? trophies : LoadImmediate();
    }

    /// <summary>Reloads the saved state of each trophy.</summary>
    public void LoadProgress()
    {
        foreach (Trophy trophy in m_Trophies) trophy.Initialize();
    }

    void DataServerCallback(DataServerRequest request)
    {
        if (RemoteFile.ReadResponse(request) is not { } file) return;
        List<Trophy> trophies = Load(file);
        if (trophies.Count > 0) m_Trophies = trophies;
        else RemoteFile.ReportUnusable(TROPHY_FILE_NAME);
    }

    public static List<Trophy> LoadImmediate() => Load(RemoteFile.LoadBuiltIn(TROPHY_FILE_NAME));

    internal static List<Trophy> Load(JsonFile jsonFile)
    {
        List<Trophy> trophies = [];
        foreach (object? entry in jsonFile.GetObjectValue(JSON_MAIN_KEY) as ArrayList ?? [])
        {
            if (entry is not Hashtable table) continue;
            try
            {
                trophies.Add(new(trophies.Count, table));
            }
            catch (InvalidCastException error)
            {
                Log.Error("Trophy " + DataParser.ToInvariantString(table[Trophy.SAVE_KEY_ID]) + " has an unknown requirement and is ignored: " + error.Message);
            }
        }
        EngineObject.Destroy(jsonFile);
        return trophies;
    }

    /// <summary>Appends to each list, and creates it if it is null.</summary>
    public void PopulateTrophyLists(ref List<Trophy>? unearned, ref List<Trophy>? toCollect, ref List<Trophy>? collected)
    {
        unearned ??= [];
        toCollect ??= [];
        collected ??= [];
        foreach (Trophy trophy in m_Trophies) (trophy.IsCollected ? collected : trophy.IsEarned ? toCollect : unearned).Add(trophy);
    }

    public List<Trophy> GetEarnedTrophies(bool isEarned) => m_Trophies.FindAll(t => t.IsEarned == isEarned);
    public List<Trophy> GetEarnedUncollectedTrophies() => m_Trophies.FindAll(t => t.IsEarned && !t.IsCollected);
    public List<Trophy> GetProgressedTrophies() => m_Trophies.FindAll(t => !t.IsEarned && t.CompletionRatio > 0);

    /// <summary>Called every other second of a ride, so it fills the given list instead of creating one.</summary>
    public void GetCompletedUnearnedTrophies(List<Trophy> into)
    {
        into.Clear();
        foreach (Trophy trophy in m_Trophies)
            if (!trophy.IsEarned && trophy.IsRequirementMet()) into.Add(trophy);
    }

    public List<Trophy> GetCollectedTrophies() => m_Trophies.FindAll(t => t.IsCollected);
    public int Count => m_Trophies.Count;
    public bool AreAllCollected => m_Trophies.Count > 0 && m_Trophies.TrueForAll(t => t.IsCollected);

    public void OnRunQuit() => GameStatistics.Instance.ResetRunValues();

    public void OnRunCompleted()
    {
        GameStatistics.Instance.Save();
        foreach (Trophy trophy in m_Trophies) trophy.UpdateCurrentTotal();
    }

    public void ResetAll()
    {
        foreach (Trophy trophy in m_Trophies) trophy.Reset();
        Initialize();
    }
}
