using System.Reflection;
using System.Reflection.Emit;
using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Names all code that decides what the kept pictures, shapes and sounds of a module are like, so that other code may change and nothing is made
/// again. It is found in the compiled methods, from `Register` on: what they call, create and hand on. Not followed is what builds nodes: nobody keeps those.</summary>
static class Makers
{
    static readonly Dictionary<Assembly, Dictionary<string, string>> known = [];

    /// <summary>The same on every system. All modules of an assembly are looked through together, once after each build.</summary>
    internal static string CodeOf(Type module)
    {
        lock (known)
        {
            if (!known.TryGetValue(module.Assembly, out var codes))
            {
                string build = string.Join(' ', Own(module.Assembly).Select(it => it.ManifestModule.ModuleVersionId));
                codes = Baked.Text(Baked.NameOf("makers", build), () => LookThrough(module.Assembly)).Split('\n').Select(line => line.Split('\t'))
                    .ToDictionary(it => it[0], it => it[1]);
                known[module.Assembly] = codes;
            }
            return codes[module.FullName!];
        }
    }

    // The assembly and those below it, down to the engine.
    static List<Assembly> Own(Assembly top)
    {
        List<Assembly> all = [top];
        for (int i = 0; i < all.Count; i++)
            foreach (var below in all[i].GetReferencedAssemblies())
                if (below.Name!.StartsWith("Velmora.", StringComparison.Ordinal) && !all.Exists(it => it.GetName().Name == below.Name)) all.Add(Assembly.Load(below));
        return all;
    }

    static string LookThrough(Assembly stage)
    {
        MethodReader reader = new([.. Own(stage)]);
        return string.Join('\n', stage.GetTypes().Where(it => it.IsSubclassOf(typeof(StageModule))).Select(it => it.FullName + "\t" + reader.CodeFrom(it)));
    }

    internal sealed class MethodReader(HashSet<Assembly> own)
    {
        const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

        static readonly Dictionary<short, OpCode> operations = typeof(OpCodes).GetFields().Select(it => (OpCode)it.GetValue(null)!).ToDictionary(it => it.Value);

        readonly Type[] all = [.. own.SelectMany(it => it.GetTypes()).OrderBy(it => it.FullName, StringComparer.Ordinal)];
        readonly Dictionary<MethodBase, (byte[] text, MethodBase[] uses)> methods = [];

        internal string CodeFrom(Type module)
        {
            HashSet<MethodBase> reached = [.. Overrides(module), typeof(Texture).GetMethod(nameof(Texture.Painted), All)!, typeof(Sound).GetMethod(nameof(Sound.Made), All)!];
            Stack<MethodBase> open = new(reached);
            using var sum = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            sum.AppendData(Encoding.UTF8.GetBytes(typeof(SkiaSharp.SKCanvas).Assembly.FullName!));
            while (open.TryPop(out var method))
            {
                if (!methods.TryGetValue(method, out var read)) methods[method] = read = Read(method);
                sum.AppendData(read.text);
                foreach (var next in read.uses)
                    if (reached.Add(next)) open.Push(next);
            }
            return Convert.ToHexStringLower(sum.GetHashAndReset().AsSpan(0, 12));
        }

        // The instructions with names in place of the numbers that each build gives anew.
        (byte[] text, MethodBase[] uses) Read(MethodBase method)
        {
            StringBuilder text = new();
            List<MethodBase> uses = [];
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
                    if (operation != OpCodes.Ldftn || !BuildsNodes((MethodInfo)member)) uses.AddRange(UsedWith(member, operation == OpCodes.Newobj));
                }
                else text.Append(Convert.ToHexString(code, at, size));
                at += size;
            }
            return (Encoding.UTF8.GetBytes(text.ToString()), [.. uses.Where(it => own.Contains(it.Module.Assembly) && it.DeclaringType != typeof(Catalogue)).Distinct()]);
        }

        // The compiler numbers what it names itself, so that a new method would rename its neighbours.
        static string Plain(MemberInfo? member) => member?.ToString() is { } name && !name.Contains('<') ? name : "";

        static bool BuildsNodes(MethodInfo method) => method.GetParameters().Select(it => it.ParameterType).Append(method.ReturnType)
            .Any(type => type == typeof(Node) || type.IsSubclassOf(typeof(Component)));

        IEnumerable<MethodBase> UsedWith(MemberInfo member, bool isNew)
        {
            if (member.DeclaringType?.TypeInitializer is { } first) yield return first;
            if (member is Type asked && asked != typeof(object))                // formatted texts hold objects, and all classes are some
                foreach (var kind in all.Where(it => it.IsSubclassOf(asked) && !it.IsSubclassOf(typeof(EngineObject))).SelectMany(it => it.GetConstructors(All).Concat(Overrides(it))))
                    yield return kind;
            if (member is not MethodBase method) yield break;
            yield return method.DeclaringType!.IsConstructedGenericType || method is MethodInfo { IsGenericMethod: true } ? method.Module.ResolveMethod(method.MetadataToken)! : method;
            var created = method is MethodInfo { IsGenericMethod: true } ? method.GetGenericArguments() : isNew ? [method.DeclaringType] : [];
            foreach (var over in created.SelectMany(Overrides)) yield return over;
        }

        // Others may call these on whatever was created, without knowing its type. Those of the engine's own objects only show, copy and free them.
        IEnumerable<MethodBase> Overrides(Type type)
        {
            for (var it = type; it != null && own.Contains(it.Assembly) && !it.IsSubclassOf(typeof(EngineObject)); it = it.BaseType)
                foreach (var method in it.GetMethods(All).Where(it => it is { IsVirtual: true, IsAbstract: false }).OrderBy(it => it.ToString(), StringComparer.Ordinal))
                    yield return method;
        }
    }
}
