// What is said in the smaller menus: one table each.
using Vorel.Achievements;
using Vorel.Audio.Voiceovers.Assets;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

public class AchievementVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == "ACHIEVEMENTS_ACCESSED_FIRST_TIME_NO_TROPHY") Say(Key.ACHIEVEMENTS_SCREEN, onStart, onEnd);
        else if (eventKey == "COLLECT_TROHPY_FTUX") Say(Key.FTUX_18_COLLECT, onStart, onEnd);
    }
}

/// <summary>A flower opens, on its branch and later on the menu's vine. Who has heard of it there is not told again.</summary>
public class BudBloomVoiceoverEventHandler : VoiceoverEventHandler
{
    static int s_toldRide = -1;
    static BudBloomVoiceoverEventHandler() => Memory.OnNextChild(() => s_toldRide = -1);       // rides are counted anew

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey != "EventPayoffStartred") return;
        int ride = CustomSaveManager.Instance.RunNumber;
        Say(ride == s_toldRide ? "" : KeyOf(HorseOf(eventObject)), line =>
        {
            if (line != null) s_toldRide = ride;
            onStart?.Invoke(line);
        }, onEnd);
    }

    static string KeyOf(eCharacterId? horse)
    {
        if (horse is null) return "";
        if (CustomAchievementManager.Instance.GetNbRewardsEarned(horse) == 1) return "FIRST_FLOWER_AWARDED_" + Key.NameOf(horse);
        return CustomAchievementManager.Instance.AreAllAchievementsEarned(horse) ? "" : Key.FLOWER_AWARDED_RANDOM;
    }
}

/// <summary>The end of a good ride.</summary>
public class PayoffVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == "EventGameComplete") Say(Key.OUTRO_1, onStart, onEnd);
        else if (eventKey == "NEW_BRANCH_REVEAL_VO") Say(Key.FTUX_02_NEW_BRANCHES, onStart, onEnd);
        else if (eventKey == "BRANCH_COMPLETE_VO") Say(Key.COMPLETED_BRANCH, onStart, onEnd);
    }
}

/// <summary>The daily present.</summary>
public class PopupVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == "DAILY_BONUS_VIEW_EVENT") Say(eventObject switch { 1 => Key.DAILY_BONUS_1, 2 => Key.DAILY_BONUS_2, _ => "" }, onStart, onEnd);
    }
}

/// <summary>A horse that has not joined yet.</summary>
public class StoreVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string STORE_VO_FORMAT = "{0}_STORE";

    static readonly Dictionary<eCharacterId, int> visits = [];
    static StoreVoiceoverEventHandler() => Memory.OnNextChild(visits.Clear);

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == ItemPurchaseManager.TOO_DEAR_EVENT) SayTooDear(onStart, onEnd);
        if (eventKey != "STORE_OPEN_VO_EVENT") return;
        string line = HorseOf(eventObject) is { } horse ? Invitation(horse) : "";
        Reminder.Asks(line);
        Say(line, onStart, onEnd);
    }

    /// <summary>A wish is looked at often, and what it said on the carousel it does not say again on its card.</summary>
    public static string Invitation(eCharacterId horse)
    {
        int visit = visits.GetValueOrDefault(horse);
        visits[horse] = visit + 1;
        return horse == eCharacterId.MINT && visit % 2 == 1 ? Key.MINT_STORE_ALT : InOtherWords(string.Format(STORE_VO_FORMAT, horse.Value), visit);
    }
}
