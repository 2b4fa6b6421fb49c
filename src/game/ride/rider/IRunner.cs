namespace Velmora;

/// <summary>A horse on the road, ridden or not.</summary>
public interface IRunner
{
    bool IsJumpingOrFalling { get; }
    float Height { get; }                  // above its lane
    Node InclineAnchor { get; }            // tilted like the ground
}
