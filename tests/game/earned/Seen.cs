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
sealed record Once(Action<PlaySession> Reach, string[] Signs, Action<PlaySession>? Again = null);

/// Records what a child sees and hears: lines spoken almost to their end, and sights on the open screen.
/// Also checks that whatever is marked as seen has really been seen.
sealed class SeenRecorder : Component
{
    public static readonly HashSet<string> Seen = [];
    public static readonly List<string> Errors = [];
    static string owed = "";
    static string[] notes = [];
    static readonly HashSet<string> past = [], over = [];
    static readonly List<string> said = [];
    readonly Dictionary<string, float> shown = [];
    string lastLine = "";

    public static void Reset()
    {
        Seen.Clear();
        Errors.Clear();
        past.Clear();
        over.Clear();
        said.Clear();
        (owed, notes) = ("", []);
    }

    /// Everything that the child has yet to see, except the cup, which waits for a visit to the trophies.
    public static string StillOwed => string.Join(' ', CustomSaveManager.Instance.PendingMoments.Split(' ').Where(it => !it.StartsWith("Cup", StringComparison.Ordinal)));

    protected override void OnFrame()
    {
        if (CustomSaveManager.Current?.PendingMoments is { } now && now != owed)
        {
            string[] left = [.. now.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(it => it.Split('=')[0])];
            Errors.AddRange(notes.Except(left).Where(it => !Seen.Contains(it)).Select(it => "crossed out, but not seen: " + it));
            past.UnionWith(notes.Except(left));
            past.ExceptWith(left);
            over.ExceptWith(left);
            (owed, notes) = (now, left);
        }
        if (AudioManager.Current?.NarratorAudioSource is { IsPlaying: true, Sound: { } line } voice && voice.Position > 0.75f * line.Length)
        {
            Seen.Add(line.Name);
            if (line.Name != lastLine) said.Add(lastLine = line.Name);
        }
        else if (AudioManager.Current is { NarratorAudioSource: not { Position: > 0 } }) lastLine = "";          // the cross-promotion shelf only pauses the line
        if (FlowManager.Current?.CurrentView is not { } view || TouchManager.Instance.IsFullyBlocked) return;          // covered by the cross-promotion shelf
        foreach (string name in past.Where(it => it[0] is 'M' or 'G'))                      // medals and the tree's growth
        {
            if (!Moments.IsThere(name, view)) over.Add(name);
            else if (over.Contains(name)) Errors.Add("came again: " + name);
        }
        foreach (string name in notes.Concat(Moments.Always))
        {
            if (!Moments.IsThere(name, view)) continue;
            if ((shown[name] = shown.GetValueOrDefault(name) + Time.RealDelta) > 0.4f) Seen.Add(name);
            if (view is MainMenuView && Node.FindByName("CarouselHint")?.Find<SinglePathHint>() is { IsPlaying: true }) Errors.Add("a hand waves over " + name);
        }
    }

    /// Returns what never appeared, neither by itself nor on the next visit. Null if the action is not possible.
    public static List<string>? Missed(string name, string deed)
    {
        var once = Moments.Onces[name];
        try
        {
            using var session = new PlaySession();
            once.Reach(session);
            bool isLesson = once.Signs[0] == Moments.Help;
            if (!session.Do(deed)) return null;
            if (isLesson) Seen.Remove(Moments.Help);
            Wait(deed == "home" ? 0 : name.EndsWith("lesson") ? 100 : 35);
            List<string> faults = [];
            if (isLesson && PlaySession.Top is not StableView) said.Clear();                 // each visit to the stable may say it once
            if (isLesson && Moments.FollowLesson(session, name) is { } wrong) faults.Add(wrong);
            if (Left().Any() && PlaySession.Top?.Key == "LANDING_PAGE") once.Again?.Invoke(session);
            if (Left().Any())
            {
                if (session.FindWayHome() is { } trouble) faults.Add(trouble);
                Wait(20);
                if (Left().Any()) once.Again?.Invoke(session);
            }
            if (faults.Count == 0 && !isLesson && session.FindWayHome() is { } lost) faults.Add(lost);
            bool isRepeated = name.StartsWith("first") || deed.Contains("close") || deed.Contains("kill");                 // interrupted lines are repeated
            var twice = once.Signs.Where(sign => !isRepeated && said.Count(it => it.StartsWith(sign, StringComparison.Ordinal)) > 1);
            return [.. faults, .. Left().Select(it => "never seen: " + it), .. twice.Select(it => "said twice: " + it), .. Errors.Distinct(), .. session.Errors.Distinct()];

            IEnumerable<string> Left() => once.Signs.Where(sign => !Seen.Any(it => it.StartsWith(sign, StringComparison.Ordinal)));
            void Wait(int seconds)
            {
                for (int i = 0; i < seconds && Left().Any(); i++) session.Wait(1);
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
    public const string Help = "help";
    const string Medal = "Medal:LILY", Cup = "Cup", Grows = "Growth", Opens = "Flower:LILY", Counts = "Record:LILY", DoorOpens = "Door:MINT", DailyPresent = "present", Gift = "gift";
    public static readonly string[] Always = [Help, DailyPresent, Gift];

    /// True while the moment of this name is visible, at the horse in the middle.
    public static bool IsThere(string name, View view)
    {
        if (name == Help) return IsHelped(view);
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
            Grows => view is TreetopView { TreetopEvolution.m_TransitionFlare.Node: var flare } && flare.Get<Flare>() is { Brightness: > 1 },
            DailyPresent => view is DailyBonusPopupView,
            Gift => IsPresented,
            _ when name.StartsWith("Finale:", StringComparison.Ordinal) => view is TreetopView tree && tree.m_FinalPayoffParticles.Exists(it => it.IsPlaying)
                && name.EndsWith(PayoffController.PayoffCharacter!, StringComparison.Ordinal),
            _ => name.StartsWith("Feast", StringComparison.Ordinal) && view is BudBloomView { Branch.HasBloomed: true },
        };
    }

    public static readonly OrderedDictionary<string, Once> Onces = new()
    {
        ["first lesson"] = new(p => { First(p); p.Game.Until(() => PauseManager.Instance.IsPaused, 30); p.Wait(0.5f); },
            ["FTUX_SWIPE_RIGHT", "FTUX_SWIPE_LEFT", "FTUX_SWIPE_UP", "FTUX_PETAL_METER", "FTUX_01_EMBERS"], p => { if (PlaySession.Top?.Key == "LANDING_PAGE") First(p); p.Wait(100); }),
        ["first flower of a horse"] = new(p => { First(p); p.Wait(6); Win(); p.Until<RideEndView>(3); }, ["FIRST_FLOWER_AWARDED_LILY"]),
        ["first way home"] = new(p => { First(p); p.Wait(6); Win(); p.Until<MainMenuView>(2.5f); }, ["FTUX_17_ACHIEVEMENTS"], p => { Menu(p); p.Wait(20); }),
        ["first trophy"] = new(p => Trophies(p), ["FTUX_18_COLLECT"], p => { Menu(p); p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU"); p.Wait(12); }),
        ["first present"] = new(p => Present(p), ["DAILY_BONUS_1"]),
        ["story"] = new(p => { Mount(p, flowers: 2); p.Game.Until(() => AudioManager.Instance.NarratorAudioSource!.IsPlaying, 20); p.Wait(1); }, ["LILY_LEVEL2"], p => { SetOut(p); p.Wait(15); }),

        ["tree will grow"] = new(p => Sprout(p, 1, 2), [Grows, "EVOLUTION_1"]),
        ["tree will grow again"] = new(p => Sprout(p, 2, 5), [Grows, "EVOLUTION_2"]),
        ["tree will grow a third time"] = new(p => Sprout(p, 3, 5), [Grows, "EVOLUTION_3"]),
        ["tree will grow a last time"] = new(p => Sprout(p, 4, 5), [Grows, "EVOLUTION_4"]),
        ["tree grows"] = new(p => { Sprout(p, 1, 2); p.Game.Until(() => IsThere(Grows, PlaySession.Top!), 60); p.Wait(0.3f); }, [Grows, "EVOLUTION_1"]),
        ["last flower of a horse"] = new(p => { Late(p); p.Until<BudBloomView>(1.5f); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["branch in bloom"] = new(p => { Late(p); p.Until<BudBloomView>(); p.Until<TreetopView>(4); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["gold medal"] = new(p => { Late(p); p.Until<MainMenuView>(3); }, [Medal, "ENDLESS_MODE_F"]),
        ["last feast"] = new(p => { Late(p, 12); p.Until<BudBloomView>(); p.Until<TreetopView>(5); }, ["OUTRO_1", Medal]),

        ["full branch and growing tree"] = new(p => Sprout(p, 2, 11), ["COMPLETED_BRANCH", Grows, "EVOLUTION_2", Medal, "ENDLESS_MODE_F"]),
        ["two full branches"] = new(p =>
        {
            Player(p);
            foreach (var horse in (eCharacterId[])[eCharacterId.LILY, eCharacterId.MINT])
            {
                Bloom(horse, 12);
                PendingMoments.AddFlower(horse);
            }
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }, ["Feast:LILY", Medal, "Feast:MINT", "Medal:MINT", "ENDLESS_MODE_M"]),
        ["last flower of all after another one"] = new(p =>
        {
            Player(p);
            foreach (var horse in eCharacterId.ALL) Bloom(horse, horse == eCharacterId.LILY ? 11 : 12);
            PendingMoments.AddFlower(eCharacterId.MINT);
            Bloom(eCharacterId.LILY, 12);
            PendingMoments.AddFlower(eCharacterId.LILY);
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        }, ["Feast:MINT", "Finale:LILY", "OUTRO_1", Medal]),
        ["full branch and new horse"] = new(p =>
        {
            Late(p);
            StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
            PendingMoments.Add(eMoment.Door, eCharacterId.MINT);
            p.Until<BudBloomView>(1.5f);
        }, ["COMPLETED_BRANCH", Medal, DoorOpens, "CHARACTER_NAME_MINT"]),
        ["full branch and present"] = new(p =>
        {
            Late(p);
            CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddHours(-1);
            p.Until<BudBloomView>(1.5f);
        }, ["COMPLETED_BRANCH", Medal, DailyPresent], p => { p.FindWayHome(); p.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30); p.Wait(12); }),

        ["last trophy"] = new(p =>
        {
            Player(p);
            List<Trophy> all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
            foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
            all[^1].IsCollected = false;
            Menu(p);
            p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
            p.Game.Seconds(3);
            Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.OnButtonFire();
            p.Wait(0.5f);
        }, [Cup], p => { Menu(p); p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU"); p.Wait(5); }),

        ["flower at home"] = new(p => { Gallop(p); Win(); p.Until<MainMenuView>(0.5f); }, [Opens]),
        ["record at home"] = new(p =>
        {
            Gallop(p, flowers: 12); State.PetalsCollected = 77; Lose(p); p.Until<FailedRunPopupView>(5);
            p.Game.Press(Keys.Escape);
            p.Until<MainMenuView>();
        }, [Counts]),
        ["horse comes home"] = new(p => { Shop(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Until<MainMenuView>(0.3f); }, [DoorOpens, "CHARACTER_NAME_MINT"]),

        ["second new horse"] = new(p =>
        {
            Player(p);
            foreach (var horse in (eCharacterId[])[eCharacterId.ROSE, eCharacterId.MINT])
            {
                StoreExtensions.PurchaseCharacterWithEmbers(horse);
                PendingMoments.Add(eMoment.Door, horse);
            }
            p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
            p.Game.Until(() => !PendingMoments.Contains(eMoment.Door, eCharacterId.ROSE) && ((MainMenuView)PlaySession.Top!).m_ScrollItemController.IsScrolling, 60);
        }, [DoorOpens, "CHARACTER_NAME_MINT"]),

        ["great ride"] = new(p => { Great(p); p.Wait(0.7f); }, ["COMPLETED_BRANCH", Grows, "EVOLUTION_2", Opens, Counts, Medal, "ENDLESS_MODE_F", DoorOpens, "CHARACTER_NAME_MINT"]),
        ["first burst of speed"] = new(p => { Fresh(p); p.Game.Until(() => Says("STARTOFRUN_SPEEDBURST"), 30); p.Wait(0.3f); }, ["STARTOFRUN_SPEEDBURST"], p => { Fresh(p); p.Wait(12); }),
        ["first full of energy"] = new(p => { Fill(p); p.Game.Until(() => Says("FTUX_10_FULL_ENERGY"), 20); }, ["FTUX_10_FULL_ENERGY"], p => { Fill(p); p.Wait(12); }),
        ["first armour"] = new(p =>
        {
            Buy(p, eActivity.ARMOR);
            p.Until<StableView>(3).PlayGame();
            p.Game.Until(() => IsPresented, 40);
        }, [Gift], p => { SetOut(p); p.Wait(12); }),

        ["first visit"] = new(p => { Newcomer(p); Enter(p); }, [Help, "FTUX_03_WHEEL"], p => { Enter(p); p.Wait(10); }),
        ["brush: take"] = Lesson(eActivity.BRUSH, false),
        ["brush: rub"] = Lesson(eActivity.BRUSH, true),
        ["feed: take"] = Lesson(eActivity.FOOD, false),
        ["feed: pull"] = Lesson(eActivity.FOOD, true),
        ["decorate"] = Lesson(eActivity.DECOR, false, "FTUX_11_ROOM_DECOR"),
        ["armour"] = Lesson(eActivity.ARMOR, false, "FTUX_13_ARMOR"),
    };

    static bool Says(string line) => AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound: { } it } && it.Name.StartsWith(line, StringComparison.Ordinal);

    /// True while the ride's intro shows what a piece of armor does.
    static bool IsPresented => PlaySession.Top is GameSceneView { m_RideIntro.CurrentState: RideIntroEnhancementState };

    static void Fill(PlaySession p)
    {
        Player(p);
        StableDataManager.Instance.DecreaseAppetite(eCharacterId.LILY, 0.6f);
        Stable(p);
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 1);
        Node.FindEverywhere<StableHappinessMeterController>().First().SetMeter(true);
    }

    static void Fresh(PlaySession p)
    {
        Player(p);
        StableDataManager.Instance.IncreaseAppetite(eCharacterId.LILY, 1);
        SetOut(p);
    }

    static void SetOut(PlaySession p) =>
        p.Go("GO_TO_GAME_SCENE", "GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) });

    /// A ride that brings everything at once: the last flower, a full branch, a growing tree, a record, a medal, the first trophy and a bought horse.
    static void Great(PlaySession p)
    {
        Gallop(p, flowers: 11);
        var all = CustomAchievementManager.Instance;
        foreach (var horse in eCharacterId.ALL)
            while (horse != eCharacterId.LILY && all.GetNbRewardsEarned() < all.ProgressionThresholds[1] - 1 && all.FindNextIncompleteAchievement(horse) is { } next) next.IsCompleted = true;
        StoreExtensions.PurchaseCharacterWithEmbers(eCharacterId.MINT);
        PendingMoments.Add(eMoment.Door, eCharacterId.MINT);
        State.PetalsCollected = 277;
        Win();
    }

    static void First(PlaySession p)
    {
        Door(p);
        PlaySession.Flow.TriggerAction("NEXT_ACTION");
        p.Until<GameSceneView>();
    }

    /// Wins the flower that makes the great tree grow.
    static void Sprout(PlaySession p, int stage, int flowers)
    {
        Gallop(p, flowers: flowers);
        var all = CustomAchievementManager.Instance;
        foreach (var horse in eCharacterId.ALL)
            while (horse != eCharacterId.LILY && all.GetNbRewardsEarned() < all.ProgressionThresholds[stage - 1] - 1 && all.FindNextIncompleteAchievement(horse) is { } next) next.IsCompleted = true;
        Win();
        p.Until<BudBloomView>(1.5f);
    }

    /// Wins a horse's last flower. A player who has come this far has collected trophies before.
    static void Late(PlaySession p, int others = 0)
    {
        var first = TrophyManager.Instance.GetEarnedTrophies(false)[0];
        first.IsEarned = first.IsRevealed = first.IsCollected = true;
        Gallop(p, flowers: 11, others: others);
        Win();
    }
}
