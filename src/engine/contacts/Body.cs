namespace Engine;

public sealed class Body : Component
{
    public bool Detects { get; set; }
    public void Jumped() { }
}
