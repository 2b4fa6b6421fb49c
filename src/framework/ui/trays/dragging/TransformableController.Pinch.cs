// Scales and rotates an object in place with two fingers that hold nothing, one on either side of it.
using Vorel.TouchInput;

namespace Vorel.UI.Scrollers.Draggable;

public partial class TransformableController
{
    const float MaxPinchStartDistance = 0.5f;                        // largest distance, in screen heights

    // Only checked when the second finger touches down.
    bool IsPinchBeginning => s_heldObject is not { Exists: true } && Input.Touches is [var a, var b] && (a.Phase == TouchPhase.Began || b.Phase == TouchPhase.Began)
        && Vector2.Distance(a.Position, b.Position) < MaxPinchStartDistance * Host.ViewportHeight && TouchManager.Instance is var touches
        && !touches.IsTouchClaimed(a.Finger) && !touches.IsTouchClaimed(b.Finger) && touches.HitTest((a.Position + b.Position) / 2) == Node;

    void BeginPinch()
    {
        CreateFingerController();
        s_fingerController!.UpdateFingers();
        FirstFinger = s_fingerController.GetFinger(Input.Touches[0].Finger);
        FirstFinger?.InitPosition();
        CheckForSecondFinger();
        if (SecondFinger == null)
        {
            EndPinch();
            return;
        }
        s_heldObject = this;
        FirstFinger!.SetOnFingerEnded(EndPinch);
        SecondFinger.SetOnFingerEnded(EndPinch);
    }

    void EndPinch()
    {
        s_fingerController!.SetFingerAvailable(FirstFinger);
        Reset();
    }
}
