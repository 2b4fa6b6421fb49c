namespace Vorel.Saving.FileStorage;

/// <summary>A file of keys and values that is read and written as a whole.</summary>
public interface ISaveFile
{
    string FilePath { get; }
    string[] Keys { get; }
    bool ContainsKey(string key);
    void Load();
    float Load(string key, float defaultValue);
    int Load(string key, int defaultValue);
    string Load(string key, string defaultValue);
    void Remove(string key);
    bool Save();
    void Save(string key, object? value);
}
