using System.Diagnostics;

namespace Velmora.Tests.Engine;

// Small saved values must outlive whatever happens to the program.
public sealed class PrefsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("prefs").FullName;
    string FilePath => Path.Combine(folder, "preferences.json");

    public void Dispose() => Directory.Delete(folder, true);
    Headless Start() => Headless.Start(o => o.SaveFolder = folder);

    [Fact]
    public void Values_return_with_their_type()
    {
        string id;
        using (var game = Start())
        {
            Prefs.Set("whole", 5);
            Prefs.Set("float", 5f);
            Prefs.Set("text", "7 \"é\"");
            Prefs.Set("tiny", 1e-20f);
            id = Host.Id;
        }
        using (var game = Start())
        {
            Assert.Equal((5, 5f, "7 \"é\"", 1e-20f), (Prefs.Int("whole"), Prefs.Float("float"), Prefs.Text("text"), Prefs.Float("tiny")));
            Assert.Equal((-1, -1f, "-"), (Prefs.Int("float", -1), Prefs.Float("whole", -1), Prefs.Text("whole", "-")));
            Prefs.Clear();
            Assert.Equal(id, Host.Id);
            Assert.Equal(32, id.Length);
        }
        string idFile = Path.Combine(folder, "id");
        using (var game = Start())
        {
            Assert.False(Prefs.Has("whole"));
            Assert.Equal(id, Host.Id);
        }
        File.WriteAllText(idFile, "");
        using (var game = Start()) Assert.Equal(id, Host.Id);
        Assert.Equal(id, File.ReadAllText(idFile));
    }

    [Fact]
    public void The_file_follows_shortly_so_that_a_kill_loses_little()
    {
        using var game = Start();
        Prefs.Set("hearts", 3);
        game.Seconds(1);
        SpinWait.SpinUntil(() => File.Exists(FilePath), 5000);
        Assert.Contains("\"hearts\": 3", File.ReadAllText(FilePath));
        Prefs.Set("hearts", 4);
        Prefs.Flush();
        Assert.Contains("\"hearts\": 4", File.ReadAllText(FilePath));
    }

    [Theory]
    [InlineData("{ \"hearts\": 3, \"horses\": \"LI", 3)]
    [InlineData("[1]", 9)]
    [InlineData("", 9)]
    [InlineData("null", 9)]
    public void Of_a_damaged_file_counts_what_can_be_read(string content, int hearts)
    {
        File.WriteAllText(FilePath, content);
        using var game = Start();
        Assert.Equal(hearts, Prefs.Int("hearts", 9));
        Assert.Equal(content, File.ReadAllText(FilePath + ".broken"));
        Prefs.Set("hearts", 1);
        Prefs.Flush();
        Assert.Contains("hearts", File.ReadAllText(FilePath));
    }

    /// Power cuts leave files empty, cut or full of zeros; a repaired disk has none.
    [Theory]
    [InlineData("")]
    [InlineData("\0\0\0")]
    [InlineData("{ \"hearts\": 4,")]
    [InlineData(null)]
    public void What_a_damaged_file_has_lost_is_as_it_was_at_the_last_start(string? content)
    {
        File.WriteAllText(FilePath, "{ \"hearts\": 3, \"rides\": 7 }");
        using (Start()) { }
        File.Delete(FilePath);
        if (content != null) File.WriteAllText(FilePath, content);
        for (int start = 0; start < 2; start++)
        {
            using var game = Start();
            Assert.Equal((content?.Length > 3 ? 4 : 3, 7), (Prefs.Int("hearts"), Prefs.Int("rides")));
        }
    }

    [Fact]
    public void A_second_program_works_on_a_copy()
    {
        File.WriteAllText(FilePath, "{ \"hearts\": 3 }");
        using (new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None))
        using (var game = Start())
        {
            Assert.True(Host.IsSecond);
            Assert.Equal(3, Prefs.Int("hearts"));
            Prefs.Set("hearts", 0);
            Prefs.Flush();
        }
        Assert.Equal("{ \"hearts\": 3 }", File.ReadAllText(FilePath));
    }

    [Fact]
    public void A_killed_program_that_still_lets_go_is_no_second_one()
    {
        var dying = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        _ = Task.Delay(200).ContinueWith(_ => dying.Dispose(), TaskScheduler.Default);
        using var game = Start();
        Assert.False(Host.IsSecond);
    }

    /// A backup has all of them open for a while: whoever began without them would write over everything.
    [Fact]
    public void Files_that_all_are_held_are_waited_for()
    {
        using (var game = Start())
        {
            Prefs.Set("hearts", 3);
        }
        FileStream[] held = [.. Directory.GetFiles(folder, "preferences.json*").Select(it => new FileStream(it, FileMode.Open, FileAccess.Read, FileShare.None))];
        _ = Task.Delay(1500).ContinueWith(_ => Array.ForEach(held, it => it.Dispose()), TaskScheduler.Default);
        using (var game = Start()) Assert.Equal(3, Prefs.Int("hearts"));
    }

    /// On a busy machine the game needs seconds to end, and a double click follows at once.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Who_starts_again_gets_the_window_that_is_open_or_a_new_one(bool stays)
    {
        string door = Path.Combine(folder, "knock");
        var other = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        var ending = Task.Run(async () =>
        {
            await Task.Delay(1500);
            if (stays) File.Delete(door);
            else other.Dispose();
        });
        Host.OpenFolders(new() { Screen = Screen.Window, SaveFolder = folder });
        Assert.Equal((stays, stays, false), (Host.IsSecond, Host.IsAnswered, File.Exists(door)));
        Host.CloseFolders();
        await ending;
        other.Dispose();
    }

    [Fact]
    public void A_knock_that_cannot_be_taken_away_keeps_nobody_out()
    {
        Directory.CreateDirectory(Path.Combine(folder, "knock"));
        using var game = Start();
        Assert.Equal((false, null), (Host.IsSecond, Host.Locked));
    }

    /// Nor is it taken for a second program, which would not start.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Where_nothing_can_be_written_one_can_play_all_the_same(bool isTemporaryFolderMissing)
    {
        const string Temporary = "TMPDIR";
        string closed = Path.Combine(folder, "no folder");
        File.WriteAllText(closed, "");
        string? before = Environment.GetEnvironmentVariable(Temporary);
        if (isTemporaryFolderMissing) Environment.SetEnvironmentVariable(Temporary, closed);
        try
        {
            using var game = Headless.Start(o => o.SaveFolder = closed);
            Assert.Equal((false, closed), (Host.IsSecond, Host.Locked));
            Prefs.Set("hearts", 2);
            Prefs.Flush();
            Assert.Equal(2, Prefs.Int("hearts"));
        }
        finally { Environment.SetEnvironmentVariable(Temporary, before); }
    }

    /// The file is always a whole one, whenever the program is killed in the middle of its work.
    [Fact]
    public void A_killed_program_leaves_its_latest_state_behind()
    {
        int last = 0;
        for (int round = 0; round < 4; round++)
        {
            using var program =
                Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [typeof(PrefsTests).Assembly.Location, folder])
                    { RedirectStandardOutput = true })!;
            int written = 0;
            while (written < last + 20 + round * 7) written = int.Parse(program.StandardOutput.ReadLine()!);
            program.Kill();
            program.WaitForExit();
            using var game = Start();
            Assert.False(Host.IsSecond);
            Assert.InRange(Prefs.Int("count"), written, int.MaxValue);
            Assert.Equal(2000, Prefs.Text("long").Length);
            last = Prefs.Int("count");
        }
        Assert.Empty(Directory.GetFiles(folder, "*.broken*"));
    }
}

/// The program of that test: counts on from what it finds, and says what is safe.
static class Counter
{
    static void Main(string[] arguments)
    {
        using var game = Headless.Start(o => o.SaveFolder = arguments[0]);
        Prefs.Set("long", new string('x', 2000));
        for (int count = Prefs.Int("count") + 1; ; count++)
        {
            Prefs.Set("count", count);
            Prefs.Flush();
            Console.WriteLine(count);
        }
    }
}
