using System.Net;
using System.Text.Json.Nodes;

namespace Velmora.Tests.Framework;

/// Knows players by their private ids and keeps what their tables hold.
sealed class Accounts : IDisposable
{
    readonly LocalServer server;
    public readonly Dictionary<string, string> Players = [];
    public readonly Dictionary<string, JsonObject> Held = [];
    public readonly List<string> Diary = [];
    public int Code = 200;

    public Accounts() => server = new(Answer);
    public string Address => server.Address;
    public void Dispose() => server.Dispose();
    public string Take()
    {
        lock (Diary)
        {
            string text = string.Join(" ", Diary);
            Diary.Clear();
            return text;
        }
    }

    void Answer(HttpListenerContext context)
    {
        var asked = context.Request;
        if (asked.HttpMethod == "GET")
        {
            string player = asked.QueryString["privateId"]!;
            Note(asked.QueryString["operation"]!);
            if (!Players.ContainsKey(player) && asked.QueryString["canAssignNewId"] == "True") Players[player] = "player" + Players.Count;
            LocalServer.Say(context, Players.GetValueOrDefault(player, ""));
            return;
        }
        using var reader = new StreamReader(asked.InputStream);
        var body = JsonNode.Parse(reader.ReadToEnd())!;
        var content = JsonNode.Parse((string)body["content"]!)!;
        var keys = content["SaveKeys"]!.AsArray();
        Note($"{body["operation"]}({string.Join(",", keys.Select(it => it!["KeyName"]))})");
        if (Code != 200)
        {
            LocalServer.Say(context, "", Code);
            return;
        }
        if ((string?)body["operation"] == "update")
            foreach (var it in keys) Held[(string)it!["KeyName"]!] = it.AsObject();
        else content["SaveKeys"] = new JsonArray([.. Held.Values.Select(it => it.DeepClone())]);
        LocalServer.Say(context, content.ToJsonString());
    }

    void Note(string what) { lock (Diary) Diary.Add(what); }
}
