using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>A page over the ride has the picture to itself: what the ride counts leaves upward and comes back with the road.
/// The ember counter comes before the page, bright, when embers fly to it.</summary>
sealed class PageSpace : Component
{
    const float Away = 290, Leaving = 0.3f, Before = -40;

    [Stored] public bool m_TakesEmbers;
    float gone;

    protected override void OnLateFrame()
    {
        var page = Time.IsPaused ? FlowManager.Current?.CurrentView : null;
        bool isPaid = m_TakesEmbers && page is DoubleEmbersPopupView { IsRewarded: true };
        float next = Maths.Towards(gone, isPaid || page is (null or GameSceneView) ? 0 : 1, Time.RealDelta / Leaving), z = isPaid ? Before : 0;
        if (next == gone && z == Node.LocalPosition.Z) return;
        gone = next;
        Node.LocalPosition = V(0, Away * gone * gone * (3 - 2 * gone), z);
    }
}
