namespace Vorel.TouchInput
{
    public interface IButton
    {
        bool OnButtonDown();                                                              // true accepts the finger
        void OnButtonUp();
        void OnButtonFire();
        void OnButtonCancel();
    }
}

namespace Vorel.TouchInput.Components
{
    public enum ButtonComponentState { ButtonIdle, ButtonDown, ButtonUp, ButtonCancel, ButtonFire }

    /// <summary>Down under a finger, up when it slides off, fires when it lifts over the button.</summary>
    public class ButtonComponent : BaseTouchComponent
    {
        public IButton ButtonObj { get; }
        public float CancelThreshold { get; set; }                                        // pixels from the first point; 0 = off
        public Vector2 FingerBeginPosition { get; set; }
        public ButtonComponentState CurrentButtonState { get; set; }                      // written by the owner
        bool isMeant;

        public ButtonComponent(IButton owner) : base(owner)
        {
            ButtonObj = owner;
            TouchHandler.SwallowsTouches = true;
        }

        public override bool FingerBegin(TouchEvent touch)
        {
            (FingerBeginPosition, isMeant) = (touch.Position, Input.IsMeant);
            return ButtonObj.OnButtonDown();
        }

        public override void FingerMove(TouchEvent touch)
        {
            if (CancelThreshold > 0 && Vector2.Distance(FingerBeginPosition, touch.Position) >= CancelThreshold) TouchHandler.CancelAllTouches();
            foreach (int finger in TouchHandler.ClaimedTouches.Keys)
            {
                if (!IsOver(finger)) continue;
                ButtonObj.OnButtonDown();
                return;
            }
            ButtonObj.OnButtonUp();
        }

        public override void FingerEnd(TouchEvent touch)
        {
            bool isOver = false;
            foreach (int finger in TouchHandler.ClaimedTouches.Keys)
            {
                if (!IsOver(finger)) continue;
                if (finger != touch.FingerId) return;                                     // another finger still holds the button
                isOver = true;
            }
            if (isOver && isMeant) ButtonObj.OnButtonFire();
            else ButtonObj.OnButtonCancel();
        }

        public override void FingerCancel(TouchEvent touch) => ButtonObj.OnButtonCancel();

        bool IsOver(int finger)
        {
            if (TouchManager.Current is not { } touches || !touches.TryGetHits(finger, out var hits)) return false;
            var node = Owner;
            foreach (var hit in hits!)
                if (hit.ColliderTransform == node) return true;
            return false;
        }
    }
}
