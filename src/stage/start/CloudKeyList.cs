using Vorel.Saving.Cloud;

namespace Velmora.Stage;

/// <summary>What of the player's progress follows to other machines once the cloud is switched on.</summary>
sealed class CloudKeyList : StageModule
{
    const string Table = "VelmoraSaves";

    public override void Register(Catalogue catalogue) => catalogue.Asset("CloudSaving/CloudSaveKeys", () =>
    {
        var all = DataAsset.Make<CloudKeys>();
        all.Keys =
        [
            new()
            {
                TableName = Table,
                SaveKeys =
                [
                    Key("EmbersSaveKey", KeyValueType.Float), Key("GameStatistics"), Key("BrushData"), Key("FoodData"), Key("ArmorData"), Key("DecorData"),
                    All("*_StableStickers"), All("*_PURCHASED_WITH_EMBERS", KeyValueType.Int), All("TROPHY_*", KeyValueType.Int),
                    Seen("RUN_NUMBER"), Seen("NUMBER_OF_RUNS_COMPLETED"), Seen("HAS_COMPLETED_NEW_FTUX"), Seen("HAS_VIEWED_STABLE"), Seen("HAS_USER_VISITED_ACHIEVEMENTS"),
                ],
            },
        ];
        return all;
    });

    static KeyValue Key(string name, KeyValueType type = KeyValueType.String) => new() { KeyName = name, Type = type.ToString().ToUpperInvariant(), IsEncrypted = true };

    static KeyValue Seen(string name) => new() { KeyName = name };

    static KeyValue All(string pattern, KeyValueType type = KeyValueType.String)
    {
        var it = Key(pattern, type);
        it.IsWildcard = true;
        return it;
    }
}
