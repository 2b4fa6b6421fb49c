using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.AgeGates.Configurations;

public class AgeGateConfiguration : FilterableConfiguration
{
    public static class Keys
    {
        public const string MaximumAge = "MaximumAge", MinimumAge = "MinimumAge", ShowCloseButton = "ShowCloseButton", AgeEnteredDelay = "AgeEnteredDelay",
            FullScreenCloseButtonEnabled = "FullScreenCloseButtonEnabled", DefaultAgeGateChallengeType = "DefaultAgeGateChallengeType",
            ShowESRBLogoInExitGate = "ShowESRBLogoInExitGate", ExitGateImages = "ExitGateImages", AgeGateOverrides = "AgeGateOverrides",
            Location = "Location", OverrideChallengeType = "OverrideChallengeType";
    }

    public static class Defaults
    {
        public const int MaximumAge = 114, MinimumAge = 0;
        public static readonly IReadOnlyList<string> ExitGateImages = ["APPLE", "CLOUD", "FLOWER", "HEART", "HOUSE", "LEAF", "AIRPLANE", "STAR", "SUN"];
    }

    readonly Dictionary<string, AgeGateChallengeType> overrides = [];

    public override string Key => "AgeGate";
    public int MaximumAge { get; private set; } = Defaults.MaximumAge;
    public int MinimumAge { get; private set; } = Defaults.MinimumAge;
    public bool ShowCloseButton { get; private set; } = true;
    public float AgeEnteredDelay { get; private set; }
    public bool FullScreenCloseButtonEnabled { get; private set; } = true;
    public AgeGateChallengeType AgeGateChallengeType { get; private set; }
    public bool ShowESRBLogoInExitGate { get; private set; } = true;
    public List<string> ExitGateImages { get; private set; } = [.. Defaults.ExitGateImages];

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile?.Values is not { } values) return;
        MaximumAge = values.GetValue(Keys.MaximumAge, Defaults.MaximumAge);
        MinimumAge = values.GetValue(Keys.MinimumAge, Defaults.MinimumAge);
        ShowCloseButton = values.GetValue(Keys.ShowCloseButton, true);
        AgeEnteredDelay = values.GetValue(Keys.AgeEnteredDelay, 0f);
        FullScreenCloseButtonEnabled = values.GetValue(Keys.FullScreenCloseButtonEnabled, true);
        ShowESRBLogoInExitGate = values.GetValue(Keys.ShowESRBLogoInExitGate, true);
        AgeGateChallengeType = Enum.TryParse(values[Keys.DefaultAgeGateChallengeType]?.ToString(), out AgeGateChallengeType type)
            ? AgeGate.GetChallengeType(type.ToString()) : default;
        ExitGateImages = values[Keys.ExitGateImages] is ArrayList images ? [.. images.OfType<string>()] : [.. Defaults.ExitGateImages];

        if (values[Keys.AgeGateOverrides] is not ArrayList entries) return;
        overrides.Clear();
        foreach (var entry in entries.OfType<Hashtable>())
        {
            if (entry[Keys.Location] is not string location) Log.Warning("Attempting to override Age Gate without a location");
            else if (entry[Keys.OverrideChallengeType] is not string name) Log.Warning("Attempting to override Age Gate without an overriden Challenge Type");
            else overrides[location.ToUpperInvariant()] = AgeGate.GetChallengeType(name);              // the last one for a location wins
        }
    }

    public AgeGateChallengeType GetLocationOverride(string location) => overrides.GetValueOrDefault(location, AgeGateChallengeType);
}
