using Vorel.Saving;

namespace Velmora;

/// <summary>At the start, whenever the whole progress is written, and when somebody starts all over.</summary>
[Flags]
enum Kept { Loaded = 1, SavedAgain = 2, Forgotten = 4 }

interface ISaved
{
    Kept Kept { get; }
    void Load();
    void Save();
    void Forget();
}

/// <summary>One value of the player's progress: held in memory and written under its key at every change.</summary>
sealed class Saved<T>(string key, T otherwise, Kept kept = Kept.Loaded) : ISaved where T : notnull
{
    readonly T initial = otherwise;
    T value = otherwise;

    public Kept Kept => kept;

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
        value = (T)(initial switch
        {
            bool flag => store.Load(key, flag),
            int number => Math.Clamp(store.Load(key, number), 0, ProgressElsewhere.Most),      // a damaged file may hold any
            string text => (object)store.Load(key, text),
            _ => throw new NotSupportedException(typeof(T).Name),
        });
    }

    /// <summary>What nobody ever changed leaves no trace: to the cloud it would be the player's doing.</summary>
    public void Save()
    {
        var store = SaveManager.Instance;
        if (value.Equals(initial) && !store.ContainsKey(key)) return;
        switch (value)
        {
            case bool flag: store.Save(key, flag); break;
            case int number: store.Save(key, number, true); break;
            case string text: store.Save(key, text, true); break;
        }
    }

    /// <summary>The key goes too: writing the default would keep it.</summary>
    public void Forget()
    {
        value = initial;
        SaveManager.Instance.Remove(key);
    }
}
