using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Xml;
using System.Xml.Linq;

namespace Velmora.App;

/// <summary>Signs a macOS app bundle without a certificate, like "codesign -s -". The program inside is already signed, and macOS reports a downloaded bundle
/// as "damaged" if the program is signed but the bundle is not: then no setting opens it.</summary>
static class MacSigner
{
    // No further flags, such as the hardened runtime: .NET may compile at run time, and libraries may carry any signature.
    const uint Version = 0x20400, AdHoc = 2, MainBinary = 1;
    const string CodeFolder = "MacOS/", ResourceListPath = "_CodeSignature/CodeResources";

    public static void SignBundle(string app)
    {
        var contents = new DirectoryInfo(Path.Combine(app, "Contents"));
        var info = ReadPlist(contents, "Info.plist");
        string listPath = Path.Combine(contents.FullName, ResourceListPath),
            programPath = Path.Combine(contents.FullName, CodeFolder + info["CFBundleExecutable"].Value);
        Directory.CreateDirectory(Path.GetDirectoryName(listPath)!);
        File.WriteAllText(listPath, MakeResourceList(contents, programPath));
        File.WriteAllBytes(programPath, Sign(new(File.ReadAllBytes(programPath)), info["CFBundleIdentifier"].Value,
            File.ReadAllBytes(Path.Combine(contents.FullName, "Info.plist")), File.ReadAllBytes(listPath)));
    }

    /// <summary>Lists what macOS would reject, judging only by the files in the bundle.</summary>
    public static IEnumerable<string> Verify(string app)
    {
        var contents = new DirectoryInfo(Path.Combine(app, "Contents"));
        var info = ReadPlist(contents, "Info.plist");
        string mainPath = CodeFolder + info["CFBundleExecutable"].Value;
        MachOFile program = new(File.ReadAllBytes(Path.Combine(contents.FullName, mainPath)));
        if (!program.IsValid || program.Flags != AdHoc || program.Identifier != info["CFBundleIdentifier"].Value)
            yield return $"{mainPath} is not signed as this application";
        foreach (var (slot, name) in ((int, string)[])[(1, "Info.plist"), (3, ResourceListPath)])
            if (!program.GetSpecialHash(slot).SequenceEqual(SHA256.HashData(File.ReadAllBytes(Path.Combine(contents.FullName, name)))))
                yield return $"{name} has changed";

        var listed = Pairs(ReadPlist(contents, ResourceListPath)["files2"]);
        foreach (var entry in SignedFiles(contents, Path.Combine(contents.FullName, mainPath)))
        {
            string name = Path.GetRelativePath(contents.FullName, entry.FullName);
            if (!listed.Remove(name, out var expected)) yield return $"{name} is not listed in {ResourceListPath}";
            else if (!XNode.DeepEquals(expected, CreateEntry(entry, name))) yield return $"{name} has changed";
            else if (entry.LinkTarget is { } target && !Path.GetFullPath(target, entry.FullName + "/..").StartsWith(contents.FullName + "/", StringComparison.Ordinal))
                yield return $"{name} links to a file outside the application";
        }
        foreach (string name in listed.Keys) yield return $"{name} is missing";
    }

    // Links are entries of their own and are not followed: their targets are listed where they lie.
    static IEnumerable<FileSystemInfo> AllFiles(DirectoryInfo folder) =>
        folder.EnumerateFileSystemInfos().SelectMany(it => it is DirectoryInfo { LinkTarget: null } inner ? AllFiles(inner) : [it]);

    // The program itself holds the hashes of this list and of Info.plist.
    static IEnumerable<FileSystemInfo> SignedFiles(DirectoryInfo contents, string programPath) =>
        AllFiles(contents).OrderBy(it => it.FullName, StringComparer.Ordinal)
        .Where(it => it.FullName != programPath && Path.GetRelativePath(contents.FullName, it.FullName) is not ("Info.plist" or ResourceListPath));

    static XElement CreateEntry(FileSystemInfo it, string name)
    {
        if (it.LinkTarget is { } target) return Dict(("symlink", new("string", target)));
        byte[] bytes = File.ReadAllBytes(it.FullName);
        if (!name.StartsWith(CodeFolder, StringComparison.Ordinal)) return Dict(("hash2", Data(SHA256.HashData(bytes))));
        // code is identified by its own signature, whoever signed it
        var slices = MachOFile.Parse(bytes);
        if (!Array.TrueForAll(slices, slice => slice.IsValid))
            throw new InvalidDataException($"{name} is not signed: macOS allows only signed code beside the program");
        return Dict(("cdhash", Data(slices[^1].CodeHash)),
            ("requirement", new("string", string.Join(" or ", slices.Select(slice => $"cdhash H\"{Convert.ToHexStringLower(slice.CodeHash)}\"")))));
    }

    static string MakeResourceList(DirectoryInfo contents, string programPath)
    {
        var all = SignedFiles(contents, programPath).Select(it => (name: Path.GetRelativePath(contents.FullName, it.FullName), it)).ToArray();
#pragma warning disable CA5350                                       // the older list uses SHA-1
        var older = all.Where(it => it.it.LinkTarget == null && !it.name.StartsWith(CodeFolder, StringComparison.Ordinal))
            .Select(it => (it.name, Data(SHA1.HashData(File.ReadAllBytes(it.it.FullName)))));
#pragma warning restore CA5350
        (string, XElement)[] languages = [(@"^Resources/.*\.lproj/", Rule(1000, "optional")), (@"^Resources/.*\.lproj/locversion.plist$", Rule(1100, "omit")),
            (@"^Resources/Base\.lproj/", Rule(1010))];
        var plist = Dict(
            ("files", Dict([.. older])),
            ("files2", Dict([.. all.Select(it => (it.name, CreateEntry(it.it, it.name)))])),
            ("rules", Dict([("^Resources/", new("true")), .. languages, ("^version.plist$", new("true"))])),
            ("rules2", Dict([(@".*\.dSYM($|/)", Rule(11)), (@"^(.*/)?\.DS_Store$", Rule(2000, "omit")),
                ("^(Frameworks|SharedFrameworks|PlugIns|Plug-ins|XPCServices|Helpers|MacOS|Library/(Automator|Spotlight|LoginItems))/", Rule(10, "nested")),
                ("^.*", new("true")), (@"^Info\.plist$", Rule(20, "omit")), ("^PkgInfo$", Rule(20, "omit")), ("^Resources/", Rule(20)), .. languages,
                ("^[^/]+$", Rule(10, "nested")), (@"^embedded\.provisionprofile$", Rule(20)), (@"^version\.plist$", Rule(20))])));
        return $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            {new XElement("plist", new XAttribute("version", "1.0"), plist)}

            """;
    }

    static XElement Data(byte[] bytes) => new("data", Convert.ToBase64String(bytes));
    static XElement Dict(params (string key, XElement value)[] pairs) => new("dict", pairs.SelectMany(it => (XElement[])[new("key", it.key), it.value]));
    static XElement Rule(int weight, string? flag = null) =>
        flag == null ? Dict(("weight", new("real", weight))) : Dict((flag, new("true")), ("weight", new("real", weight)));

    static Dictionary<string, XElement> Pairs(XElement dict) => dict.Elements("key").ToDictionary(key => key.Value, key => key.ElementsAfterSelf().First());
    static Dictionary<string, XElement> ReadPlist(DirectoryInfo contents, string name)
    {
        using var reader = XmlReader.Create(Path.Combine(contents.FullName, name), new() { DtdProcessing = DtdProcessing.Ignore, IgnoreWhitespace = true });
        return Pairs(XDocument.Load(reader).Root!.Element("dict")!);
    }

    static byte[] ToBigEndian(params ReadOnlySpan<uint> numbers)
    {
        byte[] bytes = new byte[numbers.Length * 4];
        for (int i = 0; i < numbers.Length; i++) BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(i * 4), numbers[i]);
        return bytes;
    }

    static byte[] Sign(MachOFile program, string id, byte[] info, byte[] resourceList)
    {
        const int headerSize = 88, blobCount = 3, blobsStart = 12 + blobCount * 8;
        int end = program.CodeLimit, pageCount = (end + MachOFile.PageSize - 1) / MachOFile.PageSize;
        byte[] name = System.Text.Encoding.ASCII.GetBytes(id + '\0'), requirements = ToBigEndian(MachOFile.RequirementsMagic, 12, 0),
            certificate = ToBigEndian(MachOFile.CertificateMagic, 8);
        int hashesStart = headerSize + name.Length + 3 * MachOFile.HashSize, directorySize = hashesStart + pageCount * MachOFile.HashSize;
        int length = blobsStart + directorySize + requirements.Length + certificate.Length, paddedLength = (length + 15) & ~15;

        int linkEdit = program.FindSegment("__LINKEDIT"), linkEditSize = end + paddedLength - program.ReadInt32(linkEdit + 40), text = program.FindSegment("__TEXT");
        program.WriteInt32(program.SignatureCommandOffset + 12, paddedLength);
        program.WriteInt32(linkEdit + 48, linkEditSize);
        program.WriteInt32(linkEdit + 32, (linkEditSize + 0x3FFF) & ~0x3FFF);   // memory pages of 16 KB

        using var signed = new MemoryStream();
        signed.Write(program.Bytes, 0, end);
        signed.Write(ToBigEndian(MachOFile.SignatureMagic, (uint)length, blobCount, 0, blobsStart, 2, (uint)(blobsStart + directorySize), 0x10000,
            (uint)(length - certificate.Length)));
        signed.Write(ToBigEndian(MachOFile.CodeDirectoryMagic, (uint)directorySize, Version, AdHoc, (uint)hashesStart, headerSize, 3, (uint)pageCount,
            (uint)end, 0x2002000C, 0, 0, 0, 0, 0, 0,
            0, (uint)program.ReadInt32(text + 40), 0, (uint)program.ReadInt32(text + 48), 0, MainBinary));
        signed.Write(name);
        foreach (byte[] content in (byte[][])[resourceList, requirements, info]) signed.Write(SHA256.HashData(content));
        for (int offset = 0; offset < end; offset += MachOFile.PageSize)
            signed.Write(SHA256.HashData(program.Bytes.AsSpan(offset, Math.Min(MachOFile.PageSize, end - offset))));
        signed.Write(requirements);
        signed.Write(certificate);
        signed.SetLength(end + paddedLength);
        return signed.ToArray();
    }
}
