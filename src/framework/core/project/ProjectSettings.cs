using Vorel.Initialization;

namespace Vorel.Projects
{
    public interface IProjectSettings
    {
        string? ProjectShortCode { get; }
    }

    [Record]
    public class ProjectSettings : IProjectSettings
    {
        [Stored] public string _projectShortCode = "";                                    // three characters

        public string? ProjectShortCode { get => _projectShortCode; set => _projectShortCode = value ?? ""; }
    }
}

namespace Vorel.Projects.Assets
{
    public class ProjectSettingsAsset : ModuleSettings, IProjectSettings
    {
        [Stored] public ProjectSettings? _settings = new();

        public string? ProjectShortCode => _settings?.ProjectShortCode;
    }
}
