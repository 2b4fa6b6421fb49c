// The packs themselves: resource folders that ship with the program.
namespace Vorel.AssetDelivery;

public enum AssetDeliveryErrorCode { NoError = 0, PackUnavailable = 2, InvalidRequest = 3 }

public sealed class AssetPackRequest : IWait
{
    internal AssetPackRequest(string pack)
    {
        Folder = AssetPacks.FolderOf(pack);
        Error = !AssetPacks.IsValidName(pack) ? AssetDeliveryErrorCode.InvalidRequest
            : AssetPacks.IsDownloaded(pack) ? AssetDeliveryErrorCode.NoError : AssetDeliveryErrorCode.PackUnavailable;
    }

    string Folder { get; }
    public bool IsOver => true;
    public AssetDeliveryErrorCode Error { get; }

    /// <summary>Returns null if the pack is missing.</summary>
    public string? GetAssetLocation(string file) => Error == AssetDeliveryErrorCode.NoError ? Folder + "/" + AssetPacks.WithoutExtension(file) : null;
}

public static class AssetPacks
{
    const string Root = "AssetPacks/";

    internal static string FolderOf(string pack) => Root + pack;
    internal static bool IsValidName(string pack) => pack.Length > 0 && !pack.Contains("..", StringComparison.Ordinal) && !Path.IsPathRooted(pack);
    internal static string WithoutExtension(string file) => file.EndsWith(".bundle", StringComparison.Ordinal) ? file[..^".bundle".Length] : file;

    public static bool IsDownloaded(string pack) => IsValidName(pack) && Resources.LoadAll<EngineObject>(FolderOf(pack) + "/").Length > 0;
    public static AssetPackRequest Retrieve(string pack) => new(pack);
}
