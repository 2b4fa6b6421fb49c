using System.Reflection;

namespace Engine;

/// <summary>Names each kept picture, shape and sound after all that decides what it is like (`MakerReader`), so that other code may change and nothing is
/// made again.</summary>
static class Makers
{
    static readonly Dictionary<Assembly, Dictionary<string, string>> known = [];
    static MakerReader? reader;

    internal static string NameOf(Catalogue.Kept thing)
    {
        lock (known)
        {
            var names = NamesOf(thing.Stage);
            if (names.TryGetValue(thing.Key, out string? name)) return name;
            string right = Look(thing);
            if (!lasting.TryGetValue(right, out name)) lasting[right] = name = change.Length == 0 ? right : Baked.NameOf(right, change);
            return names[thing.Key] = name;
        }
    }

    static readonly Dictionary<string, string> lasting = [];                               // what is the same as before a change keeps its file
    static string change = "";

    /// <summary>Code has changed in the running program, which may still hold what older code left: no other run may take what it makes from now on.</summary>
    internal static void Forget()
    {
        lock (known)
        {
            foreach (var names in known.Values)
            {
                foreach (string name in names.Values) lasting.TryAdd(name, name);
                names.Clear();
            }
            reader = null;
            change = Guid.NewGuid().ToString();
        }
    }

    /// <summary>Of all that the stage keeps, and of this list, which is the same on every system and made once after each build.</summary>
    internal static Dictionary<string, string> NamesOf(Assembly stage)
    {
        lock (known)
        {
            if (known.TryGetValue(stage, out var names)) return names;
            string list = Baked.NameOf("makers", string.Join(' ', Own(stage).Select(it => it.ManifestModule.ModuleVersionId)));
            var things = Catalogue.Current.KeptThings.Where(it => it.Stage == stage);
            names = Baked.Text(list, () => string.Join('\n', things.Select(it => it.Key + "\t" + Look(it))))
                .Split('\n').Select(line => line.Split('\t')).Append(["", list]).ToDictionary(it => it[0], it => it[1]);
            known[stage] = names;
            foreach (var it in things) NameOf(it);                                         // some are named after a file that is newer than the list
            Baked.ClearShipped(list, names.Values);
            return names;
        }
    }

    static string Look(Catalogue.Kept thing) => Baked.NameOf(thing.Path, (reader ??= new(Own(thing.Stage))).Read(thing.Make));

    // The assembly and those below it, down to the engine.
    static List<Assembly> Own(Assembly top)
    {
        List<Assembly> all = [top];
        for (int i = 0; i < all.Count; i++)
            foreach (var below in all[i].GetReferencedAssemblies())
                if (below.Name!.StartsWith("Velmora.", StringComparison.Ordinal) && !all.Exists(it => it.GetName().Name == below.Name)) all.Add(Assembly.Load(below));
        return all;
    }
}
