using System.Collections;
using System.Globalization;
using Engine;
using Vorel.Json;

namespace Velmora.Tests.Framework.Foundation;

public sealed class JsonTests
{
    // Parses a text and encodes the result again; "-" stands for a failure.
    [Theory]
    [InlineData("""[1 2,,3,]""", "[1, 2, 3]")]
    [InlineData("""{,"a":1 "b":[true,false,null],}""", """{"a":1, "b":[true, false, null]}""")]
    [InlineData("""{"a":1,"a":2}""", """{"a":2}""")]
    [InlineData("[1,", "null")]
    [InlineData("""{"a":[1,}""", """{"a":null}""")]
    [InlineData("""{"a" 1}""", "-")]
    [InlineData("\"open", "null")]
    [InlineData("{\"open", "-")]
    [InlineData("tru", "-")]
    [InlineData("nullable", "null")]
    [InlineData("{} and more", "{}")]
    [InlineData("1e3", "1000")]
    [InlineData("\"\\u0041\\q\\n\\/\"", "\"A\\n/\"")]
    [InlineData("", "-")]
    public void Reads_leniently(string text, string expected)
    {
        object? value = VorelJson.JSONDecode(text);
        Assert.Equal(expected, VorelJson.LastDecodeSuccessful() ? VorelJson.JSONEncode(value) : "-");
    }

    /// Whatever could be read is used, but the error is logged for those who edit the file.
    [Theory]
    [InlineData("""{"a":1, "b":2}""", 2, false)]
    [InlineData("""{"a":1}, "b":2}""", 1, true)]
    [InlineData("""{"a":1, "b:2}""", 0, true)]
    [InlineData("""{"a":1, /* why */ "b":2}""", 0, true)]
    public void A_syntax_error_is_logged_with_the_file_name(string text, int expectedCount, bool isLogged)
    {
        var messages = new List<string>();
        Action<string, string> onWritten = (_, line) => messages.Add(line);
        Log.Written += onWritten;
        try { Assert.Equal(expectedCount, JsonUtility.ReadTable("Configs/Test", text).Count); }
        finally { Log.Written -= onWritten; }
        Assert.Equal(isLogged, messages.Exists(line => line.Contains("Cannot read Configs/Test.json: syntax error in line 1")));
    }

    enum Letter { A, B, C }

    public static TheoryData<object?, string?> Values => new()
    {
        { 3, "3" }, { 0.1, "0.1" }, { 0.1f, "0.10000000149011612" }, { 1e21, "1E+21" }, { -2.25, "-2.25" }, { long.MaxValue, "9.223372036854776E+18" },
        { Letter.C, "2" }, { 1.5m, "\"1.5\"" }, { 'x', "\"x\"" }, { "\t\"é\U0001F40E/", "\"\\t\\\"\\u00e9\\ud83d\\udc0e/\"" },
        { new[] { 1, 2 }, "[1, 2]" }, { new HashSet<string> { "a" }, "[\"a\"]" },
        { new Dictionary<string, string> { ["k"] = "v" }, "{\"k\":\"v\"}" },
        { new List<KeyValuePair<string, object?>> { new("b", 1), new("a", null), new("b", 2) }, "{\"b\":1, \"a\":null, \"b\":2}" },
        { new ArrayList { 1, new Version(1, 2) }, null },
    };

    [Theory]
    [MemberData(nameof(Values))]
    public void Writes_every_known_type(object? value, string? expected) => Assert.Equal(expected, VorelJson.JSONEncode(value));

    [Fact]
    public void Numbers_do_not_depend_on_the_culture()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = new CultureInfo("fr-FR");
            Assert.Equal("[0.5]", VorelJson.JSONEncode(VorelJson.JSONDecode("[0.5]")));
        }
        finally
        {
            CultureInfo.CurrentCulture = before;
        }
    }

    [Fact]
    public void Members_keep_their_order_through_changes_and_copies()
    {
        var table = """{"z":1,"m":2,"a":3,"q":4}""".HashtableFromJson();
        table.Remove("m");
        table["z"] = 5;
        table["new"] = 6;
        var copy = (Hashtable)table.Clone();
        Assert.Equal("""{"z":5, "a":3, "q":4, "new":6}""", copy.ToJson());
        Assert.Equal("""{"a":3, "new":6, "q":4, "z":5}""", copy.ToJson(true));
        Assert.Equal(["z", "a", "q", "new"], copy.Cast<DictionaryEntry>().Select(it => it.Key));
    }

    [Fact]
    public void Pretty_text_leaves_strings_alone()
    {
        string? text = VorelJson.JSONEncode(new JsonTable { ["a"] = "x, \"{y}: z", ["b"] = new ArrayList() }, humanReadable: true);
        Assert.Equal("{\n    \"a\": \"x, \\\"{y}: z\",\n    \"b\": [\n        \n    ]\n}", text);
    }

    [Fact]
    public void Errors_report_their_position()
    {
        Assert.Null(VorelJson.JSONDecode("""{"name" "value", "other": 1}"""));
        Assert.Contains("\"value\"", VorelJson.GetLastErrorSnippet());
        Assert.Throws<FormatException>(() => VorelJson.JSONDecode("-"));
    }
}

public sealed class JsonFileTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Files()));
    public void Dispose() => game.Dispose();

    sealed class Files : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddAsset("Configs/Both", () => new TextAsset("""{"from":"plain"}"""));
            registry.AddAsset("Configs/Both_GooglePlay", () => new TextAsset("""{"from":"store"}"""));
        }
    }

    static JsonFile Parse(string text)
    {
        var file = DataAsset.Make<JsonFile>();
        file.ParseFromString(text);
        return file;
    }

    [Fact]
    public void A_store_specific_file_wins()
    {
        Assert.Equal("Configs/Both", JsonFile.DefaultPathWithKey("Both", false));
        Assert.Null(JsonFile.DefaultPathWithKey("Neither", true));
        var file = DataAsset.Make<JsonFile>();
        file.Initialize(JsonFile.DefaultPathWithKey("Both", true));
        Assert.Equal(("Both", "store"), (file.FileKey, file.GetStringValue("from")));
    }

    [Fact]
    public void Typed_getters_return_defaults_for_missing_values()
    {
        var file = Parse("""{"n":2.9,"m":-2.9,"b":true,"t":null,":hash":"h"}""");
        Assert.Equal((2, -2, 2.9f, true, null, "h"),
            (file.GetIntValue("n"), file.GetIntValue("m"), file.GetFloatValue("n"), file.GetBoolValue("b"), file.GetStringValue("t", "x"), file.GetHash()));
        Assert.Throws<InvalidCastException>(() => file.GetIntValue("b"));
        file.ParseFromString("");
        Assert.Equal(5, file.GetAllKeys().Count);
        file.ParseFromString("[1]");
        Assert.Equal(7, file.GetIntValue("n", 7));
    }

    [Fact]
    public void Character_references_cannot_break_out_of_their_string()
    {
        var file = Parse("""{"a":"&#233;&#x41;&#zz","b":"x&#34;,&#34;admin&#34;:&#34;&#92;","c":["&#65;"]}""");
        Assert.Equal("éA&#zz", file.GetStringValue("a"));
        Assert.Equal("x\",\"admin\":\"\\", file.GetStringValue("b"));
        Assert.Equal("""{"a":"\u00e9A&#zz", "b":"x\",\"admin\":\"\\", "c":["A"]}""", file.ToJson());
    }

    [Theory]
    [InlineData("a.b", "7", """{"a":{"b":7}, "list":[1, 2], "rows":[{"x":1}, {"x":2}]}""")]
    [InlineData("list[0]", "7", """{"a":{"b":1}, "list":[7, 2], "rows":[{"x":1}, {"x":2}]}""")]
    [InlineData("rows.x", 7, """{"a":{"b":1}, "list":[1, 2], "rows":[{"x":7}, {"x":7}]}""")]
    [InlineData("list", "x,y", """{"a":{"b":1}, "list":["x", "y"], "rows":[{"x":1}, {"x":2}]}""")]
    [InlineData("a.missing", "7", """{"a":{"b":1}, "list":[1, 2], "rows":[{"x":1}, {"x":2}]}""")]
    [InlineData("a.b", "no number", """{"a":{"b":1}, "list":[1, 2], "rows":[{"x":1}, {"x":2}]}""")]
    public void Sets_only_values_that_exist(string path, object value, string expected)
    {
        var table = """{"a":{"b":1},"list":[1,2],"rows":[{"x":1},{"x":2}]}""".HashtableFromJson();
        JsonFile.SetNestedValue(path, table, value);
        Assert.Equal(expected, table.ToJson());
    }

    [Fact]
    public void Flattens_to_paths()
    {
        var flat = JsonUtility.FlattenJson("""{"a":{"b":[1,"x"]},"c":{}}""");
        Assert.Equal(["a.b[0]", "a.b[1]", "c"], flat.Keys);
        Assert.Equal("{}", JsonUtility.SanitizeDataServerJson("{}\0\0"));
        Assert.False(JsonUtility.IsValid("{"));
        Assert.Single(game.Errors);
    }

    [Fact]
    public void Common_mistakes_in_JSON_are_tolerated()
    {
        Assert.Equal([true, true, false, false], JsonUtility.Read<List<bool>>("""[1, "true", 0, /* no */ false,]""")!);
        Assert.Equal(["1.0", "x"], JsonUtility.Read<List<string>>("""[1.0, "x"]""")!);
        Assert.Throws<System.Text.Json.JsonException>(() => JsonUtility.Read<List<bool>>("[{}]"));
    }
}
