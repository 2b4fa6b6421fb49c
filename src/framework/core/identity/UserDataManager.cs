namespace Vorel.UserData;

/// <summary>Keeps the texts that identify a player, also across reinstalls where the platform can.</summary>
public interface IUserDataProvider
{
    void SaveString(string key, string? value);
    void LoadString(string key, Action<string>? loadComplete);
    void Remove(string key);
}

public static class UserDataManager
{
    static IUserDataProvider _userDataProvider = new AndroidUserDataProvider();

    static UserDataManager() => Statics.OnReset(() => _userDataProvider = new AndroidUserDataProvider());

    public static void SaveString(string key, string? value) => _userDataProvider.SaveString(key, value);
    public static void LoadString(string key, Action<string>? loadComplete) => _userDataProvider.LoadString(key, loadComplete);
    public static void Remove(string key) => _userDataProvider.Remove(key);
}
