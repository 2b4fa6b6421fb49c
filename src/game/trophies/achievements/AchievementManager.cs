using System.Xml;
using System.Xml.Linq;

namespace Vorel.Achievements;

/// <summary>The table of achievements, in categories, read once from a built-in file.</summary>
public class AchievementManager
{
    public const string XmlPath = "XML/Achievements", AchievementCategoriesElement = "AchievementCategory", AchievementElement = "Achievement",
        NameGenericAttribute = "name", ClassTypeGenericAttribute = "classType";

    /// <summary>Types that a file may use.</summary>
    public static readonly Dictionary<string, Func<XElement, Achievement>> Factories = new()
    {
        ["Vorel.Achievements.Achievement"] = element => new(element),
    };

    static AchievementManager? s_instance;
    static AchievementManager() => Statics.OnReset(() => (s_instance, UseEncryptionSaving) = (null, true));

    // Categories in file order; achievements sorted by name, which is the order of play.
    readonly OrderedDictionary<string, SortedList<string, Achievement>> _achievements = [];

    public static bool UseEncryptionSaving { get; set; } = true;
    public static AchievementManager Instance => s_instance ??= new();
    public static bool IsInstanceNull => s_instance is null;

    public AchievementManager()
    {
        LoadAchievements();
        LoadProgress();
    }

    public IReadOnlyDictionary<string, SortedList<string, Achievement>> Achievements => _achievements;

    public virtual SortedList<string, Achievement>? GetAchievements(string achievementCategory) => _achievements.GetValueOrDefault(achievementCategory);

    public Achievement? FindNextIncompleteAchievement(string category) => InCategory(category).FirstOrDefault(a => !a.IsLocked && !a.IsCompleted);
    public Achievement? FindNextRepeatableAchievement(string category) => InCategory(category).FirstOrDefault(a => a.IsRepeatable);

    public Achievement.Reward? FindNextIncompleteAchievementReward(string rewardName) =>
        FindRewards(rewardName).FirstOrDefault(r => !r.achievement.IsLocked && !r.achievement.IsCompleted).reward;

    public Achievement.Reward? GetReward(string rewardId) => FindRewards(rewardId).FirstOrDefault().reward;
    public bool IsReward(string objectName) => FindRewards(objectName).Any();
    public bool IsRewardEarned(string rewardName) => FindRewards(rewardName).FirstOrDefault().achievement?.IsCompleted ?? false;
    public bool IsRewardOfAchievement(string rewardName, string achievementName) => FindRewards(rewardName).Any(r => r.achievement.Name == achievementName);

    public bool IsAchievementCompleted(string achievementName) => All.FirstOrDefault(a => a.Name == achievementName)?.IsCompleted ?? false;
    public bool IsAchievementLocked(string achievementName) => All.FirstOrDefault(a => a.Name == achievementName)?.IsLocked ?? false;

    public void UnlockAchievement(string unlockedBy, bool isCompleted)
    {
        foreach (Achievement achievement in All)
            if (achievement.UnlockedBy == unlockedBy) achievement.IsLocked = !isCompleted;
    }

    /// <summary>Achievements completed on another machine unlock those that follow.</summary>
    public void LoadProgress()
    {
        foreach (Achievement achievement in All.Where(it => it.IsSavedAsCompleted))
        {
            achievement.IsCompleted = true;
            UnlockAchievement(achievement.Name, true);
        }
    }

    public void ResetAchievements()
    {
        foreach (Achievement achievement in All) achievement.Reset();
    }

    public void ResetAchievements(string category)
    {
        foreach (Achievement achievement in InCategory(category)) achievement.Reset();
    }

    IEnumerable<Achievement> All => _achievements.Values.SelectMany(c => c.Values);
    IEnumerable<Achievement> InCategory(string category) => GetAchievements(category)?.Values ?? [];

    IEnumerable<(Achievement achievement, Achievement.Reward reward)> FindRewards(string name) =>
        from achievement in All from reward in achievement.Rewards where reward.RewardName == name select (achievement, reward);

    void LoadAchievements()
    {
        if (Resources.Load<TextAsset>(XmlPath) is not { } asset)
        {
            Log.Error("**** AchievementManager, LoadAchievements : The path of the achievement XML doesn't exist.");
            return;
        }
        try
        {
            LoadCategories(XElement.Parse(asset.Text));
        }
        catch (XmlException error)
        {
            Log.Error($"Cannot read {XmlPath}.xml: {error.Message}");
        }
    }

    void LoadCategories(XElement root)
    {
        foreach (XElement element in root.Elements(AchievementCategoriesElement))
        {
            if (element.Attribute(NameGenericAttribute)?.Value is not { } name)
            {
                Log.Error("**** AchievementManager, LoadAchievements : Each achievement category needs a name");
                return;
            }
            SortedList<string, Achievement> category = new(StringComparer.Ordinal);
            if (_achievements.TryAdd(name, category)) LoadAchievementElements(element, category);
            else Log.Error("**** AchievementManager, LoadAchievements : Two categories have the same name : " + name);
        }
    }

    static void LoadAchievementElements(XElement category, SortedList<string, Achievement> achievements)
    {
        foreach (XElement element in category.Elements(AchievementElement))
        {
            if (AchievementXml.FindFactory(element, Factories, "Vorel.Achievements.Achievement", out string typeName) is not { } factory)
            {
                Log.Error("Achievement of type : " + typeName + " could not be instantiated");
                continue;
            }
            Achievement achievement = factory(element);
            if (!achievements.TryAdd(achievement.Name, achievement))
                Log.Error("**** AchievementManager, LoadAchievementElements: Two achievements have the same name : " + achievement.Name);
        }
    }
}
