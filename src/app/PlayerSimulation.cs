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
    sealed record Child(string Name, float On, float Off, float Swipes, float Feeds, bool Pays);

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
        string[] lives = new string[children.Length];
        Parallel.For(0, children.Length, new() { MaxDegreeOfParallelism = MaxParallel }, i =>
        {
            using var life = Process.Start(new ProcessStartInfo(Environment.ProcessPath!,
                ["--life", $"{rides}", "--seed", $"{seed}", "--only", children[i].Name + (only == null ? "" : ":" + only)]) { RedirectStandardOutput = true })!;
            lives[i] = life.StandardOutput.ReadToEnd();
        });
        foreach (string life in lives) Console.WriteLine(life);
        return lives.All(it => it.Length > 0) ? 0 : 1;
    }

    sealed class SimulatedPlayer(Child child, int seed, eCharacterId? only)
    {
        readonly Random random = new(seed);
        readonly RideLog diary = new();
        eCharacterId favourite = eCharacterId.LILY;

        static EmberManager Embers => EmberManager.Instance;
        static StableDataManager Stable => StableDataManager.Instance;
        static CustomAchievementManager Flowers => CustomAchievementManager.Instance;

        public void Run(int rides)
        {
            using var game = RideSimulation.Start(seed);
            GameStatistics.PrewarmInstance();
            if (only != null) StoreExtensions.PurchaseCharacterWithEmbers(only);
            StoreExtensions.UpdateLockedItemCache();
            Console.WriteLine(RideLog.Header);
            for (int n = 1; n <= rides; n++)
            {
                CustomSaveManager.Instance.HasCompletedNewFtux = n > 1;
                var page = Ride(game, Horse());
                Earn(n, page);
                Buy(page);
                diary.Add(page);
                Console.WriteLine(page);
            }
            Console.WriteLine($"\n{child.Name}, {rides} rides{(only == null ? "" : " on " + only.Value)}, seed {seed}");
            Console.WriteLine(diary);
        }

        // Usually the newest horse, as long as it has flowers left to win.
        eCharacterId Horse()
        {
            if (only != null) return only;
            var horses = StoreExtensions.GetUnlockedCharacters();
            if (horses.Where(it => Flowers.GetNbRewardsEarned(it) < Flowers.GetTotalNbRewards(it)).ToList() is { Count: > 0 } open) horses = open;
            if (!horses.Contains(favourite)) favourite = horses[^1];
            return random.NextSingle() < 0.65f ? favourite : horses[random.Next(horses.Count)];
        }

        RideRecord Ride(Headless game, eCharacterId horse)
        {
            if (random.NextSingle() < child.Feeds) Stable.IncreaseAppetite(horse, 1);
            var definition = RideDefinition.CreateRide(horse, new(horse));
            var ride = RideSimulation.Begin(game, definition);
            var state = ride.PlayerContext;
            var autoPlayer = AutoPlayer.AddTo(ride);
            RideRecord page = new(horse.Value, Flowers.GetNbRewardsEarned(horse), definition.PetalGoal);
            double start = Time.Now, turn = 0, swipe = 0;
            while (!PayoffController.IsInPayoff && Time.Now - start is var t && t < Timeout)
            {
                if (FlowManager.Instance is { IsBusy: false, CurrentView: InsertCoinsPopupView offer })
                {
                    if (Time.Frame % 40 == 0) Answer(offer);
                }
                else if (FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView })
                {
                    if (t > turn)
                    {
                        autoPlayer.Enabled = !autoPlayer.Enabled && child.On > 0;
                        turn = t - Math.Log(1 - random.NextDouble()) * (autoPlayer.Enabled ? child.On : child.Off);
                    }
                    if (!autoPlayer.Enabled && t > swipe && !ride.Player.InputDisabled)
                    {
                        swipe = t + 1;
                        if (random.NextSingle() < child.Swipes) ride.Player.OnNotify(ride.Player.SwipeDetector, RideSimulation.Swipes[random.Next(RideSimulation.Swipes.Length)]);
                    }
                    page.Update(ride);
                }
                game.Frame();
            }
            if (!PayoffController.IsInPayoff) state.Saver.Abandon();          // gives up and goes home
            page.End(Time.Now - start, state.PetalsCollected, definition.IsEndless, state.EmbersCollected);
            return page;
        }

        void Answer(InsertCoinsPopupView offer)
        {
            if (child.Pays && Embers.CurrentEmbers > 20 && offer.m_EmberButton.Node.ActiveInTree) offer.m_EmberButton.OnButtonFire();
            else FlowManager.Instance.OnBackButtonReleased();
        }

        // An ad doubles the embers of every third ride, if it was won. Each day brings a present and an ember game.
        void Earn(int n, RideRecord page)
        {
            if (child.Pays && page.IsWon && n % 3 == 0) Embers.GiveEmbers("ad", page.Embers);
            if (n % 2 == 1 && n > 2) Embers.GiveEmbers("present", child.Pays ? 150 : 100);
            if (n % 2 == 0) Embers.GiveEmbers("game", 7);
            foreach (var trophy in TrophyManager.Instance.GetEarnedUncollectedTrophies().ToArray())
            {
                trophy.IsCollected = trophy.IsRevealed = true;
                Embers.GiveEmbers("trophy", trophy.GetEmberValue());
                page.AddEvent("trophy", trophy.Id);
            }
            if (page.IsWon && page.Flowers + 1 == Flowers.GetTotalNbRewards(page.Horse)) page.AddEvent("branch", page.Horse);
            if (page.IsWon && Flowers.ProgressionThresholds.Contains(Flowers.GetNbRewardsEarned())) page.AddEvent("tree", $"{Flowers.GetProgressionState()}");
            page.Balance = Embers.CurrentEmbers;
        }

        // Buys the next horse as soon as the embers suffice, and something small now and then until then.
        void Buy(RideRecord page)
        {
            var next = eCharacterId.ALL.Where(StoreExtensions.IsItemLocked).MinBy(StoreExtensions.GetEmberCost);
            if (next != null && Embers.CurrentEmbers >= StoreExtensions.GetEmberCost(next))
            {
                Embers.SpendEmbers(next, StoreExtensions.GetEmberCost(next), 1);
                StoreExtensions.PurchaseCharacterWithEmbers(next);
                StoreExtensions.UpdateLockedItemCache();
                page.AddEvent("horse", favourite = next);
            }
            for (int wishes = next == null ? 6 : random.Next(2); wishes > 0; wishes--)
            {
                var things = Things(page.Horse);
                if (things.Count == 0 && next == null) things = [.. eCharacterId.ALL.SelectMany(Things)];
                if (things.Count == 0) break;
                var (thing, kind, price) = things.OrderBy(it => it.Price).ElementAt(random.Next(Math.Min(4, things.Count)));
                Embers.SpendEmbers(thing, price, 1);
                Stable.BuyItem(thing, kind, 1);
                if (kind == eActivity.ARMOR) Stable.SelectItem(thing, eActivity.ARMOR, eCharacterId.ALL.First(it => thing.StartsWith(it.Value + "_")));
                page.AddEvent(kind.ToString().ToLowerInvariant(), thing);
            }
        }

        static List<(string Id, eActivity Kind, int Price)> Things(eCharacterId horse) =>
        [
            .. eDecorationId.GetCharacterDecorations(horse).Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.DECOR, Stable.GetPrice(it)))
                .Concat(eArmourId.GetCharacterArmours(horse).Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.ARMOR, Stable.GetPrice(it))))
                .Concat(eBrushId.ALL.Where(it => !Stable.IsPurchased(it)).Select(it => (it.Value, eActivity.BRUSH, Stable.GetPrice(it))))
                .Where(it => it.Item3 <= Embers.CurrentEmbers),
        ];
    }
}
