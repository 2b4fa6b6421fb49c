using System.Globalization;
using Engine;
using Vorel.Saving;
using Vorel.Saving.Analytics;
using Vorel.Saving.FileStorage;

namespace Velmora.Tests.Framework.Core;

/// Whatever happens to the program and its files, the player's progress must still be there.
public sealed class SavingTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("save").FullName;
    string MainFile => Path.Combine(folder, "files/SaveManager/appSaveFile.ssf");
    string Backup => MainFile + "backup";
    string PreferencesFile => Path.Combine(folder, "preferences.json");
    string Journal => PreferencesFile + ".journal.done";

    public void Dispose() => Directory.Delete(folder, true);
    Headless Start(string language = "en") => Headless.Start(o => (o.SaveFolder, o.Language) = (folder, language));

    static SaveManager Store
    {
        get
        {
            var store = SaveManager.Instance;
            foreach (string key in (string[])["embers", "speed", "ä", "zebra", "Åse", "a1", "A1"]) store.AddEncryptedKey(key);
            return store;
        }
    }

    void Play(Action<SaveManager> play)
    {
        using var game = Start();
        play(Store);
        Store.Save();
    }

    static IEnumerable<string?> Events => SaveManagerTelemetry.QueuedEvents.Select(it => it.Parameters["eventType"]);

    [Theory]
    [InlineData("fr-FR", "sv-SE")]
    [InlineData("tr-TR", "en-US")]
    public void Another_system_language_changes_nothing(string before, string after)
    {
        using (Start())
        {
            CultureInfo.CurrentCulture = new(before);
            var store = Store;
            store.Save("embers", 70);
            store.Save("speed", 0.1f);
            foreach (string key in (string[])["ä", "zebra", "Åse", "a1", "A1"]) store.Save(key, key + " 1.5");
            store.Save("plain", 2.5f);
            store.Save();
        }
        using (Start())
        {
            CultureInfo.CurrentCulture = new(after);
            Assert.Equal((70, 0.1f, "ä 1.5", 2.5f), (Store.Load("embers", 0), Store.Load("speed", 0f), Store.Load("ä", ""), Store.Load("plain", 0f)));
            Assert.Empty(Events);
        }
    }

    [Fact]
    public void A_file_signed_under_another_culture_is_accepted()
    {
        Play(store => store.Save("speed", 0.5f));
        using (Start("fr-FR"))
        {
            var content = SignedSaveFile.ReadContentFromFile(MainFile)!;
            string text = SignedSaveFile.PrepareHashInput(content, [Host.DeviceId]).Replace("0.5", "0,5");
            SignedSaveFile.SetSignature(content, System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(text)));
            SignedSaveFile.WriteContentToFile(MainFile, content);
            File.Delete(Backup);
        }
        using var game = Start("fr-FR");
        Assert.Equal(0.5f, Store.Load("speed", 0f));
        Assert.True(SignedSaveFile.IsSignatureValid(SignedSaveFile.ReadContentFromFile(MainFile), [Host.DeviceId]));
    }

    [Theory]
    [InlineData("\"embers\":70", "\"embers\":99999")]
    [InlineData("}", "")]
    [InlineData("Signature", "Sinature")]
    public void A_tampered_file_is_replaced_by_its_backup(string from, string to)
    {
        Play(store => store.Save("embers", 70));
        File.WriteAllText(MainFile, File.ReadAllText(MainFile).Replace(from, to));
        using var game = Start();
        Assert.Equal(70, Store.Load("embers", 0));
    }

    /// Power cuts empty files or fill them with zeros. Disk repairs and virus scanners remove them.
    [Theory]
    [InlineData(null)]
    [InlineData("")]
    [InlineData("\0\0\0\0")]
    [InlineData("{\"Sig")]
    public void Damaged_or_missing_files_lose_nothing(string? content)
    {
        foreach (string[] damaged in (string[][])[[PreferencesFile], [MainFile, Backup], [PreferencesFile, MainFile, Backup], [Journal]])
        {
            Play(store =>
            {
                store.Save("day", 7);
                store.Save("embers", 70);
            });
            foreach (string file in damaged)
                if (content == null) File.Delete(file);
                else File.WriteAllText(file, content);
            using var game = Start();
            Assert.Equal((7, 70), (Store.Load("day", 0), Store.Load("embers", 0)));
        }
    }

    [Fact]
    public void Without_any_valid_file_new_progress_is_still_saved()
    {
        Play(store => store.Save("embers", 70));
        foreach (string file in (string[])[MainFile, Backup]) File.WriteAllText(file, File.ReadAllText(file).Replace("70", "99999"));
        File.Delete(Journal);
        Play(store =>
        {
            Assert.Equal(0, store.Load("embers", 0));
            Assert.Contains("MismatchedHash", Events);
            Assert.DoesNotContain(SaveManagerTelemetry.QueuedEvents, it => it.Parameters.Values.Any(text => text.Contains("99999")));
            store.Save("embers", 12);
            store.Save("speed", 1.5f);
            store.Save("ä", "Pré");
        });
        using (Start()) Assert.Equal((12, 1.5f, "Pré"), (Store.Load("embers", 0), Store.Load("speed", 0f), Store.Load("ä", "")));
        foreach (string file in (string[])[MainFile, Backup]) Assert.Contains("99999", File.ReadAllText(file + ".broken"));
    }

    /// The files belong to another user, or the disk is failing.
    sealed class BlockedDisk(Exception error, int failures = int.MaxValue) : IDisk
    {
        public byte[] Read(string path) => failures-- > 0 ? throw error : File.ReadAllBytes(path);
        public void Write(string path, byte[] content) => File.WriteAllBytes(path, content);
        public void Move(string from, string to) => File.Move(from, to, true);
    }

    /// A virus scanner may block the files for a while, and a network drive may be slow.
    [Fact]
    public void Files_that_are_blocked_for_a_while_are_still_loaded()
    {
        Play(store => store.Save("embers", 70));
        foreach (Exception error in (Exception[])[new UnauthorizedAccessException(), new IOException("The network hesitates.", 59)])
        {
            AtomicFile.Disk = new BlockedDisk(error, failures: 100);
            using var game = Start();
            Assert.Equal(70, Store.Load("embers", 0));
        }
        Assert.Empty(Directory.GetFiles(folder, "*.broken", SearchOption.AllDirectories));
    }

    [Fact]
    public void The_game_does_not_start_while_its_files_stay_blocked()
    {
        Play(store => store.Save("embers", 70));
        AtomicFile.Disk = new BlockedDisk(new UnauthorizedAccessException());
        Assert.Contains(folder, Assert.Throws<HostException>(() => Start()).Message);
        AtomicFile.Disk = new BlockedDisk(new(), failures: 0);
        using var game = Start();
        Assert.Equal(70, Store.Load("embers", 0));
    }

    /// A disk may be full, or another program may hold the files longer than the game can wait.
    [Fact]
    public void The_copies_are_loaded_while_nothing_can_be_written()
    {
        Play(store => store.Save("embers", 70));
        File.Delete(MainFile);
        using var game = Start();
        AtomicFile.Disk = new FailingDisk(0);
        Assert.Equal(70, Store.Load("embers", 0));
        AtomicFile.Disk = new FailingDisk(int.MaxValue);
    }

    /// Only the preferences can be read. Continuing with them would mean a finished tutorial but no embers.
    [Fact]
    public void The_game_does_not_start_while_all_copies_are_locked()
    {
        Play(store => store.Save("embers", 70));
        var locks = LockCopies();
        Assert.Throws<HostException>(() => Start());
        Array.ForEach(locks, it => it.Dispose());
        using var game = Start();
        Assert.Equal(70, Store.Load("embers", 0));
    }

    FileStream[] LockCopies() => [.. new[] { MainFile, Backup, Journal }.Select(it => new FileStream(it, FileMode.Open, FileAccess.Read, FileShare.None))];

    /// A backup program may lock them for longer than the game waits.
    [Fact]
    public void Copies_that_are_locked_during_the_start_are_not_overwritten()
    {
        Play(store => store.Save("embers", 70));
        using (Start())
        {
            var locks = LockCopies();
            Assert.Equal(70, Store.Load("embers", 0));
            Array.ForEach(locks, it => it.Dispose());
            Store.Save();
        }
        using var game = Start();
        Assert.Equal(70, Store.Load("embers", 0));
    }

    [Fact]
    public void Locked_copies_are_not_taken_for_damaged_ones()
    {
        Play(store => store.Save("embers", 70));
        using (Start())
        {
            Store.Clear();
            var locks = LockCopies();
            Store.Load();
            Array.ForEach(locks, it => it.Dispose());
            Store.Save();
            Assert.Equal(70, Store.Load("embers", 0));
        }
        using var game = Start();
        Assert.Equal(70, Store.Load("embers", 0));
    }

    /// Fails operations on certain files, from the n-th one on: for a while, or for good.
    sealed class LockedDisk(string[] lockedFiles, int firstFailure, int count, bool blocksReads) : IDisk
    {
        int operations;

        void ThrowIfLocked(params string[] paths)
        {
            if (operations++ >= firstFailure && operations <= (long)firstFailure + count && paths.Any(it => lockedFiles.Contains(Path.GetFileName(it))))
                throw new IOException("Another program uses the file.", OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : 11);
        }

        public byte[] Read(string path)
        {
            if (blocksReads) ThrowIfLocked(path);
            return File.ReadAllBytes(path);
        }

        public void Write(string path, byte[] content)
        {
            ThrowIfLocked(path);
            File.WriteAllBytes(path, content);
        }

        public void Move(string firstFailure, string to)
        {
            ThrowIfLocked(firstFailure, to);
            File.Move(firstFailure, to, true);
        }
    }

    /// Scanners, backups and cloud clients may block files at any time, and for longer than a single attempt takes.
    [Theory]
    [InlineData("preferences.json", "preferences.json.last", "preferences.json.journal.done")]
    [InlineData("appSaveFile.ssf", "appSaveFile.ssfbackup", "preferences.json.journal.done")]
    [InlineData("preferences.json", "preferences.json.journal", "appSaveFile.ssf")]
    public void Files_that_are_locked_at_any_time_during_the_start_lose_nothing(params string[] lockedFiles)
    {
        for (int value = 0; value < 8; value++)
        {
            if (value > 0) AtomicFile.Disk = new LockedDisk(lockedFiles, firstFailure: value - 1, count: 40, blocksReads: true);
            using (Start())
            {
                AtomicFile.Disk = new LockedDisk([], 0, 0, false);
                Assert.Equal((value, value), (Store.Load("day", 0), Store.Load("embers", 0)));
                Store.Save("day", value + 1);
                Store.Save("embers", value + 1);
            }
        }
    }

    /// The file stays readable, but its content is out of date.
    [Theory]
    [InlineData("preferences.json")]
    [InlineData("appSaveFile.ssf")]
    public void Changes_to_a_locked_file_are_restored_at_the_next_start(string lockedFile)
    {
        for (int value = 0; value < 3; value++)
        {
            if (value > 0) AtomicFile.Disk = new LockedDisk([lockedFile], 0, int.MaxValue, blocksReads: false);
            using var game = Start();
            Assert.Equal((value, value), (Store.Load("day", 0), Store.Load("embers", 0)));
            Store.Save("day", value + 1);
            Store.Save("embers", value + 1);
            Store.Save();
            _ = game.Errors;
        }
    }

    /// Never lets the third copy be replaced, and blocks reading the other two for a while.
    sealed class OldCopyDisk(string copy) : IDisk
    {
        int remainingFailures = 40;

        public byte[] Read(string path) => path.Contains(".ssf") && remainingFailures-- > 0 ? throw LockedError : File.ReadAllBytes(path);
        public void Write(string path, byte[] content) => File.WriteAllBytes(path, content);

        public void Move(string from, string to)
        {
            if (to == copy) throw LockedError;
            File.Move(from, to, true);
        }

        static IOException LockedError => new("Another program uses the file.", OperatingSystem.IsWindows() ? unchecked((int)0x80070020) : 11);
    }

    [Fact]
    public void An_outdated_copy_is_ignored()
    {
        for (int value = 0; value < 4; value++)
        {
            if (value > 0) AtomicFile.Disk = new OldCopyDisk(Journal);
            Play(store =>
            {
                Assert.Equal(value, store.Load("embers", 0));
                store.Save("embers", value + 1);
            });
        }
    }

    /// The machine's id file may be copied along, be newer on the new machine, or be missing; and so may the preferences.
    [Theory]
    [InlineData("files", "preferences.json", "id")]
    [InlineData("files", "preferences.json")]
    [InlineData("files", "id")]
    [InlineData("files")]
    public void Saved_games_open_on_another_computer(params string[] copied)
    {
        Play(store =>
        {
            store.Save("embers", 777);
            store.Save("speed", 0.5f);
        });
        string other = Directory.CreateTempSubdirectory("other").FullName;
        using (Headless.Start(o => o.SaveFolder = other)) Store.Save();
        foreach (string name in copied)
            if (name != "files") File.Copy(Path.Combine(folder, name), Path.Combine(other, name), true);
            else foreach (string file in (string[])[MainFile, Backup]) File.Copy(file, Path.Combine(other, Path.GetRelativePath(folder, file)), true);
        for (int start = 0; start < 2; start++)
            using (Headless.Start(o => o.SaveFolder = other))
            {
                Assert.Equal((777, 0.5f), (Store.Load("embers", 0), Store.Load("speed", 0f)));
                Assert.Empty(Events);
            }
        Directory.Delete(other, true);
    }

    [Fact]
    public void A_failed_write_is_retried_without_further_changes()
    {
        using var game = Start();
        Store.Save("embers", 5);
        AtomicFile.Disk = new FailingDisk(0);
        game.Seconds(7);
        Assert.True(System.Threading.SpinWait.SpinUntil(() => { game.Frame(); return Events.Contains("SaveFileWriteException"); }, 10_000));
        AtomicFile.Disk = new FailingDisk(int.MaxValue);
        Assert.True(System.Threading.SpinWait.SpinUntil(() =>                    // another thread writes, and the game's clock runs far ahead of it
        {
            game.Frame();
            return File.Exists(MainFile) && File.ReadAllText(MainFile).Contains("\"embers\":5");
        }, 10_000));
        Assert.Single(game.Errors);
        Assert.Single(Events);
    }

    /// Earlier versions stored them like this while the signed file was blocked, with a cipher that not every system supports.
    [Fact]
    public void Values_from_the_encrypted_preferences_are_migrated_to_the_file()
    {
        using var game = Start();
        string id = Host.DeviceId, plain = "6" + "70" + id;
        using (var cipher = System.Security.Cryptography.RC2.Create())
        {
            cipher.KeySize = 80;
            cipher.Key = System.Text.Encoding.UTF8.GetBytes(id[..10]);
            byte[] secret = cipher.EncryptCbc(System.Text.Encoding.UTF8.GetBytes(plain), System.Text.Encoding.UTF8.GetBytes(id[^10..^2]));
            Prefs.Set(EncryptedPlayerPrefs.GetHashString("embers"), Convert.ToBase64String(secret));
        }
        EncryptedPlayerPrefs.SetValue("ä", "Pré");
        Assert.Equal((70, "Pré"), (Store.Load("embers", 0), Store.Load("ä", "")));
        Assert.True(Store.ContainsEncryptedKey("embers"));
        Assert.False(Prefs.Has(EncryptedPlayerPrefs.GetHashString("embers")));
    }

    [Fact]
    public void A_number_that_no_file_can_hold_is_refused()
    {
        using (var game = Start())
        {
            Store.Save("speed", 3f);
            Store.Save("speed", float.NaN);
            Store.Save();
            Assert.Single(game.Errors);
        }
        using (Start()) Assert.Equal(3, Store.Load("speed", 0f));
    }

    /// Fails after a number of successful operations. A failing write still writes the first half.
    sealed class FailingDisk(int successes) : IDisk
    {
        int remainingSuccesses = successes;

        public void Write(string path, byte[] data)
        {
            File.WriteAllBytes(path, remainingSuccesses > 0 ? data : data[..(data.Length / 2)]);
            if (remainingSuccesses-- <= 0) throw new IOException("The disk is full.");
        }

        public void Move(string from, string to)
        {
            if (remainingSuccesses-- <= 0) throw new IOException("The disk is gone.");
            File.Move(from, to, true);
        }
    }

    /// The day of a daily reward is a plain value and its embers are a secure one, so they are in different files.
    [Fact]
    public void A_disk_that_fails_at_any_moment_leaves_the_old_or_the_new_values()
    {
        static void Save(int value)
        {
            Store.Save("day", value);
            Store.Save("embers", value);
            Store.Save("speed", value * 1f);
            Store.Save();
        }
        for (int successes = 0; successes <= 8; successes++)
        {
            using (Start()) Save(1);
            using (var game = Start())
            {
                AtomicFile.Disk = new FailingDisk(successes);
                Save(2);
                Assert.Equal(successes < 8, Events.Contains("SaveFileWriteException"));
                Assert.Equal(successes < 8 ? 1 : 0, game.Errors.Count);
            }
            int value = successes < 2 ? 1 : 2;
            using (Start()) Assert.Equal((value, value, value * 1f), (Store.Load("day", 0), Store.Load("embers", 0), Store.Load("speed", 0f)));
        }
    }

    [Fact]
    public void On_a_full_disk_the_state_at_the_last_start_stays_whole()
    {
        File.WriteAllText(PreferencesFile, "{ \"day\": 1 }");
        using (Start()) { }
        File.WriteAllText(PreferencesFile, "{ \"day\": 2 }");
        AtomicFile.Disk = new FailingDisk(0);
        using (Start()) AtomicFile.Disk = new FailingDisk(int.MaxValue);
        Assert.Contains("\"day\": 1", File.ReadAllText(PreferencesFile + ".last"));
    }

    [Fact]
    public void Everything_is_written_at_quit_including_values_queued_by_other_threads()
    {
        using (var game = Start())
        {
            Store.SaveImpl += () => Store.Save("zebra", "striped");
            Store.SaveImpl += () => throw new InvalidOperationException("one of many");
            foreach (int i in Enumerable.Range(1, 5)) Store.SaveThreadSafe("embers", i);
            Store.SaveThreadSafe("dropped", new object());
            Store.SaveThreadSafe("seen", true);
            game.Frame();
            Assert.Equal(1, Store.Load("embers", 0));
            Host.Quit();
            game.Frame();
            Assert.Single(game.Errors);
        }
        using (Start())
            Assert.Equal((5, "striped", true, false),
                (Store.Load("embers", 0), Store.Load("zebra", ""), Store.Load("seen", false), Store.ContainsKey("dropped")));
    }

    sealed class Late : Component { protected override void OnQuitting() => Store.Save("embers", 9); }

    [Fact]
    public void Values_saved_while_quitting_are_kept()
    {
        using (var game = Start())
        {
            Store.Save("embers", 5);
            new Node("Late").Add<Late>();
            Host.Quit();
            game.Frame();
        }
        using (Start()) Assert.Equal(9, Store.Load("embers", 0));
    }

    [Fact]
    public void A_running_game_is_saved_every_few_seconds()
    {
        using (var game = Start())
        {
            Store.Save("embers", 5);
            game.Seconds(7);
            Assert.True(System.Threading.SpinWait.SpinUntil(() => File.Exists(Backup), 10_000));
        }
        using (Start()) Assert.Equal(5, Store.Load("embers", 0));
    }

    sealed class WatchedDisk : IDisk
    {
        public readonly System.Collections.Concurrent.ConcurrentBag<int> Threads = [];
        public void Write(string path, byte[] content)
        {
            Threads.Add(Environment.CurrentManagedThreadId);
            File.WriteAllBytes(path, content);
        }
        public void Move(string from, string to) => File.Move(from, to, true);
    }

    /// On a laptop that has just been opened, the disk takes seconds to wake up. The picture would freeze.
    [Fact]
    public void Returning_to_the_game_does_not_wait_for_the_disk()
    {
        using var game = Start();
        Store.Save("embers", 5);
        var disk = new WatchedDisk();
        AtomicFile.Disk = disk;
        Headless.Focus(true);
        Headless.Focus(false);
        Headless.Suspend(true);
        Assert.True(System.Threading.SpinWait.SpinUntil(() => File.Exists(Backup), 10_000));
        Assert.DoesNotContain(Environment.CurrentManagedThreadId, disk.Threads);
    }

    [Fact]
    public void Plain_values_are_migrated_when_their_key_becomes_secure()
    {
        using var game = Start();
        var store = SaveManager.Instance;
        store.Save("whole", int.MaxValue);
        store.Save("text", "a");
        store.Save("number", 0.5f);
        foreach (string key in (string[])["whole", "text", "number", "none"]) store.AddEncryptedKey(key);
        Assert.Equal((int.MaxValue, "a", 0.5f), (store.Load("whole", 0), store.Load("text", ""), store.Load("number", 0f)));
        Assert.False(Prefs.Has("whole"));
        Assert.Equal((true, false), (store.ContainsKey("none"), store.ContainsEncryptedKey("none")));

        store.Reset();
        Assert.Equal("a", store.Load("text", ""));
        store.Remove("text");
        store.Save("text", "b");
        Assert.True(Prefs.Has("text"));
    }

    [Fact]
    public void An_override_wins_over_what_is_stored()
    {
        using var game = Start();
        Store.Save("embers", 5);
        Assert.Equal(5, Store.Load("embers", 0));
        Store.Overrides["embers"] = 2.5;
        Assert.Equal((2, "2.5"), (Store.Load("embers", 0), Store.Load("embers", "")));
        foreach (object? bad in (object?[])["many", null, 1e12, new System.Collections.ArrayList()])
        {
            Store.Overrides["embers"] = bad;
            Assert.Equal(5, Store.Load("embers", 0));
        }
    }

    [Fact]
    public void The_file_of_an_earlier_version_is_migrated_once_and_never_overrides_newer_values()
    {
        string legacy = Path.ChangeExtension(MainFile, ".vwesf");
        Directory.CreateDirectory(Path.GetDirectoryName(MainFile)!);
        File.WriteAllText(legacy, "{\"embers\":40, \"zebra\":\"old\"}");
        Play(store =>
        {
            Assert.Equal(40, store.Load("embers", 0));
            Assert.False(File.Exists(legacy));
            store.Save("embers", 50);
        });
        File.WriteAllText(legacy, "{\"embers\":1, \"speed\":2}");
        Play(store => Assert.Equal((50, 2f), (store.Load("embers", 0), store.Load("speed", 0f))));

        File.WriteAllText(legacy, "[1]");
        Play(store =>
        {
            Assert.Equal(50, store.Load("embers", 0));
            Assert.Equal(["SaveFileReadException", "ModuleUpdateFailure"], Events);
            Assert.True(File.Exists(legacy));
        });
    }
}
