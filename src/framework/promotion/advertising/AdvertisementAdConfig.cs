namespace Vorel.Advertising.Configurations;

public static class AdvertisementAdConfig
{
    public enum eWarningViewAction { NONE, AGE_GATE, MESSAGE_BOX, MESSAGE_BOX_AGE_GATE, AGE_GATE_MESSAGE_BOX }

    /// <summary>Skips ads at some locations if one was shown at others.</summary>
    public readonly record struct ConditionalRule(IReadOnlyList<string?> LocationsCheckedForCondition,
        IReadOnlyList<string?> SkipDisplayForTheseLocations, IReadOnlyList<string?> ServicesToCheck)
    {
        public static readonly ConditionalRule Empty = new(["LocationName1"], ["LocationName2"], ["DefaultService1", "DefaultService2"]);

        public static ConditionalRule FromHashtable(Hashtable? table) => new(
            ReadStrings(table, nameof(LocationsCheckedForCondition)) ?? Empty.LocationsCheckedForCondition,
            ReadStrings(table, nameof(SkipDisplayForTheseLocations)) ?? Empty.SkipDisplayForTheseLocations,
            ReadStrings(table, nameof(ServicesToCheck))?.ConvertAll(it => it?.ToUpperInvariant()) ?? Empty.ServicesToCheck);

        static List<string?>? ReadStrings(Hashtable? table, string key) =>
            table?[key] is ArrayList list ? [.. list.Cast<object?>().Select(it => it as string)] : null;
    }
}
