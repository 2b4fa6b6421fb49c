using System.Collections;
using System.Numerics;
using Engine;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Projects;

namespace Velmora.Tests.Framework.Foundation;

public sealed class ExtensionTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    enum Place { FIRST, SECOND, THIRD }

    [Fact]
    public void Table_values_are_converted_to_the_requested_type()
    {
        var table = """{"a":2.5,"b":3.5,"c":"12","d":"x","e":null,"f":true,"g":"SECOND","h":1,"i":7,"j":"second","k":["x",null]}""".HashtableFromJson();
        Assert.Equal([2, 4, 12, -1, -1, 1], new[] { "a", "b", "c", "d", "e", "f" }.Select(it => table.GetValue(it, -1)));
        Assert.Null(table.GetValue("e", "default"));
        Assert.True(table.GetValue("f", false));
        Assert.True(table.GetValue("c", true));
        Assert.Equal([Place.SECOND, Place.SECOND, Place.THIRD, Place.THIRD], new[] { "g", "h", "i", "j" }.Select(it => table.GetValue(it, Place.THIRD)));
        Assert.Equal((string?[])["x", null], table.GetArray<string>("k")!);
        string? untouched = "as it was";
        Assert.False(table.TryGetValue("missing", ref untouched));
        Assert.Equal("as it was", untouched);
        Assert.False(table.ValueEquals("h", 1));
        Assert.True(table.ValueEquals("h", 1.0));
    }

    [Fact]
    public void Sorting_by_a_row_keeps_all_columns()
    {
        string?[,] table = { { "b", "1" }, { null, "2" }, { "a", "3" }, { "b", "4" } };
        table.SortColumns(0, 0, 4);
        Assert.Equal(["3", "1", "4", "2"], Enumerable.Range(0, 4).Select(x => table[x, 1]));
    }

    [Fact]
    public void Lists()
    {
        List<string?> list = ["a", "b", "a", null, "b", null];
        list.RemoveDuplicates();
        Assert.Equal(["a", "b", null], list);
        Assert.Equal("1,,x", new ArrayList { 1, null, "x" }.ToCsv());
        var numbers = Enumerable.Range(0, 50).ToList();
        numbers.Shuffle(new Random(3));
        var again = Enumerable.Range(0, 50).ToList();
        again.Shuffle(new Random(3));
        Assert.Equal(numbers, again);
        Assert.NotEqual(Enumerable.Range(0, 50), numbers);
        Assert.Equal(Enumerable.Range(0, 50), numbers.Order());
        Assert.Null(new List<string>().GetRandom());
        var target = new Dictionary<string, int> { ["b"] = 1 };
        var error = Assert.Throws<ArgumentException>(() => target.AddRange(new Dictionary<string, int> { ["a"] = 1, ["b"] = 2 }));
        Assert.Equal("An element with the same key already exists in the Dictionary<TKey, TValue>: b", error.Message);
        Assert.Equal(1, target["a"]);
    }

    [Fact]
    public void Texts()
    {
        Assert.Equal(["hello-world", "hello-world", "a-b-c", "my-value2"],
            new[] { "HelloWorld", "Hello World", "ABC", "my_value2" }.Select(it => it.ToKebabCase()));
        Assert.Equal(["Hello World", "Latn", null], new[] { "hello world", "LATN", "" }.Select(it => it.ToTitleCaseInvariant(' ')));
        Assert.Equal(["SomeValue", "AB", "X2y"], new[] { "SOME_VALUE", "A__B", "X_2Y" }.Select(it => it.EnumToAssetName()));
        Assert.Equal(["SOME_VALUE_2", "A_B_C", "X_2Y"], new[] { "SomeValue2", "ABC", "X2Y" }.Select(it => it.AssetNameToEnum()));
        Assert.Equal(["<color=red>Error</color>", "", "plain"], new[] { "[91mError", "[0m", "plain" }.Select(it => it.ConvertAnsiColorToRichText()!));
        Assert.Equal(["text[91m", "text"], new[] { "text[91m[0m", "text[0m[91m" }.Select(it => it.TrimEndAnsiColors()!));
        Assert.Equal(("ab..", "abc"), ("abcdef".Truncate(4, ".."), "abc".Truncate(4, "..")));
    }

    [Fact]
    public void Versions_dates_and_addresses()
    {
        Assert.Equal("1.2.1", new Version(1, 2).NextBuild().ToString());
        Assert.Equal("1.2.4.0", new Version(1, 2, 3, 4).NextBuild().ToString());
        Assert.Equal("1.2.0.5", new Version(1, 2).NextRevision(5).ToString());
        Assert.Equal("2.0.0", new Version(1, 2, 3).NextMajor().ToString());
        Assert.Throws<ArgumentOutOfRangeException>(() => new Version(1, 2).WithStep(0, 0, 0, 1));
        Assert.Equal(1234567890, 1234567890L.FromUnixTimeInSeconds().ToUnixTime());
        Assert.Equal((2, 1), (TimeSpan.FromDays(61).GetTotalMonths(), TimeSpan.FromDays(60).GetTotalMonths()));
        Assert.Equal("/b/d/e", new Uri("https://a.invalid/b/c").Combine("d/", null, "e").AbsolutePath);
    }

    [Theory]
    [InlineData("2.5.0-dev", "2.5.0-dev")]
    [InlineData("2.5.0", "2.5.0")]
    [InlineData("1.4_7", "7.0")]
    [InlineData("7", "0.0")]
    [InlineData("2.5.0-", "0.0")]
    public void Module_versions(string text, string expected) => Assert.Equal(expected, SerializableVersion.Parse(text));

    [Fact]
    public void Types_are_found_in_the_whole_program()
    {
        Assert.Contains(typeof(ExtensionTests), typeof(IDisposable).GetDerivedTypes());
        Assert.True(typeof(List<int>).ImplementsRawGeneric(typeof(IList<>)));
        Assert.True(typeof(JsonTable).IsSubclassOfRawGeneric(typeof(Hashtable)));
    }

    [Fact]
    public void Vectors()
    {
        Assert.Equal("(1.5, -2, 0)", new Vector3(1.5f, -2, 0).ToInvariantString());
        Assert.Equal(new Vector3(1, 2, 3), default(Vector3).Parse("(1, 2, 3, 4)"));
        Assert.Equal(default, default(Vector3).Parse("1,2"));
        Assert.Equal((3, 4), default((int, int)).Parse("(3, 4)"));
        Assert.True(Vector3.UnitX.IsSameDirection(Vector3.UnitY));
        Assert.False(Vector3.UnitX.IsSameDirection(new Vector3(-1, 0.001f, 0)));
        Assert.Equal([new(-1, -1, -1), new(-1, -1, 1), new(-1, 1, -1)], Vector3Extensions.GetCubeVertices(2).Take(3));
        Assert.False(default(Quaternion).IsValid());
        Assert.Equal(new Color32(245, 235, 225, 40), new Color32(10, 20, 30, 40).Invert());
    }

    [Fact]
    public void Nodes()
    {
        var root = new Node("A");
        var leaf = new Node("Big Wheel", new Node("B", root) { LocalScale = new(2) });
        Assert.Equal("B/Big Wheel", leaf.GetRelativePath(root));
        Assert.Equal("A/B/Big Wheel", leaf.GetRelativePath());
        var found = new List<Node>();
        root.FindChildrenByName(found, "wheel", ignoreCase: true);
        Assert.Equal([leaf], found);
        leaf.SetLossyScale(new(3));
        Assert.Equal(1.5f, leaf.LocalScale.X);
        root.ChangeLayersRecursively("GUI");
        Assert.Equal(Layers.IndexOf("GUI"), leaf.Layer);
        Assert.Equal("Horse", new Node("Horse(Clone)(Clone)").GetNameWithoutClone());
    }

    [Fact]
    public void Textures_return_their_palette()
    {
        var texture = new Texture(2, 2);
        Color32 red = new(255, 0, 0, 255), blue = new(0, 0, 255, 255);
        (texture.Pixels[0], texture.Pixels[1], texture.Pixels[2], texture.Pixels[3]) = (red, blue, red, blue);
        Assert.Equal([red, blue], texture.GetPalette32());
        Assert.Equal([new(1, 0, 0), new(0, 0, 1)], texture.GetPalette());
        Assert.Throws<InvalidOperationException>(() => new Signal().AddPersistentListener(() => { }));
    }

    [Fact]
    public void A_mirrored_mesh_leaves_its_source_alone()
    {
        var mesh = new Mesh { Positions = [default, Vector3.UnitX, Vector3.UnitY], Indices = [0, 1, 2] };
        mesh.SetUv(0, [new(0.25f, 1), default, default]);
        var mirrored = mesh.MirrorU(0, 1);
        Assert.Equal(new Vector2(0.75f, 1), mirrored.GetUv()![0]);
        Assert.Equal(new Vector2(0.25f, 1), mesh.GetUv()![0]);
        Assert.Equal("endChannel", Assert.Throws<ArgumentOutOfRangeException>(() => mesh.MirrorU(0, 8)).ParamName);
    }
}
