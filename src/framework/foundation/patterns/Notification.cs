namespace Vorel.Patterns.Observer;

/// <summary>A key with arguments, for subjects that report more than a single value.</summary>
public readonly record struct Notification(string Key, params object?[] Args);
