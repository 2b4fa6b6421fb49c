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
sealed record ProgressSnapshot(int TotalEmbers, int Flowers, HashSet<string> Trophies, int Petals, int HighScore, HashSet<string> Items)
{
    /// Leaves out the current ride if that cannot have been saved yet.
    public static ProgressSnapshot Take(bool withRide)
    {
        var stable = StableDataManager.Instance;
        HashSet<string> items = [];
        int totalEmbers = EmberManager.Instance.CurrentEmbers;
        foreach (var (activity, ids) in PurchasableItems)
            foreach (string id in ids)
                if (stable.GetPrice(id) > 0 && stable.IsPurchased(id, activity)) (totalEmbers, _) = (totalEmbers + stable.GetPrice(id), items.Add(id));
        foreach (var horse in eCharacterId.ALL)
            if (StoreExtensions.IsCharacterEmberPackUnlocked(horse)) (totalEmbers, _) = (totalEmbers + StoreExtensions.GetEmberCost(horse), items.Add(horse));
        foreach (var piece in stable.GetEquippedArmours(eCharacterId.LILY)) items.Add("worn " + piece);
        string roomXml = Node.FindEverywhere<StickerOnStageManager>().FirstOrDefault()?.CreationToXML()
            ?? SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, eCharacterId.LILY), "");
        foreach (Match it in Regex.Matches(roomXml, " id=\"([^\"]+)")) items.Add("placed " + it.Groups[1].Value);
        int petals = CountPetals(GameStatistics.Instance.Collectibles_Total), highScore = CustomAchievementManager.Instance.GetHighScore(eCharacterId.LILY);
        if (withRide && Node.FindEverywhere<PlayerContext>().FirstOrDefault() is { RideDefinition: not null } player)
            (petals, highScore) = (petals + CountPetals(GameStatistics.Instance.Collectibles_Run), Math.Max(highScore, player.PetalsCollected));
        return new(totalEmbers, CustomAchievementManager.Instance.GetNbRewardsEarned(),
            [.. TrophyManager.Instance.GetEarnedTrophies(true).Select(it => it.Id)], petals, highScore, items);
    }

    static readonly (eActivity, IEnumerable<string>)[] PurchasableItems =
    [
        (eActivity.BRUSH, eBrushId.ALL.Select(it => it.Value)),
        (eActivity.ARMOR, eArmourId.GetCharacterArmours(eCharacterId.LILY).Select(it => it.Value)),
        (eActivity.DECOR, eDecorationId.GetCharacterDecorations(eCharacterId.LILY).Select(it => it.Value)),
    ];

    static int CountPetals(Dictionary<eCollectibleId, Dictionary<eCharacterId, SimpleCounter>> counts) =>
        counts.GetValueOrDefault(eCollectibleId.PETALS_TOTAL)?.Values.Sum(it => it.Counter) ?? 0;

    /// Reports what is missing afterwards, and what was paid twice.
    public IEnumerable<string> Compare(ProgressSnapshot later, int owed, int maxExtra)
    {
        if (later.TotalEmbers < TotalEmbers + owed) yield return $"embers lost: {TotalEmbers} + {owed} owed, now {later.TotalEmbers}";
        if (later.TotalEmbers > TotalEmbers + owed + maxExtra) yield return $"embers paid twice: {TotalEmbers} + {owed} owed + {maxExtra} hoped for, now {later.TotalEmbers}";
        if (later.Flowers < Flowers) yield return $"flowers lost: {Flowers}, now {later.Flowers}";
        if (later.Petals < Petals) yield return $"petals lost: {Petals}, now {later.Petals}";
        if (later.HighScore < HighScore) yield return $"the best ride lost: {HighScore}, now {later.HighScore}";
        foreach (string it in Trophies.Except(later.Trophies).Concat(Items.Except(later.Items))) yield return it + " lost";
    }
}
