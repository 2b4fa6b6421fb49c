namespace Velmora.App;

static class Program
{
    static int Main(string[] arguments)
    {
        var options = Options.Read(arguments, out string? problem);
        if (options == null)
        {
            Console.Error.WriteLine(problem);
            return 2;
        }
        return options.Segment != null ? SegmentPlan.Print(options.Segment) : new Session(options).Run();
    }
}
