using System.Reflection;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Velmora.Tests.Engine;

public class CacheKeysTests
{
    const string Usings = "using System; using System.Linq; using Engine; using SkiaSharp; ";

    /// <summary>A small stage: doors and walls share their colors, the types of walls are found by reflection, and flags are in a table.</summary>
    static readonly string[] stage =
    [
        "static class Kit { public static readonly SKColor Red = new(200, 0, 0); public static SKColor Dark(SKColor it) => new((byte)(it.Red / 2), 0, 0); }",
        "class Doors : StageModule { public override void Register(AssetRegistry c) { c.AddTexture(\"Door\", 4, 4, "
            + "it => { it.Clear(Kit.Red); FormattableString.Invariant($\"{it}\"); }); c.AddTemplate(\"Door\", () => new Node(\"Door\") { LocalScale = new(2) }); } }",
        "class Walls : StageModule { public override void Register(AssetRegistry c) { foreach (var kind in Kind.All) c.AddTexture(kind.Name, 4, 4, kind.Paint); } }",
        "abstract class Kind { public abstract string Name { get; } public abstract void Paint(SKCanvas canvas); public static Kind[] All = "
            + "[.. typeof(Kind).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(Kind))).Select(it => (Kind)Activator.CreateInstance(it)!)]; }",
        "class Brick : Kind { public override string Name => \"Brick\"; public override void Paint(SKCanvas canvas) => canvas.Clear(Kit.Dark(Kit.Red)); }",
        "record Flag(string Name, int Price, uint Ink, Action<SKCanvas> Sign) { public static readonly Flag[] All = "
            + "[new(\"Sun\", 5, 0xFFFF00, it => it.Scale(2)), new(\"Sea\", 7, 0x0000FF, it => it.Scale(3))]; }",
        "class Flags : StageModule { public override void Register(AssetRegistry c) { "
            + "foreach (var it in Flag.All) c.AddTexture(it.Name, 4, 4, canvas => { canvas.Clear(new SKColor(it.Ink)); it.Sign(canvas); }); "
            + "c.AddTexture(\"Mast\", 4, 4, canvas => { foreach (var it in Flag.All) canvas.Clear(new SKColor(it.Ink)); "
            + "foreach (int wide in new[] { 1, 2, 3, 4, 5 }) Thick(wide); Thin(1); "
            + "void Thick(int wide) => canvas.Translate(wide, 0); void Thin(int wide) => canvas.Translate(0, wide); }); } }",
        "struct Clay : IFormattable { public string ToString(string? form, IFormatProvider? way) => \"red\"; } "
            + "class Pot<T> where T : IFormattable, new() { public void Paint(SKCanvas canvas) => canvas.Clear(SKColor.Parse(new T().ToString(null, null))); }",
        "class Pots : StageModule { public override void Register(AssetRegistry c) => c.AddTexture(\"Pot\", 4, 4, it => new Pot<Clay>().Paint(it)); }",
    ];

    static readonly MetadataReference[] libraries = [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
        .Select(it => MetadataReference.CreateFromFile(it))];
    static readonly Dictionary<string, string> before = HashAssets(stage);

    static Dictionary<string, string> HashAssets(params string[] files)
    {
        using var file = new MemoryStream();
        var result = CSharpCompilation.Create("Stage" + Guid.NewGuid(), files.Select(it => CSharpSyntaxTree.ParseText(Usings + it)), libraries,
            new(OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release)).Emit(file);
        Assert.True(result.Success, string.Join('\n', result.Diagnostics));
        var built = Assembly.Load(file.ToArray());
        AssetRegistry registry = new();
        foreach (var module in StageModule.Of(built)) registry.AddModule(module);
        CodeHasher reader = new([built, typeof(Node).Assembly]);
        return registry.CachedAssets.ToDictionary(it => it.Path, it => reader.Hash(it.Create));
    }

    [Theory]
    [InlineData("new(2)", "new(3)", "")]                                          // the door's position, not its texture
    [InlineData("static class Kit {", "static class Kit { static Func<int, int> other = it => it + 1; ", "")]
    [InlineData("new(200, 0, 0)", "new(201, 0, 0)", "Brick Door")]
    [InlineData("it.Red / 2", "it.Red / 3", "Brick")]                             // only walls are dark
    [InlineData("canvas.Clear(Kit.Dark(Kit.Red))", "canvas.Clear(Kit.Red)", "Brick")]
    [InlineData("\"Door\", 4, 4", "\"Door\", 8, 4", "Door")]
    [InlineData("class Doors : StageModule {", "class Doors : StageModule { /* a note */ static Func<int, int> unused() => it => it + 1; ", "")]
    [InlineData("class Brick", "class Cobble : Brick { public override string Name => \"Cobble\"; } class Brick", "")]
    [InlineData("0x0000FF", "0x0000EE", "Mast Sea")]                              // the mast shows all flags
    [InlineData("\"Sea\", 7", "\"Sea\", 8", "")]                                  // nobody paints the price
    [InlineData("it.Scale(3)", "it.Scale(4)", "Sea")]
    [InlineData("4, 5 }", "4, 6 }", "Mast")]
    [InlineData("Thin(1)", "Thick(1)", "Mast")]
    [InlineData("\"red\"", "\"blue\"", "Pot")]
    public void Only_assets_that_changed_code_can_reach_are_rebuilt(string old, string now, string changed)
    {
        var after = HashAssets([.. stage.Reverse().Select(file => file.Replace(old, now))]);
        Assert.Equal(changed, string.Join(' ', before.Keys.Where(it => before[it] != after[it]).Order()));
    }
}
