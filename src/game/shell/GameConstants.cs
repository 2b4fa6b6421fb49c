namespace Velmora;

/// <summary>Constants shared by several screens.</summary>
public static class GameConstants
{
    public const string IN_GAME_LOCATION = "InGame", MAIN_MENU_LOCATION = "MainMenu";
    public const string ADVERTISEMENT_PAUSE_LOCATION = "Pause", ADVERTISEMENT_FAIL_LOCATION = "Fail", ADVERTISEMENT_STABLE_LOCATION = "Stable";
    public const string FREE_LOOP_COMPLETED_KEY = "FreeLoopCompleted", ANDROID_QUALITY_KEY = "ANDROID_QUALITY";
    public const string GO_TO_TREETOP_DAILY_BONUS_ACTION = "GO_TO_TREETOP_BONUS", GO_TO_SPLASH_KEY = "GO_TO_SPLASH", FLOW_CLOSE_ACTION_KEY = "CLOSE";
    public const string RETURNING_USER_TYPE = "1.0";
    public const float IPHONE_SCREEN_SIZE = 5.56f;                      // inches
    public const long MIN_DEVICE_SPACE_REQUIRED = 5 << 20;                                 // bytes; the saved games and some margin
    public const string USING_SHAPE_GATE_FOR_INCENTIVIZED_AD_KEY = "UseShapeGateForIncentivizedAd";
    public const string LIST_OF_COUNTRIES_WITH_NO_INCENTIVIZED_GATE = "ListOfCountriesWithNoIncentivizedGate";
}
