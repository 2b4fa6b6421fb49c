using Vorel.Sprites;
using Vorel.UI.Scrollers.Draggable;

namespace Velmora.Stage;

/// <summary>What makes a thing of the room larger or smaller: one of two fingers, the mouse's wheel, or the key for those who play with keys.</summary>
sealed class SizingSign : Component
{
    [Stored] public VorelSprite m_Face = null!;
    [Stored] public bool m_IsLarger;
    Ladybird? keys;

    bool HasKeys => keys is { Exists: true, IsInUse: true };

    protected override void OnEnabled()
    {
        keys ??= Node.Everywhere<Ladybird>().FirstOrDefault();
        bool hasFingers = !HasKeys && Input.IsFingerInUse;
        string tool = !HasKeys ? "Mouse" : Input.IsPadInUse ? "Pad" : !m_IsLarger && Host.HasFrenchKeys ? "FrenchKey" : "Key";
        m_Face.SwitchSprite(hasFingers ? "Finger" : tool + (m_IsLarger ? "Larger" : "Smaller"));
        Node.LocalAngles = V(0, 0, !hasFingers ? 0 : m_IsLarger ? 12 : 192);
    }

    // The same keys turn the stable's wheel as soon as the thing is put down.
    protected override void OnLateFrame() => m_Face.MeshRenderer.Enabled = !HasKeys || TransformableController.IsHolding;
}
