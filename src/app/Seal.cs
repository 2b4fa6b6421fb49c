using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Xml;
using System.Xml.Linq;

namespace Velmora.App;

/// <summary>Seals an application for macOS without a certificate, as "codesign -s -" would. The program inside is signed, and macOS calls a downloaded
/// folder "damaged" when such a program stands in one that is not: then no setting opens it.</summary>
static class Seal
{
    // Nothing more is asked of the system: so .NET may compile while it runs, and libraries may bear anybody's signature.
    const uint Edition = 0x20400, NoCertificate = 2, IsProgram = 1;
    const string Beside = "MacOS/", ListName = "_CodeSignature/CodeResources";

    public static void Close(string app)
    {
        var contents = new DirectoryInfo(Path.Combine(app, "Contents"));
        var info = Read(contents, "Info.plist");
        string list = Path.Combine(contents.FullName, ListName), program = Path.Combine(contents.FullName, Beside + info["CFBundleExecutable"].Value);
        Directory.CreateDirectory(Path.GetDirectoryName(list)!);
        File.WriteAllText(list, List(contents, program));
        File.WriteAllBytes(program, Sign(new(File.ReadAllBytes(program)), info["CFBundleIdentifier"].Value,
            File.ReadAllBytes(Path.Combine(contents.FullName, "Info.plist")), File.ReadAllBytes(list)));
    }

    /// <summary>What macOS would refuse, by nothing but what lies in the folder.</summary>
    public static IEnumerable<string> Faults(string app)
    {
        var contents = new DirectoryInfo(Path.Combine(app, "Contents"));
        var info = Read(contents, "Info.plist");
        string main = Beside + info["CFBundleExecutable"].Value;
        MacCode program = new(File.ReadAllBytes(Path.Combine(contents.FullName, main)));
        if (!program.IsWhole || program.Flags != NoCertificate || program.Name != info["CFBundleIdentifier"].Value) yield return $"{main} is not signed as this application";
        foreach (var (thing, name) in ((int, string)[])[(1, "Info.plist"), (3, ListName)])
            if (!program.SumOf(thing).SequenceEqual(SHA256.HashData(File.ReadAllBytes(Path.Combine(contents.FullName, name))))) yield return $"{name} has changed";

        var listed = Pairs(Read(contents, ListName)["files2"]);
        foreach (var entry in Sealed(contents, Path.Combine(contents.FullName, main)))
        {
            string name = Path.GetRelativePath(contents.FullName, entry.FullName);
            if (!listed.Remove(name, out var said)) yield return $"{name} is not in the list";
            else if (!XNode.DeepEquals(said, Entry(entry, name))) yield return $"{name} has changed";
            else if (entry.LinkTarget is { } target && !Path.GetFullPath(target, entry.FullName + "/..").StartsWith(contents.FullName + "/", StringComparison.Ordinal))
                yield return $"{name} leads out of the application";
        }
        foreach (string name in listed.Keys) yield return $"{name} is missing";
    }

    // Links are things of their own: what they lead to is found where it lies.
    static IEnumerable<FileSystemInfo> Inside(DirectoryInfo folder) =>
        folder.EnumerateFileSystemInfos().SelectMany(it => it is DirectoryInfo { LinkTarget: null } inner ? Inside(inner) : [it]);

    // The program holds the checksums of the list and of Info.plist itself.
    static IEnumerable<FileSystemInfo> Sealed(DirectoryInfo contents, string program) => Inside(contents).OrderBy(it => it.FullName, StringComparer.Ordinal)
        .Where(it => it.FullName != program && Path.GetRelativePath(contents.FullName, it.FullName) is not ("Info.plist" or ListName));

    static XElement Entry(FileSystemInfo it, string name)
    {
        if (it.LinkTarget is { } target) return Dict(("symlink", new("string", target)));
        byte[] bytes = File.ReadAllBytes(it.FullName);
        if (!name.StartsWith(Beside, StringComparison.Ordinal)) return Dict(("hash2", Data(SHA256.HashData(bytes))));
        // code is known by its own signature, whoever gave it
        var codes = MacCode.In(bytes);
        if (!Array.TrueForAll(codes, code => code.IsWhole)) throw new InvalidDataException($"{name} is not signed: macOS allows nothing else beside the program");
        return Dict(("cdhash", Data(codes[^1].Id)), ("requirement", new("string", string.Join(" or ", codes.Select(code => $"cdhash H\"{Convert.ToHexStringLower(code.Id)}\"")))));
    }

    static string List(DirectoryInfo contents, string program)
    {
        var all = Sealed(contents, program).Select(it => (name: Path.GetRelativePath(contents.FullName, it.FullName), it)).ToArray();
#pragma warning disable CA5350                                       // the older list is made so
        var older = all.Where(it => it.it.LinkTarget == null && !it.name.StartsWith(Beside, StringComparison.Ordinal))
            .Select(it => (it.name, Data(SHA1.HashData(File.ReadAllBytes(it.it.FullName)))));
#pragma warning restore CA5350
        (string, XElement)[] languages = [(@"^Resources/.*\.lproj/", Rule(1000, "optional")), (@"^Resources/.*\.lproj/locversion.plist$", Rule(1100, "omit")),
            (@"^Resources/Base\.lproj/", Rule(1010))];
        var whole = Dict(
            ("files", Dict([.. older])),
            ("files2", Dict([.. all.Select(it => (it.name, Entry(it.it, it.name)))])),
            ("rules", Dict([("^Resources/", new("true")), .. languages, ("^version.plist$", new("true"))])),
            ("rules2", Dict([(@".*\.dSYM($|/)", Rule(11)), (@"^(.*/)?\.DS_Store$", Rule(2000, "omit")),
                ("^(Frameworks|SharedFrameworks|PlugIns|Plug-ins|XPCServices|Helpers|MacOS|Library/(Automator|Spotlight|LoginItems))/", Rule(10, "nested")),
                ("^.*", new("true")), (@"^Info\.plist$", Rule(20, "omit")), ("^PkgInfo$", Rule(20, "omit")), ("^Resources/", Rule(20)), .. languages,
                ("^[^/]+$", Rule(10, "nested")), (@"^embedded\.provisionprofile$", Rule(20)), (@"^version\.plist$", Rule(20))])));
        return $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            {new XElement("plist", new XAttribute("version", "1.0"), whole)}

            """;
    }

    static XElement Data(byte[] bytes) => new("data", Convert.ToBase64String(bytes));
    static XElement Dict(params (string key, XElement value)[] pairs) => new("dict", pairs.SelectMany(it => (XElement[])[new("key", it.key), it.value]));
    static XElement Rule(int weight, string? how = null) =>
        how == null ? Dict(("weight", new("real", weight))) : Dict((how, new("true")), ("weight", new("real", weight)));

    static Dictionary<string, XElement> Pairs(XElement dict) => dict.Elements("key").ToDictionary(key => key.Value, key => key.ElementsAfterSelf().First());
    static Dictionary<string, XElement> Read(DirectoryInfo contents, string name)
    {
        using var reader = XmlReader.Create(Path.Combine(contents.FullName, name), new() { DtdProcessing = DtdProcessing.Ignore, IgnoreWhitespace = true });
        return Pairs(XDocument.Load(reader).Root!.Element("dict")!);
    }

    static byte[] Numbers(params ReadOnlySpan<uint> numbers)
    {
        byte[] bytes = new byte[numbers.Length * 4];
        for (int i = 0; i < numbers.Length; i++) BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(i * 4), numbers[i]);
        return bytes;
    }

    static byte[] Sign(MacCode program, string id, byte[] info, byte[] list)
    {
        const int head = 88, parts = 3, begin = 12 + parts * 8;
        int end = program.End, count = (end + MacCode.Page - 1) / MacCode.Page;
        byte[] name = System.Text.Encoding.ASCII.GetBytes(id + '\0'), requirements = Numbers(MacCode.Requirements, 12, 0), certificate = Numbers(MacCode.Certificate, 8);
        int sums = head + name.Length + 3 * MacCode.Sum, directory = sums + count * MacCode.Sum;
        int length = begin + directory + requirements.Length + certificate.Length, room = (length + 15) & ~15;

        int last = program.Segment("__LINKEDIT"), used = end + room - program.Number(last + 40), text = program.Segment("__TEXT");
        program.Put(program.Signed + 12, room);
        program.Put(last + 48, used);
        program.Put(last + 32, (used + 0x3FFF) & ~0x3FFF);                      // memory pages of 16 KB

        using var signed = new MemoryStream();
        signed.Write(program.Bytes, 0, end);
        signed.Write(Numbers(MacCode.Signature, (uint)length, parts, 0, begin, 2, (uint)(begin + directory), 0x10000, (uint)(length - certificate.Length)));
        signed.Write(Numbers(MacCode.Directory, (uint)directory, Edition, NoCertificate, (uint)sums, head, 3, (uint)count, (uint)end, 0x2002000C, 0, 0, 0, 0, 0, 0,
            0, (uint)program.Number(text + 40), 0, (uint)program.Number(text + 48), 0, IsProgram));
        signed.Write(name);
        foreach (byte[] part in (byte[][])[list, requirements, info]) signed.Write(SHA256.HashData(part));
        for (int at = 0; at < end; at += MacCode.Page) signed.Write(SHA256.HashData(program.Bytes.AsSpan(at, Math.Min(MacCode.Page, end - at))));
        signed.Write(requirements);
        signed.Write(certificate);
        signed.SetLength(end + room);
        return signed.ToArray();
    }
}
