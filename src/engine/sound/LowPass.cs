namespace Engine;

/// <summary>Takes the heights out of the sources beside it.</summary>
public sealed class LowPass : Component
{
    [field: Stored] public float Cutoff { get; set; } = 5000;
    [field: Stored] public float Resonance { get; set; } = 1;

    protected override void OnCreated()
    {
        foreach (var component in Node.Components)
            if (component is Source source) source.Low = this;
    }
}
