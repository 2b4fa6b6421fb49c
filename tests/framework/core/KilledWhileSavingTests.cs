using System.Diagnostics;
using System.Threading;
using Engine;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Core;

/// The program that is killed: saves one number after another, in two secure keys and a plain one.
static class SaveLoop
{
    public static int Run(string folder)
    {
        using var game = Headless.Start(o => o.SaveFolder = folder);
        var store = SaveManager.Instance;
        store.AddEncryptedKey("first");
        store.AddEncryptedKey("last");
        int number = store.Load("first", 0);
        Console.WriteLine($"{number} {store.Load("last", 0)} {store.Load("plain", 0)}");
        string ballast = new('x', 50_000);
        // Ends by itself if nobody kills it.
        for (var stopwatch = Stopwatch.StartNew(); stopwatch.Elapsed.TotalSeconds < 20;)
        {
            number++;
            store.Save("first", number);
            store.AddEncryptedKey("ballast");
            store.Save("ballast", ballast);
            store.Save("last", number);
            store.Save("plain", number);
            store.Save();
            Console.WriteLine(number);
        }
        return 0;
    }
}

public sealed class KilledWhileSavingTests
{
    const int Folders = 10, KillsEach = 10;

    [Fact]
    public void A_hundred_kills_lose_nothing_that_was_saved()
    {
        int interruptedWrites = 0;
        Parallel.For(0, Folders, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, i =>
        {
            string folder = Directory.CreateTempSubdirectory("killed").FullName;
            var random = new Random(i);
            int saved = 0;
            for (int kill = 0; kill <= KillsEach; kill++)
            {
                using var program =
                    Process.Start(new ProcessStartInfo("dotnet", [typeof(SaveLoop).Assembly.Location, "save", folder]) { RedirectStandardOutput = true })!;
                int[] found = [.. (program.StandardOutput.ReadLine() ?? "").Split(' ').Select(int.Parse)];
                Assert.InRange(found[0], saved, saved + 1);
                Assert.All(found, it => Assert.Equal(found[0], it));                      // the plain one is in another file

                program.StandardOutput.ReadLine();
                Thread.Sleep(TimeSpan.FromMilliseconds(random.NextDouble() * 10));
                program.Kill();
                saved = program.StandardOutput.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries) is [.., var last]
                    ? int.Parse(last) : found[0] + 1;
                if (Directory.EnumerateFiles(folder, "*.new", SearchOption.AllDirectories).Any()) Interlocked.Increment(ref interruptedWrites);
            }
            Directory.Delete(folder, true);
        });
        Assert.True(interruptedWrites > 10, $"Only {interruptedWrites} kills fell into the middle of a write.");
    }
}
