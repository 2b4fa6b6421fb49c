using Vorel.Sprites;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>Shows how to resize a decoration: a finger of a pinch, the mouse wheel, or a key for players who use keys.</summary>
sealed class ResizeHint : Component
{
    [Stored] public VorelSprite Icon = null!;
    [Stored] public bool Enlarges;
    FocusIndicator? focusIndicator;

    bool UsesKeys => focusIndicator is { Exists: true, IsUsingKeys: true };

    protected override void OnEnabled()
    {
        focusIndicator ??= Node.FindEverywhere<FocusIndicator>().FirstOrDefault();
        bool hasFingers = !UsesKeys && Input.IsFingerInUse;
        string device = !UsesKeys ? "Mouse" : Input.IsGamepadInUse ? "Pad" : !Enlarges && Host.IsAzerty ? "FrenchKey" : "Key";
        Icon.SwitchSprite(hasFingers ? "Finger" : device + (Enlarges ? "Larger" : "Smaller"));
        Node.LocalAngles = V(0, 0, !hasFingers ? 0 : Enlarges ? 12 : 192);
    }

    // The same keys turn the activity wheel as soon as the decoration is put down.
    protected override void OnLateFrame() => Icon.MeshRenderer.Enabled = !UsesKeys || TransformableController.IsHoldingScalable;
}
