using Vorel.Json;

namespace Vorel.Configurations.Filtering;

public interface IFilter
{
    void Process(FilterableConfiguration? configuration, object? data);
}

/// <summary>A list of entries, each with requirements and the overrides to apply if they are met.</summary>
public abstract class ConfigurationFilter : IFilter
{
    public class Keys
    {
        public string Overrides => "Overrides";
    }

    readonly Keys _filterKeys = new();
    public virtual Keys FilterKeys => _filterKeys;

    public virtual void Process(FilterableConfiguration? configuration, object? data) => configuration?.SetOverrides(GetOverrides(data as ArrayList));

    public abstract bool AreRequirementsMet(Hashtable entry);

    public virtual Hashtable GetOverrides(ArrayList? entries)
    {
        var result = new JsonTable();
        foreach (var entry in (entries ?? []).OfType<Hashtable>())
        {
            if (!AreRequirementsMet(entry) || entry[FilterKeys.Overrides] is not Hashtable overrides) continue;
            foreach (DictionaryEntry member in overrides)
                if (member.Key is string { Length: > 0 }) result[member.Key] = member.Value;
        }
        return result;
    }
}

/// <summary>A filter whose entries have a list of which any item must match and a list of which all must.</summary>
public abstract class AnyAllFilter : ConfigurationFilter
{
    public abstract class AnyAllKeys : Keys
    {
        public abstract string AnyKey { get; }
        public abstract string AllKey { get; }
    }

    public override Keys FilterKeys => AnyAllFilterKeys;
    public abstract AnyAllKeys AnyAllFilterKeys { get; }
    public abstract bool IsAnyValid(ArrayList list);
    public abstract bool IsAllValid(ArrayList list);

    public override bool AreRequirementsMet(Hashtable entry)
    {
        var any = entry[AnyAllFilterKeys.AnyKey] as ArrayList ?? [];
        var all = entry[AnyAllFilterKeys.AllKey] as ArrayList ?? [];
        return any.Count + all.Count > 0 && (any.Count == 0 || IsAnyValid(any)) && (all.Count == 0 || IsAllValid(all));
    }
}
