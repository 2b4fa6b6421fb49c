using System.Globalization;
using Vorel.Achievements;
using Vorel.Saving;

namespace Velmora;

/// <summary>Moments that are shown only once, or once for each horse. The names are saved.</summary>
public enum eMoment
{
    Feast,                                                                 // at the great tree: a first flower, a branch in bloom, the tree grows
    Finale,                                                                // the last flower of all, with the horse that won it
    Growth,                                                                // the great tree grows, from the stage last seen
    Flower,                                                                // a horse's flower opens on its stable
    Record,                                                                // its scoreboard counts up, from the number last seen
    Medal,                                                                 // its medal turns to gold
    Door,                                                                  // a bought horse comes out
    Cup,                                                                   // the prize for all trophies
}

/// <summary>Great moments that are earned but not yet seen. Add a moment where it is earned, so that both are saved together;
/// ask Contains or First where it can be shown, and Remove it at its end. A player who leaves earlier sees it at the next chance.</summary>
public static class PendingMoments
{
    /// <summary>Moments shown in front of a horse's stable, in this order.</summary>
    public static readonly eMoment[] StableMoments = [eMoment.Flower, eMoment.Record, eMoment.Medal];

    // "Feast:LILY=0 Record:LILY=45", oldest first
    static OrderedDictionary<string, int> Entries
    {
        get
        {
            OrderedDictionary<string, int> list = [];
            foreach (string it in CustomSaveManager.Instance.PendingMoments.Split(' '))
                if (it.Split('=') is [var name, var from] && int.TryParse(from, CultureInfo.InvariantCulture, out int number)) list[name] = number;
            return list;
        }
        set
        {
            CustomSaveManager.Instance.PendingMoments = string.Join(' ', value.Select(it => string.Create(CultureInfo.InvariantCulture, $"{it.Key}={it.Value}")));
            SaveManager.Instance.RequestSave();
        }
    }

    static string Name(eMoment moment, eCharacterId? horse) => horse is null ? moment.ToString() : $"{moment}:{horse.Value}";

    /// <summary>A moment that is already pending keeps its start value, which is what was last seen.</summary>
    public static void Add(eMoment moment, eCharacterId? horse = null, int from = 0)
    {
        var list = Entries;
        if (list.TryAdd(Name(moment, horse), from)) Entries = list;
    }

    public static bool Contains(eMoment moment, eCharacterId? horse = null) => Entries.ContainsKey(Name(moment, horse));
    public static int GetStartValue(eMoment moment, eCharacterId? horse, int defaultValue) => Entries.GetValueOrDefault(Name(moment, horse), defaultValue);

    /// <summary>Returns the horse that has waited longest for one of these moments.</summary>
    public static eCharacterId? First(params eMoment[] moments) =>
        Entries.Keys.Select(it => eCharacterId.ALL.Find(horse => moments.Any(moment => Name(moment, horse) == it))).FirstOrDefault(it => it is not null);

    public static void Remove(eMoment moment, eCharacterId? horse = null)
    {
        var list = Entries;
        if (list.Remove(Name(moment, horse))) Entries = list;
    }

    /// <summary>Adds all moments that come with a won flower.</summary>
    public static void AddFlower(eCharacterId horse)
    {
        var achievements = CustomAchievementManager.Instance;
        bool isTreeGrowing = achievements.ProgressionThresholds.Contains(achievements.GetNbRewardsEarned()), isLast = achievements.AreAllAchievementsEarned(horse);
        if (isTreeGrowing || isLast || achievements.GetNbRewardsEarned(horse) == 1) Add(eMoment.Feast, horse);
        if (achievements.AreAllAchievementsEarned()) Add(eMoment.Finale, horse);
        if (isTreeGrowing) Add(eMoment.Growth, from: achievements.GetProgressionState() - 1);
        Add(eMoment.Flower, horse);
        if (isLast) Add(eMoment.Medal, horse);
    }
}
