namespace Velmora.Stage;

/// <summary>The tables from which the recordings are made also say where each belongs.</summary>
static class SoundTable
{
    /// <summary>The rows without their head, cut into columns.</summary>
    public static IEnumerable<string[]> Rows(string table)
    {
        using var reader = new StreamReader(typeof(SoundTable).Assembly.GetManifestResourceStream(table)!);
        reader.ReadLine();
        while (reader.ReadLine() is { } line) yield return line.Split('\t');
    }
}
