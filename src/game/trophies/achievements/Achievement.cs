using System.Xml.Linq;
using Vorel.Saving;

namespace Vorel.Achievements;

/// <summary>One goal, with the flags that are saved under its name.</summary>
public class Achievement
{
    public const string NameGenericAttribute = "name", TypeGenericAttribute = "type", ClassTypeGenericAttribute = "classType",
        UnlockedByAttribute = "unlockedBy", IsRepeatableAttribute = "isRepeatable",
        RequirementElement = "Requirement", RewardElement = "Reward", RewardIconPathAttribute = "iconPath", RewardNameAtttribute = "rewardName",
        SaveManagerIsCompletedKey = "ACHIEVEMENT_COMPLETED_{0}", SaveManagerIsLockedKey = "ACHIEVEMENT_LOCKED_{0}";

    public sealed class Reward(string rewardName, string iconPath)
    {
        public Reward() : this("", "") { }
        public string RewardName { get; set; } = rewardName;
        public string IconPath { get; set; } = iconPath;
    }

    bool _isLocked, _isCompleted;

    public Achievement(XElement achievementElement)
    {
        LoadAchievementAttributes(achievementElement);
        LoadAchievementComponents(achievementElement);
        if (AchievementManager.UseEncryptionSaving)
        {
            SaveManager.Instance.AddEncryptedKey(CompletedKey);
            SaveManager.Instance.AddEncryptedKey(LockedKey);
        }
        _isCompleted = IsSavedAsCompleted;
        _isLocked = SaveManager.Instance.Load(LockedKey, _isLocked);
    }

    internal bool IsSavedAsCompleted => SaveManager.Instance.Load(CompletedKey, false);

    public string Name { get; set; } = "";
    public string UnlockedBy { get; set; } = "";                   // the achievement whose completion unlocks this one
    public bool IsRepeatable { get; set; }
    public IReadOnlyList<AchievementRequirement> Requirements { get; set; } = [];
    public IReadOnlyList<Reward> Rewards { get; set; } = [];

    string CompletedKey => string.Format(SaveManagerIsCompletedKey, Name);
    string LockedKey => string.Format(SaveManagerIsLockedKey, Name);

    public bool IsCompleted
    {
        get => _isCompleted;
        set
        {
            if (_isCompleted == value) return;
            _isCompleted = value;
            SaveManager.Instance.Save(CompletedKey, value);
            AchievementManager.Instance.UnlockAchievement(Name, value);
        }
    }

    public bool IsLocked
    {
        get => _isLocked;
        set
        {
            if (_isLocked == value) return;
            _isLocked = value;
            SaveManager.Instance.Save(LockedKey, value);
        }
    }

    public bool AreAllRequirementsMet() => Requirements.All(r => r.IsCompleted);
    public bool ContainsRequirement(string id, string requirementType) => Requirements.Any(r => r.Value == id && r.Type == requirementType);

    public void SetRequirementCompleted(string id, string requirementType, bool completed)
    {
        foreach (AchievementRequirement requirement in Requirements)
            if (requirement.Value == id && requirement.Type == requirementType) requirement.IsCompleted = completed;
    }

    public void Reset()
    {
        IsCompleted = false;
        foreach (AchievementRequirement requirement in Requirements) requirement.IsCompleted = false;
    }

    protected virtual void LoadAchievementAttributes(XElement achievementElement)
    {
        Name = AchievementXml.GetAttribute(achievementElement, NameGenericAttribute);
        UnlockedBy = AchievementXml.GetAttribute(achievementElement, UnlockedByAttribute);
        string repeatable = AchievementXml.GetAttribute(achievementElement, IsRepeatableAttribute);
        IsRepeatable = bool.TryParse(repeatable, out bool isRepeatable) && isRepeatable;
        if (repeatable.Length > 0 && !bool.TryParse(repeatable, out _))
            Log.Error("Achievement " + Name + ": isRepeatable must be true or false, not " + repeatable);
        _isLocked = UnlockedBy.Length > 0;
    }

    protected virtual void LoadAchievementComponents(XElement achievementElement)
    {
        Requirements = [.. achievementElement.Elements(RequirementElement).Select(AchievementRequirement.Create).OfType<AchievementRequirement>()];
        Rewards = [.. achievementElement.Elements(RewardElement)
            .Select(r => new Reward(AchievementXml.GetAttribute(r, RewardNameAtttribute), AchievementXml.GetAttribute(r, RewardIconPathAttribute)))];
    }
}
