using System.Text;
using System.Text.Json;
using Vorel.Analytics;
using Vorel.Debugging;
using Vorel.Json;

namespace Vorel.Saving.Cloud;

/// <summary>The four requests to the account server. Exactly one of the two callbacks runs, on the main thread.</summary>
public static class CloudRequest
{
    const string DebugTag = "CloudSaving", ReadOperation = "read", UpdateOperation = "update";
    const int MaxLoggedLength = 1000;

    /// <summary>Gets the public id for a private one. The server may assign a new one.</summary>
    public static void Validate(string url, string userId, string privateId,
        string accountTableName, bool canAssignNewId, Action<string>? onCompleted, Action<CloudRequestError>? onError)
    {
        if (string.IsNullOrEmpty(userId) && !canAssignNewId) onCompleted?.Invoke("");
        else
            GetWebRequest(url, userId,
                $"&privateId={Escape(privateId)}&accountTable={Escape(accountTableName)}&canAssignNewId={canAssignNewId}", "validate", id =>
                {
                    if (IsValidId(id)) onCompleted?.Invoke(id);
                    else ReportError("The account server did not return a valid ID.", WebResult.BadData, onError);
                }, onError);
    }

    // Rejects the login page of a public network, and words such as "null", which would be the same for all players.
    static bool IsValidId(string id) => id.Length == 0 || id == Escape(id) && id.Any(char.IsAsciiDigit);

    public static void DoesIdExist(string url, string userId, string tableName, Action<bool>? onCompleted, Action<CloudRequestError>? onError) =>
        DoesIdExist(url, userId, tableName, false, onCompleted, onError);

    public static void DoesIdExist(string url, string userId, string tableName, bool consistentRead, Action<bool>? onCompleted, Action<CloudRequestError>? onError)
    {
        const string operation = "CloudRequest.DoesIdExist operation.";
        if (string.IsNullOrEmpty(userId)) ReportError("Invalid userId used when performing the " + operation, WebResult.NoConnection, onError);
        else if (onCompleted == null)
            ReportError($"Invalid completed callback used when performing the {operation} You must listen for a response from the server.",
                WebResult.NoConnection, onError);
        else GetWebRequest(url, userId, $"&accountTable={Escape(tableName)}&consistentRead={consistentRead}", "doesidexist", response =>
        {
            if (bool.TryParse(response, out bool exists)) onCompleted(exists);
            else ReportError($"The server is not returning a valid response when performing the {operation} Server sent back: {response}",
                WebResult.BadData, onError);
        }, onError);
    }

    public static void Read(string url, string userId, TableKey tableKey, Action<TableKey>? onCompleted, Action<CloudRequestError>? onError) =>
        PutWebRequest(url, userId, "", "", ReadOperation, tableKey, onCompleted, onError);

    public static void Update(string url, string userId, string privateId,
        string accountTableName, TableKey tableKey, Action<TableKey>? onCompleted, Action<CloudRequestError>? onError) =>
        PutWebRequest(url, userId, privateId, accountTableName, UpdateOperation, tableKey, onCompleted, onError);

    static string Escape(string? text) => Uri.EscapeDataString(text ?? "");

    static void ReportError(string message, WebResult result, Action<CloudRequestError>? onError, long code = 0, TableKey? table = null)
    {
        Log.Error(message);
        onError?.Invoke(new(message, result, code, table));
    }

    // The ids identify a player: they are sent encrypted or not at all.
    static bool IsSecure(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) && (address.Scheme == Uri.UriSchemeHttps || address.IsLoopback);

    public static void GetWebRequest(string url, string userId, string customParameters,
        string operation, Action<string>? onCompleted, Action<CloudRequestError>? onError)
    {
        operation = operation.ToLowerInvariant();
        if (!string.IsNullOrEmpty(customParameters) && customParameters[0] != '&')
        {
            Log.Error($"GetWebRequest operation: '{operation}' attempted with invalid customParameters: '{customParameters}'. Missing '&' detected. "
                + "Use the following format: &ParameterName=ParameterValue&SecondParameter=SecondValue");
            onError?.Invoke(new("Invalid customParameters", WebResult.NoConnection, 0, null));
            return;
        }
        Send(new("GET", $"{url}?userId={Escape(userId)}&operation={Escape(operation)}{customParameters}"),
            url, operation, null, onError, request => onCompleted?.Invoke(Encoding.UTF8.GetString(request.Data)));
    }

    public static void PutWebRequest(string url, string userId, string privateId,
        string accountTableName, string operation, TableKey tableKey, Action<TableKey>? onCompleted, Action<CloudRequestError>? onError)
    {
        operation = operation.ToLowerInvariant();
        TableKey content = new()
            { TableName = tableKey.TableName, SaveKeys = [.. tableKey.SaveKeys.Where(it => !it.IsWildcard).Select(it => new KeyValue(it))] };
        foreach (var it in content.SaveKeys)
        {
            // 0.0m, because only a decimal is written with its decimal point
            if (operation == ReadOperation)
                it.Value = it.HasType(KeyValueType.String) ? "" : it.HasType(KeyValueType.Int) ? 0 : it.HasType(KeyValueType.Float) ? 0.0m : it.Value;
            else if (operation == UpdateOperation && it.HasType(KeyValueType.String)) it.Value = Encoding.UTF8.GetBytes(it.Text);
        }
        Dictionary<string, string> body = new()
        {
            ["operation"] = operation, ["userId"] = userId, ["privateId"] = privateId, ["accountTable"] = accountTableName,
            ["tableName"] = content.TableName, ["content"] = JsonUtility.Write(content),
        };
        var request = new WebRequest("PUT", url) { Body = Encoding.UTF8.GetBytes(JsonUtility.Write(body)), ContentType = "application/json" };
        Send(request, url, operation, tableKey, onError, _ =>
        {
            if (onCompleted == null) return;
            string response = Encoding.UTF8.GetString(request.Data);
            if (Decode(response) is { } table)
            {
                ReadValues(table, operation);
                onCompleted(table);
            }
            else
                ReportError("Server received table key data is unable to be deserialized. Raw data is: " + response[..Math.Min(response.Length, MaxLoggedLength)],
                    WebResult.BadData, onError, request.StatusCode, tableKey);
        });
    }

    static void Send(WebRequest request, string url, string operation, TableKey? table, Action<CloudRequestError>? onError, Action<WebRequest> onResponse)
    {
        if (!IsSecure(url))
        {
            ReportError($"The account server's URL must use https: {url}", WebResult.NoConnection, onError, 0, table);
            return;
        }
        double start = Time.WallClock;
        request.Send().Done += () =>
        {
            SendOperationTelemetry((float)(Time.WallClock - start), operation, request.Result == WebResult.Done);
            if (request.Result == WebResult.Done) onResponse(request);
            else onError?.Invoke(new(request, table));
        };
    }

    static TableKey? Decode(string response)
    {
        try
        {
            var table = JsonUtility.Read<TableKey>(response);
            if (table?.SaveKeys == null || table.TableName == null || table.SaveKeys.Exists(it => it?.KeyName == null)) return null;
            foreach (var it in table.SaveKeys)
                if (it.Value is JsonElement value) it.Value = value.ValueKind == JsonValueKind.Number ? value.GetDouble() : value.ToString();
            return table;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)            // the latter: a lone surrogate
        {
            return null;
        }
    }

    // Drops values that cannot be read: the local ones are better.
    static void ReadValues(TableKey table, string operation)
    {
        for (int i = table.SaveKeys.Count - 1; i >= 0; i--)
        {
            var it = table.SaveKeys[i];
            if (it.Value != null && (!it.HasType(KeyValueType.String) || TryDecode(it))) continue;
            Devorel.LogWarning(DebugTag,
                $"-CloudSaving- The operation '{operation}' was processed with an invalid type for key: {it.KeyName} and its type: {it.Type}");
            table.SaveKeys.RemoveAt(i);
        }
    }

    internal static bool TryDecode(KeyValue it)
    {
        try
        {
            it.Value = DeserializeByteString(it.Text);
            return true;
        }
        catch (FormatException)
        {
            return false;
        }
    }

    public static string DeserializeByteString(string byteStr) => Encoding.UTF8.GetString(Convert.FromBase64String(byteStr));

    public static void SendOperationTelemetry(float duration, string operation, bool success) => VorelTelemetry.LogEvent("CloudSavingOperation", new()
    {
        ["duration"] = duration.ToString(CultureInfo.InvariantCulture), ["operation"] = operation, ["success"] = success.ToString(),
    });
}
