using Vorel.Saving;

namespace Vorel.ABTesting;

/// <summary>A test group and the configurations that it affects.</summary>
public class ABTestUserGroup
{
    public static class Keys
    {
        public const string Name = "Name";
        public const string Variant = "Variant";
        public const string Configs = "Configs";
        public const string SavedName = "ABTestUserGroupName";
        public const string SavedVariant = "ABTestUserGroupVariant";
        public const string SavedConfigs = "ABTestUserGroupConfigs";
    }

    static readonly string[] s_savedKeys = [Keys.SavedName, Keys.SavedVariant, Keys.SavedConfigs];
    static readonly List<string> s_noConfigs = [];

    string _name = "", _variant = "";
    List<string> _configsAffected = s_noConfigs;

    public ABTestUserGroup()
    {
        foreach (string key in s_savedKeys) SaveManager.Instance.AddEncryptedKey(key);
    }

    public ABTestUserGroup(string name, string variant, List<string> configsAffected) : this() =>
        (_name, _variant, _configsAffected) = (name, variant, configsAffected);

    public string Name => _name;
    public string Variant => _variant;
    public List<string> ConfigsAffected => _configsAffected;
    public bool IsValid => _name.Length > 0 && _variant.Length > 0 && _configsAffected.Count > 0;

    public static bool HasExistingData() => s_savedKeys.All(SaveManager.Instance.ContainsEncryptedKey);

    public void Load()
    {
        _name = SaveManager.Instance.Load(Keys.SavedName, "");
        _variant = SaveManager.Instance.Load(Keys.SavedVariant, "");
        _configsAffected = [.. SaveManager.Instance.Load(Keys.SavedConfigs, "").Split(',')];
    }

    public void Save()
    {
        SaveManager.Instance.Save(Keys.SavedName, _name, true);
        SaveManager.Instance.Save(Keys.SavedVariant, _variant, true);
        SaveManager.Instance.Save(Keys.SavedConfigs, string.Join(',', _configsAffected), true);
    }

    public void ClearSavedData()
    {
        foreach (string key in s_savedKeys) SaveManager.Instance.Remove(key);
        Load();
    }
}
