using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Copies node trees and data assets: [Stored] fields and stored listeners. Everything else starts from its defaults.</summary>
internal sealed class Copier
{
    /// <summary>Make: constructor of records that mark stored fields; null: all fields are copied.</summary>
    sealed record Plan(FieldInfo[] Stored, bool[] IsShared, FieldInfo[] Signals, ConstructorInfo? Make);

    enum CopyMode { Same, Array, Record, List }

    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    static readonly ConcurrentDictionary<Type, Plan> plans = new();
    static readonly ConcurrentDictionary<Type, bool> plain = new();
    static readonly ConcurrentDictionary<Type, CopyMode> copyModes = new();

    static readonly Stack<Copier> pool = [];                                              // copying is frequent, and sometimes nested

    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);
    readonly List<(object from, object to)> parts = [];                                   // nodes and components
    readonly List<IStored> pendingAfterLoad = [];
    readonly Func<object, object> counterpart;

    Copier() => counterpart = it => copies.GetValueOrDefault(it, it);

    public static T Copy<T>(T source, Node? parent) where T : EngineObject
    {
        if (source is not { Exists: true }) throw new ArgumentNullException(nameof(source), "The object to copy is null or destroyed");
        if (source is Node or Component or DataAsset)
        {
            var copier = pool.TryPop(out var pooled) ? pooled : new();
            var copy = (T)copier.CopyObject(source, parent);
            copier.copies.Clear();
            copier.parts.Clear();
            copier.pendingAfterLoad.Clear();
            pool.Push(copier);
            return copy;
        }
        if (source.Duplicate() is not { } other) throw new NotSupportedException($"{source} cannot be copied");
        other.Name = source.Name + "(Clone)";
        return (T)other;
    }

    object CopyObject(EngineObject source, Node? parent)
    {
        if (source is DataAsset asset) return CopyAsset(asset);
        var top = source as Node ?? ((Component)source).Node;
        var copy = CopyTree(top);
        CopyAllFields();
        copy.EnterTree(parent.IfExists(), BuildScope.IsOpen ? top.Name : top.Name + "(Clone)");
        return copies[source];
    }

    Node CopyTree(Node source)
    {
        var copy = new Node(source);
        AddPair(source, copy);
        foreach (var component in source.ComponentList)
            if (!component.IsDestroyed) AddPair(component, copy.CreateComponent(component.GetType()));
        foreach (var child in source.ChildList) copy.AddChild(CopyTree(child));
        return copy;
    }

    void AddPair(object from, object to)
    {
        copies[from] = to;
        parts.Add((from, to));
    }

    // Runs last: only then does every reference have its counterpart.
    void CopyAllFields()
    {
        foreach (var (from, to) in parts)
        {
            if (from is Node node && node.Rect is { } rect) CopyFields(rect, ((Node)to).Rect!, PlanOf(rect.GetType()));
            if (from is not Component source) continue;
            var copy = (Component)to;
            CallStoredHook(source as IStored, isBefore: true);
            CopyFields(source, copy, PlanOf(source.GetType()));
            copy.CopyFrom(source, counterpart);
            copy.Enabled = source.Enabled;
            if (copy is IStored stored) pendingAfterLoad.Add(stored);
        }
        foreach (var it in pendingAfterLoad) CallStoredHook(it, isBefore: false);
    }

    // A record that fails must not break the copy of the whole tree.
    static void CallStoredHook(IStored? it, bool isBefore)
    {
        try
        {
            if (isBefore) it?.BeforeStore();
            else it?.AfterLoad();
        }
        catch (Exception error) { Log.Error(error); }
    }

    DataAsset CopyAsset(DataAsset source)
    {
        var copy = (DataAsset)Activator.CreateInstance(source.GetType(), nonPublic: true)!;
        copies[source] = copy;
        copy.Name = source.Name + "(Clone)";
        CallStoredHook(source as IStored, isBefore: true);
        CopyFields(source, copy, PlanOf(source.GetType()));
        if (copy is IStored stored) pendingAfterLoad.Add(stored);
        foreach (var it in pendingAfterLoad) CallStoredHook(it, isBefore: false);
        copy.QueueInitialize();
        return copy;
    }

    void CopyFields(object source, object copy, Plan plan)
    {
        for (int i = 0; i < plan.Stored.Length; i++)
        {
            object? value = plan.Stored[i].GetValue(source);
            plan.Stored[i].SetValue(copy, plan.IsShared[i] ? value : CopyValue(value));
        }
        foreach (var field in plan.Signals)
        {
            if (field.GetValue(source) is not ISignal from) continue;
            if (field.GetValue(copy) is not ISignal to) field.SetValue(copy, to = (ISignal)Activator.CreateInstance(field.FieldType)!);
            to.TakeStored(from, counterpart);
        }
    }

    object? CopyValue(object? value)
    {
        if (value is null) return null;
        if (value is EngineObject it) return it.IsDestroyed ? null : counterpart(it);
        var type = value.GetType();
        var mode = copyModes.GetOrAdd(type, static type => CopyModeOf(type));
        if (mode == CopyMode.Same) return value;
        if (copies.TryGetValue(value, out object? existing)) return existing;
        return mode switch
        {
            CopyMode.Array => CopyItems((Array)value),
            CopyMode.Record => CopyRecord(value, type),
            _ => CopyItems((IList)value, type),
        };
    }

    static CopyMode CopyModeOf(Type type) =>
        IsPlain(type) ? CopyMode.Same
        : type.IsArray ? CopyMode.Array
        : IsRecord(type) ? CopyMode.Record
        : typeof(IList).IsAssignableFrom(type) ? CopyMode.List : CopyMode.Same;

    Array CopyItems(Array source)
    {
        var copy = (Array)source.Clone();
        if (IsPlain(source.GetType().GetElementType()!) || source.Rank != 1) return copy;
        copies[source] = copy;                       // copies share what the originals share
        for (int i = 0; i < copy.Length; i++) copy.SetValue(CopyValue(source.GetValue(i)), i);
        return copy;
    }

    IList CopyItems(IList source, Type type)
    {
        var copy = (IList)Activator.CreateInstance(type)!;
        foreach (object? item in source) copy.Add(CopyValue(item));
        return copy;
    }

    // Copies the [Stored] fields of a record, or all fields if none is marked.
    object CopyRecord(object source, Type type)
    {
        CallStoredHook(source as IStored, isBefore: true);
        var plan = PlanOf(type);
        object copy = plan.Make?.Invoke(null) ?? RuntimeHelpers.GetUninitializedObject(type);
        if (!type.IsValueType) copies[source] = copy;
        CopyFields(source, copy, plan);
        if (copy is IStored stored && !type.IsValueType) pendingAfterLoad.Add(stored);
        return copy;
    }

    static bool HasStoredFields(Type type) => FieldsOf(type).Any(field => field.IsDefined(typeof(StoredAttribute)));

    static IEnumerable<FieldInfo> FieldsOf(Type type)
    {
        for (var it = type; it != null && it != typeof(EngineObject) && it != typeof(object); it = it.BaseType)
            foreach (var field in it.GetFields(Own)) yield return field;
    }

    static Plan PlanOf(Type type) => plans.GetOrAdd(type, static type =>
    {
        var fields = FieldsOf(type).ToArray();
        bool storesAll = !typeof(EngineObject).IsAssignableFrom(type) && !HasStoredFields(type);
        FieldInfo[] stored = [.. fields.Where(field => !IsSignal(field) && (field.IsDefined(typeof(StoredAttribute))
            || !typeof(Delegate).IsAssignableFrom(field.FieldType) && (storesAll || IsSettable(field))))];
        return new(
            stored, [.. stored.Select(field => field.GetCustomAttribute<StoredAttribute>() is { IsShared: true })],
            [.. fields.Where(IsSignal)],
            storesAll || type.IsValueType ? null : type.GetConstructor(Own, []));
    });

    // The engine's own components store every publicly settable value, without a mark.
    static bool IsSettable(FieldInfo field)
    {
        if (field.DeclaringType!.Assembly != typeof(Component).Assembly || !typeof(Component).IsAssignableFrom(field.DeclaringType)) return false;
        if (field.IsPublic) return !field.IsInitOnly;
        return field.Name[0] == '<' && field.DeclaringType.GetProperty(field.Name[1..field.Name.IndexOf('>')], Own)?.SetMethod is { IsPublic: true };
    }

    static bool IsSignal(FieldInfo field) => typeof(ISignal).IsAssignableFrom(field.FieldType);

    // Values without references, and immutable ones.
    static bool IsPlain(Type type) => plain.GetOrAdd(type, static type =>
        type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || type == typeof(Curve) || type == typeof(Gradient)
        || typeof(Delegate).IsAssignableFrom(type) || typeof(Type).IsAssignableFrom(type)
        || type.IsValueType && FieldsOf(type).All(field => IsPlain(field.FieldType)));

    static bool IsRecord(Type type) => type.IsValueType || typeof(ITuple).IsAssignableFrom(type) || type.IsDefined(typeof(RecordAttribute), true);

    internal static IEnumerable<ISignal> SignalsOf(object it) => PlanOf(it.GetType()).Signals.Select(field => field.GetValue(it)).OfType<ISignal>();

    /// <summary>For objects filled by a factory: the records first, then their owner.</summary>
    internal static void CallAfterLoad(object owner)
    {
        var seen = new HashSet<object>(ReferenceEqualityComparer.Instance);
        Visit(owner);

        void Visit(object? it)
        {
            if (it is null || IsPlain(it.GetType()) || it is EngineObject && !ReferenceEquals(it, owner) || !seen.Add(it)) return;
            if (it is IList list) foreach (object? item in list) Visit(item);
            else if (it is EngineObject || IsRecord(it.GetType()))
                foreach (var field in PlanOf(it.GetType()).Stored) Visit(field.GetValue(it));
            if (!it.GetType().IsValueType) CallStoredHook(it as IStored, isBefore: false);
        }
    }
}
