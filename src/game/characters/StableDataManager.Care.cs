using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>How hungry and how clean each horse is, from 0 to 1.</summary>
public partial class StableDataManager
{
    const string AppetiteKey = "{0}_Appetite", CleanlinessKey = "{0}_Cleanliness_{1}";
    const float Unsaved = -1, CleanEnough = 0.9f, MeterEmpty = 0.1f, MeterFull = 0.98f;

    /// <summary>Until the first game loop is complete every horse has the configured appetite.</summary>
    public float GetAppetite(eCharacterId characterId)
    {
        float saved = Store.Load(string.Format(AppetiteKey, characterId), Unsaved);
        return saved == Unsaved || !CustomSaveManager.Instance.HasCompletedNewFtux ? Setting("AppetiteDefaultvalue") : Clamped(saved);
    }

    public void IncreaseAppetite(eCharacterId characterId, float amount)
    {
        Store.Save(string.Format(AppetiteKey, characterId), Clamped(GetAppetite(characterId) + amount), true);
        OnDataUpdated?.Invoke(eActivity.FOOD, characterId);
    }

    public void DecreaseAppetite(eCharacterId characterId, float amount)
    {
        float appetite = Math.Max(Clamped(GetAppetite(characterId) - amount), Setting("MinimumAppetiteValue"));
        Store.Save(string.Format(AppetiteKey, characterId), appetite, true);
        OnDataUpdated?.Invoke(eActivity.BRUSH, characterId);
    }

    public float GetHappinessPoints(eCharacterId characterId) => Clamped(GetAppetite(characterId));
    public bool RatioLessThanMinShowingMeterValue(eCharacterId characterId) => GetHappinessPoints(characterId) < MeterEmpty;
    public bool RatioMoreThanMaxShowingMeterValue(eCharacterId characterId) => GetHappinessPoints(characterId) > MeterFull;

    public float GetCleanliness(eCharacterId characterId, eBodyPartId bodyPart)
    {
        float saved = Store.Load(string.Format(CleanlinessKey, characterId, bodyPart), Unsaved);
        return saved == Unsaved ? Setting("CleaninessDefaultvalue") : Clamped(saved);
    }

    public float GetCleanliness(eCharacterId characterId) =>
        Clamped(eBodyPartId.DIRT_PARTS.Sum(part => GetCleanliness(characterId, part)) / eBodyPartId.DIRT_PARTS.Count);

    public Dictionary<eBodyPartId, float> GetDetailedCleanliness(eCharacterId characterId) =>
        eBodyPartId.DIRT_PARTS.ToDictionary(part => part, part => GetCleanliness(characterId, part));

    public void IncreaseCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float amount)
    {
        float value = Clamped(GetCleanliness(characterId, bodyPart) + amount);
        SaveCleanliness(characterId, bodyPart, value > CleanEnough ? 1 : value);
    }

    public void DecreaseCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float amount) =>
        SaveCleanliness(characterId, bodyPart, Clamped(GetCleanliness(characterId, bodyPart) - amount));

    void SaveCleanliness(eCharacterId characterId, eBodyPartId bodyPart, float value)
    {
        Store.Save(string.Format(CleanlinessKey, characterId, bodyPart), value, true);
        OnDataUpdated?.Invoke(eActivity.BRUSH, characterId);
    }

    static void ForgetCare(eCharacterId characterId)
    {
        Store.Remove(string.Format(AppetiteKey, characterId));
        foreach (var part in eBodyPartId.DIRT_PARTS) Store.Remove(string.Format(CleanlinessKey, characterId, part));
    }

    static float Clamped(float value) => Math.Clamp(value, 0, 1);
}
