using System.Diagnostics;
using System.IO.MemoryMappedFiles;
using System.Runtime.CompilerServices;
using System.Threading;

namespace Velmora.App;

/// <summary>Generates the assets that take long in advance, so that players never wait for them.
/// Runs a process per core, as the code that paints and models is single-threaded.</summary>
static class Baking
{
    const int MemoryPerProcess = 800;                        // megabytes that one process may need

    public static void Run(string folder)
    {
        var start = DateTime.UtcNow;
        Directory.CreateDirectory(folder);
        AssetCache.DeleteStale(folder, CacheKeys.KeysOf(LoadStage(folder)).Values);
        string queue = Path.GetTempFileName();
        string program = Path.Combine(AppContext.BaseDirectory, "velmora" + (OperatingSystem.IsWindows() ? ".exe" : ""));
        int workerCount = Math.Clamp(Host.Memory / MemoryPerProcess, 1, Environment.ProcessorCount) - 1;
        Process[] workers = [.. Enumerable.Range(0, workerCount).Select(_ => Process.Start(program, ["--bake", folder, "--queue", queue]))];
        BakeQueue(folder, queue);
        foreach (var worker in workers)
        {
            worker.WaitForExit();
            if (worker.ExitCode != 0) Log.Error("Some assets could not be baked: a worker process failed");
        }
        File.Delete(queue);
        var files = new DirectoryInfo(folder).GetFiles();
        int newCount = files.Count(file => file.LastWriteTimeUtc > start);
        Console.WriteLine($"{files.Length} files, {newCount} new, {files.Sum(file => file.Length) >> 20} MB, {(DateTime.UtcNow - start).TotalSeconds:F0} s");
    }

    public static void RunWorker(string folder, string queue)
    {
        LoadStage(folder);
        BakeQueue(folder, queue);
    }

    static System.Reflection.Assembly LoadStage(string folder)
    {
        MainThread.Claim();
        AssetCache.BakeFolder = folder;
        var stage = System.Reflection.Assembly.Load("Velmora.Stage");
        AssetRegistry.Fill(StageModule.Of(stage));
        return stage;
    }

    // Takes batches of assets until none is left. The queue is a file that holds the number of batches taken, shared by all processes.
    static unsafe void BakeQueue(string folder, string queue)
    {
        HashSet<string> existingKeys = [.. Directory.EnumerateFiles(folder).Select(file => Path.GetFileNameWithoutExtension(file))];
        // Textures take longest, so they come first. Meshes of a folder stay together: a horse is sculpted once for all of them.
        var batches = AssetRegistry.Current.CachedAssets.OrderBy(it => it.Type != typeof(Texture))
            .GroupBy(it => it.Type == typeof(Texture) ? it.Path : Path.GetDirectoryName(it.Path)).ToArray();
        using var file = MemoryMappedFile.CreateFromFile(queue, FileMode.Open, null, sizeof(int));
        using var view = file.CreateViewAccessor();
        ref int taken = ref Unsafe.AsRef<int>((void*)view.SafeMemoryMappedViewHandle.DangerousGetHandle());
        for (int i; (i = Interlocked.Increment(ref taken) - 1) < batches.Length;)
            foreach (var asset in batches[i])
            {
                if (existingKeys.Contains(CacheKeys.KeyOf(asset))) continue;
                if (asset.Type == typeof(Texture)) BakeAsset<Texture>(asset.Path);
                else BakeAsset<Mesh>(asset.Path);
            }
    }

    static void BakeAsset<T>(string path) where T : EngineObject
    {
        if (Resources.Load<T>(path) is { } asset) EngineObject.Destroy(asset);
        else Log.Error($"{path} could not be baked");
    }
}
