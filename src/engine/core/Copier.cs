using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Copies node trees and data assets: [Stored] fields and stored listeners, everything else starts anew.</summary>
internal sealed class Copier
{
    /// <summary>Make: for records that mark what they keep; null: the copy is filled field by field.</summary>
    sealed record Plan(FieldInfo[] Stored, bool[] IsShared, FieldInfo[] Signals, ConstructorInfo? Make);

    enum Way { Same, Array, Record, List }

    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    static readonly ConcurrentDictionary<Type, Plan> plans = new();
    static readonly ConcurrentDictionary<Type, bool> plain = new();
    static readonly ConcurrentDictionary<Type, Way> ways = new();

    static readonly Stack<Copier> spare = [];                                             // copies are made all the time, now and then one inside another

    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);
    readonly List<(object from, object to)> parts = [];                                   // nodes and components
    readonly List<IStored> loaded = [];
    readonly Func<object, object> counterpart;

    Copier() => counterpart = it => copies.GetValueOrDefault(it, it);

    public static T Copy<T>(T source, Node? parent) where T : EngineObject
    {
        if (source is not { Exists: true }) throw new ArgumentNullException(nameof(source), "Nothing to copy, or it is destroyed");
        if (source is Node or Component or DataAsset)
        {
            var copier = spare.TryPop(out var rested) ? rested : new();
            var made = (T)copier.Make(source, parent);
            copier.copies.Clear();
            copier.parts.Clear();
            copier.loaded.Clear();
            spare.Push(copier);
            return made;
        }
        if (source.Duplicate() is not { } other) throw new NotSupportedException($"{source} cannot be copied");
        other.Name = source.Name + "(Clone)";
        return (T)other;
    }

    object Make(EngineObject source, Node? parent)
    {
        if (source is DataAsset asset) return Asset(asset);
        var top = source as Node ?? ((Component)source).Node;
        var copy = Tree(top);
        Fill();
        copy.Arrive(parent.IfExists(), Workshop.IsOpen ? top.Name : top.Name + "(Clone)");
        return copies[source];
    }

    Node Tree(Node source)
    {
        var copy = new Node(source);
        Note(source, copy);
        foreach (var component in source.ComponentList)
            if (!component.IsGone) Note(component, copy.Make(component.GetType()));
        foreach (var child in source.ChildList) copy.Adopt(Tree(child));
        return copy;
    }

    void Note(object from, object to)
    {
        copies[from] = to;
        parts.Add((from, to));
    }

    // Only now does every reference have its counterpart.
    void Fill()
    {
        foreach (var (from, to) in parts)
        {
            if (from is Node node && node.Rect is { } rect) Fields(rect, ((Node)to).Rect!, PlanOf(rect.GetType()));
            if (from is not Component source) continue;
            var copy = (Component)to;
            Try(source as IStored, isBefore: true);
            Fields(source, copy, PlanOf(source.GetType()));
            copy.CopyFrom(source, counterpart);
            copy.Enabled = source.Enabled;
            if (copy is IStored stored) loaded.Add(stored);
        }
        foreach (var it in loaded) Try(it, isBefore: false);
    }

    // A record that cannot be read must not take the whole tree with it.
    static void Try(IStored? it, bool isBefore)
    {
        try
        {
            if (isBefore) it?.BeforeStore();
            else it?.AfterLoad();
        }
        catch (Exception error) { Log.Error(error); }
    }

    DataAsset Asset(DataAsset source)
    {
        var copy = (DataAsset)Activator.CreateInstance(source.GetType(), nonPublic: true)!;
        copies[source] = copy;
        copy.Name = source.Name + "(Clone)";
        Try(source as IStored, isBefore: true);
        Fields(source, copy, PlanOf(source.GetType()));
        if (copy is IStored stored) loaded.Add(stored);
        foreach (var it in loaded) Try(it, isBefore: false);
        copy.BeginSoon();
        return copy;
    }

    void Fields(object source, object copy, Plan plan)
    {
        for (int i = 0; i < plan.Stored.Length; i++)
        {
            object? value = plan.Stored[i].GetValue(source);
            plan.Stored[i].SetValue(copy, plan.IsShared[i] ? value : Value(value));
        }
        foreach (var field in plan.Signals)
        {
            if (field.GetValue(source) is not ISignal from) continue;
            if (field.GetValue(copy) is not ISignal to) field.SetValue(copy, to = (ISignal)Activator.CreateInstance(field.FieldType)!);
            to.TakeStored(from, counterpart);
        }
    }

    object? Value(object? value)
    {
        if (value is null) return null;
        if (value is EngineObject it) return it.IsGone ? null : counterpart(it);
        var type = value.GetType();
        var way = ways.GetOrAdd(type, static type => WayOf(type));
        if (way == Way.Same) return value;
        if (copies.TryGetValue(value, out object? known)) return known;
        return way switch
        {
            Way.Array => Items((Array)value),
            Way.Record => Record(value, type),
            _ => Items((IList)value, type),
        };
    }

    static Way WayOf(Type type) =>
        IsPlain(type) ? Way.Same
        : type.IsArray ? Way.Array
        : IsRecord(type) ? Way.Record
        : typeof(IList).IsAssignableFrom(type) ? Way.List : Way.Same;

    Array Items(Array source)
    {
        var copy = (Array)source.Clone();
        if (IsPlain(source.GetType().GetElementType()!) || source.Rank != 1) return copy;
        copies[source] = copy;                       // what several components share, their copies share too
        for (int i = 0; i < copy.Length; i++) copy.SetValue(Value(source.GetValue(i)), i);
        return copy;
    }

    IList Items(IList source, Type type)
    {
        var copy = (IList)Activator.CreateInstance(type)!;
        foreach (object? item in source) copy.Add(Value(item));
        return copy;
    }

    // A record that marks fields as stored keeps only those; any other is copied as a whole.
    object Record(object source, Type type)
    {
        Try(source as IStored, isBefore: true);
        var plan = PlanOf(type);
        object copy = plan.Make?.Invoke(null) ?? RuntimeHelpers.GetUninitializedObject(type);
        if (!type.IsValueType) copies[source] = copy;
        Fields(source, copy, plan);
        if (copy is IStored stored && !type.IsValueType) loaded.Add(stored);
        return copy;
    }

    static bool HasMarks(Type type) => FieldsOf(type).Any(field => field.IsDefined(typeof(StoredAttribute)));

    static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        for (var it = type; it != null && it != typeof(EngineObject) && it != typeof(object); it = it.BaseType)
            foreach (var field in it.GetFields(Own)) yield return field;
    }

    static Plan PlanOf(Type type) => plans.GetOrAdd(type, static type =>
    {
        var fields = FieldsOf(type).ToArray();
        bool isWhole = !typeof(EngineObject).IsAssignableFrom(type) && !HasMarks(type);
        FieldInfo[] stored = [.. fields.Where(field => !IsSignal(field) && (field.IsDefined(typeof(StoredAttribute))
            || !typeof(Delegate).IsAssignableFrom(field.FieldType) && (isWhole || IsSettable(field))))];
        return new(
            stored, [.. stored.Select(field => field.GetCustomAttribute<StoredAttribute>() is { IsShared: true })],
            [.. fields.Where(IsSignal)],
            isWhole || type.IsValueType ? null : type.GetConstructor(Own, []));
    });

    // This layer's own components store every value that can be set from outside, without a mark.
    static bool IsSettable(FieldInfo field)
    {
        if (field.DeclaringType!.Assembly != typeof(Component).Assembly || !typeof(Component).IsAssignableFrom(field.DeclaringType)) return false;
        if (field.IsPublic) return !field.IsInitOnly;
        return field.Name[0] == '<' && field.DeclaringType.GetProperty(field.Name[1..field.Name.IndexOf('>')], Own)?.SetMethod is { IsPublic: true };
    }

    static bool IsSignal(FieldInfo field) => typeof(ISignal).IsAssignableFrom(field.FieldType);

    // Values that hold no references, and those that never change.
    static bool IsPlain(Type type) => plain.GetOrAdd(type, static type =>
        type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || type == typeof(Curve) || type == typeof(Gradient)
        || typeof(Delegate).IsAssignableFrom(type) || typeof(Type).IsAssignableFrom(type)
        || type.IsValueType && FieldsOf(type).All(field => IsPlain(field.FieldType)));

    static bool IsRecord(Type type) => type.IsValueType || typeof(ITuple).IsAssignableFrom(type) || type.IsDefined(typeof(RecordAttribute), true);

    internal static IEnumerable<ISignal> SignalsOf(object it) => PlanOf(it.GetType()).Signals.Select(field => field.GetValue(it)).OfType<ISignal>();

    /// <summary>For objects filled by a maker: the records first, then their owner.</summary>
    internal static void AfterLoad(object owner)
    {
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        Visit(owner);

        void Visit(object? it)
        {
            if (it is null || IsPlain(it.GetType()) || it is EngineObject && !ReferenceEquals(it, owner) || !seen.Add(it)) return;
            if (it is IList list) foreach (object? item in list) Visit(item);
            else if (it is EngineObject || IsRecord(it.GetType()))
                foreach (var field in PlanOf(it.GetType()).Stored) Visit(field.GetValue(it));
            if (!it.GetType().IsValueType) Try(it as IStored, isBefore: false);
        }
    }
}
