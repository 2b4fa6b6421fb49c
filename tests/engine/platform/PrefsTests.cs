using System.Diagnostics;

namespace Velmora.Tests.Engine;

// Small saved values must survive whatever happens to the program.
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
            id = Host.DeviceId;
        }
        using (var game = Start())
        {
            Assert.Equal((5, 5f, "7 \"é\"", 1e-20f), (Prefs.GetInt("whole"), Prefs.GetFloat("float"), Prefs.GetString("text"), Prefs.GetFloat("tiny")));
            Assert.Equal((-1, -1f, "-"), (Prefs.GetInt("float", -1), Prefs.GetFloat("whole", -1), Prefs.GetString("whole", "-")));
            Prefs.Clear();
            Assert.Equal(id, Host.DeviceId);
            Assert.Equal(32, id.Length);
        }
        string idFile = Path.Combine(folder, "id");
        using (var game = Start())
        {
            Assert.False(Prefs.Has("whole"));
            Assert.Equal(id, Host.DeviceId);
        }
        File.WriteAllText(idFile, "");
        using (var game = Start()) Assert.Equal(id, Host.DeviceId);
        Assert.Equal(id, File.ReadAllText(idFile));
    }

    [Fact]
    public void Changes_are_written_soon_so_that_a_kill_loses_little()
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
    public void A_damaged_file_is_read_as_far_as_possible(string content, int hearts)
    {
        File.WriteAllText(FilePath, content);
        using var game = Start();
        Assert.Equal(hearts, Prefs.GetInt("hearts", 9));
        Assert.Equal(content, File.ReadAllText(FilePath + ".broken"));
        Prefs.Set("hearts", 1);
        Prefs.Flush();
        Assert.Contains("hearts", File.ReadAllText(FilePath));
    }

    /// Power cuts leave files empty, truncated or full of zeros; after a disk repair they may be missing.
    [Theory]
    [InlineData("")]
    [InlineData("\0\0\0")]
    [InlineData("{ \"hearts\": 4,")]
    [InlineData(null)]
    public void Values_missing_from_a_damaged_file_come_from_the_last_start(string? content)
    {
        File.WriteAllText(FilePath, "{ \"hearts\": 3, \"rides\": 7 }");
        using (Start()) { }
        File.Delete(FilePath);
        if (content != null) File.WriteAllText(FilePath, content);
        for (int start = 0; start < 2; start++)
        {
            using var game = Start();
            Assert.Equal((content?.Length > 3 ? 4 : 3, 7), (Prefs.GetInt("hearts"), Prefs.GetInt("rides")));
        }
    }

    [Fact]
    public void A_second_instance_works_on_a_copy()
    {
        File.WriteAllText(FilePath, "{ \"hearts\": 3 }");
        using (new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None))
        using (var game = Start())
        {
            Assert.True(Host.IsSecondInstance);
            Assert.Equal(3, Prefs.GetInt("hearts"));
            Prefs.Set("hearts", 0);
            Prefs.Flush();
        }
        Assert.Equal("{ \"hearts\": 3 }", File.ReadAllText(FilePath));
    }

    [Fact]
    public void A_killed_process_that_still_holds_the_lock_is_no_second_instance()
    {
        var dying = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        _ = Task.Delay(200).ContinueWith(_ => dying.Dispose(), TaskScheduler.Default);
        using var game = Start();
        Assert.False(Host.IsSecondInstance);
    }

    /// A backup holds all of them open for a while. Starting without them would overwrite everything.
    [Fact]
    public void The_start_waits_while_all_files_are_locked()
    {
        using (var game = Start())
        {
            Prefs.Set("hearts", 3);
        }
        FileStream[] locked = [.. Directory.GetFiles(folder, "preferences.json*").Select(it => new FileStream(it, FileMode.Open, FileAccess.Read, FileShare.None))];
        _ = Task.Delay(1500).ContinueWith(_ => Array.ForEach(locked, it => it.Dispose()), TaskScheduler.Default);
        using (var game = Start()) Assert.Equal(3, Prefs.GetInt("hearts"));
    }

    /// On a busy machine the game takes seconds to exit, and the next double click follows at once.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_second_start_activates_the_open_window_or_opens_a_new_one(bool staysOpen)
    {
        string activationFile = Path.Combine(folder, "knock");
        var otherLock = new FileStream(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        var ending = Task.Run(async () =>
        {
            await Task.Delay(1500);
            if (staysOpen) File.Delete(activationFile);
            else otherLock.Dispose();
        });
        List<string> messages = [];
        Action<string, string> record = (_, text) => messages.Add(text);
        Log.Written += record;
        Host.OpenFolders(new() { WindowMode = WindowMode.Window, SaveFolder = folder });
        Log.Written -= record;
        Assert.Equal((staysOpen, staysOpen, false), (Host.IsSecondInstance, Host.IsOtherRaised, File.Exists(activationFile)));
        Assert.Empty(messages);
        Host.CloseFolders();
        await ending;
        otherLock.Dispose();
    }

    [Fact]
    public void An_activation_request_that_cannot_be_deleted_does_not_block_the_start()
    {
        Directory.CreateDirectory(Path.Combine(folder, "knock"));
        using var game = Start();
        Assert.Equal((false, null), (Host.IsSecondInstance, Host.ReadOnlyFolder));
    }

    /// It must not be mistaken for a second instance either, which would not start.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_game_runs_without_write_access(bool isTemporaryFolderMissing)
    {
        const string Temporary = "TMPDIR";
        string unwritable = Path.Combine(folder, "no folder");
        File.WriteAllText(unwritable, "");
        string? before = Environment.GetEnvironmentVariable(Temporary);
        if (isTemporaryFolderMissing) Environment.SetEnvironmentVariable(Temporary, unwritable);
        try
        {
            using var game = Headless.Start(o => o.SaveFolder = unwritable);
            Assert.Equal((false, unwritable), (Host.IsSecondInstance, Host.ReadOnlyFolder));
            Prefs.Set("hearts", 2);
            Prefs.Flush();
            Assert.Equal(2, Prefs.GetInt("hearts"));
        }
        finally { Environment.SetEnvironmentVariable(Temporary, before); }
    }

    /// The file is always complete, no matter when the program is killed.
    [Fact]
    public void A_killed_process_leaves_its_latest_state()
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
            Assert.False(Host.IsSecondInstance);
            Assert.InRange(Prefs.GetInt("count"), written, int.MaxValue);
            Assert.Equal(2000, Prefs.GetString("long").Length);
            last = Prefs.GetInt("count");
        }
        Assert.Empty(Directory.GetFiles(folder, "*.broken*"));
    }
}

/// The program that this test kills: continues counting from the saved value and prints what is safely stored.
static class Counter
{
    static void Main(string[] arguments)
    {
        using var game = Headless.Start(o => o.SaveFolder = arguments[0]);
        Prefs.Set("long", new string('x', 2000));
        for (int count = Prefs.GetInt("count") + 1; ; count++)
        {
            Prefs.Set("count", count);
            Prefs.Flush();
            Console.WriteLine(count);
        }
    }
}
