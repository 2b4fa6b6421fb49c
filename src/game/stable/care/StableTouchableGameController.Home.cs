// What nobody holds any more floats back to its shelf.
using Vorel.Pausing;

namespace Velmora;

public partial class StableTouchableGameController
{
    const float HomeTime = 0.45f, VanishTime = 0.18f, Floats = 12, Pace = 2.6f;

    protected bool m_IsHeld;
    float waited, wave;

    /// <summary>Let go in the air, it floats up and down: take me.</summary>
    protected override void OnFrame()
    {
        if (m_IsHeld || !HasItem || m_CurrentItem is not { Exists: true } thing || PauseManager.Instance.IsPaused) return;
        float before = MathF.Sin(wave);
        wave = (wave + Time.Delta * Pace) % MathF.Tau;
        thing.LocalPosition += new Vector3(0, (MathF.Sin(wave) - before) * Floats, 0);
    }

    protected bool HasWaited(float patience)
    {
        if (m_IsHeld || !HasItem || PauseManager.Instance.IsPaused) return false;
        waited += Time.Delta;
        return waited > patience;
    }

    protected void FloatHome()
    {
        if (m_CurrentItem is not { Exists: true } thing || m_StableBaseTrayItem is not { Exists: true } item) return;
        m_Collider?.Enabled = false;
        m_IsHeld = true;
        Tween.KillAll(thing);
        Tween.Move(thing, PlaceOf(item) with { Z = thing.Position.Z }, HomeTime).With(Ease.InOutQuad).OnDone(() =>
        {
            ReturnToTray();
            NotifyNoCurrentItem();
        });
    }

    // Where it is, while the next one may come.
    void Vanish(Node? thing)
    {
        if (thing is not { Exists: true }) return;
        Tween.KillAll(thing);
        thing.SetParent(Node.Parent);
        Tween.Scale(thing, default, VanishTime).With(Ease.InQuad).OnDone(() => Destroy(thing));
    }

    // The shelf may have been turned meanwhile: then it ends at its rim.
    Vector3 PlaceOf(StableBaseTrayItem item)
    {
        var place = item.ToBeDisplayed is { Exists: true } shown ? shown.Position : Node.Position;
        return m_ReturnToTrayBoxColliders is [{ Exists: true, Bounds: var shelf }, ..] ? Vector3.Clamp(place, shelf.Min, shelf.Max) : place;
    }
}
