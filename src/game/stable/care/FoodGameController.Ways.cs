// The last bit of the way a fruit goes by itself: into the mouth, or home to its shelf.
using System.Numerics;
using Engine;
using Vorel.Pausing;

namespace Velmora;

public partial class FoodGameController
{
    const float BiteTime = 0.14f, Flight = 900, BiteScale = 0.55f, HomeTime = 0.45f, Patience = 8;

    bool m_IsHeld;
    float m_Waited;

    void FlyToMouth()
    {
        if (m_CurrentItem is not { Exists: true } fruit || Mouth is not { } mouth) return;
        float time = MathF.Max(BiteTime, Vector2.Distance(new(fruit.Position.X, fruit.Position.Y), new(mouth.X, mouth.Y)) / Flight);
        Tween.KillAll(fruit);
        m_StableBaseTrayItem?.RefreshItem();
        m_CurrentItem = null;
        Tween.Scale(fruit, new(BiteScale), time);
        Tween.Move(fruit, mouth with { Z = fruit.Position.Z }, time).OnDone(() => Destroy(fruit));
    }

    void FloatHome()
    {
        if (m_CurrentItem is not { Exists: true } fruit || m_StableBaseTrayItem is not { Exists: true } item) return;
        m_Collider?.Enabled = false;
        m_IsHeld = true;
        DisableGodRays();
        Tween.KillAll(fruit);
        Tween.Move(fruit, PlaceOf(item) with { Z = fruit.Position.Z }, HomeTime).With(Ease.InOutQuad).OnDone(() =>
        {
            ReturnToTray();
            NotifyNoCurrentItem();
        });
    }

    // The shelf may have been turned meanwhile: then it ends at its rim.
    Vector3 PlaceOf(StableBaseTrayItem item)
    {
        var place = item.ToBeDisplayed is { Exists: true } shown ? shown.Position : Node.Position;
        return m_ReturnToTrayBoxColliders is [{ Exists: true, Bounds: var shelf }, ..] ? Vector3.Clamp(place, shelf.Min, shelf.Max) : place;
    }

    // One that was only tapped waits for a hand, but not for ever. While feeding is taught it stays.
    void WaitForHand()
    {
        if (m_IsHeld || !HasItem || !StableSaveManager.Instance.FoodFtuxComplete || PauseManager.Instance.IsPaused) return;
        m_Waited += Time.Delta;
        if (m_Waited > Patience) FloatHome();
    }
}
