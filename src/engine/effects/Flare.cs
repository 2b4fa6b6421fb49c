namespace Engine;

// 60 whites out the picture; not hidden by things
public sealed class Flare : Component
{
    public float Brightness { get; set; }
}
