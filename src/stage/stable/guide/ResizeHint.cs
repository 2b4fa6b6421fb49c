using Vorel.Sprites;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>Shows how to resize a decoration: a finger of a pinch, the mouse wheel, or a key for players who use keys.</summary>
sealed class ResizeHint : Component
{
    [Stored] public VorelSprite m_Face = null!;
    [Stored] public bool m_IsLarger;
    FocusIndicator? keys;

    bool UsesKeys => keys is { Exists: true, IsUsingKeys: true };

    protected override void OnEnabled()
    {
        keys ??= Node.FindEverywhere<FocusIndicator>().FirstOrDefault();
        bool hasFingers = !UsesKeys && Input.IsFingerInUse;
        string tool = !UsesKeys ? "Mouse" : Input.IsGamepadInUse ? "Pad" : !m_IsLarger && Host.IsAzerty ? "FrenchKey" : "Key";
        m_Face.SwitchSprite(hasFingers ? "Finger" : tool + (m_IsLarger ? "Larger" : "Smaller"));
        Node.LocalAngles = V(0, 0, !hasFingers ? 0 : m_IsLarger ? 12 : 192);
    }

    // The same keys turn the activity wheel as soon as the decoration is put down.
    protected override void OnLateFrame() => m_Face.MeshRenderer.Enabled = !UsesKeys || TransformableController.IsHolding;
}
