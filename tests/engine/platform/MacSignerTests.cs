using System.Buffers.Binary;
using Velmora.App;

namespace Velmora.Tests.Engine;

// macOS reports an app as "damaged" if anything in it does not match its signature, and then nobody can open it.
public sealed class MacSignerTests : IDisposable
{
    readonly string app = Directory.CreateTempSubdirectory("seal").FullName;
    string PathOf(string name) => Path.Combine(app, "Contents", name);

    public void Dispose() => Directory.Delete(app, true);

    /// Header, pages, and the placeholder signature that compilers leave.
    static byte[] CreateExecutable(int size)
    {
        byte[] file = new byte[size + 16];
        new Random(size).NextBytes(file.AsSpan(0, size));
        void Write(int offset, params int[] numbers)
        {
            foreach (int number in numbers)
            {
                BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(offset), number);
                offset += 4;
            }
        }
        Write(0, unchecked((int)0xFEEDFACF), 0x100000C, 0, 2, 3, 2 * 72 + 16, 0, 0);
        int offset = 32;
        foreach (var (name, from) in ((string, int)[])[("__TEXT", 0), ("__LINKEDIT", 4096)])
        {
            file.AsSpan(offset, 72).Clear();
            Write(offset, 0x19, 72);
            System.Text.Encoding.ASCII.GetBytes(name).CopyTo(file, offset + 8);
            Write(offset + 40, from, 0, from == 0 ? 4096 : file.Length - from);
            offset += 72;
        }
        Write(offset, 0x1D, 16, size, 16);
        return file;
    }

    void CreateBundle()
    {
        foreach (string folder in (string[])["MacOS", "Resources/content"]) Directory.CreateDirectory(PathOf(folder));
        File.WriteAllText(PathOf("Info.plist"),
            "<plist><dict><key>CFBundleExecutable</key><string>horse</string><key>CFBundleIdentifier</key><string>a.horse</string></dict></plist>");
        File.WriteAllText(PathOf("Resources/content/hay & oats.txt"), "hay");
        File.CreateSymbolicLink(PathOf("MacOS/content"), "../Resources/content");
        File.WriteAllBytes(PathOf("MacOS/horse"), CreateExecutable(10_000));
    }

    [Fact]
    public void A_signed_bundle_is_valid_and_every_later_change_is_detected()
    {
        CreateBundle();
        MacSigner.SignBundle(app);
        Assert.Empty(MacSigner.Verify(app));
        MacSigner.SignBundle(app);                                   // again, replacing the first signature
        Assert.Empty(MacSigner.Verify(app));

        string food = PathOf("Resources/content/hay & oats.txt"), program = PathOf("MacOS/horse");
        (Action change, string fault)[] changes =
        [
            (() => File.WriteAllText(food, "oat"), "Resources/content/hay & oats.txt has changed"),
            (() => File.Delete(food), "Resources/content/hay & oats.txt is missing"),
            (() => File.WriteAllText(PathOf("MacOS/readme.txt"), ""), "MacOS/readme.txt is not listed in _CodeSignature/CodeResources"),
            (() => File.AppendAllText(PathOf("Info.plist"), " "), "Info.plist has changed"),
            (() => File.AppendAllText(PathOf("_CodeSignature/CodeResources"), " "), "_CodeSignature/CodeResources has changed"),
            (() => { byte[] code = File.ReadAllBytes(program); code[9_999] ^= 1; File.WriteAllBytes(program, code); },
                "MacOS/horse is not signed as this application"),
        ];
        foreach (var (change, fault) in changes)
        {
            Directory.Delete(PathOf(""), true);
            CreateBundle();
            MacSigner.SignBundle(app);
            change();
            Assert.Equal([fault], MacSigner.Verify(app));
        }
    }

    [Fact]
    public void An_unsigned_file_beside_the_executable_is_rejected()
    {
        CreateBundle();
        File.WriteAllText(PathOf("MacOS/readme.txt"), "Double-click the horse.");
        Assert.Throws<InvalidDataException>(() => MacSigner.SignBundle(app));
    }
}
