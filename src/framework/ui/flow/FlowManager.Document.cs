using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>The views, and the actions available in all of them, by key.</summary>
public readonly record struct FlowManagerXMLData(OrderedDictionary<string, ViewNode> Views, OrderedDictionary<string, ActionNode> FlowActions);

/// <summary>Parses the flow document.</summary>
public sealed partial class FlowManager
{
    /// <summary>Returns two empty tables if the document is invalid, so that nothing is launched from half a document.</summary>
    public static FlowManagerXMLData Load(string path)
    {
        try
        {
            var text = Resources.Load<TextAsset>(path) ?? throw new FileNotFoundException($"No flow document at {path}");
            var root = XDocument.Parse(text.Text).Root!;
            FlowXml.ReportUnknownAttributes(root);
            FlowDocumentSettings.Read(root);
            FlowManagerXMLData flow = new(LoadViews(root), LoadActions(root));
            foreach (string problem in FindInvalidReferences(flow)) Log.Warning($"In the flow document {path}, {problem}");
            return flow;
        }
        catch (Exception error)
        {
            Log.Warning($"The flow document {path} cannot be read: {error.Message}");
            return new([], []);
        }
    }

    // Reports errors that would otherwise go unnoticed: a button without effect, or a view that never opens.
    static IEnumerable<string> FindInvalidReferences(FlowManagerXMLData flow)
    {
        foreach (var view in flow.Views.Values)
        {
            if (view.Name is { } scene && !Scenes.Has(scene)) yield return $"{view.Key} has the scene \"{scene}\", and there is none";
            if (view.DefaultAction is { } defaultAction && !view.Actions.ContainsKey(defaultAction) && !flow.FlowActions.ContainsKey(defaultAction))
                yield return $"{view.Key} has the default action {defaultAction}, and there is none";
        }
        foreach (var action in flow.Views.Values.SelectMany(view => view.Actions.Values).Concat(flow.FlowActions.Values).Distinct())
            if (action.View is { Length: > 0 } view && !flow.Views.ContainsKey(view)) yield return $"{action.Key} leads to {view}, and there is none";
    }

    static OrderedDictionary<string, ActionNode> LoadActions(XElement root)
    {
        OrderedDictionary<string, ActionNode> actions = [];
        foreach (var element in root.Elements("action"))
        {
            var action = new ActionNode(element);
            if (!actions.TryAdd(action.Key!, action)) Log.Info($"An action with the key {action.Key} already exists in the FlowManager");
        }
        return actions;
    }

    // A base view may be defined after the views that inherit from it, so views are added in several passes.
    static OrderedDictionary<string, ViewNode> LoadViews(XElement root)
    {
        OrderedDictionary<string, ViewNode> views = [];
        var pending = root.Elements("view").ToList();
        while (pending.Count > 0)
        {
            int added = pending.RemoveAll(element => TryAddView(element, views));
            if (added > 0) continue;
            Log.Error("There are remaining views to be added, however no more views can be qualified. Fix your inheritance hierarchies!");
            break;
        }
        return views;
    }

    static bool TryAddView(XElement element, OrderedDictionary<string, ViewNode> views)
    {
        ViewNode view;
        if (FlowXml.Text(element, "base") is not { } baseKey) view = new(element);
        else if (views.TryGetValue(baseKey, out var baseView)) view = new(element, baseView);
        else return false;

        if (view.Key == null) throw new FormatException("Flow document: view without a key");
        if (views.TryAdd(view.Key, view)) return true;
        Log.Warning($"A view with the key {view.Key} already exists");
        return false;
    }

    /// <summary>Parses one parameter element. Numbers are read in the current culture.</summary>
    public static object? GetParameterValue(XElement parameter) => FlowXml.Value(parameter, CultureInfo.CurrentCulture);
}
