using System.Collections;
using System.Reflection;

namespace Velmora.Stage;

/// <summary>Puts each recording where it belongs: every template and scene that is built gets the sounds that its maker left out.
/// A place is the name of a field, or "Word/Word:field" when only the field of certain owners is meant:
/// those with such a word in the name of their type or of a node at or above them.</summary>
sealed class SoundPlaces : StageModule
{
    sealed record Place(string[] Owners, string Path);

    readonly Dictionary<string, List<Place>> places = [];
    readonly Dictionary<Type, FieldInfo[]> fields = [];

    public override void Register(Catalogue catalogue)
    {
        places.Clear();
        foreach (string[] row in SoundTable.Rows("effects.tsv"))
            foreach (string place in row[1].Split(", "))
            {
                string[] parts = place.Split(':');
                if (!places.TryGetValue(parts[^1], out var all)) places[parts[^1]] = all = [];
                all.Add(new(parts.Length > 1 ? parts[0].Split('/') : [], row[0]));
            }
        catalogue.Finish(Fill);
    }

    void Fill(Node top)
    {
        foreach (var component in top.All<Component>(inactive: true))
        {
            if (component is WeatherEffect weather) Ambience.Fill(weather);
            foreach (var field in FieldsOf(component.GetType()))
                if (field.GetValue(component) is null or ICollection { Count: 0 }) Fill(component, field);
        }
    }

    FieldInfo[] FieldsOf(Type type)
    {
        if (fields.TryGetValue(type, out var known)) return known;
        return fields[type] = [.. type.GetFields().Where(field => field.IsDefined(typeof(StoredAttribute)) && places.ContainsKey(field.Name)
            && (field.FieldType == typeof(Sound) || field.FieldType == typeof(Sound[]) || field.FieldType == typeof(List<Sound>)))];
    }

    void Fill(Component component, FieldInfo field)
    {
        var all = places[field.Name];
        var meant = all.FindAll(place => place.Owners.Any(word => IsOwner(component, word)));
        if (meant.Count == 0) meant = all.FindAll(place => place.Owners.Length == 0);
        List<Sound> clips = [.. meant.Select(place => Resources.Need<Sound>(place.Path)).OfType<Sound>()];
        if (clips.Count == 0) return;
        field.SetValue(component, field.FieldType == typeof(Sound) ? clips[0] : field.FieldType == typeof(Sound[]) ? clips.ToArray() : clips);
    }

    static bool IsOwner(Component component, string word)
    {
        if (component.GetType().Name.Contains(word, StringComparison.OrdinalIgnoreCase)) return true;
        for (Node? node = component.Node; node != null; node = node.Parent)
            if (node.Name.Contains(word, StringComparison.OrdinalIgnoreCase)) return true;
        return false;
    }
}
