using Vorel.Analytics;
using Vorel.Patterns.Observer;

namespace Velmora.Analytics;

/// <summary>Telemetry events, one method for each counted step of the game.</summary>
public static class Telemetry
{
    public static void StableFTUX_Started(string activityName) => Log("StableFTUX.Started", ("activityName", activityName));
    public static void StableFTUX_Completed(string activityName) => Log("StableFTUX.Completed", ("activityName", activityName));
    public static void Tutorial_Started() => Log("Tutorial.Started");
    public static void Tutorial_Completed() => Log("Tutorial.Completed");
    public static void EndlessMode_Unlocked(string characterName) => Log($"EndlessMode_Unlocked.{characterName}.Paid");

    public static void Grooming_Started() => LogTwice("Grooming.Started");
    public static void Grooming_Completed() => LogTwice("Grooming.Completed");
    public static void Grooming_Steps(string step, string brushType, string ftuxBoolean) =>
        LogTwice("Grooming.Steps", ("step", step), ("brushType", brushType), ("ftuxBoolean", ftuxBoolean));
    public static void Feeding_Started() => LogTwice("Feeding.Started");
    public static void Feeding_Completed() => LogTwice("Feeding.Completed");
    public static void Feeding_Steps(string step, string foodType, string ftuxBoolean) =>
        LogTwice("Feeding.Steps", ("step", step), ("foodType", foodType), ("ftuxBoolean", ftuxBoolean));
    public static void ArmorSelection_Started() => LogTwice("ArmorSelection.Started");
    public static void ArmorSelection_Equipped(string armorType) => LogTwice("ArmorSelection.Equipped", ("armorType", armorType));
    public static void RoomDecoration_Started() => LogTwice("RoomDecoration.Started");
    public static void RoomDecoration_Placed(string decorationType) => LogTwice("RoomDecoration.Placed", ("decorationType", decorationType));
    public static void RoomDecoration_Steps(string step, string decorationType, string decorationMoved) =>
        LogTwice("RoomDecoration.Steps", ("step", step), ("decorationType", decorationType), ("decorationMoved", decorationMoved));

    public static void PurchaseFunnel(string name) => LogTwice("PurchaseFunnel", ("name", name));
    public static void IncentivizedAdFunnel(string name) => LogTwice("IncentivizedAdFunnel", ("name", name));
    public static void Character_Selected(string name) => LogTwice("Character.Selected", ("name", name));
    public static void MainMenu_LockedBox_Clicked(string name) => LogTwice("MainMenu.LockedBox.Clicked", ("name", name));
    public static void Collection_LockedBox_Clicked(string name) => LogTwice("Collection.LockedBox.Clicked", ("name", name));

    public static void Run_Started() => LogTwice("Run.Started");
    public static void Run_Completed(string highscore) => LogTwice("Run.Completed", ("highscore", highscore));
    public static void Run_Lost(string popupMenu) => LogTwice("Run.Lost", ("popupMenu", popupMenu));
    public static void Heart_Lost() => LogTwice("Heart.Lost");
    public static void SpecialPower_Activated(string name) => LogTwice("SpecialPower.Activated", ("name", name));
    public static void PayoffScene_SuccessRunTriggered(string doubleRewards) => LogTwice("PayoffScene.SuccessRunTriggered", ("doubleRewards", doubleRewards));
    public static void PayoffScene_LostRunTriggered(string hasRevived) => LogTwice("PayoffScene.LostRunTriggered", ("hasRevived", hasRevived));
    public static void DailyReward_Triggered(string numberOfConsecutiveBonuses, string watchedAd, string isOnline) =>
        LogTwice("DailyReward.Triggered", ("numberOfConsecutiveBonuses", numberOfConsecutiveBonuses), ("watchedAd", watchedAd), ("isOnline", isOnline));

    public static void Achievement_Triggered(string name) => LogTwice("Achievement.Triggered", ("name", name));
    public static void Achievement_Redeemed(string name) => LogTwice("Achievement.Redeemed", ("name", name));
    public static void Achievement_Complete() => LogTwice("Achievement.Complete");

    static Dictionary<string, string> Log(string name, params (string key, string value)[] parameters)
    {
        var table = new Dictionary<string, string>();
        foreach (var (key, value) in parameters) table[key] = value;
        table["custom"] = "True";
        VorelTelemetry.LogEvent(name, table, false);
        return table;
    }

    static void LogTwice(string name, params (string key, string value)[] parameters) =>
        VorelTelemetry.LogEvent(name + ".Paid", Log(name, parameters), false);
}

/// <summary>Observes a button. Has no event of its own, so it reports nothing.</summary>
public class TelemetryObserverHelper : Observer
{
    [Engine.Stored] public Subject? m_Subject;
    [Engine.Stored] public string m_ButtonName = "";

    protected override void OnCreated()
    {
        m_Subject?.RegisterObserver(this);
        if (m_ButtonName.Length == 0) m_ButtonName = Node.Name;
    }
}

public class TelemetryButtonHelper : TelemetryObserverHelper;
