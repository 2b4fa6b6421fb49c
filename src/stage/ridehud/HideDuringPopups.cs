using Vorel.Flow;

namespace Velmora.Stage;

/// <summary>Slides the HUD up and out while a popup covers the ride, and back when it continues.
/// The ember counter and the hearts move in front of the popup, undimmed, when embers or hearts fly to them.</summary>
sealed class HideDuringPopups : Component
{
    const float SlideDistance = 290, SlideTime = 0.3f, FrontZ = -40;

    [Stored] public bool TakesEmbers, TakesHearts;
    float hideProgress;

    protected override void OnLateFrame()
    {
        var view = Time.IsPaused ? FlowManager.Current?.CurrentView : null;
        bool isRewarded = view switch
        {
            DoubleEmbersPopupView popup => TakesEmbers && popup.IsRewarded,
            InsertCoinsPopupView popup => TakesHearts && popup.IsRewarded,
            _ => false,
        };
        float next = Maths.Towards(hideProgress, isRewarded || view is (null or GameSceneView) ? 0 : 1, Time.RealDelta / SlideTime), z = isRewarded ? FrontZ : 0;
        if (next == hideProgress && z == Node.LocalPosition.Z) return;
        hideProgress = next;
        Node.LocalPosition = V(0, SlideDistance * hideProgress * hideProgress * (3 - 2 * hideProgress), z);
    }
}
