using System.Reflection;
using Vorel.Platforms.Applications;

namespace Vorel.Platforms.Desktop;

/// <summary>The program itself.</summary>
public class DesktopApplicationService : IApplicationService
{
    static readonly Assembly program = Assembly.GetEntryAssembly() ?? typeof(DesktopApplicationService).Assembly;

    public string Name { get; } = program.GetCustomAttribute<AssemblyProductAttribute>()?.Product ?? program.GetName().Name ?? "";

    /// <summary>The number of the build: the last part of the program's own number.</summary>
    public string Revision { get; } = Math.Max(0, program.GetName().Version?.Revision ?? 0).ToString(null, null);
    public string Version => Host.Version;
    public IStreamingAssets StreamingAssets { get; } = new GenericStreamingAssets();
}

/// <summary>Plain files.</summary>
public class GenericStreamingAssets : IStreamingAssets
{
    public bool FileExists(string uri)
    {
        ArgumentNullException.ThrowIfNull(uri);
        return File.Exists(uri);
    }
}
