// Data exchanged with the account server, and the declaration of the values to sync.
using System.Text.Json.Serialization;
using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Initialization;
using Vorel.Json;

namespace Vorel.Saving.Cloud;

public enum KeyValueType { Int = 0, Float = 1, String = 2 }

/// <summary>A saved value as the cloud knows it. The fields are in the order of the wire format.</summary>
[Record]
public class KeyValue
{
    [Stored] public string KeyName = "";
    [Stored] public string Type = "INT";
    public object? Value;
    [Stored] public bool IsEncrypted, ForceSend;
    [Stored] public bool CancelRead = true, Undeclared = true;
    [Stored] public bool IsWildcard;
    [Stored] public bool CanBeUploaded = true;

    public KeyValue() { }

    public KeyValue(KeyValue other)
        : this(NotNull(other).KeyName, other.Type, other.Value, other.IsEncrypted,
            other.ForceSend, other.CancelRead, other.Undeclared, other.IsWildcard, other.CanBeUploaded)
        { }

    public KeyValue(string keyName, string type, object? value, bool isEncrypted,
        bool forceSend, bool cancelRead, bool undeclared, bool isWildcard, bool canBeUploaded)
    {
        KeyName = keyName;
        Type = type;
        Value = value;
        IsEncrypted = isEncrypted;
        ForceSend = forceSend;
        (CancelRead, Undeclared, IsWildcard, CanBeUploaded) = (cancelRead, undeclared, isWildcard, canBeUploaded);
    }

    static KeyValue NotNull(KeyValue? it) => it ?? throw new ArgumentNullException(nameof(it));

    internal static string TypeName(KeyValueType type) => type.ToString().ToUpperInvariant();
    internal bool HasType(KeyValueType type) => Type == TypeName(type);
    [JsonIgnore] public string Text => Convert.ToString(Value, CultureInfo.CurrentCulture) ?? "";

    public bool IsDifferent(object? value) => ForceSend || Undeclared || !Equals(Value, value);
    public override string ToString() => $"\"{KeyName}\" \"{Type}\" \"{Text}\" {nameof(IsEncrypted)} \"{IsEncrypted}\"";
    public static implicit operator string(KeyValue it) => it?.ToString() ?? "";
}

/// <summary>A group of values that the server stores together.</summary>
[Record]
public class TableKey
{
    public const string WildcardCharacter = "*";

    [Stored] public string TableName = "";
    [Stored] public List<KeyValue> SaveKeys = [];

    public KeyValue? GetKeyValue(string keyName) => SaveKeys.Find(it => it.KeyName == keyName);
    public bool ContainsKey(string key) => GetKeyValue(key) != null;
    public KeyValue? GetWildcardKeyValue(string keyName) => SaveKeys.Find(it => it.IsWildcard && IsKeyWildcardValid(it.KeyName, keyName));
    public static bool IsWildcard(string keyName) => keyName.Contains(WildcardCharacter, StringComparison.Ordinal);

    /// <summary>Supports a star at either end, "HORSE_*" or "*_LEVEL". A star in the middle matches nothing.</summary>
    public static bool IsKeyWildcardValid(string wildcard, string keyName)
    {
        if (!IsWildcard(wildcard)) return false;
        string rest = wildcard.Replace(WildcardCharacter, "", StringComparison.Ordinal);
        return wildcard.EndsWith(WildcardCharacter, StringComparison.Ordinal) && keyName.StartsWith(rest, StringComparison.Ordinal)
            || wildcard.StartsWith(WildcardCharacter, StringComparison.Ordinal) && keyName.EndsWith(rest, StringComparison.Ordinal);
    }

    public override string ToString() => $"Table \"{TableName}\"" + (SaveKeys.Count == 0 ? "" : " Keys " + string.Join(", ", SaveKeys));
    public static implicit operator string(TableKey it) => it?.ToString() ?? "";
}

/// <summary>Why a request was not sent or not answered.</summary>
public class CloudRequestError(string message, WebResult result, long code, TableKey? table)
{
    public string ErrorMessage = message;
    public WebResult Result = result;
    public long ResponseCode = code;
    public TableKey? TableKeyUsed = table;

    public CloudRequestError(WebRequest request, TableKey? table) : this(request.Error, request.Result, request.StatusCode, table) { }
}

/// <summary>A key registered with the save store. If encrypted, it is kept in the signed file.</summary>
[Record]
public class ICloudKey
{
    [Stored] public string KeyName = "";
    [Stored] public bool IsEncrypted;
}

/// <summary>Declares which saved values are synced to other devices.
/// Keep them in a single table: when a value is saved, only the first one is searched.</summary>
public class CloudKeys : DataAsset
{
    [Stored] public TableKey[] Keys = [];
    [Stored] public ICloudKey[] ICloudKeys = [];

    /// <summary>Merges a value that both this device and the server have, given the server's record and the local text.
    /// Without it, a pending local change wins.</summary>
    public Func<KeyValue, string, string>? Merge;

    /// <summary>Keys of texts that list purchases. Each is merged with the server's value before it is sent:
    /// another device may have bought something since the last read.</summary>
    [Stored] public string[] MergedKeys = [];

    public bool IsICloudKey(string keyName) => Array.Exists(ICloudKeys, it => it.KeyName == keyName);

    /// <summary>Kept for compatibility: keys are declared in the asset only.</summary>
    public void InsertStaticKeys(TableKey tableKey) { }
}

public class CloudConfiguration : FilterableConfiguration
{
    const string DefaultUrl = "https://data.velmora.invalid/live/login", DefaultTable = "VorelAccountIDs";

    public override string Key => "CloudSaving";
    public override bool IsCacheEnabled => false;

    public bool Enabled { get; private set; }
    public bool DistributeNewIDs { get; private set; }
    public float BatchTime { get; private set; } = 30;
    public int BatchLimit { get; private set; } = 5;
    public string TargetUrl { get; private set; } = DefaultUrl;
    public string AccountTable { get; private set; } = DefaultTable;
    public bool DebugLogging { get; private set; }

    public override void LoadFromJsonFile(JsonFile file)
    {
        if (!ContainsContent(file)) return;
        var values = file.Values;
        Enabled = values.GetValue("Enabled", false);
        DistributeNewIDs = values.GetValue("DistributeNewIDs", false);
        BatchTime = values.GetValue("BatchTime", 30f);
        BatchLimit = values.GetValue("BatchLimit", 5);
        TargetUrl = values.GetValue("Url", DefaultUrl) ?? "";
        AccountTable = values.GetValue("AccountTable", DefaultTable) ?? "";
        DebugLogging = values.GetValue("DebugLogging", false);
    }
}

public class CloudSettings : ModuleSettings;
