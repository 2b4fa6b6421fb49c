using System.Diagnostics;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.Settings.Configurations;

namespace Velmora.App;

/// <summary>Plays whole rides without rendering and prints how long they take and who wins them. For tuning the numbers in content/Configs.</summary>
static class RideSimulation
{
    const float Timeout = 240;
    const string Guide = "guide", Idle = "idle", Chance = "chance";
    static readonly int[] stages = [-1, 0, 4, 8, 11];                    // flowers won so far; -1 is the very first ride, with its tutorial

    record struct Ride(int Flowers, string Rider, string Horse, string Biome, float Seconds, bool IsWon, int HeartsLost, int PortalsPassed);

    /// <summary>Plays "count" rides for each rider and stage, each round on the next horse.</summary>
    public static int Run(int count, int seed)
    {
        using var game = StartGame(seed);
        var clock = Stopwatch.StartNew();
        List<Ride> rides = [];
        for (int i = 0; i < count; i++)
            foreach (int flowers in stages)
            {
                var horse = flowers < 0 ? eCharacterId.LILY : eCharacterId.ALL[(int)((uint)(seed + i) % eCharacterId.ALL.Count)];
                foreach (string rider in (string[])[Guide, Idle, Chance]) rides.Add(Play(game, flowers, horse, rider, seed + i));
            }

        Print("flowers  rider ", rides, ride => $"{(ride.Flowers < 0 ? "first" : ride.Flowers),7}  {ride.Rider,-6}");
        Print("horse        biome            rider ", rides.Where(ride => ride.Flowers >= 0).OrderBy(ride => ride.Biome + ride.Horse),
            ride => $"{ride.Horse,-11}  {ride.Biome,-15}  {ride.Rider,-6}");
        Console.WriteLine($"{rides.Count} rides in {clock.Elapsed.TotalSeconds:0} s");
        return 0;
    }

    /// <summary>Starts the game without rendering, on the road.</summary>
    public static Headless StartGame(int seed)
    {
        var game = Headless.Start(options =>
        {
            options.Stage = StageModule.Of(System.Reflection.Assembly.Load("Velmora.Stage"), includeFirst: true);
            options.Seed = seed;
            options.FixedStep = 1 / 30.0;
        });
        UserPreferences.AdvertisementsEnabled = false;                   // offers would wait for an answer
        game.Until(() => FlowManager.Current is { } flow
            && (flow.CurrentView is GameSceneView || flow.TriggerAction("GO_TO_GAME_SCENE")), 60);
        return game;
    }

    /// <summary>Starts a ride and leaves whatever is open, even the end of another ride.</summary>
    public static GameSceneView StartRide(Headless game, RideDefinition definition)
    {
        var before = FlowManager.Instance.CurrentView;
        if (PayoffController.IsInPayoff) PayoffController.DestroyPayoff();
        if (before is GameSceneView) PauseManager.Instance.Pause();      // as on any exit; otherwise a horse that is slowing down would still end its ride
        FlowParameters parameters = new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = definition };
        game.Until(() => !FlowManager.Instance.IsBusy && FlowManager.Instance.TriggerAction("RESET_GAME_SCENE", parameters), 60);
        game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: GameSceneView view } && view != before, 60);
        return (GameSceneView)FlowManager.Instance.CurrentView!;
    }

    static Ride Play(Headless game, int flowers, eCharacterId horse, string rider, int seed)
    {
        CustomSaveManager.Instance.HasCompletedNewFtux = flowers >= 0;
        Cheats.SetFlowers(horse.Value, Math.Max(0, flowers));
        Rng.Seed(seed);
        var definition = RideDefinition.CreateRide(horse, new(horse));
        var ride = StartRide(game, definition);
        var state = ride.PlayerContext;
        if (rider == Guide) AutoPlayer.AddTo(ride);
        int heartsLost = 0, heartsBefore = Hearts();
        double start = Time.Now, nextSwipe = start;
        while (!state.IsEndOfRunState && Time.Now < start + Timeout)
        {
            if (rider == Chance && Time.Now > nextSwipe && !ride.Player.InputDisabled)
            {
                nextSwipe = Time.Now + Rng.Range(0.5f, 1.5f);
                ride.Player.OnNotify(ride.Player.SwipeDetector, Swipes[Rng.Range(0, Swipes.Length)]);
            }
            game.Frame();
            heartsLost += Math.Max(0, heartsBefore - Hearts());
            heartsBefore = Hearts();
        }
        bool isWon = state.PetalsCollected >= definition.PetalGoal;
        string biome = definition.BiomeEncounterOrder[0].Value;              // the first biome after the woods, where every ride starts
        return new(flowers, rider, horse.Value, biome, (float)(Time.Now - start), isWon, heartsLost, ride.ZeroIndexedNbBiomesEncountered + 1);

        int Hearts() => state.PlayerHealth + state.ExtraHealth;
    }

    public static readonly object[] Swipes = [SwipeDetector.eSwipeDirection.LEFT, SwipeDetector.eSwipeDirection.RIGHT, SwipeDetector.eSwipeDirection.UP];

    static void Print(string title, IEnumerable<Ride> rides, Func<Ride, string> group)
    {
        Console.WriteLine($"{title}  rides  won %  seconds  if lost  hearts lost  portals");
        foreach (var rows in rides.GroupBy(group))
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"{rows.Key}  {rows.Count(),5}  {rows.Average(it => it.IsWon ? 100 : 0),5:0}  {Seconds(rows, true),7}  {Seconds(rows, false),7}  "
                + $"{rows.Average(it => it.HeartsLost),11:0.0}  {rows.Average(it => it.PortalsPassed),7:0.0}"));
        Console.WriteLine();
    }

    static string Seconds(IEnumerable<Ride> rides, bool isWon)
    {
        float[] times = [.. rides.Where(it => it.IsWon == isWon).Select(it => it.Seconds)];
        return times.Length == 0 ? "-" : times.Average().ToString("0", CultureInfo.InvariantCulture);
    }
}
