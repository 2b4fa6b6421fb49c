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
        var begun = DateTime.UtcNow;
        Directory.CreateDirectory(folder);
        Baked.Clear(folder, Makers.NamesOf(Begin(folder)).Values);
        string queue = Path.GetTempFileName();
        string program = Path.Combine(AppContext.BaseDirectory, "velmora" + (OperatingSystem.IsWindows() ? ".exe" : ""));
        int helpers = Math.Clamp(Host.Memory / Memory, 1, Environment.ProcessorCount) - 1;
        Process[] all = [.. Enumerable.Range(0, helpers).Select(_ => Process.Start(program, ["--bake", folder, "--queue", queue]))];
        Make(folder, queue);
        foreach (var helper in all)
        {
            helper.WaitForExit();
            if (helper.ExitCode != 0) Log.Error("Not everything could be made");
        }
        File.Delete(queue);
        var files = new DirectoryInfo(folder).GetFiles();
        int made = files.Count(file => file.LastWriteTimeUtc > begun);
        Console.WriteLine($"{files.Length} files, {made} new, {files.Sum(file => file.Length) >> 20} MB, {(DateTime.UtcNow - begun).TotalSeconds:F0} s");
    }

    public static void Help(string folder, string queue)
    {
        Begin(folder);
        Make(folder, queue);
    }

    static System.Reflection.Assembly Begin(string folder)
    {
        Messages.ClaimMain();
        Baked.Target = folder;
        var stage = System.Reflection.Assembly.Load("Velmora.Stage");
        Catalogue.Fill(StageModule.Of(stage));
        return stage;
    }

    // One thing after the other until nothing is left. The queue is a file that holds how many were taken.
    static unsafe void Make(string folder, string queue)
    {
        HashSet<string> there = [.. Directory.EnumerateFiles(folder).Select(file => Path.GetFileNameWithoutExtension(file))];
        // Pictures take longest, so they come first. The shapes of a folder stay together: a horse is sculpted once for all of them.
        var things = Catalogue.Current.KeptThings.OrderBy(it => it.Kind != typeof(Texture))
            .GroupBy(it => it.Kind == typeof(Texture) ? it.Path : Path.GetDirectoryName(it.Path)).ToArray();
        using var file = MemoryMappedFile.CreateFromFile(queue, FileMode.Open, null, sizeof(int));
        using var view = file.CreateViewAccessor();
        ref int taken = ref Unsafe.AsRef<int>((void*)view.SafeMemoryMappedViewHandle.DangerousGetHandle());
        for (int i; (i = Interlocked.Increment(ref taken) - 1) < things.Length;)
            foreach (var thing in things[i])
            {
                if (there.Contains(Makers.NameOf(thing))) continue;
                if (thing.Kind == typeof(Texture)) Keep<Texture>(thing.Path);
                else if (thing.Kind == typeof(Mesh)) Keep<Mesh>(thing.Path);
                else Keep<Sound>(thing.Path);
            }
    }

    static void Keep<T>(string path) where T : EngineObject
    {
        if (Resources.Load<T>(path) is { } made) EngineObject.Destroy(made);
        else Log.Error($"{path} could not be made");
    }
}
