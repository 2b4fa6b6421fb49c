namespace Velmora.App;

static class Program
{
    static int Main(string[] arguments)
    {
        var options = Options.Parse(arguments, out string? problem);
        if (options == null)
        {
            Console.Error.WriteLine(problem);
            return 2;
        }
        if (options.ShowsHelp)
        {
            Console.WriteLine(Options.Help);
            return 0;
        }
        if (options.BundleToSign is { } app)
        {
            MacSigner.SignBundle(app);
            string[] faults = [.. MacSigner.Verify(app)];
            foreach (string fault in faults) Console.Error.WriteLine(fault);
            return faults.Length == 0 ? 0 : 1;
        }
        if (options.Segment != null) return SegmentPlan.Print(options.Segment);
        if (options.Life > 0) return PlayerSimulation.Run(options.Life, options.Seed, options.Only);
        return options.Rides > 0 ? RideSimulation.Run(options.Rides, options.Seed) : new Session(options).Run();
    }
}
