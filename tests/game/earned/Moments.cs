using System.Text.Json.Nodes;
using Engine;
using TrophySystem;
using Vorel.Achievements;
using Vorel.Cameras;
using Vorel.Configurations;
using Vorel.Flow;
using Vorel.Gameplay.Stickers;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;
using Hub = Vorel.VorelNetwork.Hub;

namespace Velmora.Tests.Game.Earned;

/// Reach leads to the moment and returns how many embers are still owed there. At most MaxExtra may be paid on top.
/// MaxSpent is how much a child can spend there on something that is used up.
sealed record Moment(Func<PlaySession, int> Reach, int Hoped = 0, int Price = 0);

/// All moments in which something earned is flying, being shown, or still to come. Add a line for each new screen.
static partial class Moments
{
    public const int Ride = 400;                                     // embers that a ride may earn if it continues by itself
    const int FirstRide = Ride - 10;                           // not a multiple of RideEmbers, so it still counts after a restart: the first ride is yet to come
    const string Calm = """{"InsertCoinsShowPopup": false, "DoubleEmbersFrequency": 0}""",
        Offer = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "InsertCoinsTime": 10, "DoubleEmbersFrequency": 0}""",
        AdOffer = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsUseIncentivizedAd": true, "InsertCoinsTime": 10, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 0}""",
        Double = """{"InsertCoinsShowPopup": false, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1, "DoubleEmbersMinRides": 0, "DoubleEmbersMinValue": 25}""",
        Little = """{"InsertCoinsShowPopup": false, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1, "DoubleEmbersMinRides": 0, "DoubleEmbersMinValue": 31}""",
        AdPresent = """{"DailyBonusShowIncentivized": true, "UseShapeGateForIncentivizedAd": false}""";

    public static readonly OrderedDictionary<string, Moment> All = new()
    {
        ["ride arrives"] = new(p => Mount(p), Ride),
        ["ride begins"] = new(p => { Mount(p); p.Game.Seconds(2.5f); return 0; }, Ride),
        ["galloping"] = new(p => Gallop(p), Ride),
        ["in the air"] = new(p => { Gallop(p); p.Game.Press(Keys.Up); p.Game.Seconds(0.15f); return 0; }, Ride),
        ["stumbling"] = new(p => { Gallop(p); State.OnPathItemCollision(Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!); p.Game.Seconds(0.2f); return 0; }, Ride),
        ["falling"] = new(p => { Gallop(p); Fall(p); return 0; }, Ride),
        ["last heart falls"] = new(p =>
        {
            Gallop(p);
            while (State.PlayerHealth > 1) State.m_HealthUI.LoseHeart();
            Fall(p);
            return State.EmbersCollected;
        }, Ride),
        ["power"] = new(p => { Gallop(p); State.TriggerPowerup(); p.Game.Seconds(1); return 0; }, Ride),
        ["seen from the side"] = new(p => { Gallop(p); FrameUpdateVariables.IsSideScrolling = true; p.Game.Seconds(1); return 0; }, Ride),
        ["friends see a fall"] = new(p => { Friends(p); Fall(p); return 0; }, Ride),
        ["best of all"] = new(p => { Gallop(p, flowers: 12); State.PetalsCollected = 450; return 0; }, Ride),
        ["pause opens"] = new(p => { Gallop(p); Scene.m_GameScenePause.OnPauseButtonFired(); p.Wait(0.2f); return 0; }, Ride),
        ["paused"] = new(p => { Pause(p); return 0; }, Ride),
        ["countdown"] = new(p => { Pause(p); PlaySession.Flow.TriggerAction("CLOSE"); p.Until<GameSceneView>(0.7f); return 0; }, Ride),
        ["shelf in the pause"] = new(p => { Pause(p); OpenShelf(p); return 0; }, Ride),

        ["last heart lost on a slope"] = new(p =>
        {
            Gallop(p);
            while (State.PlayerHealth > 1) State.m_HealthUI.LoseHeart();
            State.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
            State.OnPathItemCollision(Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!);
            return State.FailedDuringHillslide ? State.EmbersCollected : throw new InvalidOperationException("The slope is over.");
        }, Ride),
        ["last heart lost"] = new(p => { Gallop(p); return Lose(p, 0.5f); }, Ride),
        ["offer comes"] = new(p => { Gallop(p, Offer); return Lose(p); }, Ride, 20),
        ["offer"] = new(p => { Gallop(p, Offer); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f); return owed; }, Ride, 20),
        ["hearts paid"] = new(p => { Gallop(p, Offer); int owed = Lose(p); BuyHearts(p); p.Wait(0.3f); return owed + 20; }, Ride, 20),
        ["hearts countdown"] = new(p => { Gallop(p, Offer); int owed = Lose(p); BuyHearts(p); p.Until<GameSceneView>(0.7f); return owed + 20; }, Ride, 20),
        ["riding on bought hearts"] = new(p => { Gallop(p, Offer); int owed = Lose(p); BuyHearts(p); p.Until<GameSceneView>(5); return owed; }, Ride),
        ["film offer"] = new(p => { Gallop(p, AdOffer, films: true); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f); return owed; }, Ride),
        ["film for hearts"] = new(p => { Gallop(p, AdOffer, films: true); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f).m_WatchAdButton.OnButtonFire(); p.Wait(2); return owed; }, Ride),
        ["lost"] = new(p => { Gallop(p); Lose(p); p.Until<FailedRunPopupView>(1.2f); return 0; }, Ride),
        ["record lost"] = new(p => { Gallop(p, flowers: 12); State.PetalsCollected = 77; Lose(p); p.Until<FailedRunPopupView>(0.5f); return 0; }, Ride),

        ["won"] = new(p => { Gallop(p); Win(); p.Wait(0.7f); return 0; }, Ride),
        ["won: the show"] = new(p => { Gallop(p); Win(); p.Until<RideEndView>(2); return 0; }, Ride),
        ["won once more"] = new(p => { Gallop(p, flowers: 4); Win(); p.Until<RideEndView>(); return 0; }, Ride),
        ["won: the tree"] = new(p => { Gallop(p); Win(); p.Until<TreetopView>(0.6f); return 0; }, Ride),
        ["flower opens"] = new(p => { Gallop(p); Win(); p.Until<BudBloomView>(1.5f); return 0; }, Ride),
        ["flower flies home"] = new(p => { Gallop(p); Win(); p.Until<MainMenuView>(0.8f); return 0; }, Ride),
        ["twelfth flower"] = new(p => { Gallop(p, flowers: 11); Win(); p.Until<MainMenuView>(2.5f); return 0; }, Ride),
        ["last flower of all"] = new(p => { Gallop(p, flowers: 11, others: 12); Win(); p.Until<BudBloomView>(); p.Until<TreetopView>(5); return 0; }, Ride),
        ["doubling offered"] = new(p => { Gallop(p, Double, films: true); Win(); p.Until<DoubleEmbersPopupView>(1); return 0; }, Ride),
        ["too little to double"] = new(p => { Gallop(p, Little, films: true); Win(); p.Game.Until(() => PlaySession.Top is DoubleEmbersPopupView or RideEndView, 60); return 0; }, Ride),
        ["film to double"] = new(p => { Gallop(p, Double, films: true); Win(); p.Until<DoubleEmbersPopupView>(1).m_WatchAdButton.OnButtonFire(); p.Wait(2); return 0; }, Ride),
        ["embers doubled"] = new(p =>
        {
            Gallop(p, Double, films: true); Win(); p.Until<DoubleEmbersPopupView>(1).m_WatchAdButton.OnButtonFire(); p.Wait(1);
            int due = EmberManager.Instance.CurrentEmbers + PayoffController.EmbersCollected;
            Vorel.Advertising.AdvertisementHelper.AdRewardResult(Vorel.Advertising.AdRewardInfo.RewardResult.RewardSucces);
            p.Wait(0.5f);
            return due - EmberManager.Instance.CurrentEmbers;
        }, Ride),

        ["menu"] = new(p => { Menu(p); return 0; }, Ride),
        ["to the tree"] = new(p => { Menu(p).GoToTree(); p.Wait(0.15f); return 0; }, Ride),
        ["to the stable"] = new(p => { Menu(p).GoToStable(); p.Wait(0.3f); return 0; }, Ride),
        ["tree"] = new(p => { Menu(p); p.Go("GO_TO_TREETOP_BONUS", "TREETOP"); p.Wait(1); return 0; }, Ride),
        ["present"] = new(p => { Present(p); return 0; }, 200),
        ["present taken"] = new(p => { Present(p).RewardBoxes[0].m_RewardButton.OnButtonFire(); p.Wait(0.6f); return 0; }, 0),
        ["film for a present"] = new(p => { Present(p, film: true).RewardBoxes.First(it => it.m_RewardButtonType == DailyBonusReward.eRewardButtonType.ADINCENTIVE).m_RewardButton.OnButtonFire(); p.Wait(2); return 0; }, 200),
        ["shelf"] = new(p => { Menu(p); OpenShelf(p); return 0; }, Ride),
        ["trophies"] = new(p => { Trophies(p); return 0; }, 2 * Ride),
        ["trophy taken"] = new(p => { TakeTrophy(p); p.Wait(0.2f); return 0; }, 2 * Ride),
        ["trophy burns"] = new(p => { TakeTrophy(p); p.Wait(1.3f); return 0; }, 2 * Ride),
        ["horse for sale"] = new(p => { Shop(p); return 0; }),
        ["horse bought"] = new(p => { Shop(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Wait(0.1f); return 0; }, Ride),
        ["feast for a horse"] = new(p => { Shop(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Until<MainMenuView>(1.5f); return 0; }, Ride),
        ["parents' page"] = new(p => { Menu(p); p.Go("GO_TO_SETTINGS", "SETTINGS"); p.Wait(1); return 0; }),
        ["parents' gate"] = new(p => { Menu(p); Tap(p, Node.FindByName("SettingsButton")!); p.Game.Until(() => PlaySession.Top?.Key == "AGE_GATE" && !PlaySession.Flow.IsBusy, 20); p.Wait(1); return 0; }),

        ["stable"] = new(p => { Stable(p); return 0; }, Ride, 60),
        ["brush in the hand"] = new(p => { Hold(p, eActivity.BRUSH); return 0; }, Ride),
        ["food in the hand"] = new(p => { Hold(p, eActivity.FOOD); return 0; }, Ride, 60),
        ["embers in the air"] = new(p =>
        {
            var game = Stable(p).m_MiniGameController!;
            int purse = EmberManager.Instance.CurrentEmbers;
            game.StartMiniGame(eActivity.FOOD, "");
            p.Wait(1.5f);
            return purse + Node.FindEverywhere<MiniGameEmber>().Where(it => it.EndPosition != default).Sum(it => it.EmberAmount) - EmberManager.Instance.CurrentEmbers;
        }, Ride),
        ["armour for sale"] = new(p => { Shelf(p, eActivity.ARMOR); return 0; }, Ride),
        ["armour paid"] = new(p => { Buy(p, eActivity.ARMOR); p.Wait(0.2f); return 0; }, Ride),
        ["armour in smoke"] = new(p => { Buy(p, eActivity.ARMOR); p.Until<StableView>(0.4f); return 0; }, Ride),
        ["armour admired"] = new(p => { Buy(p, eActivity.ARMOR); p.Until<StableView>(3); return 0; }, Ride),
        ["thought tapped"] = new(p => { Think(p); return 0; }, Ride),
        ["decoration paid"] = new(p => { Buy(p, eActivity.DECOR); p.Wait(0.2f); return 0; }, Ride),
        ["decoration drops"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(0.3f); return 0; }, Ride),
        ["decoration sized"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(3); Drag(p); Headless.Wheel(Input.MousePosition, 4); p.Game.Frame(2); return 0; }, Ride),
        ["decoration dragged"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(3); Drag(p); return 0; }, Ride),
        ["food paid"] = new(p => { Buy(p, eActivity.FOOD); p.Wait(0.2f); return 0; }, Ride, 60),
        ["stable closes"] = new(p => { Stable(p).m_HomeButton!.OnButtonFire(); p.Wait(0.15f); return 0; }, Ride),
        ["stable opens the road"] = new(p => { Stable(p).PlayGame(); p.Wait(0.2f); return 0; }, Ride),

        ["first film"] = new(p => { p.Game.Until(() => PlaySession.Top?.Key is "INTRO" or "NATIVE_MOVIE_PLAYER", 30); p.Wait(0.5f); return 0; }, FirstRide),
        ["front door"] = new(p => { Door(p); return 0; }, FirstRide),
        ["first ride"] = new(p => { Door(p); PlaySession.Flow.TriggerAction("NEXT_ACTION"); p.Until<GameSceneView>(6); return 0; }, FirstRide),
        ["first ride won"] = new(p => { Door(p); PlaySession.Flow.TriggerAction("NEXT_ACTION"); p.Until<GameSceneView>(6); Win(); p.Until<RideEndView>(2); return 0; }, Ride),
    };

    static GameSceneView Scene => (GameSceneView)PlaySession.Top!;
    static PlayerContext State => Scene.PlayerContext;

    /// A player who knows the game and has a thousand embers.
    static void Player(PlaySession p, string settings = Calm, bool films = false)
    {
        var save = CustomSaveManager.Instance;
        save.HasCompletedNewFtux = save.HasViewedStable = save.HasViewedRoom = save.HasReceivedInternetTime = true;
        var known = StableSaveManager.Instance;
        known.BrushFtuxComplete = known.FoodFtuxComplete = known.ArmorFtuxComplete = known.DecorFtuxComplete = known.PlayButtonFtuxComplete = known.EmberGameFtuxComplete = true;
        SaveManager.Instance.Save(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, true);
        SaveManager.Instance.Save(GameConstants.FREE_LOOP_COMPLETED_KEY, true);
        save.NextDailyRewardTime = Time.Utc.AddHours(5);
        EmberManager.Instance.SetTotalEmbers(1000);
        Bloom(eCharacterId.LILY, 1);
        p.Game.Until(() => ConfigurationManager.Instance.ToString().Length > 200, 30);
        var all = JsonNode.Parse(ConfigurationManager.Instance.ToString())!.AsObject();
        foreach (var (key, value) in JsonNode.Parse(settings)!.AsObject()) all[key] = value?.DeepClone();
        ConfigurationManager.Instance.UpdateCustomFile(all.ToJsonString());
        if (films) PlaySession.EnableAds();
        SaveManager.Instance.Save();
    }

    static void Bloom(eCharacterId horse, int flowers)
    {
        while (CustomAchievementManager.Instance.GetNbRewardsEarned(horse) < flowers) CustomAchievementManager.Instance.FindNextIncompleteAchievement(horse)!.IsCompleted = true;
    }

    static int Mount(PlaySession p, string settings = Calm, bool films = false, int flowers = 1, int others = 0)
    {
        Player(p, settings, films);
        foreach (var horse in eCharacterId.ALL) Bloom(horse, horse == eCharacterId.LILY ? flowers : others);
        SaveManager.Instance.Save();
        p.Go("GO_TO_GAME_SCENE", "GAME_SCENE", new()
        {
            [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false),
        });
        return 0;
    }

    /// A gallop with thirty embers on the counter and a trophy that has just been announced.
    static int Gallop(PlaySession p, string settings = Calm, bool films = false, int flowers = 1, int others = 0)
    {
        Mount(p, settings, films, flowers, others);
        p.Game.Until(() => FrameUpdateVariables.Speed >= 12, 40);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, Scene, eCollectibleId.PETALS_TOTAL, eCharacterId.LILY, 1000);
        State.EmberUI.EmberCount = 30;
        p.Game.Until(() => TrophyManager.Instance.GetEarnedTrophies(true).Count > 0, 5);
        return 0;
    }

    static void Friends(PlaySession p)
    {
        Gallop(p);
        FrameUpdateVariables.IsSideScrolling = true;
        p.Game.Until(() => Scene.m_ExtraGuardianSpawner!.m_ExtraGuardianRight.IsInMatchingState, 20);
    }

    static void Fall(PlaySession p)
    {
        var gap = (RespawnObstacle)Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        gap.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        p.Game.Seconds(0.3f);
        State.OnPathItemCollision(gap);
        p.Game.Seconds(0.4f);
    }

    static void Pause(PlaySession p)
    {
        Gallop(p);
        Scene.m_GameScenePause.OnPauseButtonFired();
        p.Until<PausePopupView>(1);
    }

    /// Loses the ride; the embers on the counter are paid out.
    static int Lose(PlaySession p, float later = 0)
    {
        while (State.PlayerHealth > 0) State.m_HealthUI.LoseHeart();
        State.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        int owed = State.EmbersCollected;
        p.Wait(later);
        return owed;
    }

    static void BuyHearts(PlaySession p) => p.Until<InsertCoinsPopupView>(0.8f).m_EmberButton.OnButtonFire();
    static void Win() => State.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);

    static MainMenuView Menu(PlaySession p)
    {
        if (!CustomSaveManager.Instance.HasCompletedNewFtux) Player(p);
        p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        p.Game.Seconds(3);
        return (MainMenuView)PlaySession.Top!;
    }

    static void Tap(PlaySession p, Node it)
    {
        var at = StableFixture.ToScreen(it.Position);
        p.Game.Tap(at.X, at.Y);
    }

    static void Door(PlaySession p)
    {
        p.Game.Until(() => PlaySession.Top?.Key == "LANDING_PAGE" && !PlaySession.Flow.IsBusy, 60);
        p.Wait(1);
    }

    static void OpenShelf(PlaySession p)
    {
        p.Game.Until(() => Hub.Button.VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        p.Wait(1.5f);
        Tap(p, Node.FindEverywhere<Hub.Button.VorelNetworkHubButton>().Single().m_Button!.Node);
        p.Game.Until(Hub.Services.VorelNetworkHubAdService.MoreVorelHubIsShowing, 20);
        p.Wait(1);
    }

    static DailyBonusPopupView.sDailyBonusLayout Present(PlaySession p, bool film = false)
    {
        Player(p, film ? AdPresent : Calm, film);
        CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddHours(-1);
        Menu(p);
        p.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30);
        return p.Until<DailyBonusPopupView>(2).CurrentLayout;
    }

    static void Trophies(PlaySession p)
    {
        Player(p);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, p, eCollectibleId.PETALS_TOTAL, eCharacterId.LILY, 1000);
        List<Trophy> won = [];
        TrophyManager.Instance.GetCompletedUnearnedTrophies(won);
        foreach (var it in won) it.IsEarned = true;
        TrophyManager.Instance.OnRunCompleted();
        SaveManager.Instance.Save();
        Menu(p);
        p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        p.Game.Seconds(3);
    }

    static void TakeTrophy(PlaySession p)
    {
        Trophies(p);
        Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.OnButtonFire();
    }

    static StoreView Shop(PlaySession p)
    {
        Menu(p).ShowHorse(eCharacterId.MINT);
        return p.Until<StoreView>(2);
    }

    static StableView Stable(PlaySession p)
    {
        Player(p);
        p.Go("GO_TO_STABLE", "STABLE");
        p.Game.Seconds(3);
        return (StableView)PlaySession.Top!;
    }

    static void Take(PlaySession p, eActivity activity, Func<StableBaseTrayItem, bool> which)
    {
        var tray = Stable(p).m_StableScrollItemController!;
        Tap(p, Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node);
        p.Game.Seconds(4.5f);
        Tap(p, tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => which(it) && tray.IsItemVisible(it)).ToBeDisplayed!);
    }

    static void Hold(PlaySession p, eActivity activity)
    {
        Take(p, activity, it => it.Purchased);
        p.Game.Seconds(2);
    }

    static ItemPurchasePopupView Shelf(PlaySession p, eActivity activity)
    {
        Take(p, activity, it => !it.Purchased && it.Price < 900);
        return p.Until<ItemPurchasePopupView>(1);
    }

    static void Buy(PlaySession p, eActivity activity) => Shelf(p, activity).m_ItemPurchaseButton.OnButtonFire();

    static void Think(PlaySession p)
    {
        var thoughts = Stable(p).m_StableBubbleHintManager!;
        StableDataManager.Instance.DecreaseAppetite(eCharacterId.LILY, 0.5f);
        p.Game.Until(() => thoughts.m_BubbleHint.IsShowing, 60);
        p.Wait(1.2f);
        Tap(p, thoughts.m_BubbleHint.m_Bubbles[^1].Node);
    }

    // Uses a finger that no action uses, so that it keeps holding.
    static void Drag(PlaySession p)
    {
        const int finger = 2;
        var from = StableFixture.ToScreen(StickerOnStageManager.Instance.StickersOnStage.First().Node.Position);
        Headless.Finger(finger, true, from);
        p.Game.Frame(2);
        for (int i = 1; i < 8; i++)
        {
            Headless.Move(finger, from + WholeGame.ToPixels(10 * i, 5 * i));
            p.Game.Frame();
        }
    }
}
