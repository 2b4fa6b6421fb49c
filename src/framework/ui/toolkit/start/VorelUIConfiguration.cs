using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.UI.ButtonEffects.JSON;

namespace Vorel.UI.ButtonEffects.JSON
{
    /// <summary>The data server's settings for one button.</summary>
    public sealed class ButtonEffectsSettings
    {
        public static class Keys
        {
            public const string FlowAction = "FlowAction", UseAgeGate = "UseAgeGate";
        }

        readonly string? _flowAction = "";
        readonly bool? _useAgeGate;

        public ButtonEffectsSettings(Hashtable? json)
        {
            if (json == null) return;
            if (json.ContainsKey(Keys.FlowAction)) _flowAction = json[Keys.FlowAction] is null ? null : json.GetValue(Keys.FlowAction, "");
            if (json[Keys.UseAgeGate] is bool use) _useAgeGate = use;
        }

        public string? FlowAction => _flowAction;

        /// <summary>Leaves the value unchanged if the configuration has none.</summary>
        public void UseAgeGate(ref bool currentValue) => currentValue = _useAgeGate ?? currentValue;
    }
}

namespace Vorel.UI.Configurations
{
    /// <summary>Lets the data server change where buttons lead.</summary>
    public class VorelUIConfiguration : FilterableConfiguration
    {
        public const string ConfigFilename = "VorelUI";

        public static class Keys
        {
            public const string ButtonEffects = "ButtonEffects";
        }

        public static class Defaults
        {
            public static Dictionary<string, ButtonEffectsSettings> ButtonEffects => [];
        }

        readonly Dictionary<string, ButtonEffectsSettings> _buttonEffectsSettings = Defaults.ButtonEffects;

        public override string Key => ConfigFilename;
        public IReadOnlyDictionary<string, ButtonEffectsSettings> ButtonEffectsSettings => _buttonEffectsSettings;

        public override void LoadFromJsonFile(JsonFile? jsonFile)
        {
            if (jsonFile == null || !jsonFile.Values.ContainsKey(Keys.ButtonEffects)) return;
            _buttonEffectsSettings.Clear();
            if (jsonFile.Values[Keys.ButtonEffects] is not Hashtable entries) return;
            foreach (DictionaryEntry entry in entries)
                if (entry.Key is string { Length: > 0 } name) _buttonEffectsSettings[name] = new(entry.Value as Hashtable);
        }
    }
}
