using Vorel.Configurations;
using Vorel.Json;

namespace Velmora;

/// <summary>Something that rides are made of, read from a file when the game starts.</summary>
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

/// <summary>A server may have a newer copy of it.</summary>
public abstract class ServedTable<T>(string fileKey) : RideTable<T> where T : ServedTable<T>, new()
{
    public override void Initialize()
    {
        if (!Replace(ServerCopy.Local(fileKey, DataServerCallback))) Replace(ServerCopy.BuiltIn(fileKey));
    }

    public void DataServerCallback(DataServerRequest request)
    {
        if (ServerCopy.Answer(request) is { } file) Replace(file);
    }

    /// <summary>A file that holds nothing to ride on is left aside.</summary>
    protected abstract bool Replace(JsonFile file);
}
