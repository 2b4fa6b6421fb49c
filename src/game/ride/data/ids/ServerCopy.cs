using Engine;
using Vorel.Json;

namespace Velmora;

/// Ride data comes from a file of the data server's, whose newest copy may be damaged: then the built-in one serves.
static class ServerCopy
{
    public static JsonFile BuiltIn(string key)
    {
        JsonFile file = DataAsset.Make<JsonFile>();
        file.Initialize(JsonFile.DefaultPathWithKey(key, true) ?? "");
        return file;
    }

    public static void ReportUnusable(string key) => Log.Error("The newest copy of " + key + " holds nothing to ride on. It is left aside.");
}
