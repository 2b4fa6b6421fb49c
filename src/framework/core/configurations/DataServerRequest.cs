using Vorel.Json;

namespace Vorel.Configurations;

public enum DataServerRequestError
{
    Unknown = -1,
    Ok = 0,
    NoInternet = 1,
    Duplicate = 2,
    Invalid = 3,
    ServerError = 4,
    VerificationError = 5,
}

/// <summary>A request to the data server for the current content of a key.</summary>
public class DataServerRequest(string key, Action<DataServerRequest>? callback = null)
{
    public Action<DataServerRequest>? RequestCallback = callback;

    public string Key { get; } = key;
    public string Name { get; set; } = "";
    public string Hash { get; set; } = "";                           // of the copy on the device
    public string Data { get; set; } = "";
    public JsonFile ProcessedJsonFile { get; } = DataAsset.Make<JsonFile>();
    public DataServerRequestError ErrorType { get; private set; }
    public string ErrorMessage { get; private set; } = "";
    public bool DidError => ErrorType != DataServerRequestError.Ok;
    public bool IsSent { get; set; }
    public bool IsCanceled { get; private set; }
    public bool IsGdprComplianceRequired { get; set; } = true;
    public bool WriteToDisk { get; set; }

    public void Send() => DataServerClient.Instance.Request(this);
    public void Cancel() => IsCanceled = true;

    public void SetError(DataServerRequestError type, string message) => (ErrorType, ErrorMessage) = (type, message);

    public void Reset()
    {
        IsSent = IsCanceled = false;
        SetError(DataServerRequestError.Ok, "");
    }

    public void RequestComplete()
    {
        if (!DidError) ProcessedJsonFile.ParseFromString(Data);
        if (RequestCallback == null) Cancel();
        else RequestCallback(this);
    }
}
