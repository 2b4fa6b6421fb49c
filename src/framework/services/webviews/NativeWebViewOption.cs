namespace Vorel.WebViews;

public enum NativeWebViewOptionType { CloseCallback, TimeoutCallback, PageLoadedCallback, Javascript, IsScrollable, IsZoomable }

/// <summary>Events that a page reports, by these names.</summary>
public enum NativeWebViewCallbackKey { Close, Timeout, PageLoad }

/// <summary>An option for opening a page.</summary>
public sealed class NativeWebViewOption
{
    readonly NativeWebViewOptionType _type;
    readonly object? _value;

    NativeWebViewOption(NativeWebViewOptionType type, object? value) => (_type, _value) = (type, value);

    public NativeWebViewOptionType OptionType => _type;
    public object? OptionValue => _value;

    public static NativeWebViewOption OnClose(Action? onClose) => new(NativeWebViewOptionType.CloseCallback, onClose);
    public static NativeWebViewOption OnTimeout(Action? onTimeout) => new(NativeWebViewOptionType.TimeoutCallback, onTimeout);
    public static NativeWebViewOption OnPageLoad(Action? onPageLoaded) => new(NativeWebViewOptionType.PageLoadedCallback, onPageLoaded);
    public static NativeWebViewOption Javascript(string? javascriptSource) => new(NativeWebViewOptionType.Javascript, javascriptSource);
    public static NativeWebViewOption SetScrollable(bool isScrollable) => new(NativeWebViewOptionType.IsScrollable, isScrollable);
    public static NativeWebViewOption SetZoomable(bool isZoomable) => new(NativeWebViewOptionType.IsZoomable, isZoomable);

    public static implicit operator NativeWebViewOptionType(NativeWebViewOption option) => option._type;

    public T? OptionAs<T>() => _value switch
    {
        null => default,
        T value => value,
        _ => (T)Convert.ChangeType(_value, typeof(T), CultureInfo.InvariantCulture),
    };
}

public class CallbackHandler<T> where T : notnull
{
    readonly Dictionary<T, Action?> _nativeCallbacks = [];

    public void Register(T key, Action? callback) => _nativeCallbacks.Add(key, callback);
    public void Unregister(T key) => _nativeCallbacks.Remove(key);
    public void Invoke(T key) => _nativeCallbacks.GetValueOrDefault(key)?.Invoke();
    public void Clear() => _nativeCallbacks.Clear();
}

/// <summary>`Native` holds the manager's own reactions to page events, `User` the callbacks of the current caller.</summary>
public static class CallbackHandler
{
    static CallbackHandler<NativeWebViewCallbackKey>? s_native;
    static CallbackHandler<NativeWebViewOptionType>? s_user;
    static CallbackHandler() => Statics.OnReset(() => (s_native, s_user) = (null, null));

    public static CallbackHandler<NativeWebViewCallbackKey> Native => s_native ??= new();
    public static CallbackHandler<NativeWebViewOptionType> User => s_user ??= new();
}
