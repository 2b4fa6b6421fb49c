using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Reflection.Emit;
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Hashes everything that a factory's result can depend on: compiled methods that it calls or passes on, types that it creates, and the captured
/// values that these methods read. Code that builds nodes is skipped, since nodes are not cached. "own": the stage, then the assemblies below it.</summary>
sealed class CodeHasher(List<Assembly> own)
{
    const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    sealed record Code(string Hash, MethodBase[] Uses, (Module, int)[] Reads, FieldInfo[] Constants);

    static readonly Dictionary<short, OpCode> opcodes = typeof(OpCodes).GetFields().Select(it => (OpCode)it.GetValue(null)!).ToDictionary(it => it.Value);

    readonly Type[] types = [.. own.SelectMany(it => it.GetTypes()).OrderBy(it => it.FullName, StringComparer.Ordinal)];
    readonly Dictionary<MethodBase, Code> methods = [];

    // of the factory being hashed
    readonly HashSet<MethodBase> reached = [];
    readonly Stack<MethodBase> pending = new();
    readonly HashSet<(Module, int)> fields = [];
    readonly HashSet<FieldInfo> constants = [];
    readonly HashSet<FieldInfo> unhashableConstants = [];

    internal string Hash(Delegate factory)
    {
        reached.Clear();
        fields.Clear();
        constants.Clear();
        StringBuilder codes = new(typeof(SkiaSharp.SKCanvas).Assembly.FullName), values = new();
        int before;
        do                                                      // captured values hold code, too, and that code may read more of them
        {
            before = reached.Count + fields.Count + constants.Count;
            values.Clear();
            Write(values, factory, new(ReferenceEqualityComparer.Instance));
            foreach (var constant in constants) WriteConstant(values, constant);
            while (pending.TryPop(out var method))
            {
                var code = CodeOf(method);
                codes.Append(code.Hash);
                fields.UnionWith(code.Reads);
                constants.UnionWith(code.Constants);
                Visit(code.Uses);
            }
        }
        while (reached.Count + fields.Count + constants.Count > before);
        return HashOf(codes.Append(values));
    }

    void Visit(IEnumerable<MethodBase> more)
    {
        foreach (var method in more)
            if (reached.Add(method)) pending.Push(method);
    }

    // Hashes the value of a static readonly field. Where that is impossible, the code of the static constructor is hashed instead.
    void WriteConstant(StringBuilder text, FieldInfo constant)
    {
        int start = text.Length;
        try
        {
            if (!unhashableConstants.Contains(constant))
            {
                Write(text.Append(StableName(constant.DeclaringType)).Append(StableName(constant)), constant.GetValue(null),
                    new(ReferenceEqualityComparer.Instance));
                return;
            }
        }
        catch (NotSupportedException)
        {
            unhashableConstants.Add(constant);
            text.Length = start;
        }
        Visit([constant.DeclaringType!.TypeInitializer!]);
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
                if (own.Contains(given.Assembly)) Visit(SubtypesOf(given).Append(given).SelectMany(CreationMethodsOf));
                break;
            case Delegate work:
                foreach (var one in work.GetInvocationList())
                {
                    text.Append(StableName(one.Method)).Append(CodeOf(one.Method).Hash);
                    if (own.Contains(one.Method.Module.Assembly)) Visit([DefinitionOf(one.Method)]);
                    Write(text, one.Target, seen);
                }
                break;
            case IEnumerable many when type.IsArray || !own.Contains(type.Assembly):
                foreach (object? one in many) Write(text, one, seen);
                text.Append(';');
                break;
            default:
                if (value is EngineObject or AssetRegistry || !type.IsValueType && !own.Contains(type.Assembly))
                    throw new NotSupportedException($"The factory of a cached asset captures a {type}, which cannot be part of the cache key: capture plain values instead");
                if (!type.IsValueType && type.Assembly != own[0]) text.Append(value);                      // ToString fills fields that some classes compute lazily
                if (own.Contains(type.Assembly)) Visit(Overrides(type));
                for (var it = type; it != null && it != typeof(object); it = it.BaseType)
                    foreach (var field in it.GetFields(All & ~BindingFlags.Static))
                    {
                        if (own.Contains(type.Assembly) && !fields.Contains((field.Module, field.MetadataToken))) continue;
                        if (field.Name.StartsWith("<>9", StringComparison.Ordinal)) continue;      // delegates cached by the compiler
                        Write(text.Append(StableName(field)), field.GetValue(value), seen);
                    }
                break;
        }
    }

    // The IL, with names in place of metadata tokens, which change with every build.
    Code CodeOf(MethodBase method)
    {
        if (methods.TryGetValue(method, out var known)) return known;
        StringBuilder text = new();
        List<MethodBase> uses = [];
        List<(Module, int)> reads = [];
        List<FieldInfo> constantFields = [];
        byte[] code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        var typeArguments = method.DeclaringType!.IsGenericType ? method.DeclaringType.GetGenericArguments() : null;
        var methodArguments = method.IsGenericMethod ? method.GetGenericArguments() : null;
        for (int at = 0; at < code.Length;)
        {
            var operation = opcodes[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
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
                var member = method.Module.ResolveMember(BitConverter.ToInt32(code, at), typeArguments, methodArguments)!;
                text.Append(StableName(member.DeclaringType)).Append('.').Append(StableName(member));
                if (member is FieldInfo { IsStatic: false } field && operation != OpCodes.Stfld) reads.Add((field.Module, field.MetadataToken));
                if (IsConstant(member) && operation != OpCodes.Stsfld) constantFields.Add((FieldInfo)member);
                if (operation != OpCodes.Ldftn || !BuildsNodes((MethodInfo)member))
                {
                    uses.AddRange(UsedWith(member, operation == OpCodes.Newobj));
                    bool isLambda = operation == OpCodes.Ldftn && member.Name.Contains(">b__", StringComparison.Ordinal);
                    if (isLambda) text.Append(CodeOf((MethodBase)member).Hash);
                }
            }
            else text.Append(Convert.ToHexString(code, at, size));
            at += size;
        }
        var followed = uses.Where(it => own.Contains(it.Module.Assembly) && it.DeclaringType != typeof(AssetRegistry));
        return methods[method] = new(HashOf(text), [.. followed.Distinct()], [.. reads.Distinct()], [.. constantFields.Distinct()]);
    }

    static string HashOf(StringBuilder text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text.ToString())).AsSpan(0, 12));

    // Strips the numbers from compiler-generated names, which a new method would shift. Data tables keep theirs: hashes of the contents.
    static string StableName(MemberInfo? member)
    {
        string name = member?.ToString() ?? "";
        return name.Contains('<') && !name.StartsWith("<Private", StringComparison.Ordinal) ? string.Concat(name.Where(it => !char.IsAsciiDigit(it) && it != '#')) : name;
    }

    static bool BuildsNodes(MethodInfo method) => method.GetParameters().Select(it => it.ParameterType).Append(method.ReturnType)
        .Any(type => type == typeof(Node) || type.IsSubclassOf(typeof(Component)));

    IEnumerable<MethodBase> UsedWith(MemberInfo member, bool isNew)
    {
        // a class without a static constructor is only initialized when one of its static fields is used
        var declaringType = member.DeclaringType;
        bool runsInitializer = member is FieldInfo { IsStatic: true } && !IsConstant(member)
            || declaringType?.Attributes.HasFlag(TypeAttributes.BeforeFieldInit) == false;
        if (runsInitializer && declaringType?.TypeInitializer is { } initializer) yield return initializer;
        if (member is Type baseType) foreach (var creationMethod in SubtypesOf(baseType).SelectMany(CreationMethodsOf)) yield return creationMethod;
        if (member is not MethodBase method) yield break;
        yield return DefinitionOf(method);
        var created = method is MethodInfo { IsGenericMethod: true } ? method.GetGenericArguments()
            : isNew ? [declaringType!, .. declaringType!.GetGenericArguments()] : [];
        foreach (var virtualMethod in created.SelectMany(Overrides)) yield return virtualMethod;
    }

    // True for static readonly fields of the stage, except collections that could still grow.
    bool IsConstant(MemberInfo member) => member is FieldInfo { IsStatic: true, IsInitOnly: true, FieldType: var type } && member.Module.Assembly == own[0]
        && member.DeclaringType is { TypeInitializer: not null, ContainsGenericParameters: false }
        && !(type.IsGenericType && typeof(IEnumerable).IsAssignableFrom(type));

    static MethodBase DefinitionOf(MethodBase method) => method.DeclaringType!.IsConstructedGenericType || method is MethodInfo { IsGenericMethod: true }
        ? method.Module.ResolveMethod(method.MetadataToken)! : method;

    // None for object: formatted strings refer to it, and every class derives from it.
    IEnumerable<Type> SubtypesOf(Type baseType) =>
        baseType == typeof(object) ? [] : types.Where(it => it.IsSubclassOf(baseType) && !it.IsSubclassOf(typeof(EngineObject)));

    IEnumerable<MethodBase> CreationMethodsOf(Type type) => type.GetConstructors(All).Concat(Overrides(type));

    // Virtual methods can be called without knowing the created type. Those of engine objects are skipped: they only draw, copy and free them.
    IEnumerable<MethodBase> Overrides(Type type)
    {
        for (var it = type; it != null && own.Contains(it.Assembly) && !it.IsSubclassOf(typeof(EngineObject)); it = it.BaseType)
            foreach (var method in it.GetMethods(All).Where(it => it is { IsVirtual: true, IsAbstract: false }).OrderBy(it => it.ToString(), StringComparer.Ordinal))
                if (!IsOfRecord(method)) yield return method;
    }

    // Compiler-generated record members are skipped, because they read every field.
    static bool IsOfRecord(MethodInfo method) => method.IsDefined(typeof(CompilerGeneratedAttribute))
        && method.Name is nameof(Equals) or nameof(GetHashCode) or nameof(ToString) or "PrintMembers" or "get_EqualityContract" or "<Clone>$";
}
