namespace Vorel.Initialization;

/// <summary>A value for each store in which the program is sold.</summary>
[Record]
public class PlatformSpecific<T>
{
    [Stored] public T? _amazon, _apple, _googlePlay, _standalone;

    public PlatformSpecific() { }
    public PlatformSpecific(T value) => _amazon = _apple = _googlePlay = _standalone = value;

    public T? Amazon { get => _amazon; set => _amazon = value; }
    public T? Apple { get => _apple; set => _apple = value; }
    public T? GooglePlay { get => _googlePlay; set => _googlePlay = value; }
    public T? Standalone { get => _standalone; set => _standalone = value; }

    /// <summary>The value for the store that this build targets.</summary>
    public T? Value { get => GetValue(); set => SetValue(value); }
    public T? GetValue() => _googlePlay;
    public void SetValue(T? value) => _googlePlay = value;
}

[Record]
public class PlatformSpecificString : PlatformSpecific<string>
{
    public PlatformSpecificString() { }
    public PlatformSpecificString(string value) : base(value) { }
}
