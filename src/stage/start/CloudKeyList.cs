using Vorel.Saving.Cloud;

namespace Velmora.Stage;

/// <summary>What of the player's progress follows to other machines once the cloud is switched on.</summary>
sealed class CloudKeyList : StageModule
{
    const string Table = "VelmoraSaves";

    public override void Register(Catalogue catalogue) => catalogue.Asset("CloudSaving/CloudSaveKeys", () =>
    {
        var all = DataAsset.Make<CloudKeys>();
        all.Unite = ProgressElsewhere.Unite;
        all.Lists = ["BrushData", "ArmorData", "DecorData"];
        all.Keys =
        [
            new()
            {
                TableName = Table,
                SaveKeys =
                [
                    Secret("EmbersSaveKey.Embers", KeyValueType.Float), Secret("GameStatistics"),
                    Secret("BrushData"), Secret("FoodData"), Secret("ArmorData"), Secret("DecorData"), Secret("*_StableStickers"),
                    Secret("*_PURCHASED_WITH_EMBERS", KeyValueType.Int),
                    Secret("TROPHY_*", KeyValueType.Int), Secret("ACHIEVEMENT_COMPLETED_*", KeyValueType.Int),
                    Key("RUN_NUMBER"), Key("NUMBER_OF_RUNS_COMPLETED"),
                    Key("HAS_COMPLETED_NEW_FTUX"), Key("HAS_VIEWED_STABLE"), Key("HAS_USER_VISITED_ACHIEVEMENTS"),
                    Key("*_Ftux_Complete"), Key("HighScores", KeyValueType.String),
                    Key(Vorel.Localization.Configurations.UserPreferences.Keys.PreferredLocale, KeyValueType.String),
                ],
            },
        ];
        return all;
    });

    // Nothing that the game writes gives the one reading away: both sides are united.
    static KeyValue Key(string name, KeyValueType type = KeyValueType.Int) =>
        new() { KeyName = name, Type = type.ToString().ToUpperInvariant(), IsWildcard = TableKey.IsWildcard(name), CancelRead = false };

    static KeyValue Secret(string name, KeyValueType type = KeyValueType.String)
    {
        var it = Key(name, type);
        it.IsEncrypted = true;
        return it;
    }
}
