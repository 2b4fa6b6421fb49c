using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>Which steps of the stable's tutorial the player has done.</summary>
public class StableSaveManager : Singleton<StableSaveManager>
{
    readonly SavedValue<bool> brush = new("Brush_Ftux_Complete", false);
    readonly SavedValue<bool> food = new("Food_Ftux_Complete", false);
    readonly SavedValue<bool> armor = new("Armor_Ftux_Complete", false);
    readonly SavedValue<bool> decor = new("Decor_Ftux_Complete", false);
    readonly SavedValue<bool> happiness = new("Happiness_Ftux_Complete", false);
    readonly SavedValue<bool> playButton = new("Play_Button_Ftux_Complete", false);
    readonly SavedValue<bool> emberGame = new("Ember_Game_Ftux_Complete", false);

    ISavedValue[] All => [brush, food, armor, decor, happiness, playButton, emberGame];

    public bool BrushFtuxComplete { get => brush.Value; set => brush.Value = value; }
    public bool FoodFtuxComplete { get => food.Value; set => food.Value = value; }
    public bool ArmorFtuxComplete { get => armor.Value; set => armor.Value = value; }
    public bool DecorFtuxComplete { get => decor.Value; set => decor.Value = value; }
    public bool FullHappinessMeterFtuxComplete { get => happiness.Value; set => happiness.Value = value; }
    public bool PlayButtonFtuxComplete { get => playButton.Value; set => playButton.Value = value; }
    public bool EmberGameFtuxComplete { get => emberGame.Value; set => emberGame.Value = value; }

    public bool AllStableFtuxComplete => DecorFtuxComplete && ArmorFtuxComplete && FoodFtuxComplete && BrushFtuxComplete;

    public void LoadStableData()
    {
        foreach (var it in All) it.Load();
    }

    public void SaveStableData()
    {
        foreach (var it in All) it.Save();
    }

    /// <summary>Keeps the play button's hint, which is never shown twice, not even after a reset.</summary>
    public void ResetStable()
    {
        foreach (var it in All)
            if (it != playButton) it.Reset();
        StableDataManager.Instance.Reset(false);
    }
}
