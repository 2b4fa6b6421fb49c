using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>Definition of a view in the flow document: its scene, its actions and its parameters.</summary>
public sealed class ViewNode
{
    public const float DefaultOverlayOffset = 1;

    public string? Key { get; private set; }
    public string? Name { get; private set; }
    public float? OverlayOffset { get; }
    public string? DefaultAction { get; private set; }
    public bool ExitsOnBack { get; private set; }
    public bool TrackTelemetry { get; }
    public bool ClearActionQueue { get; }
    public string? ContextName { get; private set; }
    /// <summary>Views that global actions often open from here. They are preloaded together with this one.</summary>
    public IReadOnlyList<string> PreloadedViews { get; } = [];
    public FlowParameters Parameters { get; } = [];
    public OrderedDictionary<string, ActionNode> Actions { get; } = [];

    public ViewNode(XElement view)
    {
        Key = (string?)view.Attribute("key");
        Name = (string?)view.Attribute("name");
        DefaultAction = (string?)view.Attribute("defaultAction");
        ExitsOnBack = (string?)view.Attribute("exitsOnBack") == "true";
        ContextName = FlowXml.Text(view, "contextName") ?? Name;
        TrackTelemetry = FlowXml.Bool(view, "trackTelemetry", true);
        OverlayOffset = FlowXml.Float(view, "overlayOffset", DefaultOverlayOffset);
        PreloadedViews = ((string?)view.Attribute("expects") ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        ClearActionQueue = FlowXml.Bool(view, "clearActionQueue", false);
        foreach (var parameter in view.Elements("parameter"))
            AddParameter(FlowXml.Key(parameter), FlowXml.Value(parameter));
        foreach (var action in view.Elements("action"))
            AddAction(new(action));
    }

    /// <summary>Inherits what the element does not define, except overlayOffset, trackTelemetry, clearActionQueue and expects.</summary>
    public ViewNode(XElement viewNode, ViewNode baseView) : this(viewNode)
    {
        Key ??= baseView.Key;
        Name ??= baseView.Name;
        DefaultAction ??= baseView.DefaultAction;
        if (FlowXml.Text(viewNode, "exitsOnBack") == null) ExitsOnBack = baseView.ExitsOnBack;
        ContextName ??= baseView.ContextName;
        foreach (var action in baseView.Actions.Values) AddAction(action);
        foreach (var (key, value) in baseView.Parameters) AddParameter(key, value);
    }

    public ViewNode(string key, string name, float? overlayOffset, bool exitOnBack, string? contextName, bool trackTelemetry)
    {
        Key = key;
        Name = name;
        OverlayOffset = overlayOffset;
        ExitsOnBack = exitOnBack;
        ContextName = contextName;
        TrackTelemetry = trackTelemetry;
    }

    public void AddParameter(string parameterKey, object? value)
    {
        if (!Parameters.TryAdd(parameterKey, value))
            Log.Info($"A parameter with the key {parameterKey} already exists in the view {Key}");
    }

    public void AddAction(ActionNode action)
    {
        if (!Actions.TryAdd(action.Key!, action))
            Log.Info($"An action with the key {action.Key} already exists in the view {Key}");
    }

    public object? GetParameter(string parameterKey) => Parameters.GetValueOrDefault(parameterKey);
    public ActionNode? GetAction(string actionKey) => Actions.GetValueOrDefault(actionKey);
}
