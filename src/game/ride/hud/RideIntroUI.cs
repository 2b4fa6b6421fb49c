using Engine;

namespace Velmora;

/// Presents one meter before the ride begins.
public class RideIntroUI : Component
{
    public void Initialize(float multiplier) { }
    public void RideIntro(Action<float>? onIntroUpdate) { }
    public void EndRideIntro() { }
    public void Show(Action? onShowDone) { }
    public void Hide() { }
    public void FtuxScale(bool grow) { }
}

public class RideIntroMultiplierText : Component
{
    public void Initialize(float multiplier) { }
    public void Show() { }
    public void Hide() { }
}
