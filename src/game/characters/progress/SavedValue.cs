using Vorel.Saving;

namespace Velmora;

/// <summary>Loaded at start, saved again with the whole progress, reset when the player starts over.</summary>
[Flags]
enum SaveFlags { Loaded = 1, Resaved = 2, Resettable = 4 }

interface ISavedValue
{
    SaveFlags Flags { get; }
    void Load();
    void Save();
    void Reset();
}

/// <summary>One value of the player's progress, held in memory and written under its key at every change.</summary>
sealed class SavedValue<T>(string key, T initialValue, SaveFlags flags = SaveFlags.Loaded) : ISavedValue where T : notnull
{
    readonly T defaultValue = initialValue;
    T value = initialValue;

    public SaveFlags Flags => flags;

    public T Value
    {
        get => value;
        set
        {
            this.value = value;
            Save();
        }
    }

    public void Load()
    {
        var store = SaveManager.Instance;
        value = (T)(defaultValue switch
        {
            bool flag => store.Load(key, flag),
            int number => Math.Clamp(store.Load(key, number), 0, CloudProgress.MaxCount),      // a damaged file may hold any number
            string text => (object)store.Load(key, text),
            _ => throw new NotSupportedException(typeof(T).Name),
        });
    }

    /// <summary>Skips a value that was never changed: the cloud would take a written default for the player's choice.</summary>
    public void Save()
    {
        var store = SaveManager.Instance;
        if (value.Equals(defaultValue) && !store.ContainsKey(key)) return;
        switch (value)
        {
            case bool flag: store.Save(key, flag); break;
            case int number: store.Save(key, number, true); break;
            case string text: store.Save(key, text, true); break;
        }
    }

    /// <summary>Removes the key too: writing the default would keep it.</summary>
    public void Reset()
    {
        value = defaultValue;
        SaveManager.Instance.Remove(key);
    }
}
