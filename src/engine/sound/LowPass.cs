namespace Engine;

/// <summary>Low-pass filter for the sound sources on the same node.</summary>
public sealed class LowPass : Component
{
    [field: Stored] public float Cutoff { get; set; } = 5000;
    [field: Stored] public float Resonance { get; set; } = 1;

    protected override void OnCreated()
    {
        foreach (var component in Node.Components)
            if (component is SoundSource source) source.LowPass = this;
    }
}
