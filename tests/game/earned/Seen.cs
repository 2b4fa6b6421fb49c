using Engine;
using TrophySystem;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Pausing;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Earned;

/// What comes but once, or once for each horse: how it is reached, the lines and sights that belong to it, and how a child would come there again.
sealed record Once(Action<Play> Reach, string[] Signs, Action<Play>? Again = null);

/// Sees and hears what a child does: lines that were spoken almost to their end, sights on the open screen.
sealed class Witness : Component
{
    public static readonly HashSet<string> Seen = [];
    readonly Dictionary<string, float> shown = [];

    protected override void OnFrame()
    {
        if (!AudioManager.IsInstanceNull && AudioManager.Instance.NarratorAudioSource is { IsPlaying: true, Sound: { } line } voice && voice.Position > 0.75f * line.Length)
            Seen.Add(line.Name);
        if (FlowManager.Current?.CurrentView is not { } view) return;
        foreach (var (name, isThere) in Moments.Sights)
            if (isThere(view) && (shown[name] = shown.GetValueOrDefault(name) + Time.RealDelta) > 0.4f) Seen.Add(name);
    }

    /// What never came, neither by itself nor on the next way there. Null when the deed is not possible.
    public static List<string>? Missed(string name, string deed)
    {
        var once = Moments.Onces[name];
        Play.Opened = () => new Node("Witness").Add<Witness>().Node.Persist();
        try
        {
            using var play = new Play();
            Seen.Clear();
            once.Reach(play);
            bool isLesson = once.Signs[0] == Moments.Help;
            if (!play.Do(deed)) return null;
            if (isLesson) Seen.Remove(Moments.Help);
            Wait(deed == "home" ? 0 : name.EndsWith("lesson") ? 100 : 35);
            List<string> faults = [];
            if (isLesson && Moments.Learn(play, name) is { } wrong) faults.Add(wrong);
            if (Left().Any() && Play.Top?.Key == "LANDING_PAGE") once.Again?.Invoke(play);
            if (Left().Any())
            {
                if (play.FindWayHome() is { } trouble) faults.Add(trouble);
                Wait(20);
                if (Left().Any()) once.Again?.Invoke(play);
            }
            return [.. faults, .. Left().Select(it => "never seen: " + it), .. play.Errors.Distinct()];

            IEnumerable<string> Left() => once.Signs.Where(sign => !Seen.Any(it => it.StartsWith(sign, StringComparison.Ordinal)));
            void Wait(int seconds)
            {
                for (int i = 0; i < seconds && Left().Any(); i++) play.Wait(1);
            }
        }
        catch (Exception error) when (error is TimeoutException or InvalidOperationException or NullReferenceException)
        {
            return [error.GetType().Name + error.StackTrace?.Split('\n').FirstOrDefault(it => it.Contains("Earned."))];
        }
        finally { Play.Opened = null; }
    }
}

static partial class Moments
{
    public const string Help = "help";
    const string Medal = "the medal turns", Cup = "the cup comes", Grows = "the tree grows", Opens = "the flower opens", Counts = "the record counts", DoorOpens = "the door opens";

    static StableAssetController Lilys(MainMenuView menu) => menu.m_ScrollItemController.Horses.First(it => it.CharacterId == eCharacterId.LILY).m_AssetController!;

    public static readonly Dictionary<string, Func<View, bool>> Sights = new()
    {
        [Medal] = view => view is MainMenuView menu && Lilys(menu).m_Medal!.Node.LocalAngles.Y is > 10 and < 1450,
        [Opens] = view => view is MainMenuView menu && Lilys(menu).m_Vine!.m_FlowerParticles!.IsPlaying,
        [Counts] = view => view is MainMenuView menu && CustomAchievementManager.Instance is var flowers && int.TryParse(Lilys(menu).m_Scoreboard!.m_ScoreText.CurrentText, out int now)
            && now > flowers.GetPreviousHighScore(eCharacterId.LILY) && now < flowers.GetHighScore(eCharacterId.LILY),
        [DoorOpens] = view => view is MainMenuView && Node.Everywhere<UnlockingFeast>().Any(it => it.m_Door.LocalAngles.Y != 0),
        [Cup] = view => view is TrophyMenuView && Node.Everywhere<FinalVorelTrophy>().Any(it => it.m_Fireworks.Exists(one => one.IsPlaying)),
        [Grows] = view => view is TreetopView { TreetopEvolution.m_TransitionFlare.Node.ActiveInTree: true },
        [Help] = IsHelped,
    };

    public static readonly OrderedDictionary<string, Once> Onces = new()
    {
        ["first lesson"] = new(p => { First(p); p.Game.Until(() => PauseManager.Instance.IsPaused, 30); p.Wait(0.5f); },
            ["FTUX_SWIPE_RIGHT", "FTUX_SWIPE_LEFT", "FTUX_SWIPE_UP", "FTUX_PETAL_METER", "FTUX_01_EMBERS"], p => { if (Play.Top?.Key == "LANDING_PAGE") First(p); p.Wait(100); }),
        ["first flower of a horse"] = new(p => { First(p); p.Wait(6); Win(); p.Until<RideEndView>(3); }, ["FIRST_FLOWER_AWARDED_LILY"]),
        ["first way home"] = new(p => { First(p); p.Wait(6); Win(); p.Until<MainMenuView>(2.5f); }, ["FTUX_17_ACHIEVEMENTS"], p => { Menu(p); p.Wait(20); }),
        ["first trophy"] = new(p => Trophies(p), ["FTUX_18_COLLECT"], p => { Menu(p); p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU"); p.Wait(12); }),
        ["story"] = new(p => { Mount(p, flowers: 2); p.Game.Until(() => AudioManager.Instance.NarratorAudioSource!.IsPlaying, 20); p.Wait(1); }, ["LILY_LEVEL2"], p =>
        {
            p.Go("GO_TO_GAME_SCENE", "GAME_SCENE", new() { [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY)) });
            p.Wait(15);
        }),

        ["tree will grow"] = new(p => { Gallop(p, flowers: 2); Win(); p.Until<BudBloomView>(1.5f); }, [Grows, "EVOLUTION_1"]),
        ["tree grows"] = new(p => { Gallop(p, flowers: 2); Win(); p.Until<BudBloomView>(); p.Game.Until(() => Sights[Grows](Play.Top!), 60); p.Wait(0.3f); }, [Grows, "EVOLUTION_1"]),
        ["last flower of a horse"] = new(p => { Late(p); p.Until<BudBloomView>(1.5f); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["branch in bloom"] = new(p => { Late(p); p.Until<BudBloomView>(); p.Until<TreetopView>(4); }, ["COMPLETED_BRANCH", Medal, "ENDLESS_MODE_F"]),
        ["gold medal"] = new(p => { Late(p); p.Until<MainMenuView>(3); }, [Medal, "ENDLESS_MODE_F"]),
        ["last feast"] = new(p => { Late(p, 12); p.Until<BudBloomView>(); p.Until<TreetopView>(5); }, ["OUTRO_1", Medal]),
        ["last trophy"] = new(p =>
        {
            Player(p);
            List<Trophy> all = [.. TrophyManager.Instance.GetEarnedTrophies(true), .. TrophyManager.Instance.GetEarnedTrophies(false)];
            foreach (var it in all) it.IsEarned = it.IsRevealed = it.IsCollected = true;
            all[^1].IsCollected = false;
            Menu(p);
            p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
            p.Game.Seconds(3);
            Node.Everywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.OnButtonFire();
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

        ["first visit"] = new(p => { Newcomer(p); Enter(p); }, [Help, "FTUX_03_WHEEL"], p => { Enter(p); p.Wait(10); }),
        ["brush: take"] = Lesson(eActivity.BRUSH, false),
        ["brush: rub"] = Lesson(eActivity.BRUSH, true),
        ["feed: take"] = Lesson(eActivity.FOOD, false),
        ["feed: pull"] = Lesson(eActivity.FOOD, true),
        ["decorate"] = Lesson(eActivity.DECOR, false, "FTUX_11_ROOM_DECOR"),
        ["armour"] = Lesson(eActivity.ARMOR, false, "FTUX_13_ARMOR"),
    };

    static void First(Play p)
    {
        Door(p);
        Play.Flow.TriggerAction("NEXT_ACTION");
        p.Until<GameSceneView>();
    }

    /// Wins a horse's last flower. Who has come so far has taken trophies before.
    static void Late(Play p, int others = 0)
    {
        var first = TrophyManager.Instance.GetEarnedTrophies(false)[0];
        first.IsEarned = first.IsRevealed = first.IsCollected = true;
        Gallop(p, flowers: 11, others: others);
        Win();
    }
}
