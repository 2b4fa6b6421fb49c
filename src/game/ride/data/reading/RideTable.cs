using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>Base of the tables that rides are made from, read from a file when the game starts.</summary>
public abstract class RideTable<T> where T : RideTable<T>, new()
{
    static T? m_Instance;
    static RideTable() => Statics.OnReset(Kill);

    public static T Instance => m_Instance ??= new();
    public static T? Current => m_Instance;
    public static bool IsInstanceNull => Current is null;
    public static void Kill() => m_Instance = null;

    public abstract ValidationInfo ValidationInfo { get; }
    public abstract void Initialize();

    internal static ValidationInfo Reload()
    {
        Kill();
        Instance.Initialize();
        return Instance.ValidationInfo;
    }
}

/// <summary>A table of which the data server may have a newer copy.</summary>
public abstract class RemoteTable<T>(string fileKey) : RideTable<T> where T : RemoteTable<T>, new()
{
    public override void Initialize()
    {
        if (!Replace(RemoteFile.LoadLocal(fileKey, DataServerCallback))) Replace(RemoteFile.LoadBuiltIn(fileKey));
    }

    public void DataServerCallback(DataServerRequest request)
    {
        if (RemoteFile.ReadResponse(request) is { } file) Replace(file);
    }

    /// <summary>Returns false, and keeps the current data, if the file holds nothing to ride on.</summary>
    protected abstract bool Replace(JsonFile file);
}
