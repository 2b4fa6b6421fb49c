using System.Diagnostics;
using Engine;

namespace Velmora.App;

/// <summary>Makes everything that takes long once, so that the player never waits for it.</summary>
static class Baking
{
    public static void Run(string folder)
    {
        long start = Stopwatch.GetTimestamp();
        Messages.ClaimMain();
        var catalogue = Catalogue.Fill(StageModule.Of(System.Reflection.Assembly.Load("Velmora.Stage")));
        Directory.CreateDirectory(folder);
        Baked.Clear(folder);
        Baked.Target = folder;
        foreach (var (path, kind) in catalogue.KeptPaths)
        {
            if (kind == typeof(Texture)) Keep<Texture>(path);
            else if (kind == typeof(Mesh)) Keep<Mesh>(path);
            else Keep<Sound>(path);
        }
        Console.WriteLine($"{Baked.Count} files, {new DirectoryInfo(folder).EnumerateFiles().Sum(file => file.Length) >> 20} MB, {Stopwatch.GetElapsedTime(start).TotalSeconds:F0} s");
    }

    static void Keep<T>(string path) where T : EngineObject
    {
        if (Resources.Load<T>(path) is { } made) EngineObject.Destroy(made);
        else Log.Error($"{path} could not be made");
    }
}
