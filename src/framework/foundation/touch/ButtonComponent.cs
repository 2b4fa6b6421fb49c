namespace Vorel.TouchInput
{
    public interface IButton
    {
        bool OnButtonDown();                                                              // true claims the finger
        void OnButtonUp();
        void OnButtonFire();
        void OnButtonCancel();
    }
}

namespace Vorel.TouchInput.Components
{
    public enum ButtonComponentState { ButtonIdle, ButtonDown, ButtonUp, ButtonCancel, ButtonFire }

    /// <summary>Down while a finger is on it, up when the finger slides off. Fires when the finger is lifted over the button.</summary>
    public class ButtonComponent : BaseTouchComponent
    {
        public IButton ButtonObj { get; }
        public float CancelThreshold { get; set; }                                        // pixels from the first position; 0 = off
        public Vector2 FingerBeginPosition { get; set; }
        public ButtonComponentState CurrentButtonState { get; set; }                      // set by the owner
        bool isIntended;

        public ButtonComponent(IButton owner) : base(owner)
        {
            ButtonObj = owner;
            TouchHandler.SwallowsTouches = true;
        }

        public override bool FingerBegin(TouchEvent touch)
        {
            (FingerBeginPosition, isIntended) = (touch.Position, Input.IsIntended);
            return ButtonObj.OnButtonDown();
        }

        public override void FingerMove(TouchEvent touch)
        {
            if (CancelThreshold > 0 && Vector2.Distance(FingerBeginPosition, touch.Position) >= CancelThreshold) TouchHandler.CancelAllTouches();
            foreach (int finger in TouchHandler.ClaimedTouches.Keys)
            {
                if (!IsFingerOver(finger)) continue;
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
                if (!IsFingerOver(finger)) continue;
                if (finger != touch.FingerId) return;                                     // another finger still holds the button
                isOver = true;
            }
            if (isOver && isIntended) ButtonObj.OnButtonFire();
            else ButtonObj.OnButtonCancel();
        }

        public override void FingerCancel(TouchEvent touch) => ButtonObj.OnButtonCancel();

        bool IsFingerOver(int finger)
        {
            if (TouchManager.Current is not { } touches || !touches.TryGetHits(finger, out var hits)) return false;
            var node = Owner;
            foreach (var hit in hits!)
                if (hit.ColliderTransform == node) return true;
            return false;
        }
    }
}
