using Vorel.Patterns.Singleton;

namespace Vorel.UserData;

/// <summary>Loads its keys on first use and notifies waiting callers.</summary>
public abstract class LoadUserData<T> : Singleton<T> where T : LoadUserData<T>, new()
{
    bool _dataLoadInitialized, _userDataLoaded;
    int _loadingKeys;
    Action? _loadComplete;

    public bool UserDataLoaded => _userDataLoaded;
    public bool IsLoadInProgress() => _loadingKeys != 0;

    protected override void Initialize() => LoadData(null);

    public void LoadData(Action? loadComplete)
    {
        _loadComplete += loadComplete;
        if (!_dataLoadInitialized)
        {
            _dataLoadInitialized = true;
            LoadData();
        }
        OnLoadComplete();
    }

    /// <summary>Starts loading the class's own keys.</summary>
    protected abstract void LoadData();

    protected void LoadString(string key, Action<string>? loadComplete)
    {
        _loadingKeys++;
        UserDataManager.LoadString(key, text =>
        {
            _loadingKeys--;
            loadComplete?.Invoke(text);
            OnLoadComplete();
        });
    }

    void OnLoadComplete()
    {
        if (IsLoadInProgress()) return;
        _userDataLoaded = true;
        Action? waiting = _loadComplete;
        _loadComplete = null;
        waiting?.Invoke();
    }
}
