using Vorel.Configurations.Filtering;
using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.WebViews;

/// <summary>Allowed and blocked domains for web pages.</summary>
public class NativeWebViewConfiguration : FilterableConfiguration
{
    public const string ConfigFilename = "NativeWebView";
    public new const string DebugTag = "NativeWebViewConfiguration";
    public const string PopulateListMessageTemplate = "Loading NativeWebView {0} from Config.";

    public static class Keys
    {
        public const string Whitelist = "Whitelist", Blacklist = "Blacklist";
    }

    string[]? _whiteList, _blackList;

    public override string Key => ConfigFilename;
    public string Whitelist => string.Join(',', _whiteList ?? []);
    public string Blacklist => string.Join(',', _blackList ?? []);
    public bool HasWhitelist => _whiteList is { Length: > 0 };
    public bool HasBlacklist => _blackList is { Length: > 0 };

    public override void LoadFromJsonFile(JsonFile? file)
    {
        if (file == null) return;
        Read(file, Keys.Whitelist, ref _whiteList);
        Read(file, Keys.Blacklist, ref _blackList);
    }

    static void Read(JsonFile file, string key, ref string[]? list)
    {
        if (!file.ContainsKey(key)) return;
        list = [.. (file.Values.GetValue<ArrayList>(key) ?? []).Cast<string>()];
        Devorel.LogFormat(DebugTag, PopulateListMessageTemplate, key);
    }
}
