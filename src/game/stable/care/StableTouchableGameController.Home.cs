// What no hand holds any more floats in the air, and after a while home to its shelf.

namespace Velmora;

public partial class StableTouchableGameController
{
    const float HomeTime = 0.45f, VanishTime = 0.18f, Floats = 12, Pace = 2.6f;

    Node? leaving;                                                                          // on its way home
    float waited, wave;

    /// <summary>However it leaves a hand, this ends it.</summary>
    protected virtual void LetGo()
    {
        if (!IsHeld) return;
        (IsHeld, waited, m_DeltaDrag) = (false, 0, 0);
        m_TouchableComponent?.TouchHandler.ClaimedTouches.Clear();                          // the finger may still lie there
        NotifyObservers(StableHintManager.USER_INACTIVE);
    }

    /// <summary>It waits in the air where it is.</summary>
    public virtual void Float()
    {
        LetGo();
        RepositionCollider();
    }

    public void PutBack()
    {
        ReturnToTray();
        NotifyNoCurrentItem();
    }

    /// <summary>So long it waits for a hand.</summary>
    protected virtual float Patience => float.PositiveInfinity;

    [Pausable] protected override void OnFrame()
    {
        if (IsHeld || m_CurrentItem is not { Exists: true } thing) return;
        float before = MathF.Sin(wave);
        wave = (wave + Time.Delta * Pace) % MathF.Tau;
        thing.LocalPosition += new Vector3(0, (MathF.Sin(wave) - before) * Floats, 0);
        waited += Time.Delta;
        if (waited > Patience) FloatHome();
    }

    protected virtual void FloatHome()
    {
        if (m_StableBaseTrayItem is not { Exists: true } item || TakeOff() is not { } thing) return;
        PutBack();
        leaving = thing;
        Tween.Move(thing, PlaceOf(item) with { Z = thing.Position.Z }, HomeTime).With(Ease.InOutQuad).OnDone(() => Vanish(thing));
    }

    /// <summary>The last bit of its way it flies by itself, while the next one may come.</summary>
    protected Node? TakeOff()
    {
        var thing = m_CurrentItem.IfExists();
        m_CurrentItem = null;
        if (thing == null) return null;
        Tween.KillAll(thing);
        thing.SetParent(Node.Parent);
        return thing;
    }

    static void Vanish(Node? thing)
    {
        if (thing is not { Exists: true }) return;
        Tween.KillAll(thing);
        Tween.Scale(thing, default, VanishTime).With(Ease.InQuad).OnDone(() => Destroy(thing));
    }

    // The shelf may have been turned meanwhile: then it ends at its rim.
    Vector3 PlaceOf(StableBaseTrayItem item)
    {
        var place = item.ToBeDisplayed is { Exists: true } shown ? shown.Position : Node.Position;
        return m_ReturnToTrayBoxColliders is [{ Exists: true, Bounds: var shelf }, ..] ? Vector3.Clamp(place, shelf.Min, shelf.Max) : place;
    }
}
