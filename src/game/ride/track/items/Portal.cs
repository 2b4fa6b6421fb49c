namespace Velmora;

/// <summary>The portal to the next biome. Disappears as soon as someone has passed through.</summary>
public class Portal : PathItem
{
    public override void OnHit(bool gameOver) => NotifyObservers(EVENT_TRIGGER_REPOOL);
}
