using System.Text.RegularExpressions;
using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Gameplay.Stickers;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Earned;

/// What a child has earned so far. Embers that were spent still count.
sealed record Earned(int Worth, int Flowers, HashSet<string> Trophies, int Petals, int Best, HashSet<string> Things)
{
    /// Leaves out the current ride if that cannot have been saved yet.
    public static Earned Now(bool withRide)
    {
        var stable = StableDataManager.Instance;
        HashSet<string> things = [];
        int worth = EmberManager.Instance.CurrentEmbers;
        foreach (var (activity, ids) in Priced)
            foreach (string id in ids)
                if (stable.GetPrice(id) > 0 && stable.IsPurchased(id, activity)) (worth, _) = (worth + stable.GetPrice(id), things.Add(id));
        foreach (var horse in eCharacterId.ALL)
            if (StoreExtensions.IsCharacterEmberPackUnlocked(horse)) (worth, _) = (worth + StoreExtensions.GetEmberCost(horse), things.Add(horse));
        foreach (var piece in stable.GetEquippedArmours(eCharacterId.LILY)) things.Add("worn " + piece);
        string room = Node.FindEverywhere<StickerOnStageManager>().FirstOrDefault()?.CreationToXML()
            ?? SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, eCharacterId.LILY), "");
        foreach (Match it in Regex.Matches(room, " id=\"([^\"]+)")) things.Add("placed " + it.Groups[1].Value);
        int petals = PetalsIn(GameStatistics.Instance.Collectibles_Total), best = CustomAchievementManager.Instance.GetHighScore(eCharacterId.LILY);
        if (withRide && Node.FindEverywhere<PlayerContext>().FirstOrDefault() is { RideDefinition: not null } ride)
            (petals, best) = (petals + PetalsIn(GameStatistics.Instance.Collectibles_Run), Math.Max(best, ride.PetalsCollected));
        return new(worth, CustomAchievementManager.Instance.GetNbRewardsEarned(),
            [.. TrophyManager.Instance.GetEarnedTrophies(true).Select(it => it.Id)], petals, best, things);
    }

    static readonly (eActivity, IEnumerable<string>)[] Priced =
    [
        (eActivity.BRUSH, eBrushId.ALL.Select(it => it.Value)),
        (eActivity.ARMOR, eArmourId.GetCharacterArmours(eCharacterId.LILY).Select(it => it.Value)),
        (eActivity.DECOR, eDecorationId.GetCharacterDecorations(eCharacterId.LILY).Select(it => it.Value)),
    ];

    static int PetalsIn(Dictionary<eCollectibleId, Dictionary<eCharacterId, SimpleCounter>> counts) =>
        counts.GetValueOrDefault(eCollectibleId.PETALS_TOTAL)?.Values.Sum(it => it.Counter) ?? 0;

    /// Reports what is missing afterwards, and what was paid twice.
    public IEnumerable<string> Compare(Earned later, int owed, int hoped)
    {
        if (later.Worth < Worth + owed) yield return $"embers lost: {Worth} + {owed} owed, now {later.Worth}";
        if (later.Worth > Worth + owed + hoped) yield return $"embers paid twice: {Worth} + {owed} owed + {hoped} hoped for, now {later.Worth}";
        if (later.Flowers < Flowers) yield return $"flowers lost: {Flowers}, now {later.Flowers}";
        if (later.Petals < Petals) yield return $"petals lost: {Petals}, now {later.Petals}";
        if (later.Best < Best) yield return $"the best ride lost: {Best}, now {later.Best}";
        foreach (string it in Trophies.Except(later.Trophies).Concat(Things.Except(later.Things))) yield return it + " lost";
    }
}
