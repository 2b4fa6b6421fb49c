using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Key = Velmora.VoiceoverResourcesData;

namespace Velmora;

/// <summary>Voice lines of the stable: brushing, feeding, decorating, armor, and how the horse feels.</summary>
public class StableVoiceoverEventHandler : VoiceoverEventHandler
{
    public const string ACTIVITY = "INACTIVITY_VO_EVENT", CANCEL_VO = "CANCEL_VO_EVENT", INACTIVITY_IN_ACTIVITY_VO_EVENT = "INACTIVITY_IN_ACTIVITY";
    public const string DECORATIVE_ITEM_DESCRIPTION_VO = "DECORATIVE_ITEM_DESCRIPTION_VO", DECORATION_VO_FORMAT = "DECOR_{0}_DESC";

    // Lines that only make sense while their shelf is open.
    static readonly string[] ShelfLines = [Key.FTUX_04_GROOMING, Key.FTUX_07_ENERGY, Key.FTUX_08_FEEDING, Key.FTUX_11_ROOM_DECOR, Key.FTUX_12_PLACE_DECOR,
        Key.FTUX_13_ARMOR, Key.FTUX_14_ARMOR_CONIFRM, Key.FTUX_15_ENHANCE_DOCK, Key.ARMOR_EMBER, Key.ARMOR_HEART, Key.ARMOR_PETAL, Key.ARMOR_POWERUP,
        Key.ENHANCEMENT_EMBER, Key.ENHANCEMENT_HEART, Key.ENHANCEMENT_PETAL, Key.ENHANCEMENT_POWERUP];

    static readonly Dictionary<string, int> nextPraises = [];
    static int playButtonHintCount;

    static StableVoiceoverEventHandler() => PlayerStatics.OnReset(() =>
    {
        playButtonHintCount = 0;
        nextPraises.Clear();
    });

    // Several horses may be cared for between two rides. Starts at another variant after each launch.
    static string NextPraise(string line)
    {
        int index = nextPraises.GetValueOrDefault(line, CustomSaveManager.Instance.RunNumber);
        nextPraises[line] = index + 1;
        return GetVariant(line, index);
    }

    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        switch (eventKey)
        {
            case INACTIVITY_IN_ACTIVITY_VO_EVENT:
                HintWhileIdle(eventObject, onStart, onEnd);
                return;
            case "HAPPINESS_VO_EVENT":
                Say(eventObject switch { <= 0f => Key.ENERGY_EMPTY, < 0.111f => Key.ENERGY_LOW, >= 1f => NextPraise(Key.ENERGY_FULL), _ => "" }, null, null);
                return;
        }
        string? key = eventKey switch
        {
            "FIRST_TIME_VISIT_EVENT" => Key.FTUX_03_WHEEL,
            "WHEEL_HINT_EVENT" => Key.WHEEL_HINT,
            "FIRST_TIME_GROOMING_EVENT" => Key.FTUX_04_GROOMING,
            "FIRST_TIME_FEEDING_VO" => Key.FTUX_08_FEEDING,
            "FIRST_TIME_HAPPY_VO_EVENT" => Key.FTUX_10_FULL_ENERGY,
            "PLAY_BUTTON_FTUX_VO" => WithBackoff(++playButtonHintCount, Key.FTUX_16_RUN_BUTTON),
            StableHintManager.HUNGRY_VO_EVENT => GetVariant(Key.ENERGY_LOW),
            ArmourLegend.EVENT_EXPLAINED => (eventObject as string)?.ToUpperInvariant() ?? "",                  // icons are named like their lines
            "BRUSH_GAME_DONE_VO_EVENT" when eventObject is Key.FTUX_06_GROOMING_DONE => NextPraise(Key.FTUX_06_GROOMING_DONE),
            "POINT_AT_OBJECT_STATE_VO" or "BRUSH_GAME_DONE_VO_EVENT" => eventObject as string ?? "",
            "ACTIVITY_CHANGED_EVENT" => eventObject switch
            {
                ActivityScrollableObject.eActivity.ARMOR => Key.FTUX_13_ARMOR,
                ActivityScrollableObject.eActivity.DECOR => Key.FTUX_11_ROOM_DECOR,
                _ => "",
            },
            DECORATIVE_ITEM_DESCRIPTION_VO => eventObject is string item ? string.Format(DECORATION_VO_FORMAT, item) : "",
            _ => null,
        };
        if (key is null) return;
        if (eventKey == "ACTIVITY_CHANGED_EVENT")
            foreach (string line in ShelfLines) VoiceoverManager.Instance.Cancel(GetVoiceoverResource(line));                  // that shelf is closed
        if (eventKey != "WHEEL_HINT_EVENT") VoiceoverManager.Instance.CancelDelayed(GetVoiceoverResource(Key.WHEEL_HINT));      // no longer needed
        Say(key, onStart, onEnd);
    }

    // The hint's own delay serves as the idle timeout: a touch cancels it, and the end of the touch requests it again.
    static void HintWhileIdle(object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        if (GetEntry(eventObject, CANCEL_VO) is not bool isCanceled) return;
        var hint = GetVoiceoverResource(GetEntry(eventObject, ACTIVITY) switch
        {
            ActivityScrollableObject.eActivity.BRUSH => Key.FTUX_05_GROOMING_HINT,
            ActivityScrollableObject.eActivity.FOOD => Key.FTUX_09_FEEDING_HINT,
            _ => "",
        });
        if (isCanceled) VoiceoverManager.Instance.CancelDelayed(hint);
        else PlayVO(hint, onStart, onEnd);
    }
}

/// <summary>Voice lines right after a purchase.</summary>
public class ItemPurchaseVoiceoverEventHandler : VoiceoverEventHandler
{
    protected override void HandleEventKey(string? eventKey, object? eventObject, Action<VoiceoverResource?>? onStart, Action<VoiceoverResource?>? onEnd)
    {
        switch (eventKey)
        {
            case "DECORATION_PURCHASED_EVENT":
                Say(Key.FTUX_12_PLACE_DECOR, onStart, onEnd);
                break;
            case ItemPurchaseManager.TOO_DEAR_EVENT:
                SayTooExpensive(onStart, onEnd);
                break;
            case "FIRST_TIME_ARMOUR_EVENT":
                Say(Key.FTUX_14_ARMOR_CONIFRM, null, null);
                break;
            case "ARMOR_PURCHASED_EVENT":
                Say(eventObject switch
                {
                    eArmourId.eEnhancement.PETAL => Key.ARMOR_PETAL,
                    eArmourId.eEnhancement.POWERUP => Key.ARMOR_POWERUP,
                    eArmourId.eEnhancement.HEART => Key.ARMOR_HEART,
                    eArmourId.eEnhancement.EMBER => Key.ARMOR_EMBER,
                    _ => "",
                }, onStart, onEnd);
                break;
        }
    }
}
