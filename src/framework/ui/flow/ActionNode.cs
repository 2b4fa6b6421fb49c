using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>A named transition from one view to another, as defined in the flow document.</summary>
public sealed class ActionNode
{
    public const string ActionParam = "ACTION", FromParam = "FROM";

    public static class Keys
    {
        public const string Key = "key", View = "view", Loading = "loading", Popup = "popup", Reload = "reload", Reposition = "reposition",
            Overlay = "overlay", Queue = "queue", UnstackAllPopup = "unstackAllPopup", UnstackPreviousPopup = "unstackPreviousPopup";
    }

    public static class Defaults
    {
        public const bool Loading = false, Popup = false, Reload = false, Reposition = true, Overlay = true,
            Queue = false, UnstackAllPopup = false, UnstackPreviousPopup = false;
    }

    public string? Key { get; }
    public string? View { get; }
    public bool Loading { get; }
    public bool Popup { get; }
    public bool Reload { get; }
    public bool Reposition { get; }
    public FlowParameters Parameters { get; } = [];
    public bool Overlay { get; }
    public bool UnstackAllPopup { get; }
    public bool UnstackPreviousPopup { get; }
    public bool Queue { get; }

    public ActionNode(XElement action)
    {
        Key = FlowXml.Key(action);
        View = (string?)action.Attribute(Keys.View);
        Loading = FlowXml.Bool(action, Keys.Loading, Defaults.Loading);
        Popup = FlowXml.Bool(action, Keys.Popup, Defaults.Popup);
        Reload = FlowXml.Bool(action, Keys.Reload, Defaults.Reload);
        Reposition = FlowXml.Bool(action, Keys.Reposition, Defaults.Reposition);
        Overlay = FlowXml.Bool(action, Keys.Overlay, Defaults.Overlay);
        Queue = FlowXml.Bool(action, Keys.Queue, Defaults.Queue);
        UnstackAllPopup = FlowXml.Bool(action, Keys.UnstackAllPopup, Defaults.UnstackAllPopup);
        UnstackPreviousPopup = FlowXml.Bool(action, Keys.UnstackPreviousPopup, Defaults.UnstackPreviousPopup);
        AddParameter(ActionParam, Key);
        foreach (var parameter in action.Elements("parameter"))
            AddParameter(FlowXml.Key(parameter), FlowXml.Value(parameter));
    }

    public ActionNode(string? key, string? view, bool loading, bool popup, bool reload, bool reposition, bool overlay,
        bool unstackAllPopup, bool unstackPreviousPopup, bool queue)
    {
        Key = key;
        View = view;
        Loading = loading;
        Popup = popup;
        Reload = reload;
        Reposition = reposition;
        (Overlay, UnstackAllPopup, UnstackPreviousPopup, Queue) = (overlay, unstackAllPopup, unstackPreviousPopup, queue);
        AddParameter(ActionParam, key);
    }

    public void AddParameter(string parameterKey, object? value)
    {
        if (!Parameters.TryAdd(parameterKey, value))
            Log.Info($"A parameter with the key {parameterKey} already exists in the action {Key}");
    }

    public object? GetParameter(string parameterKey) => Parameters.GetValueOrDefault(parameterKey);
}
