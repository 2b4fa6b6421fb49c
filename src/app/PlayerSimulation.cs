using System.Diagnostics;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Flow;
using static Velmora.ActivityScrollableObject;

namespace Velmora.App;

/// <summary>Simulates months of play without rendering, two rides a day: what a child meets, wins and buys, and when.
/// For anyone who changes a price or the road.</summary>
static partial class PlayerSimulation
{
    /// <summary>LookTime and AwayTime: average seconds spent looking at the road and away. SwipeChance: in each second of looking away. FeedChance:
    /// before each ride. Pays: watches ads and buys hearts.</summary>
    sealed record Child(string Name, float LookTime, float AwayTime, float SwipeChance, float FeedChance, bool Pays);

    static readonly Child[] children =
    [
        new("good", 12, 0.5f, 0, 1, true),
        new("middle", 2.2f, 1.3f, 0.15f, 0.6f, true),
        new("little", 0.8f, 3, 0.35f, 0.1f, false),
        new("wild", 0, 1, 1, 0.1f, false),                                // only swipes at random
    ];
    const float Timeout = 300;
    const int MaxParallel = 3;

    /// <summary>Runs each child in its own process, as each process holds one game. "only" names a child, or a horse that all of them ride.</summary>
    public static int Run(int rides, int seed, string? only)
    {
        if (children.FirstOrDefault(it => it.Name == only?.Split(':')[0]) is { } child)
        {
            new SimulatedPlayer(child, seed, only!.Split(':') is [_, var horse] ? (eCharacterId)horse : null).Run(rides);
            return 0;
        }
        string[] outputs = new string[children.Length];
        Parallel.For(0, children.Length, new() { MaxDegreeOfParallelism = MaxParallel }, i =>
        {
            using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!,
                ["--life", $"{rides}", "--seed", $"{seed}", "--only", children[i].Name + (only == null ? "" : ":" + only)]) { RedirectStandardOutput = true })!;
            outputs[i] = process.StandardOutput.ReadToEnd();
        });
        foreach (string output in outputs) Console.WriteLine(output);
        return outputs.All(it => it.Length > 0) ? 0 : 1;
    }

    sealed class SimulatedPlayer(Child child, int seed, eCharacterId? only)
    {
        readonly Random random = new(seed);
        readonly RideLog log = new();
        eCharacterId favorite = eCharacterId.LILY;

        static EmberManager Embers => EmberManager.Instance;
        static StableDataManager Stable => StableDataManager.Instance;
        static CustomAchievementManager Flowers => CustomAchievementManager.Instance;

        public void Run(int rides)
        {
            using var game = RideSimulation.StartGame(seed);
            GameStatistics.PrewarmInstance();
            if (only != null) StoreExtensions.PurchaseCharacterWithEmbers(only);
            StoreExtensions.UpdateLockedItemCache();
            Console.WriteLine(RideLog.Header);
            for (int rideNumber = 1; rideNumber <= rides; rideNumber++)
            {
                CustomSaveManager.Instance.HasCompletedNewFtux = rideNumber > 1;
                var record = Ride(game, ChooseHorse());
                Earn(rideNumber, record);
                Buy(record);
                log.Add(record);
                Console.WriteLine(record);
            }
            Console.WriteLine($"\n{child.Name}, {rides} rides{(only == null ? "" : " on " + only.Value)}, seed {seed}");
            Console.WriteLine(log);
        }

        // Usually the newest horse, as long as it has flowers left to win.
        eCharacterId ChooseHorse()
        {
            if (only != null) return only;
            var horses = StoreExtensions.GetUnlockedCharacters();
            if (horses.Where(it => Flowers.GetNbRewardsEarned(it) < Flowers.GetTotalNbRewards(it)).ToList() is { Count: > 0 } unfinished) horses = unfinished;
            if (!horses.Contains(favorite)) favorite = horses[^1];
            return random.NextSingle() < 0.65f ? favorite : horses[random.Next(horses.Count)];
        }

        RideRecord Ride(Headless game, eCharacterId horse)
        {
            if (random.NextSingle() < child.FeedChance) Stable.IncreaseAppetite(horse, 1);
            var definition = RideDefinition.CreateRide(horse, new(horse));
            var ride = RideSimulation.StartRide(game, definition);
            var state = ride.PlayerContext;
            var autoPlayer = AutoPlayer.AddTo(ride);
            RideRecord record = new(horse.Value, Flowers.GetNbRewardsEarned(horse), definition.PetalGoal);
            double start = Time.Now, nextLookChange = 0, nextSwipe = 0;
            while (!PayoffController.IsInPayoff && Time.Now - start is var t && t < Timeout)
            {
                if (FlowManager.Instance is { IsBusy: false, CurrentView: InsertCoinsPopupView offer })
                {
                    if (Time.Frame % 40 == 0) Answer(offer);
                }
                else if (FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView })
                {
                    if (t > nextLookChange)
                    {
                        autoPlayer.Enabled = !autoPlayer.Enabled && child.LookTime > 0;
                        nextLookChange = t - Math.Log(1 - random.NextDouble()) * (autoPlayer.Enabled ? child.LookTime : child.AwayTime);
                    }
                    if (!autoPlayer.Enabled && t > nextSwipe && !ride.Player.InputDisabled)
                    {
                        nextSwipe = t + 1;
                        if (random.NextSingle() < child.SwipeChance)
                            ride.Player.OnNotify(ride.Player.SwipeDetector, RideSimulation.Swipes[random.Next(RideSimulation.Swipes.Length)]);
                    }
                    record.Update(ride);
                }
                game.Frame();
            }
            if (!PayoffController.IsInPayoff) state.Saver.Abandon();          // gives up and goes home
            record.End(Time.Now - start, state.PetalsCollected, definition.IsEndless, state.EmbersCollected);
            return record;
        }

        void Answer(InsertCoinsPopupView offer)
        {
            if (child.Pays && Embers.CurrentEmbers > 20 && offer.m_EmberButton.Node.ActiveInTree) offer.m_EmberButton.OnButtonFire();
            else FlowManager.Instance.OnBackButtonReleased();
        }

        // An ad doubles the embers of every third ride, if it was won. Each day brings a present and an ember game.
        void Earn(int rideNumber, RideRecord record)
        {
            if (child.Pays && record.IsWon && rideNumber % 3 == 0) Embers.GiveEmbers("ad", record.Embers);
            if (rideNumber % 2 == 1 && rideNumber > 2) Embers.GiveEmbers("present", child.Pays ? 150 : 100);
            if (rideNumber % 2 == 0) Embers.GiveEmbers("game", 7);
            foreach (var trophy in TrophyManager.Instance.GetEarnedUncollectedTrophies().ToArray())
            {
                trophy.IsCollected = trophy.IsRevealed = true;
                Embers.GiveEmbers("trophy", trophy.GetEmberValue());
                record.AddEvent("trophy", trophy.Id);
            }
            if (record.IsWon && record.Flowers + 1 == Flowers.GetTotalNbRewards(record.Horse)) record.AddEvent("branch", record.Horse);
            if (record.IsWon && Flowers.ProgressionThresholds.Contains(Flowers.GetNbRewardsEarned())) record.AddEvent("tree", $"{Flowers.GetProgressionState()}");
            record.Balance = Embers.CurrentEmbers;
        }

        // Buys the next horse as soon as the embers suffice, and something small now and then until then.
        void Buy(RideRecord record)
        {
            var next = eCharacterId.ALL.Where(StoreExtensions.IsItemLocked).MinBy(StoreExtensions.GetEmberCost);
            if (next != null && Embers.CurrentEmbers >= StoreExtensions.GetEmberCost(next))
            {
                Embers.SpendEmbers(next, StoreExtensions.GetEmberCost(next), 1);
                StoreExtensions.PurchaseCharacterWithEmbers(next);
                StoreExtensions.UpdateLockedItemCache();
                record.AddEvent("horse", favorite = next);
            }
            for (int wishes = next == null ? 6 : random.Next(2); wishes > 0; wishes--)
            {
                var items = GetAffordableItems(record.Horse);
                if (items.Count == 0 && next == null) items = [.. eCharacterId.ALL.SelectMany(GetAffordableItems)];
                if (items.Count == 0) break;
                var (item, kind, price) = items.OrderBy(it => it.Price).ElementAt(random.Next(Math.Min(4, items.Count)));
                Embers.SpendEmbers(item, price, 1);
                Stable.BuyItem(item, kind, 1);
                if (kind == eActivity.ARMOR) Stable.SelectItem(item, eActivity.ARMOR, eCharacterId.ALL.First(it => item.StartsWith(it.Value + "_")));
                record.AddEvent(kind.ToString().ToLowerInvariant(), item);
            }
        }

        static List<(string Id, eActivity Kind, int Price)> GetAffordableItems(eCharacterId horse) =>
        [
            .. eDecorationId.GetCharacterDecorations(horse).Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.DECOR, Stable.GetPrice(it)))
                .Concat(eArmourId.GetCharacterArmours(horse).Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.ARMOR, Stable.GetPrice(it))))
                .Concat(eBrushId.ALL.Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.BRUSH, Stable.GetPrice(it))))
                .Where(it => it.Item3 <= Embers.CurrentEmbers),
        ];
    }
}
