namespace Vorel.UserData;

/// <summary>Stores the strings that identify a player, even across reinstalls where the platform allows it.</summary>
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
