using Vorel.Flow;
using Vorel.UI.Configurations;

namespace Vorel.UI.ButtonEffects;

[Record]
public sealed class SerializeableKeyValuePair
{
    [Stored] public string _key = "", _value = "";
    public string Key { get => _key; set => _key = value; }
    public string Value { get => _value; set => _value = value; }
}

/// <summary>Opens another view by triggering a flow action.</summary>
public class FlowButtonEffect : VUIButtonEffect
{
    [Stored] public string? _action = "";
    [Stored] public SerializeableKeyValuePair[]? Parameters;

    public string? Action { get => _action; set => _action = value; }

    public override void OnConfigurationUpdated(VorelUIConfiguration? config)
    {
        if (config != null && config.ButtonEffectsSettings.TryGetValue(ConfigID, out var settings) && !string.IsNullOrEmpty(settings.FlowAction))
            _action = settings.FlowAction;
    }

    public override void OnButtonReleased(IVUIButton button) => TriggerFlowAction(_action, Parameters);

    public static void TriggerFlowAction(string? action, SerializeableKeyValuePair[]? parameters)
    {
        if (string.IsNullOrEmpty(action)) return;
        var flowParameters = ToDictionary(parameters);
        FlowManager.Current?.TriggerAction(action, flowParameters);
    }

    public static FlowParameters? ToDictionary(SerializeableKeyValuePair[]? parameters)
    {
        if (parameters is not { Length: > 0 }) return null;
        FlowParameters flowParameters = [];
        foreach (var it in parameters) flowParameters.Add(it.Key, it.Value);
        return flowParameters;
    }
}
