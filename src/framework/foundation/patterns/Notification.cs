namespace Vorel.Patterns.Observer;

/// <summary>A key with arguments, for subjects that have more to say than one value.</summary>
public readonly struct Notification(string key, params object?[] parameters) : IEquatable<Notification>
{
    public string Key { get; } = key;
    public object?[] Args { get; } = parameters;

    public bool Equals(Notification other) => Key == other.Key && ReferenceEquals(Args, other.Args);
    public override bool Equals(object? obj) => obj is Notification other && Equals(other);
    public override int GetHashCode() => HashCode.Combine(Key, Args);
    public static bool operator ==(Notification a, Notification b) => a.Equals(b);
    public static bool operator !=(Notification a, Notification b) => !a.Equals(b);
}
