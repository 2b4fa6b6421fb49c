using System.Text;
using Vorel.Configurations.Filtering;
using Vorel.Json;

namespace Vorel.Settings.Credits;

public class CreditsConfiguration : FilterableConfiguration
{
    public sealed class CreditsNode
    {
        public string? Name = "";
        public string[]? Entries = [];
        public CreditsNode?[]? Children = [];
    }

    public override string Key => "Credits";
    public string Content { get; private set; } = "";

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile?.Values["Credits"] is not ArrayList list) return;
        string json = new JsonTable { [Key] = list }.ToJson();
        if (JsonUtility.Read<Dictionary<string, List<CreditsNode?>>>(Key, json)?.GetValueOrDefault(Key) is not { Count: > 0 } nodes) return;
        StringBuilder text = new();
        Write(nodes, text);
        Content = text.ToString();
    }

    static void Write(IEnumerable<CreditsNode?> nodes, StringBuilder text)
    {
        foreach (var node in nodes)
        {
            if (node == null) continue;
            bool hasChildren = node.Children is { Length: > 0 };
            if (!string.IsNullOrEmpty(node.Name)) text.Append(node.Name).Append(hasChildren ? "\n\n" : "\n");
            foreach (string entry in node.Entries ?? []) text.Append(entry).Append('\n');
            if (hasChildren) Write(node.Children!, text);
            text.Append('\n');
        }
    }
}
