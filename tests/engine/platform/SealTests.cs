using System.Buffers.Binary;
using Velmora.App;

namespace Velmora.Tests.Engine;

// macOS calls an application "damaged" when one thing in it is not as its seal says, and then nobody can open it.
public sealed class SealTests : IDisposable
{
    readonly string app = Directory.CreateTempSubdirectory("seal").FullName;
    string At(string name) => Path.Combine(app, "Contents", name);

    public void Dispose() => Directory.Delete(app, true);

    /// Head, pages, and the signature that compilers leave for others to replace.
    static byte[] Code(int size)
    {
        byte[] it = new byte[size + 16];
        new Random(size).NextBytes(it.AsSpan(0, size));
        void Put(int at, params int[] numbers) { foreach (int number in numbers) { BinaryPrimitives.WriteInt32LittleEndian(it.AsSpan(at), number); at += 4; } }
        Put(0, unchecked((int)0xFEEDFACF), 0x100000C, 0, 2, 3, 2 * 72 + 16, 0, 0);
        int at = 32;
        foreach (var (name, from) in ((string, int)[])[("__TEXT", 0), ("__LINKEDIT", 4096)])
        {
            it.AsSpan(at, 72).Clear();
            Put(at, 0x19, 72);
            System.Text.Encoding.ASCII.GetBytes(name).CopyTo(it, at + 8);
            Put(at + 40, from, 0, from == 0 ? 4096 : it.Length - from);
            at += 72;
        }
        Put(at, 0x1D, 16, size, 16);
        return it;
    }

    void Make()
    {
        foreach (string folder in (string[])["MacOS", "Resources/content"]) Directory.CreateDirectory(At(folder));
        File.WriteAllText(At("Info.plist"), "<plist><dict><key>CFBundleExecutable</key><string>horse</string><key>CFBundleIdentifier</key><string>a.horse</string></dict></plist>");
        File.WriteAllText(At("Resources/content/hay & oats.txt"), "hay");
        File.CreateSymbolicLink(At("MacOS/content"), "../Resources/content");
        File.WriteAllBytes(At("MacOS/horse"), Code(10_000));
    }

    [Fact]
    public void A_sealed_application_is_whole_and_every_later_change_is_found()
    {
        Make();
        Seal.Close(app);
        Assert.Empty(Seal.Faults(app));
        Seal.Close(app);                                             // anew, over the first one
        Assert.Empty(Seal.Faults(app));

        string food = At("Resources/content/hay & oats.txt"), program = At("MacOS/horse");
        (Action change, string fault)[] changes =
        [
            (() => File.WriteAllText(food, "oat"), "Resources/content/hay & oats.txt has changed"),
            (() => File.Delete(food), "Resources/content/hay & oats.txt is missing"),
            (() => File.WriteAllText(At("MacOS/readme.txt"), ""), "MacOS/readme.txt is not in the list"),
            (() => File.AppendAllText(At("Info.plist"), " "), "Info.plist has changed"),
            (() => File.AppendAllText(At("_CodeSignature/CodeResources"), " "), "_CodeSignature/CodeResources has changed"),
            (() => { byte[] code = File.ReadAllBytes(program); code[9_999] ^= 1; File.WriteAllBytes(program, code); }, "MacOS/horse is not signed as this application"),
        ];
        foreach (var (change, fault) in changes)
        {
            Directory.Delete(At(""), true);
            Make();
            Seal.Close(app);
            change();
            Assert.Equal([fault], Seal.Faults(app));
        }
    }

    [Fact]
    public void What_is_no_signed_code_may_not_stand_beside_the_program()
    {
        Make();
        File.WriteAllText(At("MacOS/readme.txt"), "Double-click the horse.");
        Assert.Throws<InvalidDataException>(() => Seal.Close(app));
    }
}
