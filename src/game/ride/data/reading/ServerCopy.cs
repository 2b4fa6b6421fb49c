using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>Ride data comes from a file of the data server's, whose newest copy may be damaged: then the built-in one serves.</summary>
static class ServerCopy
{
    /// <summary>The best copy on this machine. The callback hears of newer ones.</summary>
    public static JsonFile Local(string key, Action<DataServerRequest> callback)
    {
        bool isAsking = true;                         // offline the client answers at once, with this very copy
        JsonFile file = DataServerClient.GetJsonFileForKey(key, request =>
        {
            if (!isAsking) callback(request);
        });
        isAsking = false;
        return file;
    }

    public static JsonFile BuiltIn(string key)
    {
        JsonFile file = DataAsset.Make<JsonFile>();
        file.Initialize(JsonFile.DefaultPathWithKey(key, true) ?? "");
        return file;
    }

    /// <summary>None when the server had nothing to say, or nothing that can be read.</summary>
    public static JsonFile? Answer(DataServerRequest request)
    {
        if (request.DidError || string.IsNullOrEmpty(request.Data)) return null;
        JsonFile file = DataAsset.Make<JsonFile>();
        file.ParseFromString(request.Data);
        if (DynamicConfiguration.ContainsContent(file)) return file;
        ReportUnusable(request.Key);
        return null;
    }

    public static void ReportUnusable(string key) => Log.Error("The newest copy of " + key + " holds nothing to ride on. It is left aside.");
}
