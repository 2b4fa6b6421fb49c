using Vorel.Saving.Cloud;

namespace Velmora.Stage;

/// <summary>The player's progress that is synced to other machines once cloud saving is on.</summary>
sealed class CloudSaveKeys : StageModule
{
    const string TableName = "VelmoraSaves";

    public override void Register(AssetRegistry registry) => registry.AddAsset("CloudSaving/CloudSaveKeys", () =>
    {
        var all = DataAsset.Make<CloudKeys>();
        all.Merge = CloudProgress.Merge;
        all.MergedKeys = ["BrushData", "ArmorData", "DecorData"];
        all.Keys =
        [
            new()
            {
                TableName = TableName,
                SaveKeys =
                [
                    EncryptedKey("EmbersSaveKey.Embers", KeyValueType.Float), EncryptedKey("GameStatistics"),
                    EncryptedKey("BrushData"), EncryptedKey("FoodData"), EncryptedKey("ArmorData"), EncryptedKey("DecorData"), EncryptedKey("*_StableStickers"),
                    EncryptedKey("*_PURCHASED_WITH_EMBERS", KeyValueType.Int),
                    EncryptedKey("TROPHY_*", KeyValueType.Int), EncryptedKey("ACHIEVEMENT_COMPLETED_*", KeyValueType.Int),
                    Key("RUN_NUMBER"), Key("NUMBER_OF_RUNS_COMPLETED"),
                    Key("HAS_COMPLETED_NEW_FTUX"), Key("HAS_VIEWED_STABLE"), Key("HAS_USER_VISITED_ACHIEVEMENTS"),
                    Key("*_Ftux_Complete"), Key("HighScores", KeyValueType.String),
                    Key(Vorel.Localization.Configurations.UserPreferences.Keys.PreferredLocale, KeyValueType.String),
                ],
            },
        ];
        return all;
    });

    // Local changes never cancel reading from the cloud, because both sides are merged.
    static KeyValue Key(string name, KeyValueType type = KeyValueType.Int) =>
        new() { KeyName = name, Type = type.ToString().ToUpperInvariant(), IsWildcard = TableKey.IsWildcard(name), CancelRead = false };

    static KeyValue EncryptedKey(string name, KeyValueType type = KeyValueType.String)
    {
        var it = Key(name, type);
        it.IsEncrypted = true;
        return it;
    }
}
