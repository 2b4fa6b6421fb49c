using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Flow;
using Vorel.Platforms.Applications;

namespace Velmora;

/// <summary>Chooses the first screen: new players ride at once, others go to the daily reward at the great tree, or else to the carousel.</summary>
public class FTUXTransitionView : View
{
    public const string GO_TO_GAME_SCENE_ACTION = "GO_TO_GAME_SCENE", GO_TO_TREETOP_ACTION = "GO_TO_TREETOP";

    // numbers of the first version's flowers, by the armor that replaces them
    static readonly string[] HEAD_ARMOR_NAMES = ["04", "06"], BODY_ARMOR_NAMES = ["01", "03", "05", "07"], LEGS_ARMOR_NAMES = ["02"];

    string m_OnSkipOrCompleteAction = GO_TO_TREETOP_ACTION;

    /// <summary>True from the first time that a player got this far.</summary>
    public static bool HasStartedBefore => CustomSaveManager.Instance is { UserType.Length: > 0 } or { HasCompletedNewFtux: true };

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        MainMenuView.HasPendingReward = DailyRewardSchedule.IsReady && PayoffController.IsTreetopPending;     // the tree first shows what was missed
        m_OnSkipOrCompleteAction = DailyRewardSchedule.IsReady && !PayoffController.IsTreetopPending ? GO_TO_TREETOP_ACTION : TreetopView.GO_TO_MAIN_MENU_ACTION;
        var save = CustomSaveManager.Instance;
        if (!save.HasCompletedNewFtux)
        {
            if (string.IsNullOrEmpty(save.UserType))
            {
                bool isNew = CustomAchievementManager.Instance.GetNbRewardsEarned() < 1;
                save.UserType = isNew ? GetVersion() : GameConstants.RETURNING_USER_TYPE;
                if (!isNew) RewardArmor();
            }
            m_OnSkipOrCompleteAction = GO_TO_GAME_SCENE_ACTION;
        }
        FlowManager.Instance.TriggerAction(m_OnSkipOrCompleteAction);
    }

    public static string GetVersion()
    {
        string? revision = CoreServices.Get<IApplicationService>()?.Revision;
        return string.IsNullOrWhiteSpace(revision) ? "dev" : revision + " " + revision;
    }

    /// <summary>Gives players of the first version armor for the flowers they had won, and unlocks the horses that won them.</summary>
    public static void RewardArmor()
    {
        foreach (var horse in eCharacterId.ALL)
        {
            var won = CustomAchievementManager.Instance.GetAllAchievementsForCharacter(horse).FindAll(it => it.IsCompleted);
            foreach (var flower in won)
            {
                if (HEAD_ARMOR_NAMES.Any(flower.Name.Contains)) RewardCharacterArmor(horse, eBodyPartId.HEAD);
                if (BODY_ARMOR_NAMES.Any(flower.Name.Contains)) RewardCharacterArmor(horse, eBodyPartId.BODY);
                if (LEGS_ARMOR_NAMES.Any(flower.Name.Contains)) RewardCharacterArmor(horse, eBodyPartId.LEGS);
            }
            if (won.Count > 0) StoreExtensions.PurchaseCharacterWithEmbers(horse);
        }
    }

    public static void RewardCharacterArmor(eCharacterId characterId, eBodyPartId bodyPart) => StableDataManager.Instance.BuyItem(
        string.Format(eArmourId.ARMOUR_ID_FORMAT, characterId.Value, eArmourId.eEnhancement.POWERUP, bodyPart.Value),
        ActivityScrollableObject.eActivity.ARMOR, 1);
}
