using Vorel.Saving;
using Vorel.UserData;

namespace Vorel.VorelNetwork;

/// <summary>Keeps the install and uninstall dates of apps across reinstalls.</summary>
public static class VorelNetworkAppInstallationStatus
{
    const string StatusKey = "DATE_INSTALL_PROXY_UNINSTALL_PROXY";

    static string m_AppsInstallationStatus = "";
    static VorelNetworkAppInstallationStatus() => Statics.OnReset(() => m_AppsInstallationStatus = "");

    internal static (string install, string uninstall) Keys(string app) => ($"DATE_{app}_INSTALL_PROXY", $"DATE_{app}_UNINSTALL_PROXY");

    public static void Load() => UserDataManager.LoadString(StatusKey, text =>
    {
        foreach (string entry in (text ?? "").Split(';', StringSplitOptions.RemoveEmptyEntries))
        {
            if (entry.Split('_') is not [var app, var install, var uninstall, ..]) continue;
            var keys = Keys(app);
            SaveManager.Instance.Save(keys.install, install, true);
            SaveManager.Instance.Save(keys.uninstall, uninstall, true);
        }
    });

    public static void Save() => UserDataManager.SaveString(StatusKey, m_AppsInstallationStatus);

    public static void Add(string appName, string installValue, string uninstallValue) =>
        m_AppsInstallationStatus += (m_AppsInstallationStatus == "" ? "" : ";") + $"{appName}_{installValue}_{uninstallValue}";
}
