using Vorel.Patterns.Singleton;
using Vorel.Saving.Analytics;
using Vorel.Saving.Cloud;
using Vorel.Saving.FileStorage;

namespace Vorel.Saving;

/// <summary>The key-value store of the whole program. Plain keys are kept in the preferences,
/// secure ones in the signed save file, which is written as a whole.</summary>
public partial class SaveManager : SingletonComponent<SaveManager>
{
    public const string SaveFileDirectoryName = "SaveManager";
    public const string EncryptedSaveFileName = "appSaveFile";
    public const string EncryptedSaveFileExtension = ".vwesf";
    public const string SignedSaveFileExtension = ".ssf";
    public const string SignedSaveFileBackupExtension = ".ssfbackup";
    public const int DefaultCompareIntValue = int.MaxValue;
    public const float DefaultCompareFloatValue = float.MaxValue;
    public const bool DefaultCloudEnabled = false;

    // In seconds. A desktop program can be killed at any time without being suspended first: at most this much progress is lost.
    const double SaveInterval = 5;

    public static bool UseUniqueIdentifierInEncryption { get; set; } = true;

    readonly CloudStorage cloudStorage = new();
    readonly HashSet<string> secureKeys = [];
    readonly Queue<(string key, object? value)> saveQueue = new();
    ISaveFile? secureFile;
    bool _isLoading, isSaving, isChanged, isQuitting;
    double lastSave;
    Action? onLoad;

    /// <summary>Adding a handler again moves it to the end.</summary>
    public event Action OnLoad { add => onLoad = onLoad - value + value; remove => onLoad -= value; }
    public event Action? LoadImpl;
    public event Action? SaveImpl;

    /// <summary>Take precedence over all stored values.</summary>
    public Dictionary<string, object?> Overrides { get; } = [];
    public bool IsCloudEnabled => SaveManagerTelemetry.CloudEnabled;
    public bool IsFirstLaunch => Load(SaveManagerTelemetry.FirstLaunchEvent, 1) > 0;

    protected override void Initialize()
    {
        base.Initialize();
        Load();
    }

    public override void Clear()
    {
        base.Clear();
        secureKeys.Clear();
        Prefs.Flush();
        secureFile = null;
    }

    public void Load()
    {
        if (_isLoading || isSaving) return;
        _isLoading = true;
        try
        {
            SaveManagerTelemetry.CloudEnabled = DefaultCloudEnabled;
            secureFile ??= SecureFiles.Open();
            InvokeAll(LoadImpl);
            InvokeAll(onLoad);
        }
        finally
        {
            _isLoading = false;
        }
    }

    public void Save() => Save(waits: true);

    void Save(bool waits)
    {
        if (_isLoading || isSaving) return;
        isSaving = true;
        try
        {
            secureFile ??= SecureFiles.Open();
            InvokeAll(SaveImpl);
            if (waits) Prefs.Save();
            else Prefs.SaveInBackground();
        }
        finally
        {
            isSaving = false;
            isChanged = false;
            lastSave = Time.WallClock;
        }
    }

    /// <summary>Call it after something valuable has changed hands: everything is saved in the next frame instead of within seconds.</summary>
    public void RequestSave() => (isChanged, lastSave) = (true, double.NegativeInfinity);

    // One failing handler must not cost the player the values of the others.
    static void InvokeAll(Action? handlers)
    {
        if (handlers == null) return;
        foreach (Action handler in handlers.GetInvocationList().Cast<Action>())
        {
            try
            {
                handler();
            }
            catch (Exception error)
            {
                Log.Error(error);
            }
        }
    }

    /// <summary>Deletes all plain values. Secure ones are kept.</summary>
    public void Reset()
    {
        ClearPreferences();
        Load();
    }

    public void ClearPreferences() => Prefs.Clear();

    public void SyncCloudService() => cloudStorage.Sync();
    public void DebugClearCloudStorage() => cloudStorage.ClearCloudAccount();
    public void PushCloudValues() => cloudStorage.Sync();

    protected override void OnFrame()
    {
        ApplyNextQueued();
        if (isChanged && Time.WallClock - lastSave > SaveInterval) Save(waits: false);
    }

    // On a laptop, this may run only after the lid is opened again. Do not wait: the disk takes seconds to wake up, and no frame would be drawn.
    protected override void OnSuspended(bool on)
    {
        if (on) SaveAll(waits: false);
    }

    protected override void OnFocused(bool on)
    {
        if (!on) SaveAll(waits: false);
    }

    protected override void OnQuitting()
    {
        isQuitting = true;
        SaveAll(waits: true);
    }

    /// <summary>Components that were told to quit after the store may have saved something since.</summary>
    protected override void OnDestroyed()
    {
        if (isQuitting && isChanged) SaveAll(waits: true);
        base.OnDestroyed();
    }

    void SaveAll(bool waits)
    {
        while (ApplyNextQueued()) { }
        Save(waits);
    }

    /// <summary>For other threads. Applied on the main thread, one value per frame.</summary>
    public void SaveThreadSafe(string key, object? value)
    {
        lock (saveQueue) saveQueue.Enqueue((key, value));
    }

    bool ApplyNextQueued()
    {
        (string key, object? value) next;
        lock (saveQueue)
            if (!saveQueue.TryDequeue(out next)) return false;

        switch (next.value)
        {
            case int number: Save(next.key, number); break;
            case float number: Save(next.key, number); break;
            case bool flag: Save(next.key, flag); break;
            case string text: Save(next.key, text); break;
        }
        return true;
    }
}
