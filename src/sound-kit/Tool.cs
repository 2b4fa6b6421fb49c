using System.Diagnostics;

namespace SoundKit;

/// <summary>Runs the outside programs that the kit needs.</summary>
static class Tool
{
    /// <summary>Returns what the program writes.</summary>
    public static string Run(string program, params string[] arguments)
    {
        var info = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        using var process = Process.Start(info) ?? throw new InvalidOperationException(program + " did not start");
        var errors = process.StandardError.ReadToEndAsync();
        string written = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode == 0 ? written : throw new InvalidOperationException($"{program} failed: {errors.Result}");
    }
}
