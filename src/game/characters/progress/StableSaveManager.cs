using Vorel.Patterns.Singleton;

namespace Velmora;

/// <summary>Which steps of the stable's tutorial the player has done.</summary>
public class StableSaveManager : Singleton<StableSaveManager>
{
    readonly Saved<bool> brush = new("Brush_Ftux_Complete", false);
    readonly Saved<bool> food = new("Food_Ftux_Complete", false);
    readonly Saved<bool> armor = new("Armor_Ftux_Complete", false);
    readonly Saved<bool> decor = new("Decor_Ftux_Complete", false);
    readonly Saved<bool> happiness = new("Happiness_Ftux_Complete", false);
    readonly Saved<bool> playButton = new("Play_Button_Ftux_Complete", false);
    readonly Saved<bool> emberGame = new("Ember_Game_Ftux_Complete", false);

    ISaved[] All => [brush, food, armor, decor, happiness, playButton, emberGame];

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

    /// <summary>The play button's hint is not shown twice, also after a reset.</summary>
    public void ResetStable()
    {
        foreach (var it in All)
            if (it != playButton) it.Forget();
        StableDataManager.Instance.Reset(false);
    }
}
