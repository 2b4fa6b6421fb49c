namespace Velmora.Tests.Engine;

// The folder of saved games comes back from backups, lies on full disks and is read by other programs: nobody may be locked out by that.
public sealed class SavedFilesTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("files").FullName;
    string FilePath => Path.Combine(folder, "preferences.json");

    public void Dispose() => Directory.Delete(folder, true);
    Headless Start() => Headless.Start(o => o.SaveFolder = folder);

    string Play(int hearts)
    {
        using var game = Start();
        Prefs.Set("hearts", hearts);
        return Host.Id;
    }

    [Fact]
    public void What_comes_back_from_a_read_only_backup_can_be_written_again()
    {
        if (OperatingSystem.IsWindows()) return;
        Play(3);
        string[] files = [.. Directory.EnumerateFiles(folder)];
        string foreign = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "letters")).FullName, "grandma.txt");
        File.WriteAllText(foreign, "");
        foreach (string file in (string[])[.. files, foreign]) File.SetUnixFileMode(file, UnixFileMode.UserRead);
        using (Start()) Assert.Equal((false, null, 3), (Host.IsSecond, Host.Locked, Prefs.Int("hearts")));
        Assert.All(files, file => Assert.False(new FileInfo(file).IsReadOnly, file));
        Assert.True(new FileInfo(foreign).IsReadOnly);
    }

    [Fact]
    public void The_log_does_not_name_the_player()
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        using (Start()) Log.Warning($"Nobody can read {Path.Combine(home, "song.ogg")}");
        string log = File.ReadAllText(Path.Combine(folder, "log.txt"));
        Assert.Contains(Path.Combine("~", "song.ogg"), log);
        Assert.DoesNotContain(home, log);
    }

    [Theory]
    [InlineData("running")]
    [InlineData("id")]
    [InlineData("preferences.json")]
    public void A_folder_in_place_of_a_file_makes_room(string name)
    {
        string id = Play(3), path = Path.Combine(folder, name);
        using (Start()) { }                                          // the state at the last start is known now
        File.Delete(path);
        Directory.CreateDirectory(Path.Combine(path, "inside"));
        using (Start())
        {
            Assert.Equal((false, null, 3, id), (Host.IsSecond, Host.Locked, Prefs.Int("hearts"), Host.Id));
            Prefs.Set("hearts", 4);
        }
        using (Start()) Assert.Equal(4, Prefs.Int("hearts"));
    }

    /// Refuses what is asked for, for so many times.
    sealed class HeldDisk(int moves, bool isFull = false, string? held = null) : IDisk
    {
        int left = moves;
        public void Write(string path, byte[] content)
        {
            if (isFull) throw new IOException("No space left on device");
            File.WriteAllBytes(path, content);
        }
        public void Move(string from, string to)
        {
            if ((held ?? to) == to && left-- > 0) throw new UnauthorizedAccessException("Another program reads it.");
            File.Move(from, to, true);
        }
    }

    [Fact]
    public void A_file_that_another_program_holds_for_a_moment_is_written_all_the_same()
    {
        using var game = Start();
        SafeFile.Disk = new HeldDisk(moves: 3);
        Prefs.Set("hearts", 5);
        Prefs.Flush();
        Assert.Contains("\"hearts\": 5", File.ReadAllText(FilePath));
    }

    [Theory]
    [InlineData(false, 9)]
    [InlineData(true, 3)]
    public void What_never_took_its_place_does_so_at_the_next_start_if_it_is_whole(bool isTorn, int hearts)
    {
        Play(3);
        File.WriteAllText(FilePath + ".new", isTorn ? "{ \"hearts\": 9" : "{ \"hearts\": 9 }");
        File.SetLastWriteTimeUtc(FilePath, DateTime.UtcNow.AddMinutes(-1));
        using (Start()) Assert.Equal(hearts, Prefs.Int("hearts"));
        Assert.False(File.Exists(FilePath + ".new"));
    }

    /// Somebody may have given them to us.
    [Fact]
    public void Saved_games_write_nothing_outside_their_folder()
    {
        string note = FilePath + ".journal", foreign = folder + ".elsewhere";
        foreach (string other in (string[])[foreign, Path.Combine(folder, "here")])
        {
            new Journal(note).Write([(FilePath, "{ \"hearts\": 9 }"u8.ToArray()), (other, [1])]);
            File.Move(note + ".done", note);                                  // as if the program had died before it was done
            File.Delete(other);
            using (Start()) Assert.Equal((9, other != foreign), (Prefs.Int("hearts"), File.Exists(other)));
        }
    }

    /// A backup may have brought the old one back, and it alone.
    [Theory, InlineData(false), InlineData(true)]
    public void A_damaged_or_old_note_changes_no_saved_game(bool isOld)
    {
        string note = FilePath + ".journal";
        new Journal(note).Write([(FilePath, "{ \"hearts\": 9 }"u8.ToArray()), (FilePath + "2", [1])]);
        byte[] content = File.ReadAllBytes(note + ".done");
        if (!isOld) content[Array.LastIndexOf(content, (byte)'9')]--;
        File.WriteAllBytes(note, content);
        if (isOld) File.SetLastWriteTimeUtc(note, DateTime.UtcNow.AddDays(-1));
        File.WriteAllText(FilePath, "{ \"hearts\": 3 }");
        using (Start()) Assert.Equal(3, Prefs.Int("hearts"));
    }

    [Fact]
    public void What_was_noted_is_carried_out_though_the_clock_was_set_back()
    {
        string note = FilePath + ".journal";
        void Write(string text) => new Journal(note).Write([(FilePath, System.Text.Encoding.UTF8.GetBytes(text)), (FilePath + "2", [1])]);
        Write("{ \"hearts\": 3 }");
        File.SetLastWriteTimeUtc(note + ".done", DateTime.UtcNow.AddDays(1));
        SafeFile.Disk = new HeldDisk(int.MaxValue, held: FilePath);                       // as if the program had died there
        Assert.Throws<IOException>(() => Write("{ \"hearts\": 9 }"));
        File.Delete(FilePath + ".new");
        using (Start()) Assert.Equal(9, Prefs.Int("hearts"));
    }

    [Fact]
    public void A_disk_that_stays_full_is_told_once_and_at_the_end_and_saves_as_soon_as_there_is_room()
    {
        using var game = Start();
        Prefs.Set("hearts", 1);
        Prefs.Flush();
        SafeFile.Disk = new HeldDisk(0, isFull: true);
        Prefs.Set("hearts", 7);
        Assert.Equal((false, true), (IsToldAfter(game, 2), IsToldAfter(game, 10)));
        Refusals.WereTold();
        Assert.Equal((false, true), (IsToldAfter(game, 20), Refusals.EndedSo));
        SafeFile.Disk = new HeldDisk(0);
        game.Seconds(1);
        Assert.True(SpinWait.SpinUntil(() => File.ReadAllText(FilePath).Contains("\"hearts\": 7") && !Refusals.EndedSo, 10_000));
        Assert.Single(game.Errors);
    }

    sealed class Purse(string path) : Prefs.ICompanion
    {
        public IEnumerable<(string path, byte[] content)> Encode() => [(path, [1])];
        public void OnRefused(Exception error) { }
    }

    [Fact]
    public void Nobody_hears_of_a_single_file_that_is_held_as_the_note_keeps_what_it_should_have()
    {
        using (var game = Start())
        {
            Prefs.Companion = new Purse(Path.Combine(folder, "purse"));
            SafeFile.Disk = new HeldDisk(int.MaxValue, held: FilePath);
            Prefs.Set("hearts", 5);
            Assert.Equal((false, false), (IsToldAfter(game, 10), Refusals.EndedSo));
            Assert.Single(game.Errors);
        }
        using (Start()) Assert.Equal(5, Prefs.Int("hearts"));
    }

    static bool IsToldAfter(Headless game, int seconds)
    {
        for (; seconds > 0; seconds--)
        {
            game.Seconds(1);
            Prefs.Flush();
        }
        return Refusals.MustBeTold;
    }

    [Fact]
    public void The_log_keeps_the_last_runs_and_stays_small()
    {
        string log = Path.Combine(folder, "log.txt"), id = Play(1);
        for (int run = 1; run <= 5; run++)
            using (Start())
                for (int i = 0; i < 2000; i++) Log.Warning(i < 1000 ? "in each frame " + new string('x', 100) : $"run {run} {i} {new string('x', 100)}");
        string text = File.ReadAllText(log);
        Assert.DoesNotContain("run 2 ", text);
        Assert.Contains("run 3 ", text);
        Assert.Contains("run 5 ", text);
        Assert.Equal(3, text.Split("1000 times warning: in each frame").Length - 1);
        Assert.InRange(text.Length, 100_000, 160_000);
        Assert.DoesNotContain(id, text);
    }

    [Fact]
    public void A_box_is_no_wider_than_a_small_screen()
    {
        string[] lines = MessageBox.Broken("One.\n\n" + string.Join(' ', Enumerable.Repeat("word", 60))).Split('\n');
        Assert.Equal(("One.", ""), (lines[0], lines[1]));
        Assert.All(lines, line => Assert.InRange(line.Length, 0, 72));
        Assert.Equal(60, lines.Sum(line => line.Split("word").Length - 1));
    }
}
