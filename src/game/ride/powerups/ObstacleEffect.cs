using Engine;

namespace Velmora;

/// What a power-up does to an obstacle that it has touched.
public partial class ObstacleEffect : Component;
