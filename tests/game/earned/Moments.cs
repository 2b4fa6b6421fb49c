using System.Text.Json.Nodes;
using Engine;
using TrophySystem;
using Vorel.Achievements;
using Vorel.Configurations;
using Vorel.Gameplay.Stickers;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;
using Hub = Vorel.VorelNetwork.Hub;

namespace Velmora.Tests.Game.Earned;

/// Reach leads to the moment and returns how many embers are still owed there. At most MaxExtra may be paid on top.
/// MaxSpent is how much a child can spend there on something that is used up.
sealed record Moment(Func<PlaySession, int> Reach, int MaxExtra = 0, int MaxSpent = 0);

/// All moments in which something earned is flying, being shown, or still to come. Add a line for each new screen.
static partial class Moments
{
    public const int RideEmbers = 400;                               // embers that a ride may earn if it continues by itself
    const int FirstRideEmbers = RideEmbers - 10;               // not a multiple of RideEmbers, so it still counts after a restart: the first ride is yet to come
    const string NoOffers = """{"InsertCoinsShowPopup": false, "DoubleEmbersFrequency": 0}""",
        HeartsForEmbers = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsEmberCost": 20, "InsertCoinsTime": 10, "DoubleEmbersFrequency": 0}""",
        HeartsForAd = """{"InsertCoinsShowPopup": true, "InsertCoinsFrequency": 1, "InsertCoinsUseIncentivizedAd": true, "InsertCoinsTime": 10, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 0}""",
        DoublingFrom25 = """{"InsertCoinsShowPopup": false, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1, "DoubleEmbersMinRides": 0, "DoubleEmbersMinValue": 25}""",
        DoublingFrom31 = """{"InsertCoinsShowPopup": false, "UseShapeGateForIncentivizedAd": false, "DoubleEmbersFrequency": 1, "DoubleEmbersMinRides": 0, "DoubleEmbersMinValue": 31}""",
        PresentForAd = """{"DailyBonusShowIncentivized": true, "UseShapeGateForIncentivizedAd": false}""";

    public static readonly OrderedDictionary<string, Moment> All = new()
    {
        ["ride arrives"] = new(p => StartRide(p), RideEmbers),
        ["ride begins"] = new(p => { StartRide(p); p.Game.Seconds(2.5f); return 0; }, RideEmbers),
        ["galloping"] = new(p => Gallop(p), RideEmbers),
        ["in the air"] = new(p => { Gallop(p); p.Game.Press(Keys.Up); p.Game.Seconds(0.15f); return 0; }, RideEmbers),
        ["stumbling"] = new(p => { Gallop(p); PlayerContext.OnPathItemCollision(Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!); p.Game.Seconds(0.2f); return 0; }, RideEmbers),
        ["falling"] = new(p => { Gallop(p); Fall(p); return 0; }, RideEmbers),
        ["last heart falls"] = new(p =>
        {
            Gallop(p);
            while (PlayerContext.PlayerHealth > 1) PlayerContext.m_HealthUI.LoseHeart();
            Fall(p);
            return PlayerContext.EmbersCollected;
        }, RideEmbers),
        ["power"] = new(p => { Gallop(p); PlayerContext.TriggerPowerup(); p.Game.Seconds(1); return 0; }, RideEmbers),
        ["seen from the side"] = new(p => { Gallop(p); FrameUpdateVariables.IsSideScrolling = true; p.Game.Seconds(1); return 0; }, RideEmbers),
        ["friends see a fall"] = new(p => { GallopWithFriends(p); Fall(p); return 0; }, RideEmbers),
        ["best of all"] = new(p => { Gallop(p, flowers: 12); PlayerContext.PetalsCollected = 450; return 0; }, RideEmbers),
        ["pause opens"] = new(p => { Gallop(p); Scene.m_GameScenePause.OnPauseButtonFired(); p.Wait(0.2f); return 0; }, RideEmbers),
        ["paused"] = new(p => { Pause(p); return 0; }, RideEmbers),
        ["countdown"] = new(p => { Pause(p); PlaySession.Flow.TriggerAction("CLOSE"); p.Until<GameSceneView>(0.7f); return 0; }, RideEmbers),
        ["shelf in the pause"] = new(p => { Pause(p); OpenCrossPromotion(p); return 0; }, RideEmbers),

        ["last heart lost on a slope"] = new(p =>
        {
            Gallop(p);
            while (PlayerContext.PlayerHealth > 1) PlayerContext.m_HealthUI.LoseHeart();
            PlayerContext.SetCurrentState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
            PlayerContext.OnPathItemCollision(Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Rock")!);
            return PlayerContext.FailedDuringHillslide ? PlayerContext.EmbersCollected : throw new InvalidOperationException("The slope is over.");
        }, RideEmbers),
        ["last heart lost"] = new(p => { Gallop(p); return Lose(p, 0.5f); }, RideEmbers),
        ["offer comes"] = new(p => { Gallop(p, HeartsForEmbers); return Lose(p); }, RideEmbers, 20),
        ["offer"] = new(p => { Gallop(p, HeartsForEmbers); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f); return owed; }, RideEmbers, 20),
        ["hearts paid"] = new(p => { Gallop(p, HeartsForEmbers); int owed = Lose(p); BuyHearts(p); p.Wait(0.3f); return owed + 20; }, RideEmbers, 20),
        ["hearts countdown"] = new(p => { Gallop(p, HeartsForEmbers); int owed = Lose(p); BuyHearts(p); p.Until<GameSceneView>(0.7f); return owed + 20; }, RideEmbers, 20),
        ["riding on bought hearts"] = new(p => { Gallop(p, HeartsForEmbers); int owed = Lose(p); BuyHearts(p); p.Until<GameSceneView>(5); return owed; }, RideEmbers),
        ["video offer"] = new(p => { Gallop(p, HeartsForAd, withAds: true); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f); return owed; }, RideEmbers),
        ["video for hearts"] = new(p => { Gallop(p, HeartsForAd, withAds: true); int owed = Lose(p); p.Until<InsertCoinsPopupView>(0.8f).m_WatchAdButton.OnButtonFire(); p.Wait(2); return owed; }, RideEmbers),
        ["lost"] = new(p => { Gallop(p); Lose(p); p.Until<FailedRunPopupView>(1.2f); return 0; }, RideEmbers),
        ["record lost"] = new(p => { Gallop(p, flowers: 12); PlayerContext.PetalsCollected = 77; Lose(p); p.Until<FailedRunPopupView>(0.5f); return 0; }, RideEmbers),

        ["won"] = new(p => { Gallop(p); Win(); p.Wait(0.7f); return 0; }, RideEmbers),
        ["won: the show"] = new(p => { Gallop(p); Win(); p.Until<RideEndView>(2); return 0; }, RideEmbers),
        ["won once more"] = new(p => { Gallop(p, flowers: 4); Win(); p.Until<RideEndView>(); return 0; }, RideEmbers),
        ["won: the tree"] = new(p => { Gallop(p); Win(); p.Until<TreetopView>(0.6f); return 0; }, RideEmbers),
        ["flower opens"] = new(p => { Gallop(p); Win(); p.Until<BudBloomView>(1.5f); return 0; }, RideEmbers),
        ["flower flies home"] = new(p => { Gallop(p); Win(); p.Until<MainMenuView>(0.8f); return 0; }, RideEmbers),
        ["twelfth flower"] = new(p => { Gallop(p, flowers: 11); Win(); p.Until<MainMenuView>(2.5f); return 0; }, RideEmbers),
        ["last flower of all"] = new(p => { Gallop(p, flowers: 11, otherFlowers: 12); Win(); p.Until<BudBloomView>(); p.Until<TreetopView>(5); return 0; }, RideEmbers),
        ["doubling offered"] = new(p => { Gallop(p, DoublingFrom25, withAds: true); Win(); p.Until<DoubleEmbersPopupView>(1); return 0; }, RideEmbers),
        ["too little to double"] = new(p => { Gallop(p, DoublingFrom31, withAds: true); Win(); p.Game.Until(() => PlaySession.Top is DoubleEmbersPopupView or RideEndView, 60); return 0; }, RideEmbers),
        ["video to double"] = new(p => { Gallop(p, DoublingFrom25, withAds: true); Win(); p.Until<DoubleEmbersPopupView>(1).m_WatchAdButton.OnButtonFire(); p.Wait(2); return 0; }, RideEmbers),
        ["embers doubled"] = new(p =>
        {
            Gallop(p, DoublingFrom25, withAds: true); Win(); p.Until<DoubleEmbersPopupView>(1).m_WatchAdButton.OnButtonFire(); p.Wait(1);
            int due = EmberManager.Instance.CurrentEmbers + PayoffController.EmbersCollected;
            Vorel.Advertising.AdvertisementHelper.AdRewardResult(Vorel.Advertising.AdRewardInfo.RewardResult.RewardSucces);
            p.Wait(0.5f);
            return due - EmberManager.Instance.CurrentEmbers;
        }, RideEmbers),

        ["menu"] = new(p => { OpenMenu(p); return 0; }, RideEmbers),
        ["to the tree"] = new(p => { OpenMenu(p).GoToTree(); p.Wait(0.15f); return 0; }, RideEmbers),
        ["to the stable"] = new(p => { OpenMenu(p).GoToStable(); p.Wait(0.3f); return 0; }, RideEmbers),
        ["tree"] = new(p => { OpenMenu(p); p.Go("GO_TO_TREETOP_BONUS", "TREETOP"); p.Wait(1); return 0; }, RideEmbers),
        ["present"] = new(p => { OpenDailyBonus(p); return 0; }, 200),
        ["present taken"] = new(p => { OpenDailyBonus(p).RewardBoxes[0].m_RewardButton.OnButtonFire(); p.Wait(0.6f); return 0; }, 0),
        ["video for a present"] = new(p => { OpenDailyBonus(p, withAd: true).RewardBoxes.First(it => it.m_RewardButtonType == DailyBonusReward.eRewardButtonType.ADINCENTIVE).m_RewardButton.OnButtonFire(); p.Wait(2); return 0; }, 200),
        ["shelf"] = new(p => { OpenMenu(p); OpenCrossPromotion(p); return 0; }, RideEmbers),
        ["trophies"] = new(p => { OpenEarnedTrophies(p); return 0; }, 2 * RideEmbers),
        ["trophy taken"] = new(p => { TakeTrophy(p); p.Wait(0.2f); return 0; }, 2 * RideEmbers),
        ["trophy burns"] = new(p => { TakeTrophy(p); p.Wait(1.3f); return 0; }, 2 * RideEmbers),
        ["horse for sale"] = new(p => { OpenStore(p); return 0; }),
        ["horse bought"] = new(p => { OpenStore(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Wait(0.1f); return 0; }, RideEmbers),
        ["feast for a horse"] = new(p => { OpenStore(p).m_StoreEmberButton.EmberButton.OnButtonFire(); p.Until<MainMenuView>(1.5f); return 0; }, RideEmbers),
        ["parents' page"] = new(p => { OpenMenu(p); p.Go("GO_TO_SETTINGS", "SETTINGS"); p.Wait(1); return 0; }),
        ["parents' gate"] = new(p => { OpenMenu(p); Tap(p, Node.FindByName("SettingsButton")!); p.Game.Until(() => PlaySession.Top?.Key == "AGE_GATE" && !PlaySession.Flow.IsBusy, 20); p.Wait(1); return 0; }),

        ["stable"] = new(p => { StartInStable(p); return 0; }, RideEmbers, 60),
        ["brush in the hand"] = new(p => { Hold(p, eActivity.BRUSH); return 0; }, RideEmbers),
        ["food in the hand"] = new(p => { Hold(p, eActivity.FOOD); return 0; }, RideEmbers, 60),
        ["embers in the air"] = new(p =>
        {
            var game = StartInStable(p).m_MiniGameController!;
            int purse = EmberManager.Instance.CurrentEmbers;
            game.StartMiniGame(eActivity.FOOD, "");
            p.Wait(1.5f);
            return purse + Node.FindEverywhere<MiniGameEmber>().Where(it => it.EndPosition != default).Sum(it => it.EmberAmount) - EmberManager.Instance.CurrentEmbers;
        }, RideEmbers),
        ["armour for sale"] = new(p => { OpenPurchasePage(p, eActivity.ARMOR); return 0; }, RideEmbers),
        ["armour paid"] = new(p => { Buy(p, eActivity.ARMOR); p.Wait(0.2f); return 0; }, RideEmbers),
        ["armour in smoke"] = new(p => { Buy(p, eActivity.ARMOR); p.Until<StableView>(0.4f); return 0; }, RideEmbers),
        ["armour admired"] = new(p => { Buy(p, eActivity.ARMOR); p.Until<StableView>(3); return 0; }, RideEmbers),
        ["thought tapped"] = new(p => { TapThoughtBubble(p); return 0; }, RideEmbers),
        ["decoration paid"] = new(p => { Buy(p, eActivity.DECOR); p.Wait(0.2f); return 0; }, RideEmbers),
        ["decoration drops"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(0.3f); return 0; }, RideEmbers),
        ["decoration sized"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(3); DragDecoration(p); Headless.Wheel(Input.MousePosition, 4); p.Game.Frame(2); return 0; }, RideEmbers),
        ["decoration dragged"] = new(p => { Buy(p, eActivity.DECOR); p.Until<StableView>(3); DragDecoration(p); return 0; }, RideEmbers),
        ["food paid"] = new(p => { Buy(p, eActivity.FOOD); p.Wait(0.2f); return 0; }, RideEmbers, 60),
        ["stable closes"] = new(p => { StartInStable(p).m_HomeButton!.OnButtonFire(); p.Wait(0.15f); return 0; }, RideEmbers),
        ["stable opens the road"] = new(p => { StartInStable(p).PlayGame(); p.Wait(0.2f); return 0; }, RideEmbers),

        ["first video"] = new(p => { p.Game.Until(() => PlaySession.Top?.Key is "INTRO" or "NATIVE_MOVIE_PLAYER", 30); p.Wait(0.5f); return 0; }, FirstRideEmbers),
        ["front door"] = new(p => { WaitForLandingPage(p); return 0; }, FirstRideEmbers),
        ["first ride"] = new(p => { WaitForLandingPage(p); PlaySession.Flow.TriggerAction("NEXT_ACTION"); p.Until<GameSceneView>(6); return 0; }, FirstRideEmbers),
        ["first ride won"] = new(p => { WaitForLandingPage(p); PlaySession.Flow.TriggerAction("NEXT_ACTION"); p.Until<GameSceneView>(6); Win(); p.Until<RideEndView>(2); return 0; }, RideEmbers),
    };

    static GameSceneView Scene => (GameSceneView)PlaySession.Top!;
    static PlayerContext PlayerContext => Scene.PlayerContext;

    /// A player who knows the game and has a thousand embers.
    static void SetUpPlayer(PlaySession p, string settings = NoOffers, bool withAds = false)
    {
        var save = CustomSaveManager.Instance;
        save.HasCompletedNewFtux = save.HasViewedStable = save.HasViewedRoom = save.HasReceivedInternetTime = true;
        var stableSave = StableSaveManager.Instance;
        stableSave.BrushFtuxComplete = stableSave.FoodFtuxComplete = stableSave.ArmorFtuxComplete = stableSave.DecorFtuxComplete = stableSave.PlayButtonFtuxComplete = stableSave.EmberGameFtuxComplete = true;
        SaveManager.Instance.Save(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, true);
        SaveManager.Instance.Save(GameConstants.FREE_LOOP_COMPLETED_KEY, true);
        save.NextDailyRewardTime = Time.Utc.AddHours(5);
        EmberManager.Instance.SetTotalEmbers(1000);
        GiveFlowers(eCharacterId.LILY, 1);
        p.Game.Until(() => ConfigurationManager.Instance.ToString().Length > 200, 30);
        var configuration = JsonNode.Parse(ConfigurationManager.Instance.ToString())!.AsObject();
        foreach (var (key, value) in JsonNode.Parse(settings)!.AsObject()) configuration[key] = value?.DeepClone();
        ConfigurationManager.Instance.UpdateCustomFile(configuration.ToJsonString());
        if (withAds) PlaySession.EnableAds();
        SaveManager.Instance.Save();
    }

    static void GiveFlowers(eCharacterId horse, int flowers)
    {
        while (CustomAchievementManager.Instance.GetNbRewardsEarned(horse) < flowers) CustomAchievementManager.Instance.FindNextIncompleteAchievement(horse)!.IsCompleted = true;
    }

    static int StartRide(PlaySession p, string settings = NoOffers, bool withAds = false, int flowers = 1, int otherFlowers = 0)
    {
        SetUpPlayer(p, settings, withAds);
        foreach (var horse in eCharacterId.ALL) GiveFlowers(horse, horse == eCharacterId.LILY ? flowers : otherFlowers);
        SaveManager.Instance.Save();
        p.Go("GO_TO_GAME_SCENE", "GAME_SCENE", new()
        {
            [GameSceneView.PARAM_KEY_RIDE_DEFINITION] = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY), [eBiomeId.FLOWER_FIELDS], true, false, true, false),
        });
        return 0;
    }

    /// A gallop with thirty embers on the counter and a trophy that has just been announced.
    static int Gallop(PlaySession p, string settings = NoOffers, bool withAds = false, int flowers = 1, int otherFlowers = 0)
    {
        StartRide(p, settings, withAds, flowers, otherFlowers);
        p.Game.Until(() => FrameUpdateVariables.Speed >= 12, 40);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, Scene, eCollectibleId.PETALS_TOTAL, eCharacterId.LILY, 1000);
        PlayerContext.EmberUI.EmberCount = 30;
        p.Game.Until(() => TrophyManager.Instance.GetEarnedTrophies(true).Count > 0, 5);
        return 0;
    }

    static void GallopWithFriends(PlaySession p)
    {
        Gallop(p);
        FrameUpdateVariables.IsSideScrolling = true;
        p.Game.Until(() => Scene.m_ExtraGuardianSpawner!.m_ExtraGuardianRight.IsInMatchingState, 20);
    }

    static void Fall(PlaySession p)
    {
        var chasm = (RespawnObstacle)Scene.Node.Find<ObstacleGenerator>()!.FetchPathItem("Chasm")!;
        chasm.Reposition(FrameUpdateVariables.GetPointOnPath(12, 0.1f), new(0, 0, 1));
        p.Game.Seconds(0.3f);
        PlayerContext.OnPathItemCollision(chasm);
        p.Game.Seconds(0.4f);
    }

    static void Pause(PlaySession p)
    {
        Gallop(p);
        Scene.m_GameScenePause.OnPauseButtonFired();
        p.Until<PausePopupView>(1);
    }

    /// Loses the ride; the embers on the counter are paid out.
    static int Lose(PlaySession p, float delay = 0)
    {
        while (PlayerContext.PlayerHealth > 0) PlayerContext.m_HealthUI.LoseHeart();
        PlayerContext.SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        int owed = PlayerContext.EmbersCollected;
        p.Wait(delay);
        return owed;
    }

    static void BuyHearts(PlaySession p) => p.Until<InsertCoinsPopupView>(0.8f).m_EmberButton.OnButtonFire();
    static void Win() => PlayerContext.SetCurrentState(ePlayerStateId.SUCCESSFULRUN_STATE);

    static MainMenuView OpenMenu(PlaySession p)
    {
        if (!CustomSaveManager.Instance.HasCompletedNewFtux) SetUpPlayer(p);
        p.Go("GO_TO_MAIN_MENU", "MAIN_MENU");
        p.Game.Seconds(3);
        return (MainMenuView)PlaySession.Top!;
    }

    static void Tap(PlaySession p, Node node)
    {
        var position = StableFixture.ToScreen(node.Position);
        p.Game.Tap(position.X, position.Y);
    }

    static void WaitForLandingPage(PlaySession p)
    {
        p.Game.Until(() => PlaySession.Top?.Key == "LANDING_PAGE" && !PlaySession.Flow.IsBusy, 60);
        p.Wait(1);
    }

    static void OpenCrossPromotion(PlaySession p)
    {
        p.Game.Until(() => Hub.Button.VorelNetworkHubButtonManager.Current?.IsVorelNetworkHubButtonVisible() == true, 30);
        p.Wait(1.5f);
        Tap(p, Node.FindEverywhere<Hub.Button.VorelNetworkHubButton>().Single().m_Button!.Node);
        p.Game.Until(Hub.Services.VorelNetworkHubAdService.MoreVorelHubIsShowing, 20);
        p.Wait(1);
    }

    static DailyBonusPopupView.sDailyBonusLayout OpenDailyBonus(PlaySession p, bool withAd = false)
    {
        SetUpPlayer(p, withAd ? PresentForAd : NoOffers, withAd);
        CustomSaveManager.Instance.NextDailyRewardTime = Time.Utc.AddHours(-1);
        OpenMenu(p);
        p.Game.Until(() => PlaySession.Flow.TriggerAction("GO_TO_TREETOP_BONUS"), 30);
        return p.Until<DailyBonusPopupView>(2).CurrentLayout;
    }

    static void OpenEarnedTrophies(PlaySession p)
    {
        SetUpPlayer(p);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, p, eCollectibleId.PETALS_TOTAL, eCharacterId.LILY, 1000);
        List<Trophy> won = [];
        TrophyManager.Instance.GetCompletedUnearnedTrophies(won);
        foreach (var it in won) it.IsEarned = true;
        TrophyManager.Instance.OnRunCompleted();
        SaveManager.Instance.Save();
        OpenMenu(p);
        p.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        p.Game.Seconds(3);
    }

    static void TakeTrophy(PlaySession p)
    {
        OpenEarnedTrophies(p);
        Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.OnButtonFire();
    }

    static StoreView OpenStore(PlaySession p)
    {
        OpenMenu(p).ShowHorse(eCharacterId.MINT);
        return p.Until<StoreView>(2);
    }

    static StableView StartInStable(PlaySession p)
    {
        SetUpPlayer(p);
        p.Go("GO_TO_STABLE", "STABLE");
        p.Game.Seconds(3);
        return (StableView)PlaySession.Top!;
    }

    static void TakeItem(PlaySession p, eActivity activity, Func<StableBaseTrayItem, bool> isWanted)
    {
        var tray = StartInStable(p).m_StableScrollItemController!;
        Tap(p, Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node);
        p.Game.Seconds(4.5f);
        Tap(p, tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => isWanted(it) && tray.IsItemVisible(it)).ToBeDisplayed!);
    }

    static void Hold(PlaySession p, eActivity activity)
    {
        TakeItem(p, activity, it => it.Purchased);
        p.Game.Seconds(2);
    }

    static ItemPurchasePopupView OpenPurchasePage(PlaySession p, eActivity activity)
    {
        TakeItem(p, activity, it => !it.Purchased && it.Price < 900);
        return p.Until<ItemPurchasePopupView>(1);
    }

    static void Buy(PlaySession p, eActivity activity) => OpenPurchasePage(p, activity).m_ItemPurchaseButton.OnButtonFire();

    static void TapThoughtBubble(PlaySession p)
    {
        var hintManager = StartInStable(p).m_StableBubbleHintManager!;
        StableDataManager.Instance.DecreaseAppetite(eCharacterId.LILY, 0.5f);
        p.Game.Until(() => hintManager.m_BubbleHint.IsShowing, 60);
        p.Wait(1.2f);
        Tap(p, hintManager.m_BubbleHint.m_Bubbles[^1].Node);
    }

    // Uses a finger that no action uses, so that it keeps holding.
    static void DragDecoration(PlaySession p)
    {
        const int finger = 2;
        var from = StableFixture.ToScreen(StickerOnStageManager.Instance.StickersOnStage.First().Node.Position);
        Headless.Finger(finger, true, from);
        p.Game.Frame(2);
        for (int i = 1; i < 8; i++)
        {
            Headless.MoveFinger(finger, from + WholeGame.ToPixels(10 * i, 5 * i));
            p.Game.Frame();
        }
    }
}
