using Engine;

namespace Velmora;

/// The horse's own sounds.
public sealed partial class PlayerSFXController : Component
{
    public void PlayPetalCollectSFX() { }
    public void PlayEmberCollectSFX() { }
    public void PlayNeighSFX() { }
    public void PlayHeartCollectSFX() { }
    public void PlayPowerupCollectSFX() { }
    public void PlayRandomSFX(List<Sound> clips) { }
}
