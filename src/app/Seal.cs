using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Velmora.App;

/// <summary>Seals an application for macOS without a certificate, as "codesign -s -" would. The program inside is signed, and macOS calls a downloaded
/// folder "damaged" when such a program stands in one that is not: then no setting opens it.</summary>
static class Seal
{
    const uint Embedded = 0xFADE0CC0, Code = 0xFADE0C02, Requirements = 0xFADE0C01, Wrapper = 0xFADE0B01;
    const int Page = 4096, Hash = 32;

    public static void Close(string app)
    {
        string contents = Path.Combine(Path.GetFullPath(app), "Contents"), program = Path.Combine(contents, "MacOS", "velmora");
        string list = Path.Combine(contents, "_CodeSignature", "CodeResources");
        Directory.CreateDirectory(Path.GetDirectoryName(list)!);
        File.WriteAllText(list, List(contents, program));
        byte[] whole = File.ReadAllBytes(program);
        File.WriteAllBytes(program, Sign(whole, File.ReadAllBytes(Path.Combine(contents, "Info.plist")), File.ReadAllBytes(list)));
    }

    // What lies in the folder, each with its checksum; libraries by that of their own signature.
    static string List(string contents, string program)
    {
        StringBuilder old = new(), all = new();
        foreach (var entry in new DirectoryInfo(contents).EnumerateFileSystemInfos("*", new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = 0 })
            .OrderBy(it => it.FullName, StringComparer.Ordinal))
        {
            string name = Path.GetRelativePath(contents, entry.FullName);
            if (name is "Info.plist" || entry.FullName == program || name.StartsWith("_CodeSignature", StringComparison.Ordinal) || name.StartsWith("MacOS/content/", StringComparison.Ordinal)) continue;
            if (entry.LinkTarget is { } target) all.Append($"<key>{name}</key><dict><key>symlink</key><string>{target}</string></dict>\n");
            else if (entry is not FileInfo) continue;
            else if (name.StartsWith("MacOS/", StringComparison.Ordinal))
            {
                string[] ids = [.. Ids(File.ReadAllBytes(entry.FullName))];
                all.Append($"<key>{name}</key><dict><key>cdhash</key><data>{Convert.ToBase64String(Convert.FromHexString(ids[^1]))}</data>" +
                    $"<key>requirement</key><string>{string.Join(" or ", ids.Select(id => $"cdhash H\"{id}\""))}</string></dict>\n");
            }
            else
            {
                byte[] bytes = File.ReadAllBytes(entry.FullName);
#pragma warning disable CA5350                                       // the older list is made so
                old.Append($"<key>{name}</key><data>{Convert.ToBase64String(SHA1.HashData(bytes))}</data>\n");
#pragma warning restore CA5350
                all.Append($"<key>{name}</key><dict><key>hash2</key><data>{Convert.ToBase64String(SHA256.HashData(bytes))}</data></dict>\n");
            }
        }
        static string Rule(string path, int weight, string how = "") => $"<key>{path}</key>" + (weight == 1 && how == "" ? "<true/>\n"
            : $"<dict>{(how == "" ? "" : $"<key>{how}</key><true/>")}<key>weight</key><real>{weight}</real></dict>\n");
        string resources = Rule("^Resources/.*\\.lproj/", 1000, "optional") + Rule("^Resources/.*\\.lproj/locversion.plist$", 1100, "omit") + Rule("^Resources/Base\\.lproj/", 1010);
        return $"""
            <?xml version="1.0" encoding="UTF-8"?>
            <!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
            <plist version="1.0">
            <dict>
            <key>files</key><dict>
            {old}</dict>
            <key>files2</key><dict>
            {all}</dict>
            <key>rules</key><dict>
            {Rule("^Resources/", 1)}{resources}{Rule("^version.plist$", 1)}</dict>
            <key>rules2</key><dict>
            {Rule(".*\\.dSYM($|/)", 11)}{Rule("^(.*/)?\\.DS_Store$", 2000, "omit")}{Rule("^(Frameworks|SharedFrameworks|PlugIns|Plug-ins|XPCServices|Helpers|MacOS|Library/(Automator|Spotlight|LoginItems))/", 10, "nested")}{Rule("^.*", 1)}{Rule("^Info\\.plist$", 20, "omit")}{Rule("^PkgInfo$", 20, "omit")}{Rule("^Resources/", 20)}{resources}{Rule("^[^/]+$", 10, "nested")}{Rule("^embedded\\.provisionprofile$", 20)}{Rule("^version\\.plist$", 20)}</dict>
            </dict>
            </plist>

            """;
    }

    static int Big(ReadOnlySpan<byte> at) => BinaryPrimitives.ReadInt32BigEndian(at);
    static int Small(ReadOnlySpan<byte> at) => BinaryPrimitives.ReadInt32LittleEndian(at);
    static byte[] Bytes(params ReadOnlySpan<uint> numbers)
    {
        byte[] bytes = new byte[numbers.Length * 4];
        for (int i = 0; i < numbers.Length; i++) BinaryPrimitives.WriteUInt32BigEndian(bytes.AsSpan(i * 4), numbers[i]);
        return bytes;
    }

    // Where the load command of this kind begins.
    static int Command(ReadOnlySpan<byte> program, int kind, string segment = "")
    {
        for (int at = 32, left = Small(program[16..]); left > 0; at += Small(program[(at + 4)..]), left--)
            if (Small(program[at..]) == kind && program[(at + 8)..].StartsWith(Encoding.ASCII.GetBytes(segment))) return at;
        throw new InvalidDataException("This is no signed program for macOS");
    }

    // The part of a signature that names all pages.
    static ReadOnlySpan<byte> Pages(ReadOnlySpan<byte> program)
    {
        int command = Command(program, 0x1D);
        var signature = program.Slice(Small(program[(command + 8)..]), Small(program[(command + 12)..]));
        var pages = signature[Big(signature[16..])..];
        return pages[..Big(pages[4..])];
    }

    // One for each processor that the library is for.
    static IEnumerable<string> Ids(byte[] library)
    {
        string Id(int from) => Convert.ToHexStringLower(SHA256.HashData(Pages(library.AsSpan(from)))[..20]);
        if ((uint)Big(library) != 0xCAFEBABE) return [Id(0)];
        return Enumerable.Range(0, Big(library.AsSpan(4))).Select(i => Id(Big(library.AsSpan(16 + 20 * i)))).ToArray();
    }

    static byte[] Sign(byte[] program, byte[] info, byte[] list)
    {
        int command = Command(program, 0x1D), end = Small(program.AsSpan(command + 8)), count = (end + Page - 1) / Page;
        byte[] head = Pages(program)[..88].ToArray(), name = "com.velmora.game\0"u8.ToArray(), none = Bytes(Requirements, 12, 0);
        int hashes = head.Length + name.Length + 3 * Hash, length = hashes + count * Hash, size = (12 + 3 * 8 + length + none.Length + 8 + 15) & ~15;

        int data = Command(program, 0x19, "__LINKEDIT"), used = end + size - Small(program.AsSpan(data + 40));
        BinaryPrimitives.WriteInt32LittleEndian(program.AsSpan(command + 12), size);
        BinaryPrimitives.WriteInt64LittleEndian(program.AsSpan(data + 48), used);
        BinaryPrimitives.WriteInt64LittleEndian(program.AsSpan(data + 32), (used + 0x3FFF) & ~0x3FFF);

        Bytes(Code, (uint)length).CopyTo(head, 0);
        Bytes((uint)hashes, (uint)head.Length, 3, (uint)count, (uint)end).CopyTo(head, 16);
        using var signed = new MemoryStream();
        signed.Write(program, 0, end);
        signed.Write(Bytes(Embedded, (uint)(36 + length + none.Length + 8), 3, 0, 36, 2, (uint)(36 + length), 0x10000, (uint)(36 + length + none.Length)));
        signed.Write(head);
        signed.Write(name);
        foreach (byte[] part in (byte[][])[list, none, info]) signed.Write(SHA256.HashData(part));
        for (int at = 0; at < end; at += Page) signed.Write(SHA256.HashData(program.AsSpan(at, Math.Min(Page, end - at))));
        signed.Write(none);
        signed.Write(Bytes(Wrapper, 8));
        signed.SetLength(end + size);
        return signed.ToArray();
    }
}
