using Vorel.TouchInput;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Stage;

/// <summary>Four petals on a slice of wood; the one on top is the current activity.</summary>
static class ActivityWheel
{
    const float Radius = 83;
    const TouchPriority Priority = TouchPriority.Interface6;         // above decorations that reach behind it
    internal static readonly Vector3 Center = V(-350, -222, 0);

    static readonly (eActivity activity, string button)[] petals =
        [(eActivity.BRUSH, "Brush"), (eActivity.FOOD, "Food"), (eActivity.DECOR, "Decorate"), (eActivity.ARMOR, "Armour")];

    public static (ActivityRotationScroller wheel, UIPanel panel) Make(Node scene, StableScrollItemController tray)
    {
        var root = new Node("ActivityWheel", scene) { LocalPosition = Center };
        Ui.AnchorTo(root, Edge.Left);
        var slide = new Node("Slide", root);
        var panel = Ui.SlidingPanel<UIPanel>(slide, V(-420, -120, 0), 0.5f);

        var node = new Node("Wheel", slide);
        var area = node.Add<BoxCollider>();
        (area.Size, area.Center) = (V(StableAtlas.WheelSize, StableAtlas.WheelSize, 1), V(0, 0, 8));            // behind its petals
        var wheel = node.Add<ActivityRotationScroller>();
        var turning = wheel.m_CenterPoint = new Node("Middle", node);
        Ui.Sprite(turning, "Wood", "Wheel", z: 4, atlas: StableAtlas.Path);
        Ui.Sprite(node, "Hub", "Hub", z: -4, atlas: StableAtlas.Path);
        wheel.m_Radius = Radius;
        wheel.m_BaseAngle = 90;
        wheel.m_ForceAngleBetweenElements = true;
        wheel.m_ForcedAngle = 90;
        wheel.m_VisibleAngleRange = 361;
        wheel.m_CarriesMomentum = true;
        wheel.m_MomentumDeceleration = 6;
        wheel.m_VisibleItemsCount = 4;
        wheel.m_StableItemController = tray;
        wheel.m_TouchPriority = Priority;
        wheel.m_TapSlop = Input.TouchSlop;
        wheel.m_WheelLockSfx = Sounds.Effect("Stable_WheelLock");
        var petalRoot = wheel.m_ScrollableItemsAnchor = new Node("Petals", node);
        foreach (var (activity, button) in petals) wheel.m_Elements.Add(Petal(petalRoot, activity, button));
        node.Add<WheelKeys>().m_Wheel = wheel;
        return (wheel, panel);
    }

    static ActivityScrollableObject Petal(Node parent, eActivity activity, string spriteName)
    {
        var it = new Node(activity.ToString(), parent).Add<ActivityScrollableObject>();
        it.m_ActivityName = activity;
        it.m_ID = activity.ToString();
        var face = new Node("Face", it.Node);
        face.Add<Upright>();
        it.m_HighlightVorelSprites = [Ui.Sprite(face, "Halo", "Halo", z: 1)];
        it.m_UIButton = Ui.Button(face, spriteName, spriteName, size: 86, priority: Priority);
        it.m_UIButton.SwallowsTouches = false;                       // the same finger may turn the wheel
        return it;
    }
}

/// <summary>Keeps the icons upright while the wheel turns.</summary>
sealed class Upright : Component
{
    protected override void OnLateFrame() => Node.Rotation = Quaternion.Identity;
}

/// <summary>Hides a node while another one is inactive. If it were deactivated itself, it would lose its selection.</summary>
sealed class CopyVisibility : Component
{
    [Stored] public Node Source = null!;

    protected override void OnLateFrame() => Node.LocalScale = Source.ActiveInTree ? Vector3.One : default;
}
