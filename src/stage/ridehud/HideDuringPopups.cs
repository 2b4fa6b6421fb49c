using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Slides the HUD up and out while a popup covers the ride, and back when it continues.
/// The ember counter moves in front of the popup, undimmed, when embers fly to it.</summary>
sealed class HideDuringPopups : Component
{
    const float SlideDistance = 290, SlideTime = 0.3f, FrontZ = -40;

    [Stored] public bool m_TakesEmbers;
    float hideProgress;

    protected override void OnLateFrame()
    {
        var view = Time.IsPaused ? FlowManager.Current?.CurrentView : null;
        bool isRewarded = m_TakesEmbers && view is DoubleEmbersPopupView { IsRewarded: true };
        float next = Maths.Towards(hideProgress, isRewarded || view is (null or GameSceneView) ? 0 : 1, Time.RealDelta / SlideTime), z = isRewarded ? FrontZ : 0;
        if (next == hideProgress && z == Node.LocalPosition.Z) return;
        hideProgress = next;
        Node.LocalPosition = V(0, SlideDistance * hideProgress * hideProgress * (3 - 2 * hideProgress), z);
    }
}
