using Vorel.Sprites;

namespace Velmora.Stage;

/// <summary>What makes a thing of the room larger or smaller: one of two fingers, or the key for those who play with keys.</summary>
sealed class SizingSign : Component
{
    [Stored] public VorelSprite m_Face = null!;
    [Stored] public bool m_IsLarger;
    Ladybird? keys;

    protected override void OnEnabled()
    {
        keys ??= Node.Everywhere<Ladybird>().FirstOrDefault();
        bool hasKeys = keys is { Exists: true, IsInUse: true };
        m_Face.SwitchSprite(!hasKeys ? "Finger" : (Input.IsPadInUse ? "Pad" : "Key") + (m_IsLarger ? "Larger" : "Smaller"));
        Node.LocalAngles = V(0, 0, hasKeys ? 0 : m_IsLarger ? 12 : 192);
    }
}
