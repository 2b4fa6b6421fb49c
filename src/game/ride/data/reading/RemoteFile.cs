using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>Loads ride data from the data server's files. If the newest copy is damaged, the built-in one is used.</summary>
static class RemoteFile
{
    /// <summary>Returns the best copy on this machine. The callback receives newer ones.</summary>
    public static JsonFile LoadLocal(string key, Action<DataServerRequest> callback)
    {
        bool isRequesting = true;                     // offline, the client calls back at once, with this same copy
        JsonFile file = DataServerClient.GetJsonFileForKey(key, request =>
        {
            if (!isRequesting) callback(request);
        });
        isRequesting = false;
        return file;
    }

    public static JsonFile LoadBuiltIn(string key)
    {
        JsonFile file = DataAsset.Make<JsonFile>();
        file.Initialize(JsonFile.DefaultPathWithKey(key, true) ?? "");
        return file;
    }

    /// <summary>Returns null if the server sent nothing, or nothing that can be read.</summary>
    public static JsonFile? ReadResponse(DataServerRequest request)
    {
        if (request.DidError || string.IsNullOrEmpty(request.Data)) return null;
        JsonFile file = DataAsset.Make<JsonFile>();
        file.ParseFromString(request.Data);
        if (DynamicConfiguration.ContainsContent(file)) return file;
        ReportUnusable(request.Key);
        return null;
    }

    public static void ReportUnusable(string key) => Log.Error("Ignored the latest version of " + key + ": it contains nothing that can be ridden.");
}
