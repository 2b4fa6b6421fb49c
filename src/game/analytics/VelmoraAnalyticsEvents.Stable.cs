using Vorel.Flow;

namespace Velmora.Analytics;

/// <summary>Events of a visit to the stable. What was bought and used is kept until the next visit, as the summary of a ride reports the brush and armor used.</summary>
public static partial class VelmoraAnalyticsEvents
{
    static readonly Dictionary<string, string> StableMenus = new()
    {
        ["BRUSH"] = "BrushesMenu",
        ["FOOD"] = "FoodMenu",
        ["DECOR"] = "DecorationMenu",
        ["ARMOR"] = "ArmorMenu",
        ["STORE"] = "Store",
    };

    static readonly List<string> _stableMenusVisited = [];
    static int _stableMenusVisitedCount;
    static string stableEntryPoint = "";

    public static List<string> BrushesPurchased { get; } = [];
    public static List<string> FruitsPurchased { get; } = [];
    public static List<string> DecoPurchased { get; } = [];
    public static List<string> ArmorPurchased { get; } = [];
    public static List<string> BrushesUsed { get; } = [];
    public static List<string> FruitsUsed { get; } = [];
    public static List<string> DecoUsed { get; } = [];
    public static List<string> ArmorUsed { get; } = [];

    /// <summary>Starts a visit. The entry point is stored now because the flow no longer knows it when the visit ends.</summary>
    public static void ResetStableValues()
    {
        stableEntryPoint = FlowManager.Current?.LastActiveViewKey ?? "";
        foreach (var list in (List<string>[])[BrushesPurchased, FruitsPurchased, DecoPurchased, ArmorPurchased, BrushesUsed, FruitsUsed, DecoUsed, ArmorUsed])
            list.Clear();
    }

    public static void AddStableMenuVisited(string menuName)
    {
        if (!StableMenus.TryGetValue(menuName, out string? menu) || _stableMenusVisited.Contains(menu)) return;
        _stableMenusVisited.Add(menu);
        _stableMenusVisitedCount++;
    }

    public static void CloseStable(string? exitTransition, string guardianName, int happinessPoints, string decorsOnStage)
    {
        LogEvent("CloseStable", new()
        {
            ["duration"] = EndTimer(),
            ["entry_point"] = EntryPoints.GetValueOrDefault(stableEntryPoint, NotAvailable),
            ["exit_reason"] = ExitReason(exitTransition),
            ["guardian"] = guardianName,
            ["list_menus_visited"] = JoinOrDefault(_stableMenusVisited, "NoMenusVisited"),
            ["nb_menus_visited_unique"] = Text(_stableMenusVisitedCount),
            ["list_brushes_purchased"] = JoinOrDefault(BrushesPurchased, "NoBrushesPurchased"),
            ["nb_brushes_purchased"] = Text(BrushesPurchased.Count),
            ["list_fruits_purchased"] = JoinOrDefault(FruitsPurchased, "NoFruitsPurchased"),
            ["nb_fruits_purchased"] = Text(FruitsPurchased.Count),
            ["list_decorations_purchased"] = JoinOrDefault(DecoPurchased, "NoDecorationsPurchased"),
            ["nb_decorations_purchased"] = Text(DecoPurchased.Count),
            ["list_armors_purchased"] = JoinOrDefault(ArmorPurchased, "NoArmorsPurchased"),
            ["nb_armors_purchased"] = Text(ArmorPurchased.Count),
            ["list_brushes_used"] = JoinOrDefault(BrushesUsed, "NoBrushesUsed"),
            ["list_fruits_fed"] = JoinOrDefault(FruitsUsed, "NoFruitsFed"),
            ["list_decorations_added"] = JoinOrDefault(DecoUsed, "NoDecorationsAdded"),
            ["list_total_decorations_used"] = string.IsNullOrEmpty(decorsOnStage) ? "NoDecorationsUsed" : decorsOnStage,
            ["list_armors_worn_list"] = JoinOrDefault(ArmorUsed, "NoArmorsWorn"),
            ["current_energy_percentage"] = Text(happinessPoints),
            ["nb_times_not_enough_embers"] = Text(NotEnoughEmbersPopupCount),
        });
        ResetStableVisit();
    }

    static void ResetStableVisit()
    {
        _stableMenusVisited.Clear();
        _stableMenusVisitedCount = NotEnoughEmbersPopupCount = 0;
    }
}
