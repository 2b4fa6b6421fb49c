namespace Velmora;

/// <summary>Turns pickups in quick succession into a melody: each note is higher than the one before, and at the top it goes back down.</summary>
sealed class PickupMelody
{
    const float ResetDelay = 0.8f;                                                         // seconds; then it starts at the lowest note again
    int step;
    float lastNoteTime = float.NegativeInfinity;

    public Sound? Next(List<Sound> notes)
    {
        if (notes.Count == 0) return null;
        step = Time.Now - lastNoteTime > ResetDelay ? 0 : step + 1;
        lastNoteTime = Time.Now;
        int cycleLength = Math.Max(1, 2 * (notes.Count - 1)), position = step % cycleLength;
        return notes[Math.Min(position, cycleLength - position)];
    }
}
