using Xunit.Abstractions;
using Xunit.Sdk;

// The world is static: one test at a time in a process. Several processes share the classes.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Velmora.Tests;

/// <summary>Leaves out the classes that another process of the same run has begun. ./test names the folder in which they tell each other.</summary>
public sealed class Share : ITestCaseOrderer
{
    static readonly string? begun = Environment.GetEnvironmentVariable("TESTS_BEGUN");

    public IEnumerable<T> OrderTestCases<T>(IEnumerable<T> tests) where T : ITestCase =>
        begun is null || Takes(tests.First().TestMethod.TestClass.Class.Name) ? new DefaultTestCaseOrderer(new NullMessageSink()).OrderTestCases(tests) : [];

    static bool Takes(string name)
    {
        try
        {
            File.Open(Path.Join(begun, name), FileMode.CreateNew).Dispose();
            return true;
        }
        catch (IOException)
        {
            return false;
        }
    }
}
