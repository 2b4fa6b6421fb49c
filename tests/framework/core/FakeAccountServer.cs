using System.Net;
using System.Text.Json.Nodes;

namespace Velmora.Tests.Framework;

/// Identifies players by their private ids and stores the contents of their tables.
sealed class FakeAccountServer : IDisposable
{
    readonly LocalServer server;
    public readonly Dictionary<string, string> Players = [];
    public readonly Dictionary<string, JsonObject> Held = [];
    public readonly List<string> Lines = [];
    public int Code = 200;

    public FakeAccountServer() => server = new(Respond);
    public string Address => server.Address;
    public void Dispose() => server.Dispose();
    public string Take()
    {
        lock (Lines)
        {
            string text = string.Join(" ", Lines);
            Lines.Clear();
            return text;
        }
    }

    void Respond(HttpListenerContext context)
    {
        var asked = context.Request;
        if (asked.HttpMethod == "GET")
        {
            string player = asked.QueryString["privateId"]!;
            AddLine(asked.QueryString["operation"]!);
            if (!Players.ContainsKey(player) && asked.QueryString["canAssignNewId"] == "True") Players[player] = "player" + Players.Count;
            LocalServer.Respond(context, Players.GetValueOrDefault(player, ""));
            return;
        }
        using var reader = new StreamReader(asked.InputStream);
        var body = JsonNode.Parse(reader.ReadToEnd())!;
        var content = JsonNode.Parse((string)body["content"]!)!;
        var keys = content["SaveKeys"]!.AsArray();
        AddLine($"{body["operation"]}({string.Join(",", keys.Select(it => it!["KeyName"]))})");
        if (Code != 200)
        {
            LocalServer.Respond(context, "", Code);
            return;
        }
        if ((string?)body["operation"] == "update")
            foreach (var it in keys) Held[(string)it!["KeyName"]!] = it.AsObject();
        else content["SaveKeys"] = new JsonArray([.. Held.Values.Select(it => it.DeepClone())]);
        LocalServer.Respond(context, content.ToJsonString());
    }

    void AddLine(string what) { lock (Lines) Lines.Add(what); }
}
