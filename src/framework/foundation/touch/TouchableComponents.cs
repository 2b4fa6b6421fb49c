// Touch components for objects that are touched, dragged or tapped.

namespace Vorel.TouchInput
{
    public interface ITouchable
    {
        bool OnTouchBegan(TouchEvent touch);                                              // true claims the finger
        void OnTouchEnded(TouchEvent touch);                                              // also after a cancellation
        void OnTouchMoved(TouchEvent touch);
    }

    public interface ITappable
    {
        bool OnTapped(TouchEvent touch);
    }
}

namespace Vorel.TouchInput.Components
{
    public enum TouchableComponentState { TouchBegan, TouchMoved, TouchEnded, TouchCancel }

    /// <summary>Reports the end of a touch exactly once.</summary>
    public class TouchableComponent : BaseTouchComponent
    {
        public ITouchable DraggableObj { get; }
        public TouchableComponentState TouchComponentState { get; set; } = TouchableComponentState.TouchCancel;

        public TouchableComponent(object owner, bool swallowsTouches = true) : base(owner)
        {
            DraggableObj = Require<ITouchable>(owner, "GameObject must implement a DraggableInterface to use a TouchableComponent. For: " + owner);
            TouchHandler.SwallowsTouches = swallowsTouches;
        }

        public override bool FingerBegin(TouchEvent touch)
        {
            TouchComponentState = TouchableComponentState.TouchBegan;
            return DraggableObj.OnTouchBegan(touch);
        }

        public override void FingerMove(TouchEvent touch)
        {
            TouchComponentState = TouchableComponentState.TouchMoved;
            DraggableObj.OnTouchMoved(touch);
        }

        public override void FingerEnd(TouchEvent touch)
        {
            if (TouchComponentState == TouchableComponentState.TouchCancel) return;
            TouchComponentState = TouchableComponentState.TouchEnded;
            DraggableObj.OnTouchEnded(touch);
        }

        public override void FingerCancel(TouchEvent touch)
        {
            if (TouchComponentState == TouchableComponentState.TouchEnded) return;
            TouchComponentState = TouchableComponentState.TouchCancel;
            DraggableObj.OnTouchEnded(touch);
        }
    }

    /// <summary>Forwards one finger. The owner moves whatever it wants.</summary>
    public class SliderComponent : BaseTouchComponent
    {
        public ITouchable DraggableObj { get; }

        public SliderComponent(object owner) : base(owner)
        {
            DraggableObj = Require<ITouchable>(owner, "GameObject must implement a DraggableInterface to use a DraggableComponent.");
            TouchHandler.SwallowsTouches = true;
        }

        public override bool FingerBegin(TouchEvent touch) => TouchHandler.ClaimedTouches.Count == 0 && DraggableObj.OnTouchBegan(touch);
        public override void FingerMove(TouchEvent touch) => DraggableObj.OnTouchMoved(touch);
        public override void FingerEnd(TouchEvent touch) => DraggableObj.OnTouchEnded(touch);
        public override void FingerCancel(TouchEvent touch) => DraggableObj.OnTouchEnded(touch);
    }

    /// <summary>The tap happens on touch-down.</summary>
    public class TappableComponent : BaseTouchComponent
    {
        public ITappable TappableObj { get; }

        public TappableComponent(object owner) : base(owner)
        {
            TappableObj = Require<ITappable>(owner, "GameObject must implement a TappableInterface to use a TappableComponent.");
            TouchHandler.SwallowsTouches = true;
        }

        public override bool FingerBegin(TouchEvent touch) => TappableObj.OnTapped(touch);
        public override void FingerMove(TouchEvent touch) { }
        public override void FingerEnd(TouchEvent touch) { }
        public override void FingerCancel(TouchEvent touch) { }
    }

    /// <summary>Claims every finger that reaches it.</summary>
    public class BlockingComponent : BaseTouchComponent
    {
        public BlockingComponent(object owner) : base(owner)
        {
            TouchHandler.SwallowsTouches = true;
            TouchHandler.HandleMultipleTouch = true;
        }

        public override bool FingerBegin(TouchEvent touch) => true;
        public override void FingerMove(TouchEvent touch) { }
        public override void FingerEnd(TouchEvent touch) { }
        public override void FingerCancel(TouchEvent touch) { }
    }

    /// <summary>Blocks touches for everything behind its object.</summary>
    public class TouchBlocker : Component
    {
        [Stored] public TouchPriority Priority = TouchPriority.Interface6;
        public BlockingComponent? BlockingComponent { get; private set; }

        protected override void OnFirstFrame()
        {
            BlockingComponent = new BlockingComponent(this);
            BlockingComponent.RegisterTouchComponent(Priority);
        }

        protected override void OnDestroyed()
        {
            BlockingComponent?.UnregisterTouchComponent();
            BlockingComponent = null;
        }
    }
}
