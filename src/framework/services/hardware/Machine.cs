using Vorel.Networking;

namespace Vorel.Hardware.Devices;

// Every machine has exactly one of these, so they are simply created instead of detected.

public interface ICpu
{
    int Count { get; }
    int Frequency { get; }                                                                // in MHz; 0 if unknown
    string Name { get; }
}

public class GenericCpu : ICpu
{
    public int Count => Environment.ProcessorCount;
    public int Frequency { get; } = float.TryParse(ReadCpuInfo("cpu MHz"), CultureInfo.InvariantCulture, out float megahertz) ? (int)megahertz : 0;
    public string Name { get; } = ReadCpuInfo("model name") ?? Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? "";

    static string? ReadCpuInfo(string name)
    {
        const string path = "/proc/cpuinfo";
        if (!File.Exists(path)) return null;
        return File.ReadLines(path).FirstOrDefault(it => it.StartsWith(name, StringComparison.Ordinal))?.Split(':', 2)[^1].Trim();
    }
}

public interface IGpu
{
    string Name { get; }
}

public class GenericGpu : IGpu
{
    public string Name => Host.GpuName;
}

public interface INetworkAdapter
{
    bool IsInternetAvailable { get; }
    int Reachability { get; }
}

public class GenericNetworkAdapter : INetworkAdapter
{
    public bool IsInternetAvailable => true;
    public int Reachability => VorelInternetReachability.Instance.NetworkReachability;
}
