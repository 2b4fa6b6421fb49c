// Voice lines of the smaller menus, one class each.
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

/// <summary>A flower opens on its branch, and later on the menu's vine. It is announced only once.</summary>
public class BudBloomVoiceoverEventHandler : VoiceoverEventHandler
{
    static int s_announcedRide = -1;
    static BudBloomVoiceoverEventHandler() => PlayerStatics.OnReset(() => s_announcedRide = -1);  // the ride count restarts

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey != "EventPayoffStartred") return;
        int ride = CustomSaveManager.Instance.RunNumber;
        Say(ride == s_announcedRide ? "" : KeyOf(HorseOf(eventObject)), line =>
        {
            if (line != null) s_announcedRide = ride;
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

/// <summary>The end of a successful ride.</summary>
public class PayoffVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == "EventGameComplete") Say(Key.OUTRO_1, onStart, onEnd);
        else if (eventKey == "NEW_BRANCH_REVEAL_VO") Say(Key.FTUX_02_NEW_BRANCHES, onStart, onEnd);
        else if (eventKey == "BRANCH_COMPLETE_VO") Say(Key.COMPLETED_BRANCH, onStart, onEnd);
    }
}

/// <summary>The daily reward.</summary>
public class PopupVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == "DAILY_BONUS_VIEW_EVENT") Say(eventObject switch { 1 => Key.DAILY_BONUS_1, 2 => Key.DAILY_BONUS_2, _ => "" }, onStart, onEnd);
    }
}

/// <summary>The page of a locked horse.</summary>
public class StoreVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string STORE_VO_FORMAT = "{0}_STORE";

    static readonly Dictionary<eCharacterId, int> invitationCounts = [];
    static StoreVoiceoverEventHandler() => PlayerStatics.OnReset(invitationCounts.Clear);

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (eventKey == ItemPurchaseManager.TOO_DEAR_EVENT) SayTooExpensive(onStart, onEnd);
        if (eventKey != "STORE_OPEN_VO_EVENT") return;
        string line = HorseOf(eventObject) is { } horse ? NextInvitation(horse) : "";
        Reminder.TreatAsInstruction(line);
        Say(line, onStart, onEnd);
    }

    /// <summary>Varies the invitation with each call, so that the horse's page does not repeat what it said on the carousel.</summary>
    public static string NextInvitation(eCharacterId horse)
    {
        int count = invitationCounts.GetValueOrDefault(horse);
        invitationCounts[horse] = count + 1;
        return horse == eCharacterId.MINT && count % 2 == 1 ? Key.MINT_STORE_ALT : GetVariant(string.Format(STORE_VO_FORMAT, horse.Value), count);
    }
}
