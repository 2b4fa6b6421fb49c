using System.Diagnostics;
using System.IO.MemoryMappedFiles;
using System.Runtime.CompilerServices;
using System.Threading;

namespace Velmora.App;

/// <summary>Makes everything that takes long once, so that the player never waits for it. Each core gets a program of its own: what paints and shapes
/// was written for one thread.</summary>
static class Baking
{
    const int Memory = 800;                                  // megabytes that one program may need

    public static void Run(string folder)
    {
        long start = Stopwatch.GetTimestamp();
        Directory.CreateDirectory(folder);
        Baked.Clear(folder);
        string queue = Path.GetTempFileName();
        string program = Path.Combine(AppContext.BaseDirectory, "velmora" + (OperatingSystem.IsWindows() ? ".exe" : ""));
        int helpers = Math.Clamp(Host.Memory / Memory, 1, Environment.ProcessorCount) - 1;
        Process[] all = [.. Enumerable.Range(0, helpers).Select(_ => Process.Start(program, ["--bake", folder, "--queue", queue]))];
        Help(folder, queue);
        foreach (var helper in all)
        {
            helper.WaitForExit();
            if (helper.ExitCode != 0) Log.Error("Not everything could be made");
        }
        File.Delete(queue);
        var files = new DirectoryInfo(folder).GetFiles();
        Console.WriteLine($"{files.Length} files, {files.Sum(file => file.Length) >> 20} MB, {Stopwatch.GetElapsedTime(start).TotalSeconds:F0} s");
    }

    /// <summary>Makes one thing after the other until nothing is left. The queue is a file that holds how many were taken.</summary>
    public static unsafe void Help(string folder, string queue)
    {
        Messages.ClaimMain();
        Baked.Target = folder;
        var catalogue = Catalogue.Fill(StageModule.Of(System.Reflection.Assembly.Load("Velmora.Stage")));
        // Pictures take longest, so they come first. The shapes of a folder stay together: a horse is sculpted once for all of them.
        var things = catalogue.KeptPaths.OrderBy(it => it.kind != typeof(Texture))
            .GroupBy(it => it.kind == typeof(Texture) ? it.path : Path.GetDirectoryName(it.path)).ToArray();
        using var file = MemoryMappedFile.CreateFromFile(queue, FileMode.Open, null, sizeof(int));
        using var view = file.CreateViewAccessor();
        ref int taken = ref Unsafe.AsRef<int>((void*)view.SafeMemoryMappedViewHandle.DangerousGetHandle());
        for (int i; (i = Interlocked.Increment(ref taken) - 1) < things.Length;)
            foreach (var (path, kind) in things[i])
            {
                if (kind == typeof(Texture)) Keep<Texture>(path);
                else if (kind == typeof(Mesh)) Keep<Mesh>(path);
                else Keep<Sound>(path);
            }
    }

    static void Keep<T>(string path) where T : EngineObject
    {
        if (Resources.Load<T>(path) is { } made) EngineObject.Destroy(made);
        else Log.Error($"{path} could not be made");
    }
}
