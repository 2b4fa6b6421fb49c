using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>How well fed and how clean each horse is, from 0 to 1. Despite its name, the appetite grows with feeding.</summary>
public partial class StableDataManager
{
    const string AppetiteKey = "{0}_Appetite", CleanlinessKey = "{0}_Cleanliness_{1}";
    const float Unsaved = -1, CleanThreshold = 0.9f, MeterEmpty = 0.1f, MeterFull = 0.98f;

    /// <summary>Returns the configured default until the first game loop is complete.</summary>
    public float GetAppetite(eCharacterId characterId)
    {
        float saved = Saves.Load(string.Format(AppetiteKey, characterId), Unsaved);
        return saved == Unsaved || !CustomSaveManager.Instance.HasCompletedNewFtux ? GetSetting("AppetiteDefaultvalue") : Clamp01(saved);
    }

    public void IncreaseAppetite(eCharacterId characterId, float amount)
    {
        Saves.Save(string.Format(AppetiteKey, characterId), Clamp01(GetAppetite(characterId) + amount), true);
        OnDataUpdated?.Invoke(eActivity.FOOD, characterId);
    }

    public void DecreaseAppetite(eCharacterId characterId, float amount)
    {
        float appetite = Math.Max(Clamp01(GetAppetite(characterId) - amount), GetSetting("MinimumAppetiteValue"));
        Saves.Save(string.Format(AppetiteKey, characterId), appetite, true);
        OnDataUpdated?.Invoke(eActivity.BRUSH, characterId);
    }

    public float GetHappinessPoints(eCharacterId characterId) => Clamp01(GetAppetite(characterId));
    public bool RatioLessThanMinShowingMeterValue(eCharacterId characterId) => GetHappinessPoints(characterId) < MeterEmpty;
    public bool RatioMoreThanMaxShowingMeterValue(eCharacterId characterId) => GetHappinessPoints(characterId) > MeterFull;

    public float GetCleanliness(eCharacterId characterId, eBodyPartId bodyPart)
    {
        float saved = Saves.Load(string.Format(CleanlinessKey, characterId, bodyPart), Unsaved);
        return saved == Unsaved ? GetSetting("CleaninessDefaultvalue") : Clamp01(saved);
    }

    public float GetCleanliness(eCharacterId characterId) =>
        Clamp01(eBodyPartId.DIRT_PARTS.Sum(part => GetCleanliness(characterId, part)) / eBodyPartId.DIRT_PARTS.Count);

    public Dictionary<eBodyPartId, float> GetDetailedCleanliness(eCharacterId characterId) =>
        eBodyPartId.DIRT_PARTS.ToDictionary(part => part, part => GetCleanliness(characterId, part));

    public void IncreaseCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float amount)
    {
        float value = Clamp01(GetCleanliness(characterId, bodyPart) + amount);
        SaveCleanliness(characterId, bodyPart, value > CleanThreshold ? 1 : value);
    }

    public void DecreaseCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float amount) =>
        SaveCleanliness(characterId, bodyPart, Clamp01(GetCleanliness(characterId, bodyPart) - amount));

    void SaveCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float value)
    {
        Saves.Save(string.Format(CleanlinessKey, characterId, bodyPart), value, true);
        OnDataUpdated?.Invoke(eActivity.BRUSH, characterId);
    }

    static void ResetCare(eCharacterId characterId)
    {
        Saves.Remove(string.Format(AppetiteKey, characterId));
        foreach (var part in eBodyPartId.DIRT_PARTS) Saves.Remove(string.Format(CleanlinessKey, characterId, part));
    }

    static float Clamp01(float value) => Math.Clamp(value, 0, 1);
}
