namespace Vorel.Patterns.Observer;

/// <summary>A key with arguments, for subjects that have more to say than one value.</summary>
public readonly record struct Notification(string Key, params object?[] Args);
