using System.Text;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Saving.Exceptions;

namespace Vorel.Saving.FileStorage;

/// <summary>Keys and values in one JSON file, signed so that changes made outside the program are detected on reading.</summary>
public partial class SignedSaveFile : ISaveFile
{
    public static class Format
    {
        public static class Signature { public const string Key = "Signature"; }
        public static class Machine { public const string Key = "Machine"; }
        public static class Signed
        {
            public const string Key = "Signed";
            public static class Data { public const string Key = "Data"; }
            public static class Version { public const string Key = "Version"; public const int Value = 2; }
        }
    }

    public static class SaltTokens
    {
        public static string Prefix => SavingSettings.OrDefault._signaturePrefix;
        public static string Suffix => SavingSettings.OrDefault._signatureSuffix;
    }

    static readonly UTF8Encoding s_encoding = new(encoderShouldEmitUTF8Identifier: true);

    readonly IReadOnlyList<string> salts;
    Hashtable _content;
    byte[]? encoded;                                                                      // cached until something changes

    public event Action<SignedSaveFile>? FileLoaded;
    public event Action<SignedSaveFile>? FileSaved;
    public event Action<SignedSaveFile, string>? KeyRemoved;
    public event Action<SignedSaveFile, string>? ValueSet;

    public SignedSaveFile(string filePath, IReadOnlyList<string> salts)
    {
        FilePath = filePath;
        this.salts = salts;
        _content = new JsonTable
        {
            [Format.Signed.Key] = new JsonTable
            {
                [Format.Signed.Data.Key] = new JsonTable(),
                [Format.Signed.Version.Key] = Format.Signed.Version.Value,
            },
        };
        Sign();
    }

    public string FilePath { get; }

    /// <summary>True while the values in memory come from a file that was signed here.</summary>
    public bool IsTrusted { get; private set; }

    public int Version => SignedPart(_content) is { } signed ? VersionOf(signed) : -1;

    public string[] Keys => [.. Data?.Keys.Cast<string>() ?? []];
    public bool ContainsKey(string key) => Data?.ContainsKey(key) ?? false;

    public float Load(string key, float defaultValue) => Data?.GetValue(key, defaultValue) ?? defaultValue;
    public int Load(string key, int defaultValue) => Data?.GetValue(key, defaultValue) ?? defaultValue;
    public string Load(string key, string defaultValue) => Data?.GetValue(key, defaultValue) ?? defaultValue;

    public void Load() => Load(ReadContentFromFile(FilePath));

    /// <summary>Takes the content, because it may come from a backup.</summary>
    public void Load(Hashtable? content)
    {
        if (content == null) return;

        IsTrusted = IsSignatureValid(content, salts);
        if (IsTrusted)
        {
            SetContent(content);
            FileLoaded?.Invoke(this);
        }
        else if (IsFirstFormat(content))
        {
            SignedPart(content)![Format.Signed.Version.Key] = Format.Signed.Version.Value;
            SetContent(content);
            Save();
        }
        else if (IsSignedInLocale(content, salts) || IsSignedByOtherDevice(content))
        {
            SetContent(content);
            try { Save(); }
            catch (IOException) { IsTrusted = true; }                                     // the disk is not writable now, but the values are valid
            FileLoaded?.Invoke(this);
        }
        else throw new InvalidSignatureException(ComputeSignature(content, salts), GetEmbeddedSignature(content), GetSignedDataJson(content));
    }

    void SetContent(Hashtable content) => (_content, encoded) = (content, null);

    /// <summary>Returns the content to write: signed, and with a UTF-8 byte order mark.</summary>
    public byte[] Encode()
    {
        if (encoded != null) return encoded;
        Sign();
        return encoded = Encode(_content);
    }

    static byte[] Encode(Hashtable content)
    {
        string text = content.ToJson();
        byte[] bytes = new byte[s_encoding.Preamble.Length + s_encoding.GetByteCount(text)];
        s_encoding.Preamble.CopyTo(bytes);
        s_encoding.GetBytes(text, bytes.AsSpan(s_encoding.Preamble.Length));
        return bytes;
    }

    public bool Save()
    {
        IsTrusted = false;
        Directory.CreateDirectory(Path.GetDirectoryName(FilePath)!);
        Sign();
        WriteContentToFile(FilePath, _content);
        IsTrusted = true;
        FileSaved?.Invoke(this);
        return true;
    }

    public void Save(string key, object? value)
    {
        if (value is float number) value = (double)number;
        if (value is double.NaN or double.PositiveInfinity or double.NegativeInfinity)
        {
            // JSON has no such numbers: neither the file nor its backup could be read back.
            Log.Error($"\"{key}\" cannot hold {value}: it keeps its value.");
            return;
        }
        if (Data is not { } data) return;
        if (value == null || !value.Equals(data[key])) encoded = null;
        lock (data) data[key] = value;
        ValueSet?.Invoke(this, key);
    }

    public void Remove(string key)
    {
        if (Data is not { } data || !data.ContainsKey(key)) return;
        encoded = null;
        lock (data) data.Remove(key);
        KeyRemoved?.Invoke(this, key);
    }

    public void Clear()
    {
        if (Data is not { } data) return;
        encoded = null;
        lock (data) data.Clear();
    }

    public void SetSignedData(Hashtable values)
    {
        if (Data is not { } data) return;
        encoded = null;
        lock (data)
        {
            data.Clear();
            CopyEntries(values, data);
        }
    }

    Hashtable? Data => GetSignedDataHashtable(_content);

    public static Hashtable? GetSignedDataHashtable(Hashtable? content) =>
        SignedPart(content)?[Format.Signed.Data.Key] as Hashtable;

    public static string? GetSignedDataJson(Hashtable? content) => GetSignedDataHashtable(content)?.ToJson();

    public static void CopyEntries(Hashtable source, Hashtable destination)
    {
        foreach (DictionaryEntry entry in source) destination[entry.Key] = entry.Value;
    }

    /// <summary>Returns null if there is no file or it holds no JSON object.</summary>
    public static Hashtable? ReadContentFromFile(string path)
    {
        if (!File.Exists(path)) return null;
        try
        {
            return Decode(AtomicFile.Read(path));
        }
        catch (Exception error)
        {
            throw new IOException($"Failed to read content from file (\"{path}\")", error);
        }
    }

    public static Hashtable? Decode(byte[] content)
    {
        using var text = new StreamReader(new MemoryStream(content));
        return VorelJson.JSONDecode(text.ReadToEnd()) as Hashtable;
    }

    public static void WriteContentToFile(string path, Hashtable? content)
    {
        if (content == null || string.IsNullOrEmpty(path)) return;
        try
        {
            AtomicFile.Write(path, Encode(content));
        }
        catch (Exception error)
        {
            throw new IOException($"Failed to write content to file (\"{path}\")", error);
        }
    }
}
