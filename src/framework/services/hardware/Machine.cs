using Vorel.Networking;

namespace Vorel.Hardware.Devices;

// What every machine has one of: whoever wants to know makes one, nobody has to look for it.

public interface ICpu
{
    int Count { get; }
    int Frequency { get; }                                                                // in MHz; 0 when the system keeps it to itself
    string Name { get; }
}

public class GenericCpu : ICpu
{
    public int Count => Environment.ProcessorCount;
    public int Frequency { get; } = float.TryParse(Fact("cpu MHz"), CultureInfo.InvariantCulture, out float speed) ? (int)speed : 0;
    public string Name { get; } = Fact("model name") ?? Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? "";

    static string? Fact(string name)
    {
        const string facts = "/proc/cpuinfo";
        if (!File.Exists(facts)) return null;
        return File.ReadLines(facts).FirstOrDefault(it => it.StartsWith(name, StringComparison.Ordinal))?.Split(':', 2)[^1].Trim();
    }
}

public interface IGpu
{
    string Name { get; }
}

public class GenericGpu : IGpu
{
    public string Name => Host.Graphics;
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
