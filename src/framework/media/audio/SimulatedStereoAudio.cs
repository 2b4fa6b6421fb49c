namespace Vorel.Audio;

/// <summary>Widens a mono sound by delaying the second channel by one block. Filters the source on the same node, on the mixing thread.</summary>
public class SimulatedStereoAudio : Component
{
    [Stored] public bool _isEnabled = true;
    public float[]? Buffer, TempBuffer;
    SoundSource? source;

    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }

    protected override void OnEnabled()
    {
        source = Node.Get<SoundSource>();
        source?.Filter = Widen;
    }

    protected override void OnDisabled() => source?.Filter = null;

    /// <summary>After a change of the block length, the first block passes unchanged.</summary>
    public void Widen(float[] data, int channels)
    {
        if (!IsEnabled) return;
        if (Buffer?.Length != data.Length || TempBuffer == null)
        {
            Buffer = [.. data];
            TempBuffer = new float[data.Length];
            return;
        }
        data.CopyTo(TempBuffer, 0);
        for (int i = 1; i < data.Length; i += 2) data[i] = Buffer[i];
        (Buffer, TempBuffer) = (TempBuffer, Buffer);
    }
}
