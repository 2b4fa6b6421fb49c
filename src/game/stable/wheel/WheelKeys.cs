using Vorel.Flow;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>The gamepad's shoulder buttons turn the wheel by one petal, as Q and E do. While an item is held, they resize it instead.</summary>
public class WheelKeys : Component
{
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    int lastIndex = -1;

    protected override void OnFrame()
    {
        int direction = Input.JustPressed(Keys.E) || Input.JustPressed(Keys.PadShoulderRight) ? 1
            : Input.JustPressed(Keys.Q) || Input.JustPressed(Keys.PadShoulderLeft) ? -1 : 0;
        if (direction == 0 || TransformableController.IsHoldingScalable || !FlowManager.IsTouchInputEnabled
            || FlowManager.Instance.CurrentView != Node.FindUp<StableView>()) return;
        var petals = m_Wheel.Elements;
        for (int i = 0; i < petals.Count; i++)
            if (petals[i] is ActivityScrollableObject { ActivityName: var name } && name == m_Wheel.CurrentActivity) lastIndex = i;
        lastIndex = lastIndex < 0 ? 0 : (lastIndex + direction + petals.Count) % petals.Count;
        if (petals[lastIndex] is ActivityScrollableObject petal) m_Wheel.Select(petal);
    }
}
