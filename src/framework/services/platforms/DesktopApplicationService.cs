using System.Reflection;
using Vorel.Platforms.Applications;

namespace Vorel.Platforms.Desktop;

public class DesktopApplicationService : IApplicationService
{
    static readonly Assembly program = Assembly.GetEntryAssembly() ?? typeof(DesktopApplicationService).Assembly;

    public string Name { get; } = program.GetCustomAttribute<AssemblyProductAttribute>()?.Product ?? program.GetName().Name ?? "";

    /// <summary>The build number, which is the last part of the assembly version.</summary>
    public string Revision { get; } = Math.Max(0, program.GetName().Version?.Revision ?? 0).ToString(null, null);
    public string Version => Host.Version;
    public IStreamingAssets StreamingAssets { get; } = new GenericStreamingAssets();
}

/// <summary>Reads the files directly from disk.</summary>
public class GenericStreamingAssets : IStreamingAssets
{
    public bool FileExists(string uri)
    {
        ArgumentNullException.ThrowIfNull(uri);
        return File.Exists(uri);
    }
}
