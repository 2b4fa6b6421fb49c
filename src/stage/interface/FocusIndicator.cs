using Vorel.Sprites;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Shows the focus of keys and gamepad: a ring around the button, and a ladybird that walks to it.</summary>
sealed class FocusIndicator : FocusNavigator
{
    const float WalkTime = 0.15f, OffsetZ = -14;

    [Stored] public VorelSprite Ring = null!, Ladybird = null!;

    protected override void OnFocusChanged(BaseTouchable? button)
    {
        Ring.Node.Active = Ladybird.Node.Active = button != null;
        if (button == null) return;
        var size = button.Node.Get<Collider>()!.Bounds.Size;
        bool isFlat = size.X > size.Y * 1.3f;
        Ring.SwitchSprite(isFlat ? "ChosenFlat" : "ChosenRound");
        Ring.Node.LocalScale = new(isFlat ? size.X / InterfaceAtlas.FlatWidth : size.X / (2 * InterfaceAtlas.Radius));
    }

    protected override void OnLateFrame()
    {
        if (Focused == null) return;
        // when a page closes, its buttons disappear first
        Ladybird.Node.Active = Focused.IsLive && (IsDragging || Focused.Node.Get<Collider>() is { Enabled: true });
        Ring.Node.Active = Ladybird.Node.Active && !IsDragging;      // it would lie between brush and horse
        if (!Focused.IsLive) return;
        var position = Focused.Node.Position + new Vector3(0, 0, OffsetZ);
        Ring.Node.Position = position;
        var half = Focused.Node.Get<Collider>()!.Bounds.Size / 2;
        var corner = position + new Vector3(half.X * 0.78f, half.Y * 0.78f, -0.1f);
        Ladybird.Node.Position = Vector3.Lerp(Ladybird.Node.Position, corner, MathF.Min(1, Time.RealDelta / WalkTime * 3));
    }

    /// <summary>One instance serves all scenes.</summary>
    public static Node Template()
    {
        var root = new Node(nameof(FocusIndicator));
        var it = root.Add<FocusIndicator>();
        root.Add<HoverEffect>();
        it.Ring = Ui.Sprite(root, "Ring", "ChosenRound");
        it.Ladybird = Ui.Sprite(root, "Guest", "Ladybird");
        it.Ladybird.Node.LocalAngles = new(0, 0, -38);
        it.Ring.Node.Active = it.Ladybird.Node.Active = false;
        Ui.Finish(root);
        return root;
    }
}
