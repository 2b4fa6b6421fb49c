using System.Net;
using System.Text.Json.Nodes;

namespace Velmora.Tests.Framework;

/// Identifies players by their private ids and stores the contents of their tables.
sealed class FakeAccountServer : IDisposable
{
    readonly LocalServer server;
    public readonly Dictionary<string, string> PublicIds = [];
    public readonly Dictionary<string, JsonObject> Records = [];
    public readonly List<string> Requests = [];
    public int StatusCode = 200;

    public FakeAccountServer() => server = new(Respond);
    public string Address => server.Address;
    public void Dispose() => server.Dispose();
    public string TakeRequests()
    {
        lock (Requests)
        {
            string text = string.Join(" ", Requests);
            Requests.Clear();
            return text;
        }
    }

    void Respond(HttpListenerContext context)
    {
        var request = context.Request;
        if (request.HttpMethod == "GET")
        {
            string privateId = request.QueryString["privateId"]!;
            AddRequest(request.QueryString["operation"]!);
            if (!PublicIds.ContainsKey(privateId) && request.QueryString["canAssignNewId"] == "True") PublicIds[privateId] = "player" + PublicIds.Count;
            LocalServer.Respond(context, PublicIds.GetValueOrDefault(privateId, ""));
            return;
        }
        using var reader = new StreamReader(request.InputStream);
        var body = JsonNode.Parse(reader.ReadToEnd())!;
        var content = JsonNode.Parse((string)body["content"]!)!;
        var keys = content["SaveKeys"]!.AsArray();
        AddRequest($"{body["operation"]}({string.Join(",", keys.Select(it => it!["KeyName"]))})");
        if (StatusCode != 200)
        {
            LocalServer.Respond(context, "", StatusCode);
            return;
        }
        if ((string?)body["operation"] == "update")
            foreach (var it in keys) Records[(string)it!["KeyName"]!] = it.AsObject();
        else content["SaveKeys"] = new JsonArray([.. Records.Values.Select(it => it.DeepClone())]);
        LocalServer.Respond(context, content.ToJsonString());
    }

    void AddRequest(string request) { lock (Requests) Requests.Add(request); }
}
