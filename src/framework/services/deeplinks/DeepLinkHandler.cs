using System.ComponentModel;
using System.Reflection;
using Vorel.Debugging;

namespace Vorel.DeepLinks;

/// <summary>Marks classes that are searched for deep link handlers.</summary>
public interface IDeepLinkHandler;

/// <summary>Marks a non-public static method that handles links of this scheme and host with as many path segments as it has parameters.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class DeepLinkAttribute(string uri) : Attribute
{
    public Uri Uri { get; } = new(uri);

    /// <summary>Receives all links of its host. A method with a single string parameter gets the whole path.</summary>
    public bool OverrideHandlers { get; set; }
}

public class DeepLinkHandlerInfo(MethodInfo method, bool isOverriding)
{
    public MethodInfo Method => method;
    public bool IsOverridingHandler => isOverriding;
    public string ClassAndMethodName { get; } = $"{method.DeclaringType!.FullName}:{method.Name}";
    public ParameterInfo[] Parameters { get; } = method.GetParameters();
    public int NbParameters => Parameters.Length;
}

public class ParameterDictionary : OrderedDictionary<int, DeepLinkHandlerInfo>
{
    public DeepLinkHandlerInfo? OverridingHandler => Values.FirstOrDefault(it => it.IsOverridingHandler);
    public bool HasOverridingHandler => OverridingHandler != null;
}

public class HostDictionary : Dictionary<string, ParameterDictionary>;
public class SchemeDictionary : Dictionary<string, HostDictionary>;

/// <summary>Calls the handler of the deep link that opened the program.</summary>
public static class DeepLinkHandler
{
    const string Tag = nameof(DeepLinkHandler);

    static readonly Lazy<SchemeDictionary> s_handlers = new(static () => Register(FindHandlerTypes()));

    static IEnumerable<Type> FindHandlerTypes() => AppDomain.CurrentDomain.GetAssemblies()
        .Where(it => it.GetReferencedAssemblies().Append(it.GetName()).Any(name => name.Name == typeof(DeepLinkHandler).Assembly.GetName().Name))
        .SelectMany(it => it.GetTypes()).Where(it => it.IsClass && typeof(IDeepLinkHandler).IsAssignableFrom(it));

    public static void Load() => _ = s_handlers.Value;

    internal static SchemeDictionary Register(IEnumerable<Type> classes)
    {
        SchemeDictionary schemes = [];
        foreach (var type in classes)
            foreach (var method in type.GetMethods(BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance))
                if (method.GetCustomAttributes<DeepLinkAttribute>(false).FirstOrDefault() is { } attribute) Register(schemes, type, method, attribute);
        return schemes;
    }

    static void Register(SchemeDictionary schemes, Type type, MethodInfo method, DeepLinkAttribute attribute)
    {
        string scheme = attribute.Uri.Scheme, host = attribute.Uri.Host;
        if (!method.IsStatic)
        {
            Devorel.LogError(Tag, $"{method.Name} in {type.Name} uses [DeepLink] attribute but it is not a static function and will not be called!");
            return;
        }
        if (scheme.Length == 0 || host.Length == 0) return;
        if (!schemes.TryGetValue(scheme, out var hosts)) schemes[scheme] = hosts = [];
        if (!hosts.TryGetValue(host, out var handlers)) hosts[host] = handlers = [];
        DeepLinkHandlerInfo info = new(method, attribute.OverrideHandlers);
        if (handlers.ContainsKey(info.NbParameters))
            Devorel.LogError(Tag, $"{scheme}://{host} already has a handler which takes {info.NbParameters} parameters! {info.ClassAndMethodName} will not be called!");
        else if (handlers.HasOverridingHandler)
            Devorel.LogError(Tag, $"{scheme}://{host} already has a handler that will get all parameters, so {info.ClassAndMethodName} will never be called");
        else
        {
            if (info.IsOverridingHandler && handlers.Count > 0)
                Devorel.LogError(Tag, $"Adding handler {info.ClassAndMethodName} which will recieve all parameters, so {handlers.Count} other handlers for {scheme}://{host} will never be called.");
            handlers.Add(info.NbParameters, info);
        }
    }

    /// <summary>True if there is a handler for this scheme and host.</summary>
    public static bool CanHandle(string? text) =>
        Uri.TryCreate(text, UriKind.Absolute, out var uri) && s_handlers.Value.TryGetValue(uri.Scheme, out var hosts) && hosts.ContainsKey(uri.Host);

    public static void HandleUri(string? text)
    {
        if (!string.IsNullOrEmpty(text)) HandleUri(text, s_handlers.Value);
    }

    internal static void HandleUri(string text, SchemeDictionary schemes)
    {
        text = text.Trim();
        if (!Uri.TryCreate(text, UriKind.Absolute, out var uri)) Devorel.LogError(Tag, "Invalid Uri Format");
        else if (!uri.IsWellFormedOriginalString()) Devorel.LogError(Tag, $"Received malformed deep link URI ({uri}).");
        else if (!schemes.TryGetValue(uri.Scheme, out var hosts)) Devorel.LogError(Tag, $"Received deep link URI with an unexpected scheme ({uri}).");
        else if (!hosts.TryGetValue(uri.Host, out var handlers)) Devorel.LogError(Tag, $"Received deep link URI with an unexpected host ({uri}).");
        else Invoke(uri, handlers);
    }

    static void Invoke(Uri uri, ParameterDictionary handlers)
    {
        string path = Uri.UnescapeDataString(uri.AbsolutePath).TrimStart('/');
        string[] parts = path.Split('/', StringSplitOptions.RemoveEmptyEntries);
        var handler = handlers.OverridingHandler ?? handlers.GetValueOrDefault(parts.Length);
        if (handler == null)
        {
            Devorel.LogError(Tag, $"No Handler for {uri.Scheme}://{uri.Host} takes {parts.Length} parameters!");
            return;
        }
        var parameters = handler.Parameters;
        List<object?> arguments = [];
        if (handler.IsOverridingHandler && parameters is [{ ParameterType: var parameterType }] && parameterType == typeof(string)) arguments.Add(path);
        else if (parts.Length == parameters.Length)
            for (int i = 0; i < parts.Length; i++)
            {
                try { arguments.Add(TypeDescriptor.GetConverter(parameters[i].ParameterType).ConvertFromInvariantString(parts[i])); }
                catch (Exception error) when (error is ArgumentException or NotSupportedException or FormatException) { Devorel.LogError(Tag, error.Message); }
            }
        if (arguments.Count == parameters.Length) handler.Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [.. arguments], null);
        else Devorel.LogError(Tag, $"TargetParameterCountException: parameters do not match signature for Uri: {uri}");
    }
}
