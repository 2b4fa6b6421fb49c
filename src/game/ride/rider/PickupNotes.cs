namespace Velmora;

/// <summary>What is caught in a row makes a tune: each note stands above the one before, and at the top it turns.</summary>
sealed class PickupNotes
{
    const float Pause = 0.8f;                                                              // seconds; then it begins at the bottom again
    int step;
    float last = float.NegativeInfinity;

    public Sound? Next(List<Sound> notes)
    {
        if (notes.Count == 0) return null;
        step = Time.Now - last > Pause ? 0 : step + 1;
        last = Time.Now;
        int way = Math.Max(1, 2 * (notes.Count - 1)), at = step % way;
        return notes[Math.Min(at, way - at)];
    }
}
