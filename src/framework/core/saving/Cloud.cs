namespace Vorel.Saving.Cloud;

/// <summary>Syncs saved values to the player's other devices. The store reports every save to it.</summary>
public interface ICloudSaving
{
    event Action ReadComplete;
    void Save(string key, int value, bool isEncrypted);
    void Save(string key, float value, bool isEncrypted);
    void Save(string key, string value, bool isEncrypted);
    void ValidateUser(Action<bool> onComplete);
}

/// <summary>The key-value storage in the platform's own cloud.</summary>
public interface ICloudStorageService
{
    void Init();
    bool Sync();
    bool ContainsKey(string key);
    void Save(string key, bool value);
    void Save(string key, int value);
    void Save(string key, float value);
    void Save(string key, string value);
    bool Load(string key, bool defaultValue);
    int Load(string key, int defaultValue);
    float Load(string key, float defaultValue);
    string Load(string key, string defaultValue);
    void ClearCloudAccount();
}

/// <summary>For platforms without cloud storage: stores nothing.</summary>
public class DefaultCloudStorageService : ICloudStorageService
{
    public bool IsCloudAvailable => true;
    public void Init() { }
    public bool Sync() => true;
    public bool ContainsKey(string key) => false;
    public void Save(string key, bool value) { }
    public void Save(string key, int value) { }
    public void Save(string key, float value) { }
    public void Save(string key, string value) { }
    public bool Load(string key, bool defaultValue) => defaultValue;
    public int Load(string key, int defaultValue) => defaultValue;
    public float Load(string key, float defaultValue) => defaultValue;
    public string Load(string key, string defaultValue) => defaultValue;
    public void ClearCloudAccount() { }
}

/// <summary>The cloud storage used by the save store.</summary>
public class CloudStorage
{
    readonly DefaultCloudStorageService service = new();

    public bool IsCloudAvailable => service.IsCloudAvailable;
    public void Init() => service.Init();
    public bool Sync() => service.Sync();
    public bool ContainsKey(string key) => service.ContainsKey(key);
    public void Save(string key, bool value) => service.Save(key, value);
    public void Save(string key, int value) => service.Save(key, value);
    public void Save(string key, float value) => service.Save(key, value);
    public void Save(string key, string value) => service.Save(key, value);
    public bool Load(string key, bool defaultValue) => service.Load(key, defaultValue);
    public int Load(string key, int defaultValue) => service.Load(key, defaultValue);
    public float Load(string key, float defaultValue) => service.Load(key, defaultValue);
    public string Load(string key, string defaultValue) => service.Load(key, defaultValue);
    public void ClearCloudAccount() => service.ClearCloudAccount();
}
