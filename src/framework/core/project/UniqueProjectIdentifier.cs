namespace Vorel.Projects;

/// <summary>Selects the data files made for one project. Optional.</summary>
public class UniqueProjectIdentifier : DataAsset
{
    public const string Path = "ProjectNaming/UniqueProjectIdentifier";

    [Stored] public string? _uniqueIdentifier;

    public string Identifier => _uniqueIdentifier ?? "";

    public static string GlobalIdentifier
    {
        get
        {
            var asset = Resources.Load<UniqueProjectIdentifier>(Path);
            return asset == null ? "" : asset.Identifier;
        }
    }
}
