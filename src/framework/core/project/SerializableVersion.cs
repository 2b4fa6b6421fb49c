namespace Vorel.Projects;

/// <summary>A version stored as text, with a flag for development builds. Convert it to a Version to compare it.</summary>
[Record]
public class SerializableVersion
{
    public const string DevSuffix = "-dev";

    [Stored] public string _value = "";
    [Stored] public bool _isDev;

    public string Value => _value;
    public bool IsDev { get => _isDev; set => _isDev = value; }

    public SerializableVersion() { }

    public SerializableVersion(Version version)
    {
        ArgumentNullException.ThrowIfNull(version);
        _value = version.ToString();
    }

    public static explicit operator SerializableVersion(Version version) => new(version);

    /// <summary>An empty value converts to null, not to 0.0.</summary>
    public static explicit operator Version?(SerializableVersion it)
    {
        ArgumentNullException.ThrowIfNull(it);
        return it._value.Length == 0 ? null : Version.Parse(it._value);
    }

    public static implicit operator string(SerializableVersion it)
    {
        ArgumentNullException.ThrowIfNull(it);
        return it.ToString();
    }

    public override string ToString() => _isDev ? _value + DevSuffix : _value;

    /// <summary>Takes the last part that has only digits and dots, as in "2.5.0-dev" or "1.4_7".</summary>
    public static SerializableVersion Parse(string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        string[] parts = value.Split('_', '-');
        string candidate = parts[0];
        if (parts.Length > 1)
        {
            foreach (string part in parts)
            {
                string text = int.TryParse(part, out int whole) ? whole.ToString("F2", CultureInfo.InvariantCulture) : part;
                if (text.All(static c => c is '.' or (>= '0' and <= '9'))) candidate = text;
            }
        }
        return new SerializableVersion(TryParseVersion(candidate)) { IsDev = value.EndsWith(DevSuffix, StringComparison.Ordinal) };
    }

    public static Version TryParseVersion(string? text) => Version.TryParse(text, out var version) ? version : new Version(0, 0);
}
