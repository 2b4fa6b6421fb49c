using Xunit.Abstractions;
using Xunit.Sdk;

// The engine's state is static, so a process runs one test at a time. Several processes share the test classes.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Velmora.Tests;

/// <summary>Skips classes that another process of the same run has started. ./test names the folder through which the processes coordinate.</summary>
public sealed class TestSharding : ITestCaseOrderer
{
    static readonly string? claimFolder = Environment.GetEnvironmentVariable("TESTS_BEGUN");

    public IEnumerable<T> OrderTestCases<T>(IEnumerable<T> tests) where T : ITestCase =>
        claimFolder is null || TryClaim(tests.First().TestMethod.TestClass.Class.Name)
        ? new DefaultTestCaseOrderer(new NullMessageSink()).OrderTestCases(tests) : [];

    static bool TryClaim(string name)
    {
        try
        {
            File.Open(Path.Join(claimFolder, name), FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }
}
