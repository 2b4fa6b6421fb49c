using Vorel.Flow;
using Vorel.Pausing;

namespace Velmora.Stage;

/// <summary>A page over the ride has the picture to itself: what the ride counts leaves upward and comes back with the road,
/// or when embers fly to it.</summary>
sealed class PageSpace : Component
{
    const float Away = 290, Leaving = 0.3f;

    float gone;

    protected override void OnLateFrame()
    {
        bool isCovered = PauseManager.Instance.IsPaused && FlowManager.Current?.CurrentView is not (null or GameSceneView or DoubleEmbersPopupView { IsRewarded: true });
        float next = Maths.Towards(gone, isCovered ? 1 : 0, Time.RealDelta / Leaving);
        if (next == gone) return;
        gone = next;
        Node.LocalPosition = V(0, Away * gone * gone * (3 - 2 * gone), 0);
    }
}
