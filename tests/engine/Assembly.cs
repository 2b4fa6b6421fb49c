// The world is static: one test at a time in a process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
