using TrophySystem;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.Services;
using Vorel.UI.Views.Dialogs;

namespace Velmora;

public static partial class GenericFunctions
{
    public const string GO_TO_GAME_FLOW_KEY = "GO_TO_GAME_SCENE";
    const string ResetCompleteKey = "RESET_ALL_COMPLETE";

    /// <summary>Resets the game, shows a message, and starts a ride once it is closed.</summary>
    public static void ResetGame()
    {
        ResetProgress();
        var dialog = DialogBuilder.CreateNotice(CoreServices.Get<ILocalizationService>()?.GetText(ResetCompleteKey, ResetCompleteKey) ?? "");
        dialog.Closed += () => FlowManager.Instance.TriggerAction(GO_TO_GAME_FLOW_KEY);
        dialog.ShowDialog();
    }

    /// <summary>Resets progress, but not purchases, embers, settings or the daily reward.</summary>
    internal static void ResetProgress()
    {
        CustomSaveManager.Instance.ResetGame();
        StableSaveManager.Instance.ResetStable();
        CustomAchievementManager.Instance.Reset();
        GameStatistics.Instance.ResetAll();
        TrophyManager.Instance.ResetAll();
        PlayerStatics.Reset();
        Vorel.Saving.SaveManager.Instance.Save(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false);
        Vorel.Saving.SaveManager.Instance.Save(Vorel.CrossPromo.CrossPromoDrawer.GAME_LOOPS_COUNT_KEY, 0);
    }
}
