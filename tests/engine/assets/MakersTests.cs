using System.Reflection;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Velmora.Tests.Engine;

public class MakersTests
{
    const string Usings = "using System; using System.Linq; using Engine; using SkiaSharp; ";

    /// <summary>A small stage: doors and walls share their colours, and walls come in kinds that are found by themselves.</summary>
    static readonly string[] stage =
    [
        "static class Kit { public static readonly SKColor Red = new(200, 0, 0); public static SKColor Dark(SKColor it) => new((byte)(it.Red / 2), 0, 0); }",
        "class Doors : StageModule { public override void Register(Catalogue c) { c.Picture(\"Door\", 4, 4, "
            + "it => { it.Clear(Kit.Red); FormattableString.Invariant($\"{it}\"); }); c.Template(\"Door\", () => new Node(\"Door\") { LocalScale = new(2) }); } }",
        "class Walls : StageModule { public override void Register(Catalogue c) { foreach (var kind in Kind.All) c.Picture(kind.Name, 4, 4, kind.Paint); } }",
        "abstract class Kind { public abstract string Name { get; } public abstract void Paint(SKCanvas canvas); public static Kind[] All = "
            + "[.. typeof(Kind).Assembly.GetTypes().Where(it => it.IsSubclassOf(typeof(Kind))).Select(it => (Kind)Activator.CreateInstance(it)!)]; }",
        "class Brick : Kind { public override string Name => \"Brick\"; public override void Paint(SKCanvas canvas) => canvas.Clear(Kit.Dark(Kit.Red)); }",
    ];

    static readonly MetadataReference[] libraries = [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
        .Select(it => MetadataReference.CreateFromFile(it))];
    static readonly (string doors, string walls) before = Codes(stage);

    static (string doors, string walls) Codes(params string[] files)
    {
        using var file = new MemoryStream();
        var result = CSharpCompilation.Create("Stage" + Guid.NewGuid(), files.Select(it => CSharpSyntaxTree.ParseText(Usings + it)), libraries,
            new(OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release)).Emit(file);
        Assert.True(result.Success, string.Join('\n', result.Diagnostics));
        var built = Assembly.Load(file.ToArray());
        Makers.MethodReader reader = new([built, typeof(Node).Assembly]);
        return (reader.CodeFrom(built.GetType("Doors")!), reader.CodeFrom(built.GetType("Walls")!));
    }

    [Theory]
    [InlineData("new(2)", "new(3)", false, false)]                                // how the door stands, not its picture
    [InlineData("static class Kit {", "static class Kit { static Func<int, int> other = it => it + 1; ", true, true)]
    [InlineData("new(200, 0, 0)", "new(201, 0, 0)", true, true)]
    [InlineData("it.Red / 2", "it.Red / 3", false, true)]                         // only walls are dark
    [InlineData("canvas.Clear(Kit.Dark(Kit.Red))", "canvas.Clear(Kit.Red)", false, true)]
    [InlineData("\"Door\", 4, 4", "\"Door\", 8, 4", true, false)]
    [InlineData("class Brick", "class Cobble : Brick { public override string Name => \"Cobble\"; } class Brick", false, true)]
    [InlineData("class Doors : StageModule {", "class Doors : StageModule { /* a note */ static Func<int, int> unused() => it => it + 1; ", false, false)]
    public void Only_what_changed_code_can_reach_is_made_again(string old, string now, bool changesDoors, bool changesWalls)
    {
        var after = Codes([.. stage.Reverse().Select(file => file.Replace(old, now))]);
        Assert.Equal((changesDoors, changesWalls), (before.doors != after.doors, before.walls != after.walls));
    }
}
