namespace Vorel.Audio;

/// <summary>Widens a sound with one channel: the second channel follows one block behind. Beside a source; works on the mixing thread.</summary>
public class SimulatedStereoAudio : Component
{
    [Stored] public bool _isEnabled = true;
    public float[]? Buffer, TempBuffer;
    Source? source;

    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }

    protected override void OnEnabled()
    {
        source = Node.Get<Source>();
        source?.Filter = Widen;
    }

    protected override void OnDisabled() => source?.Filter = null;

    /// <summary>A block of another length starts anew and passes unchanged.</summary>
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
