using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Configurations.Filtering;

/// <summary>A configuration whose JSON may contain filters: if the device or the player matches one,
/// its overrides replace the plain members before the fields are read.</summary>
public abstract class FilterableConfiguration : DynamicConfiguration
{
    public const string RootJsonKey = "Filters";
    public const string PriorityKey = "Priority";
    public const string ContentKey = "Content";
    public const string DevorelTag = "FilterConfiguration";

    static readonly Dictionary<string, Func<IFilter>> s_filters = new()
    {
        [nameof(DateTimeFilter)] = () => new DateTimeFilter(),
        [nameof(OSVersionFilter)] = () => new OSVersionFilter(),
        [nameof(RegionFilter)] = () => new RegionFilter(),
        [nameof(SaveManagerFilter)] = () => new SaveManagerFilter(),
        [nameof(InternalDeviceFilter)] = () => new InternalDeviceFilter(),
    };

    readonly JsonTable _overrides = new();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FilterStatusHandler.RegisterCallback(ReloadOverrides);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        FilterStatusHandler.DeregisterCallback(ReloadOverrides);
    }

    protected override void Preprocess(JsonFile? file)
    {
        _overrides.Clear();
        ProcessFilters(file, this);
        ApplyOverrides(file, _overrides);
    }

    public virtual void ReloadOverrides() => Preprocess(Configuration);

    public virtual void ApplyOverrides(JsonFile? file, Hashtable? overrides)
    {
        if (file == null || overrides == null) return;
        foreach (DictionaryEntry member in overrides) file.Values[member.Key] = member.Value;
        Read(file);
    }

    public void SetOverrides(Hashtable? overrides)
    {
        if (overrides == null) return;
        foreach (DictionaryEntry member in overrides) _overrides[member.Key] = member.Value;
    }

    /// <summary>Filters with a higher priority are applied later and therefore win.</summary>
    public static void ProcessFilters(JsonFile? file, FilterableConfiguration? configuration)
    {
        if (configuration == null || GetRootObject<Hashtable>(file, RootJsonKey) is not { } filters) return;

        var ordered = new SortedList<int, (string name, object data)>();
        foreach (DictionaryEntry member in filters)
        {
            if (member.Key is not string { Length: > 0 } name || member.Value is not { } data) continue;
            int priority = 0;
            if (data is Hashtable table) priority = table.GetValue(PriorityKey, 0);
            else
                Devorel.LogWarningFormat(DevorelTag,
                    "Old format of filter detected for JSON: {0}. This may still work but filter priorities or content could be wrong when dealing with multiple filters.", file!.FileKey);
            while (ordered.ContainsKey(priority)) priority--;
            ordered.Add(priority, (name, data));
        }

        foreach (var (name, data) in ordered.Values)
        {
            var filter = CreateInstance<IFilter>(name, typeof(IFilter).Namespace);
            object? entries = data is Hashtable table ? table[ContentKey] as ArrayList : data;
            if (entries == null) continue;
            if (filter != null) filter.Process(configuration, entries);
            else
                Devorel.LogError(DevorelTag,
                    $"The Filter Type '{name}' could not be found. This filter was requested by the json file '{file!.FileKey}'. You might have a spelling mistake in the filter name or an out of date module.");
        }
    }

    /// <summary>A file can only name the filters listed here: its text must not be able to create anything else.</summary>
    public static T? CreateInstance<T>(string? typeName, string? typeNamespace) where T : class
    {
        if (string.IsNullOrEmpty(typeName)) return null;
        string prefix = typeof(IFilter).Namespace + ".";
        string name = string.IsNullOrEmpty(typeNamespace) ? typeName : $"{typeNamespace}.{typeName}";
        if (name.StartsWith(prefix, StringComparison.Ordinal) && s_filters.GetValueOrDefault(name[prefix.Length..])?.Invoke() is T filter)
            return filter;
        Devorel.LogException(DevorelTag, $"Invalid filter type: \"{name}\".");
        return null;
    }

    public static T? GetRootObject<T>(JsonFile? file, string? key) where T : class =>
        file == null || key == null ? null : file.Values[key] as T;
}
