// Two fingers that hold nothing, one on either side of a thing, size and turn it where it stands.
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers.Draggable;

public partial class TransformableController
{
    const float Grasp = 0.5f;                                        // heights of the picture: no farther apart

    // Asked only as the second one comes.
    bool IsBetweenFingers => s_holder is not { Exists: true } && Input.Touches is [var a, var b] && (a.Phase == Phase.Began || b.Phase == Phase.Began)
        && Vector2.Distance(a.Position, b.Position) < Grasp * Host.PictureHeight && TouchManager.Instance is var touches
        && !touches.Holds(a.Finger) && !touches.Holds(b.Finger) && touches.Under((a.Position + b.Position) / 2) == Node;

    void TakeBetweenFingers()
    {
        CreateFingerController();
        s_fingerController!.UpdateFingers();
        FirstFinger = s_fingerController.GetFinger(Input.Touches[0].Finger);
        FirstFinger?.InitPosition();
        CheckForSecondFinger();
        if (SecondFinger == null)
        {
            LeaveFingers();
            return;
        }
        s_holder = this;
        FirstFinger!.SetOnFingerEnded(LeaveFingers);
        SecondFinger.SetOnFingerEnded(LeaveFingers);
    }

    void LeaveFingers()
    {
        s_fingerController!.SetFingerAvailable(FirstFinger);
        Reset();
    }
}
