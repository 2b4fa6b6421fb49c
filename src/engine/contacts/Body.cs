namespace Engine;

/// <summary>Something that moves into things: the colliders at and below its node report to it.</summary>
public sealed class Body : Component
{
    public bool Detects { get; set; } = true;

    /// <summary>The next move hits nothing on its way.</summary>
    public void Jumped() => HasJumped = true;
    internal bool HasJumped;

    internal override void WentLive() => Node.Body = this;
    internal override void WentStill() { if (ReferenceEquals(Node.Body, this)) Node.Body = null; }
}
