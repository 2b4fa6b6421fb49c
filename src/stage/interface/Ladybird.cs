using Vorel.Sprites;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>Shows where keys and gamepad are: a ring round the button, and a ladybird that walks to it.</summary>
sealed class Ladybird : KeyFocus
{
    const float WalkTime = 0.15f, InFront = -14;

    [Stored] public VorelSprite Ring = null!, Guest = null!;

    protected override void OnChosen(BaseTouchable? button)
    {
        Ring.Node.Active = Guest.Node.Active = button != null;
        if (button == null) return;
        var size = button.Node.Get<Collider>()!.Bounds.Size;
        bool isFlat = size.X > size.Y * 1.3f;
        Ring.SwitchSprite(isFlat ? "ChosenFlat" : "ChosenRound");
        Ring.Node.LocalScale = new(isFlat ? size.X / InterfaceAtlas.FlatWidth : size.X / (2 * InterfaceAtlas.Radius));
    }

    protected override void OnLateFrame()
    {
        if (Chosen == null) return;
        // a page that closes takes its buttons away first
        Guest.Node.Active = Chosen.IsLive && (IsCarrying || Chosen.Node.Get<Collider>() is { Enabled: true });
        Ring.Node.Active = Guest.Node.Active && !IsCarrying;         // it would lie between brush and horse
        if (!Chosen.IsLive) return;
        var place = Chosen.Node.Position + new Vector3(0, 0, InFront);
        Ring.Node.Position = place;
        var half = Chosen.Node.Get<Collider>()!.Bounds.Size / 2;
        var corner = place + new Vector3(half.X * 0.78f, half.Y * 0.78f, -0.1f);
        Guest.Node.Position = Vector3.Lerp(Guest.Node.Position, corner, MathF.Min(1, Time.RealDelta / WalkTime * 3));
    }

    /// <summary>One for the whole run.</summary>
    public static Node Template()
    {
        var root = new Node(nameof(Ladybird));
        var it = root.Add<Ladybird>();
        root.Add<PointerAnswer>();
        it.Ring = Ui.Picture(root, "Ring", "ChosenRound");
        it.Guest = Ui.Picture(root, "Guest", "Ladybird");
        it.Guest.Node.LocalAngles = new(0, 0, -38);
        it.Ring.Node.Active = it.Guest.Node.Active = false;
        Ui.Finish(root);
        return root;
    }
}
