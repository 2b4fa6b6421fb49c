using System.Numerics;
using Engine;
using Vorel.Patterns.Observer;

namespace Velmora;

/// The rider on the path.
public sealed partial class PlayerController : Observer
{
    public PlayerContext Context => null!;
    public Node MovementAnchor => Node;
    public Vector3 MovementAnchorPosition => Node.Position;
    public bool InputDisabled { get; set; }
    public bool IsSideMode { get; set; }
    public bool IsJumping => false;
    public bool IsFalling => false;
    public bool IsFlying => false;
    public bool IsAirborne => false;
    public bool IsSliding => false;
}
