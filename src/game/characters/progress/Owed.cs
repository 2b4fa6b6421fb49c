using System.Globalization;
using Vorel.Achievements;
using Vorel.Saving;

namespace Velmora;

/// <summary>What comes but once, or once for each horse. These names are saved.</summary>
public enum eMoment
{
    Feast,                                                                 // at the great tree: a horse's first flower, its branch in bloom, a flower that makes the tree grow
    Finale,                                                                // the last flower of all, with the horse that has won it
    Growth,                                                                // the great tree grows, from the stage that was seen last
    Flower,                                                                // a horse's flower opens on its stable
    Record,                                                                // its board counts up, from the number that was seen last
    Medal,                                                                 // turns to gold
    Door,                                                                  // a bought horse comes out
    Cup,                                                                   // for all trophies
}

/// <summary>The one list of great moments that are earned and not yet seen. Note a moment where it is earned, so that both are saved together; ask Is or First
/// where it can be shown; Seen crosses it out at its end. Whoever leaves earlier, whichever way, meets it at the next chance.</summary>
public static class Owed
{
    /// <summary>What a horse shows before its stable, in this order.</summary>
    public static readonly eMoment[] AtStable = [eMoment.Flower, eMoment.Record, eMoment.Medal];

    // "Feast:LILY=0 Record:LILY=45", the oldest first
    static OrderedDictionary<string, int> List
    {
        get
        {
            OrderedDictionary<string, int> list = [];
            foreach (string it in CustomSaveManager.Instance.Owed.Split(' '))
                if (it.Split('=') is [var name, var from] && int.TryParse(from, CultureInfo.InvariantCulture, out int number)) list[name] = number;
            return list;
        }
        set
        {
            CustomSaveManager.Instance.Owed = string.Join(' ', value.Select(it => string.Create(CultureInfo.InvariantCulture, $"{it.Key}={it.Value}")));
            SaveManager.Instance.SaveSoon();
        }
    }

    static string Name(eMoment moment, eCharacterId? horse) => horse is null ? moment.ToString() : $"{moment}:{horse.Value}";

    /// <summary>What is owed already grows from where it was seen last.</summary>
    public static void Note(eMoment moment, eCharacterId? horse = null, int from = 0)
    {
        var list = List;
        if (list.TryAdd(Name(moment, horse), from)) List = list;
    }

    public static bool Is(eMoment moment, eCharacterId? horse = null) => List.ContainsKey(Name(moment, horse));
    public static int From(eMoment moment, eCharacterId? horse, int otherwise) => List.GetValueOrDefault(Name(moment, horse), otherwise);

    /// <summary>The horse that has waited longest for one of these.</summary>
    public static eCharacterId? First(params eMoment[] moments) =>
        List.Keys.Select(it => eCharacterId.ALL.Find(horse => moments.Any(moment => Name(moment, horse) == it))).FirstOrDefault(it => it is not null);

    public static void Seen(eMoment moment, eCharacterId? horse = null)
    {
        var list = List;
        if (list.Remove(Name(moment, horse))) List = list;
    }

    /// <summary>All that a won flower brings with it.</summary>
    public static void NoteFlower(eCharacterId horse)
    {
        var flowers = CustomAchievementManager.Instance;
        bool grows = flowers.ProgressionThresholds.Contains(flowers.GetNbRewardsEarned()), isLast = flowers.AreAllAchievementsEarned(horse);
        if (grows || isLast || flowers.GetNbRewardsEarned(horse) == 1) Note(eMoment.Feast, horse);
        if (flowers.AreAllAchievementsEarned()) Note(eMoment.Finale, horse);
        if (grows) Note(eMoment.Growth, from: flowers.GetProgressionState() - 1);
        Note(eMoment.Flower, horse);
        if (isLast) Note(eMoment.Medal, horse);
    }
}
