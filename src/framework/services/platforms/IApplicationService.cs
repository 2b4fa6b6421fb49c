namespace Vorel.Platforms.Applications;

public interface IApplicationService
{
    string Name { get; }
    string Revision { get; }
    IStreamingAssets StreamingAssets { get; }
    string Version { get; }
}

/// <summary>Files that ship with the program.</summary>
public interface IStreamingAssets
{
    bool FileExists(string uri);
}
