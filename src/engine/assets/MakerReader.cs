using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Finds all that a maker's work can depend on: the compiled methods that it calls, creates and hands on, and of what it was given
/// the values that these methods read. Not followed is what builds nodes: nobody keeps those.</summary>
sealed class MakerReader(List<Assembly> own)
{
    const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    sealed record Code(string Sum, MethodBase[] Uses, (Module, int)[] Reads, FieldInfo[] Tables);

    static readonly Dictionary<short, OpCode> operations = typeof(OpCodes).GetFields().Select(it => (OpCode)it.GetValue(null)!).ToDictionary(it => it.Value);

    readonly Type[] all = [.. own.SelectMany(it => it.GetTypes()).OrderBy(it => it.FullName, StringComparer.Ordinal)];
    readonly Dictionary<MethodBase, Code> methods = [];

    // of the maker that is looked at
    readonly HashSet<MethodBase> reached = [];
    readonly Stack<MethodBase> open = new();
    readonly HashSet<(Module, int)> fields = [];
    readonly HashSet<FieldInfo> tables = [];
    readonly HashSet<FieldInfo> opaque = [];

    internal string Read(Delegate maker)
    {
        reached.Clear();
        fields.Clear();
        tables.Clear();
        StringBuilder codes = new(typeof(SkiaSharp.SKCanvas).Assembly.FullName), values = new();
        int before;
        do                                                      // what is given holds code, too, and that code may read more of it
        {
            before = reached.Count + fields.Count + tables.Count;
            values.Clear();
            Write(values, maker, new(ReferenceEqualityComparer.Instance));
            foreach (var table in tables) WriteTable(values, table);
            while (open.TryPop(out var method))
            {
                var code = CodeOf(method);
                codes.Append(code.Sum);
                fields.UnionWith(code.Reads);
                tables.UnionWith(code.Tables);
                Reach(code.Uses);
            }
        }
        while (reached.Count + fields.Count + tables.Count > before);
        return SumOf(codes.Append(values));
    }

    void Reach(IEnumerable<MethodBase> more)
    {
        foreach (var method in more)
            if (reached.Add(method)) open.Push(method);
    }

    // What a class holds from its start on stands for itself. Where that cannot be read, the code does that made it.
    void WriteTable(StringBuilder text, FieldInfo table)
    {
        int start = text.Length;
        try
        {
            if (!opaque.Contains(table))
            {
                Write(text.Append(Plain(table.DeclaringType)).Append(Plain(table)), table.GetValue(null), new(ReferenceEqualityComparer.Instance));
                return;
            }
        }
        catch (NotSupportedException)
        {
            opaque.Add(table);
            text.Length = start;
        }
        Reach([table.DeclaringType!.TypeInitializer!]);
    }

    void Write(StringBuilder text, object? value, Dictionary<object, int> seen)
    {
        text.Append(' ');
        if (value is null or string or decimal || value.GetType() is { IsPrimitive: true } or { IsEnum: true })
        {
            text.Append(CultureInfo.InvariantCulture, $"{value}");
            if (value is Enum) text.Append(CultureInfo.InvariantCulture, $"{value:D}");
            return;
        }
        var type = value.GetType();
        text.Append(type.Name);
        if (!type.IsValueType && !seen.TryAdd(value, seen.Count))
        {
            text.Append(seen[value]);
            return;
        }
        switch (value)
        {
            case Type given:
                text.Append(given.FullName);
                if (own.Contains(given.Assembly)) Reach(Kinds(given).Append(given).SelectMany(MadeOf));
                break;
            case Delegate work:
                foreach (var one in work.GetInvocationList())
                {
                    text.Append(Plain(one.Method)).Append(CodeOf(one.Method).Sum);
                    if (own.Contains(one.Method.Module.Assembly)) Reach([Defined(one.Method)]);
                    Write(text, one.Target, seen);
                }
                break;
            case IEnumerable many when type.IsArray || !own.Contains(type.Assembly):
                foreach (object? one in many) Write(text, one, seen);
                text.Append(';');
                break;
            default:
                if (value is EngineObject or Catalogue || !type.IsValueType && !own.Contains(type.Assembly))
                    throw new NotSupportedException($"A maker of what is kept is given a {type}: no name can hold it");
                if (!type.IsValueType && type.Assembly != own[0]) text.Append(value);                      // some find their own name only when asked
                if (own.Contains(type.Assembly)) Reach(Overrides(type));
                for (var it = type; it != null && it != typeof(object); it = it.BaseType)
                    foreach (var field in it.GetFields(All & ~BindingFlags.Static))
                    {
                        if (own.Contains(type.Assembly) && !fields.Contains((field.Module, field.MetadataToken))) continue;
                        if (field.Name.StartsWith("<>9", StringComparison.Ordinal)) continue;      // code that was handed on once lies there for the next time
                        Write(text.Append(Plain(field)), field.GetValue(value), seen);
                    }
                break;
        }
    }

    // The instructions with names in place of the numbers that each build gives anew.
    Code CodeOf(MethodBase method)
    {
        if (methods.TryGetValue(method, out var known)) return known;
        StringBuilder text = new();
        List<MethodBase> uses = [];
        List<(Module, int)> reads = [];
        List<FieldInfo> tables = [];
        byte[] code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        var ofType = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
        var ofMethod = method.IsGenericMethod ? method.GetGenericArguments() : null;
        for (int at = 0; at < code.Length;)
        {
            var operation = operations[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += operation.Size;
            text.Append(' ').Append(operation.Name);
            int size = operation.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
            if (operation.OperandType == OperandType.InlineString) text.Append(method.Module.ResolveString(BitConverter.ToInt32(code, at)));
            else if (operation.OperandType is OperandType.InlineMethod or OperandType.InlineField or OperandType.InlineType or OperandType.InlineTok)
            {
                var member = method.Module.ResolveMember(BitConverter.ToInt32(code, at), ofType, ofMethod)!;
                text.Append(Plain(member.DeclaringType)).Append('.').Append(Plain(member));
                if (member is FieldInfo { IsStatic: false } field && operation != OpCodes.Stfld) reads.Add((field.Module, field.MetadataToken));
                if (IsTable(member) && operation != OpCodes.Stsfld) tables.Add((FieldInfo)member);
                if (operation != OpCodes.Ldftn || !BuildsNodes((MethodInfo)member))
                {
                    uses.AddRange(UsedWith(member, operation == OpCodes.Newobj));
                    bool isNameless = operation == OpCodes.Ldftn && member.Name.Contains(">b__", StringComparison.Ordinal);
                    if (isNameless) text.Append(CodeOf((MethodBase)member).Sum);
                }
            }
            else text.Append(Convert.ToHexString(code, at, size));
            at += size;
        }
        var followed = uses.Where(it => own.Contains(it.Module.Assembly) && it.DeclaringType != typeof(Catalogue));
        return methods[method] = new(SumOf(text), [.. followed.Distinct()], [.. reads.Distinct()], [.. tables.Distinct()]);
    }

    static string SumOf(StringBuilder text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())).AsSpan(0, 12));

    // The compiler numbers what it names itself, so that a new method would rename its neighbours. Tables of numbers it names after what they hold.
    static string Plain(MemberInfo? member)
    {
        string name = member?.ToString() ?? "";
        return name.Contains('<') && !name.StartsWith("<Private", StringComparison.Ordinal) ? string.Concat(name.Where(it => !char.IsAsciiDigit(it) && it != '#')) : name;
    }

    static bool BuildsNodes(MethodInfo method) => method.GetParameters().Select(it => it.ParameterType).Append(method.ReturnType)
        .Any(type => type == typeof(Node) || type.IsSubclassOf(typeof(Component)));

    IEnumerable<MethodBase> UsedWith(MemberInfo member, bool isNew)
    {
        // a class without a static constructor is only begun by who uses one of its fields
        var home = member.DeclaringType;
        bool begins = member is FieldInfo { IsStatic: true } && !IsTable(member) || home?.Attributes.HasFlag(TypeAttributes.BeforeFieldInit) == false;
        if (begins && home?.TypeInitializer is { } first) yield return first;
        if (member is Type asked) foreach (var made in Kinds(asked).SelectMany(MadeOf)) yield return made;
        if (member is not MethodBase method) yield break;
        yield return Defined(method);
        var created = method is MethodInfo { IsGenericMethod: true } ? method.GetGenericArguments() : isNew ? [home!, .. home!.GetGenericArguments()] : [];
        foreach (var over in created.SelectMany(Overrides)) yield return over;
    }

    // What the stage holds from the beginning, and nobody adds to.
    bool IsTable(MemberInfo member) => member is FieldInfo { IsStatic: true, IsInitOnly: true, FieldType: var type } && member.Module.Assembly == own[0]
        && member.DeclaringType is { TypeInitializer: not null, ContainsGenericParameters: false }
        && !(type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type));

    static MethodBase Defined(MethodBase method) => method.DeclaringType!.IsConstructedGenericType || method is MethodInfo { IsGenericMethod: true }
        ? method.Module.ResolveMethod(method.MetadataToken)! : method;

    // Formatted texts hold objects, and all classes are some.
    IEnumerable<Type> Kinds(Type asked) => asked == typeof(object) ? [] : all.Where(it => it.IsSubclassOf(asked) && !it.IsSubclassOf(typeof(EngineObject)));

    IEnumerable<MethodBase> MadeOf(Type type) => type.GetConstructors(All).Concat(Overrides(type));

    // Others may call these on whatever was created, without knowing its type. Those of the engine's own objects only show, copy and free them.
    IEnumerable<MethodBase> Overrides(Type type)
    {
        for (var it = type; it != null && own.Contains(it.Assembly) && !it.IsSubclassOf(typeof(EngineObject)); it = it.BaseType)
            foreach (var method in it.GetMethods(All).Where(it => it is { IsVirtual: true, IsAbstract: false }).OrderBy(it => it.ToString(), StringComparer.Ordinal))
                if (!IsOfRecord(method)) yield return method;
    }

    // What the compiler adds to records reads all that they hold.
    static bool IsOfRecord(MethodInfo method) => method.IsDefined(typeof(CompilerGeneratedAttribute))
        && method.Name is nameof(Equals) or nameof(GetHashCode) or nameof(ToString) or "PrintMembers" or "get_EqualityContract" or "<Clone>$";
}
