namespace Velmora.Tests.Engine;

// The folder of saved games may be restored from a backup, be on a full disk, or be read by other programs. None of this may lock a player out.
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
        return Host.DeviceId;
    }

    [Fact]
    public void Files_restored_from_a_read_only_backup_become_writable()
    {
        if (OperatingSystem.IsWindows()) return;
        Play(3);
        string[] files = [.. Directory.EnumerateFiles(folder)];
        string foreign = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "letters")).FullName, "grandma.txt");
        File.WriteAllText(foreign, "");
        foreach (string file in (string[])[.. files, foreign]) File.SetUnixFileMode(file, UnixFileMode.UserRead);
        using (Start()) Assert.Equal((false, null, 3), (Host.IsSecondInstance, Host.ReadOnlyFolder, Prefs.GetInt("hearts")));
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
    public void A_folder_in_place_of_a_file_is_replaced(string name)
    {
        string id = Play(3), path = Path.Combine(folder, name);
        using (Start()) { }                                          // from now on, the state at the last start is known
        File.Delete(path);
        Directory.CreateDirectory(Path.Combine(path, "inside"));
        using (Start())
        {
            Assert.Equal((false, null, 3, id), (Host.IsSecondInstance, Host.ReadOnlyFolder, Prefs.GetInt("hearts"), Host.DeviceId));
            Prefs.Set("hearts", 4);
        }
        using (Start()) Assert.Equal(4, Prefs.GetInt("hearts"));
    }

    /// Refuses to replace files, this many times.
    sealed class LockedDisk(int refusals, bool isFull = false, string? lockedPath = null) : IDisk
    {
        int left = refusals;
        public void Write(string path, byte[] content)
        {
            if (isFull) throw new IOException("No space left on device");
            File.WriteAllBytes(path, content);
        }
        public void Move(string from, string to)
        {
            if ((lockedPath ?? to) == to && left-- > 0) throw new UnauthorizedAccessException("Another program reads it.");
            File.Move(from, to, true);
        }
    }

    [Fact]
    public void A_file_that_is_locked_for_a_moment_is_still_written()
    {
        using var game = Start();
        AtomicFile.Disk = new LockedDisk(refusals: 3);
        Prefs.Set("hearts", 5);
        Prefs.Flush();
        Assert.Contains("\"hearts\": 5", File.ReadAllText(FilePath));
    }

    [Theory]
    [InlineData(false, 9)]
    [InlineData(true, 3)]
    public void An_interrupted_save_is_completed_at_the_next_start_if_it_is_intact(bool isTruncated, int hearts)
    {
        Play(3);
        File.WriteAllText(FilePath + ".new", isTruncated ? "{ \"hearts\": 9" : "{ \"hearts\": 9 }");
        File.SetLastWriteTimeUtc(FilePath, DateTime.UtcNow.AddMinutes(-1));
        using (Start()) Assert.Equal(hearts, Prefs.GetInt("hearts"));
        Assert.False(File.Exists(FilePath + ".new"));
    }

    /// The saved games may come from somebody else.
    [Fact]
    public void Saved_games_write_nothing_outside_their_folder()
    {
        string journal = FilePath + ".journal", foreign = folder + ".elsewhere";
        foreach (string other in (string[])[foreign, Path.Combine(folder, "here")])
        {
            new Journal(journal).Write([(FilePath, "{ \"hearts\": 9 }"u8.ToArray()), (other, [1])]);
            File.Move(journal + ".done", journal);                            // as if the program had been killed before it was done
            File.Delete(other);
            using (Start()) Assert.Equal((9, other != foreign), (Prefs.GetInt("hearts"), File.Exists(other)));
        }
    }

    /// A backup may have restored the old journal, and nothing else.
    [Theory, InlineData(false), InlineData(true)]
    public void A_damaged_or_outdated_journal_changes_no_saved_game(bool isOld)
    {
        string journal = FilePath + ".journal";
        new Journal(journal).Write([(FilePath, "{ \"hearts\": 9 }"u8.ToArray()), (FilePath + "2", [1])]);
        byte[] content = File.ReadAllBytes(journal + ".done");
        if (!isOld) content[Array.LastIndexOf(content, (byte)'9')]--;
        File.WriteAllBytes(journal, content);
        if (isOld) File.SetLastWriteTimeUtc(journal, DateTime.UtcNow.AddDays(-1));
        File.WriteAllText(FilePath, "{ \"hearts\": 3 }");
        using (Start()) Assert.Equal(3, Prefs.GetInt("hearts"));
    }

    [Fact]
    public void The_journal_is_applied_even_if_the_clock_was_set_back()
    {
        string journal = FilePath + ".journal";
        void Write(string text) => new Journal(journal).Write([(FilePath, System.Text.Encoding.UTF8.GetBytes(text)), (FilePath + "2", [1])]);
        Write("{ \"hearts\": 3 }");
        File.SetLastWriteTimeUtc(journal + ".done", DateTime.UtcNow.AddDays(1));
        AtomicFile.Disk = new LockedDisk(int.MaxValue, lockedPath: FilePath);             // as if the program had been killed at this point
        Assert.Throws<IOException>(() => Write("{ \"hearts\": 9 }"));
        File.Delete(FilePath + ".new");
        using (Start()) Assert.Equal(9, Prefs.GetInt("hearts"));
    }

    [Fact]
    public void A_full_disk_is_reported_once_and_on_exit_and_saving_resumes_when_there_is_space()
    {
        using var game = Start();
        Prefs.Set("hearts", 1);
        Prefs.Flush();
        AtomicFile.Disk = new LockedDisk(0, isFull: true);
        Prefs.Set("hearts", 7);
        Assert.Equal((false, true), (IsReportedAfter(game, 2), IsReportedAfter(game, 10)));
        FileErrors.MarkNotified();
        Assert.Equal((false, true), (IsReportedAfter(game, 20), FileErrors.HasRecent));
        AtomicFile.Disk = new LockedDisk(0);
        game.Seconds(1);
        Assert.True(SpinWait.SpinUntil(() => File.ReadAllText(FilePath).Contains("\"hearts\": 7") && !FileErrors.HasRecent, 10_000));
        Assert.Single(game.Errors);
    }

    [Fact]
    public void A_lost_folder_is_reported_like_a_full_disk()
    {
        if (OperatingSystem.IsWindows()) return;                                          // no folder in use can be moved there
        using var game = Start();
        Directory.Move(folder, folder + "-lost");
        File.WriteAllText(folder, "");                                                    // so that it cannot be created again
        Prefs.Set("hearts", 7);
        Assert.True(IsReportedAfter(game, 12));
        File.Delete(folder);
        Directory.Move(folder + "-lost", folder);
        Assert.Single(game.Errors);
    }

    sealed class ExtraFile(string path) : Prefs.IExtraFiles
    {
        public IEnumerable<(string path, byte[] content)> Encode() => [(path, [1])];
        public void OnWriteFailed(Exception error) { }
    }

    [Fact]
    public void A_single_locked_file_is_not_reported_as_the_journal_holds_its_content()
    {
        using (var game = Start())
        {
            Prefs.ExtraFiles = new ExtraFile(Path.Combine(folder, "purse"));
            AtomicFile.Disk = new LockedDisk(int.MaxValue, lockedPath: FilePath);
            Prefs.Set("hearts", 5);
            Assert.Equal((false, false), (IsReportedAfter(game, 10), FileErrors.HasRecent));
            Assert.Single(game.Errors);
        }
        using (Start()) Assert.Equal(5, Prefs.GetInt("hearts"));
    }

    static bool IsReportedAfter(Headless game, int seconds)
    {
        for (; seconds > 0; seconds--)
        {
            game.Seconds(1);
            Prefs.Flush();
        }
        return FileErrors.ShouldNotify;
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
    public void A_message_box_wraps_to_fit_a_small_screen()
    {
        string[] lines = MessageBox.WordWrap("One.\n\n" + string.Join(' ', Enumerable.Repeat("word", 60))).Split('\n');
        Assert.Equal(("One.", ""), (lines[0], lines[1]));
        Assert.All(lines, line => Assert.InRange(line.Length, 0, 72));
        Assert.Equal(60, lines.Sum(line => line.Split("word").Length - 1));
    }
}
