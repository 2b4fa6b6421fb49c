using Engine;
using TrophySystem;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Pausing;
using Vorel.TouchInput;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Earned;

/// Something that happens only once, or once per horse: how to reach it, its lines and sights, and how a child would get there again.
sealed record OneTimeMoment(Action<PlaySession> Reach, string[] Expected, Action<PlaySession>? ReachAgain = null);

/// Records what a child sees and hears: lines spoken almost to their end, and sights on the open screen.
/// Also checks that whatever is marked as seen has really been seen.
sealed class SeenRecorder : Component
{
    public static readonly HashSet<string> Seen = [];
    public static readonly List<string> Errors = [];
    static string lastPending = "";
    static string[] pendingNames = [];
    static readonly HashSet<string> completed = [], disappeared = [];
    static readonly List<string> said = [];
    readonly Dictionary<string, float> visibleTimes = [];
    string lastLine = "";

    public static void Reset()
    {
        Seen.Clear();
        Errors.Clear();
        completed.Clear();
        disappeared.Clear();
        said.Clear();
        (lastPending, pendingNames) = ("", []);
    }

    /// Everything that the child has yet to see, except the cup, which waits for a visit to the trophies.
    public static string StillPending => string.Join(' ', CustomSaveManager.Instance.PendingMoments.Split(' ').Where(it => !it.StartsWith("Cup", StringComparison.Ordinal)));

    protected override void OnFrame()
    {
        if (CustomSaveManager.Current?.PendingMoments is { } pending && pending != lastPending)
        {
            string[] remaining = [.. pending.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(it => it.Split('=')[0])];
            Errors.AddRange(pendingNames.Except(remaining).Where(it => !Seen.Contains(it)).Select(it => "no longer pending, but never seen: " + it));
            completed.UnionWith(pendingNames.Except(remaining));
            completed.ExceptWith(remaining);
            disappeared.ExceptWith(remaining);
            (lastPending, pendingNames) = (pending, remaining);
        }
        if (AudioManager.Current?.NarratorAudioSource is { IsPlaying: true, Sound: { } line } voice && voice.Position > 0.75f * line.Length)
        {
            Seen.Add(line.Name);
            if (line.Name != lastLine) said.Add(lastLine = line.Name);
        }
        else if (AudioManager.Current is { NarratorAudioSource: not { Position: > 0 } }) lastLine = "";          // the cross-promotion shelf only pauses the line
        if (FlowManager.Current?.CurrentView is not { } view || TouchManager.Instance.IsFullyBlocked) return;          // covered by the cross-promotion shelf
        foreach (string name in completed.Where(it => it[0] is 'M' or 'G'))                 // medals and the tree's growth
        {
            if (!Moments.IsVisible(name, view)) disappeared.Add(name);
            else if (disappeared.Contains(name)) Errors.Add("came again: " + name);
        }
        foreach (string name in pendingNames.Concat(Moments.AlwaysWatched))
        {
            if (!Moments.IsVisible(name, view)) continue;
            if ((visibleTimes[name] = visibleTimes.GetValueOrDefault(name) + Time.RealDelta) > 0.4f) Seen.Add(name);
            if (view is MainMenuView && Node.FindByName("CarouselHint")?.Find<SinglePathHint>() is { IsPlaying: true }) Errors.Add("a hand waves over " + name);
        }
    }

    /// Returns what never appeared, neither by itself nor on the next visit. Null if the action is not possible.
    public static List<string>? FindMissing(string name, string action)
    {
        var moment = Moments.OneTime[name];
        try
        {
            using var session = new PlaySession();
            moment.Reach(session);
            bool isLesson = moment.Expected[0] == Moments.Hint;
            if (!session.Do(action)) return null;
            if (isLesson) Seen.Remove(Moments.Hint);
            Wait(action == "home" ? 0 : name.EndsWith("lesson") ? 100 : 35);
            List<string> faults = [];
            if (isLesson && PlaySession.Top is not StableView) said.Clear();                 // each visit to the stable may say it once
            if (isLesson && Moments.FollowLesson(session, name) is { } lessonProblem) faults.Add(lessonProblem);
            if (Missing().Any() && PlaySession.Top?.Key == "LANDING_PAGE") moment.ReachAgain?.Invoke(session);
            if (Missing().Any())
            {
                if (session.GoHome() is { } problem) faults.Add(problem);
                Wait(20);
                if (Missing().Any()) moment.ReachAgain?.Invoke(session);
            }
            if (faults.Count == 0 && !isLesson && session.GoHome() is { } lastProblem) faults.Add(lastProblem);
            bool isRepeated = name.StartsWith("first") || action.Contains("close") || action.Contains("kill");             // interrupted lines are repeated
            var twice = moment.Expected.Where(expected => !isRepeated && said.Count(it => it.StartsWith(expected, StringComparison.Ordinal)) > 1);
            return [.. faults, .. Missing().Select(it => "never seen: " + it), .. twice.Select(it => "said twice: " + it), .. Errors.Distinct(), .. session.Errors.Distinct()];

            IEnumerable<string> Missing() => moment.Expected.Where(expected => !Seen.Any(it => it.StartsWith(expected, StringComparison.Ordinal)));
            void Wait(int seconds)
            {
                for (int i = 0; i < seconds && Missing().Any(); i++) session.Wait(1);
            }
        }
        catch (Exception error) when (error is TimeoutException or InvalidOperationException or NullReferenceException or InvalidCastException)
        {
            return [error.GetType().Name + error.StackTrace?.Split('\n').FirstOrDefault(it => it.Contains("Earned."))];
        }
    }
}

static partial class Moments
{
    public const string Hint = "help";
    const string Medal = "Medal:LILY", Cup = "Cup", TreeGrows = "Growth", FlowerOpens = "Flower:LILY", RecordCounts = "Record:LILY", DoorOpens = "Door:MINT", DailyPresent = "present", EnhancementIntro = "gift";
    public static readonly string[] AlwaysWatched = [Hint, DailyPresent, EnhancementIntro];

    /// True while the moment of this name is visible, at the horse in the middle.
    public static bool IsVisible(string name, View view)
    {
        if (name == Hint) return IsHintVisible(view);
        if (view is MainMenuView menu)
        {
            if (name.Split(':') is not [var what, var horse] || menu.m_ScrollItemController.GetSelectedComponent() is not CarouselScrollDataItem { m_AssetController: { } stable } it
                || it.CharacterId.Value != horse) return false;
            return what switch
            {
                "Medal" => stable.m_Medal!.Node.LocalAngles.Y is > 10 and < 1450,
                "Flower" => stable.m_Vine!.m_FlowerParticles!.IsPlaying,
                "Record" => PendingMoments.GetStartValue(eMoment.Record, horse, 0) is var from && CustomAchievementManager.Instance.GetHighScore(horse) is var best
                    && int.TryParse(stable.m_Scoreboard!.m_ScoreText.CurrentText, out int now) && (now > from && now < best || best - from < 5),
                "Door" => Node.FindEverywhere<UnlockSequence>().Any(it => it.m_Door.LocalAngles.Y != 0),
                _ => false,
            };
        }
        return name switch
        {
            Cup => view is TrophyMenuView && Node.FindEverywhere<FinalVorelTrophy>().Any(it => it.m_Fireworks.Exists(one => one.IsPlaying)),
            TreeGrows => view is TreetopView { TreetopEvolution.m_TransitionFlare.Node: var flare } && flare.Get<Flare>() is { Brightness: > 1 },
            DailyPresent => view is DailyBonusPopupView,
            EnhancementIntro => IsEnhancementIntroVisible,
            _ when name.StartsWith("Finale:", StringComparison.Ordinal) => view is TreetopView tree && tree.m_FinalPayoffParticles.Exists(it => it.IsPlaying)
                && name.EndsWith(PayoffController.PayoffCharacter!, StringComparison.Ordinal),
            _ => name.StartsWith("Feast", StringComparison.Ordinal) && view is BudBloomView { Branch.HasBloomed: true },
        };
    }

    public static readonly OrderedDictionary<string, OneTimeMoment> OneTime = new()
    {
        ["first lesson"] = new(p => { StartFirstRide(p); p.Game.Until(() => PauseManager.Instance.IsPaused, 30); p.Wait(0.5f); },
            ["FTUX_SWIPE_RIGHT", "FTUX_SWIPE_LEFT", "FTUX_SWIPE_UP", "FTUX_PETAL_METER", "FTUX_01_EMBERS"], p => { if (PlaySession.Top?.Key == "LANDING_PAGE") StartFirstRide(p); p.Wait(100); }),
        ["first flower of a horse"] = new(p => { StartFirstRide(p); p.Wait(6); Win(); p.Until<RideEndView>(3); }, ["FIRST_FLOWER_AWARDED_LILY"]),
        ["first way home"] = new(p => { StartFirstRide(p); p.Wait(6); Win(); p.Until<MainMenuView>(2.5f); }, ["FTUX_17_ACHIEVEMENTS"], p => { OpenMenu(p); p.Wait(20); }),
        ["first trophy"] = new(p => OpenEarnedTrophies(p), ["FTUX_18_COLLECT"], p => { OpenMenu(p); p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU"); p.Wait(12); }),
        ["first present"] = new(p => OpenDailyBonus(p), ["DAILY_BONUS_1"]),
        ["story"] = new(p => { StartRide(p, flowers: 2); p.Game.Until(() => AudioManager.Instance.NarratorAudioSource!.IsPlaying, 20); p.Wait(1); }, ["LILY_LEVEL2"], p => { GoToRide(p); p.Wait(15); }),

        ["tree will grow"] = new(p => WinTreeGrowth(p, 1, 2), [TreeGrows, "EVOLUTION_1"]),
        ["tree will grow again"] = new(p => WinTreeGrowth(p, 2, 5), [TreeGrows, "EVOLUTION_2"]),
        ["tree will grow a third time"] = new(p => WinTreeGrowth(p, 3, 5), [TreeGrows, "EVOLUTION_3"]),
        ["tree will grow a last time"] = new(p => WinTreeGrowth(p, 4, 5), [TreeGrows, "EVOLUTION_4"]),
        ["tree grows"] = new(p => { WinTreeGrowth(p, 1, 2); p.Game.Until(() => IsVisible(TreeGrows, PlaySession.Top!), 60); p.Wait(0.3f); }, [TreeGrows, "EVOLUTION_1"]),
        ["last flower of a horse"] = new(p => { WinLastFlower(p); p.Until<BudBloomView>(1.5f); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["branch in bloom"] = new(p => { WinLastFlower(p); p.Until<BudBloomView>(); p.Until<TreetopView>(4); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["gold medal"] = new(p => { WinLastFlower(p); p.Until<MainMenuView>(3); }, [Medal, "ENDLESS_MODE_F"]),
        ["last feast"] = new(p => { WinLastFlower(p, 12); p.Until<BudBloomView>(); p.Until<TreetopView>(5); }, ["OUTRO_1", Medal]),

        ["full branch and growing tree"] = new(p => WinTreeGrowth(p, 2, 11), ["COMPLETED_BRANCH", TreeGrows, "EVOLUTION_2", Medal, "ENDLESS_MODE_F"]),
        ["two full branches"] = new(p =>
        {
            SetUpPlayer(p);
            foreach (var horse in (eCharacterId[])[eCharacterId.LILY, eCharacterId.MINT])
            {
                GiveFlowers(horse, 12);
                PendingMoments.AddFlower(horse);
            }
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }, ["Feast:LILY", Medal, "Feast:MINT", "Medal:MINT", "ENDLESS_MODE_M"]),
        ["last flower of all after another one"] = new(p =>
        {
            SetUpPlayer(p);
            foreach (var horse in eCharacterId.ALL) GiveFlowers(horse, horse == eCharacterId.LILY ? 11 : 12);
            PendingMoments.AddFlower(eCharacterId.MINT);
            GiveFlowers(eCharacterId.LILY, 12);
            PendingMoments.AddFlower(eCharacterId.LILY);
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }, ["Feast:MINT", "Finale:LILY", "OUTRO_1", Medal]),
        ["full branch and new horse"] = new(p =>
        {
            WinLastFlower(p);
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            PendingMoments.Add(eMoment.Door, eCharacterId.MINT);
            p.Until<BudBloomView>(1.5f);
        }, ["COMPLETED_BRANCH", Medal, DoorOpens, "CHARACTER_NAME_MINT"]),
        ["full branch and present"] = new(p =>
        {
            WinLastFlower(p);
            CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddHours(-1);
            p.Until<BudBloomView>(1.5f);
        }, ["COMPLETED_BRANCH", Medal, DailyPresent], p => { p.GoHome(); p.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30); p.Wait(12); }),

        ["last trophy"] = new(p =>
        {
            SetUpPlayer(p);
            List<Trophy> all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
            foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
            all[^1].IsCollected = false;
            OpenMenu(p);
            p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
            p.Game.Seconds(3);
            Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.OnButtonFire();
            p.Wait(0.5f);
        }, [Cup], p => { OpenMenu(p); p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU"); p.Wait(5); }),

        ["flower at home"] = new(p => { Gallop(p); Win(); p.Until<MainMenuView>(0.5f); }, [FlowerOpens]),
        ["record at home"] = new(p =>
        {
            Gallop(p, flowers: 12); PlayerContext.PetalsCollected = 77; Lose(p); p.Until<FailedRunPopupView>(5);
            p.Game.Press(Keys.Escape);
            p.Until<MainMenuView>();
        }, [RecordCounts]),
        ["horse comes home"] = new(p => { OpenStore(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Until<MainMenuView>(0.3f); }, [DoorOpens, "CHARACTER_NAME_MINT"]),

        ["second new horse"] = new(p =>
        {
            SetUpPlayer(p);
            foreach (var horse in (eCharacterId[])[eCharacterId.ROSE, eCharacterId.MINT])
            {
                StoreExtensions.PurchaseCharacterWithEmbers(horse);
                PendingMoments.Add(eMoment.Door, horse);
            }
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            p.Game.Until(() => !PendingMoments.Contains(eMoment.Door, eCharacterId.ROSE) && ((MainMenuView)PlaySession.Top!).m_ScrollItemController.IsScrolling, 60);
        }, [DoorOpens, "CHARACTER_NAME_MINT"]),

        ["great ride"] = new(p => { WinEverything(p); p.Wait(0.7f); }, ["COMPLETED_BRANCH", TreeGrows, "EVOLUTION_2", FlowerOpens, RecordCounts, Medal, "ENDLESS_MODE_F", DoorOpens, "CHARACTER_NAME_MINT"]),
        ["first burst of speed"] = new(p => { RideWithFullEnergy(p); p.Game.Until(() => IsSaying("STARTOFRUN_SPEEDBURST"), 30); p.Wait(0.3f); }, ["STARTOFRUN_SPEEDBURST"], p => { RideWithFullEnergy(p); p.Wait(12); }),
        ["first full of energy"] = new(p => { FillEnergy(p); p.Game.Until(() => IsSaying("FTUX_10_FULL_ENERGY"), 20); }, ["FTUX_10_FULL_ENERGY"], p => { FillEnergy(p); p.Wait(12); }),
        ["first armour"] = new(p =>
        {
            Buy(p, eActivity.ARMOR);
            p.Until<StableView>(3).PlayGame();
            p.Game.Until(() => IsEnhancementIntroVisible, 40);
        }, [EnhancementIntro], p => { GoToRide(p); p.Wait(12); }),

        ["first visit"] = new(p => { SetUpNewPlayer(p); EnterStable(p); }, [Hint, "FTUX_03_WHEEL"], p => { EnterStable(p); p.Wait(10); }),
        ["brush: take"] = Lesson(eActivity.BRUSH, false),
        ["brush: rub"] = Lesson(eActivity.BRUSH, true),
        ["feed: take"] = Lesson(eActivity.FOOD, false),
        ["feed: pull"] = Lesson(eActivity.FOOD, true),
        ["decorate"] = Lesson(eActivity.DECOR, false, "FTUX_11_ROOM_DECOR"),
        ["armour"] = Lesson(eActivity.ARMOR, false, "FTUX_13_ARMOR"),
    };

    static bool IsSaying(string line) => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound: { } it } && it.Name.StartsWith(line, StringComparison.Ordinal);

    /// True while the ride's intro shows what a piece of armor does.
    static bool IsEnhancementIntroVisible => PlaySession.Top is GameSceneView { m_RideIntro.CurrentState: RideIntroEnhancementState };

    static void FillEnergy(PlaySession p)
    {
        SetUpPlayer(p);
        StableDataManager.Instance.DecreaseAppetite(eCharacterId.LILY, 0.6f);
        StartInStable(p);
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 1);
        Node.FindEverywhere<StableHappinessMeterController>().First().SetMeter(true);
    }

    static void RideWithFullEnergy(PlaySession p)
    {
        SetUpPlayer(p);
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 1);
        GoToRide(p);
    }

    static void GoToRide(PlaySession p) =>
        p.Go("GO_TO_GAME_SCENE", "GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) });

    /// A ride that brings everything at once: the last flower, a full branch, a growing tree, a record, a medal, the first trophy and a bought horse.
    static void WinEverything(PlaySession p)
    {
        Gallop(p, flowers: 11);
        var achievements = CustomAchievementManager.Instance;
        foreach (var horse in eCharacterId.ALL)
            while (horse != eCharacterId.LILY && achievements.GetNbRewardsEarned() < achievements.ProgressionThresholds[1] - 1 && achievements.FindNextIncompleteAchievement(horse) is { } next) next.IsCompleted = true;
        StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
        PendingMoments.Add(eMoment.Door, eCharacterId.MINT);
        PlayerContext.PetalsCollected = 277;
        Win();
    }

    static void StartFirstRide(PlaySession p)
    {
        WaitForLandingPage(p);
        PlaySession.Flow.TriggerAction("NEXT_ACTION");
        p.Until<GameSceneView>();
    }

    /// Wins the flower that makes the great tree grow.
    static void WinTreeGrowth(PlaySession p, int stage, int flowers)
    {
        Gallop(p, flowers: flowers);
        var achievements = CustomAchievementManager.Instance;
        foreach (var horse in eCharacterId.ALL)
            while (horse != eCharacterId.LILY && achievements.GetNbRewardsEarned() < achievements.ProgressionThresholds[stage - 1] - 1 && achievements.FindNextIncompleteAchievement(horse) is { } next) next.IsCompleted = true;
        Win();
        p.Until<BudBloomView>(1.5f);
    }

    /// Wins a horse's last flower. A player who has come this far has collected trophies before.
    static void WinLastFlower(PlaySession p, int otherFlowers = 0)
    {
        var first = TrophyManager.Instance.GetEarnedTrophies(false)[0];
        first.IsEarned = first.IsRevealed = first.IsCollected = true;
        Gallop(p, flowers: 11, otherFlowers: otherFlowers);
        Win();
    }
}
