using Vorel.Flow;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora;

/// <summary>The gamepad's shoulders turn the wheel by one petal, as Q and E do. While a thing is held they size it instead.</summary>
public class WheelKeys : Component
{
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    int last = -1;

    protected override void OnFrame()
    {
        int way = Input.WentDown(Keys.E) || Input.WentDown(Keys.PadShoulderRight) ? 1 : Input.WentDown(Keys.Q) || Input.WentDown(Keys.PadShoulderLeft) ? -1 : 0;
        if (way == 0 || TransformableController.IsHolding || !FlowManager.IsTouchInputEnabled || FlowManager.Instance.CurrentView != Node.FindUp<StableView>()) return;
        var petals = m_Wheel.Elements;
        for (int i = 0; i < petals.Count; i++)
            if (petals[i] is ActivityScrollableObject { ActivityName: var name } && name == m_Wheel.CurrentActivity) last = i;
        last = last < 0 ? 0 : (last + way + petals.Count) % petals.Count;
        if (petals[last] is ActivityScrollableObject petal) m_Wheel.Choose(petal);
    }
}
