namespace Engine;

/// <summary>A body that moves into others: the colliders at and below its node report their contacts to it.</summary>
public sealed class KinematicBody : Component
{
    public bool DetectsContacts { get; set; } = true;

    /// <summary>Marks the next move as a jump, which hits nothing on its way.</summary>
    public void MarkTeleported() => HasTeleported = true;
    internal bool HasTeleported;

    internal override void Activate() => Node.Body = this;
    internal override void Deactivate() { if (ReferenceEquals(Node.Body, this)) Node.Body = null; }
}
