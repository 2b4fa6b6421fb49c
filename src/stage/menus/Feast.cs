namespace Velmora.Stage;

/// <summary>What a horse that is won needs for its feast.</summary>
static class Feast
{
    const int Embers = 12;

    public static UnlockingFeast Make(Node gate, Node price, Node front, Breed horse)
    {
        var it = front.Add<UnlockingFeast>();                         // the gate goes to sleep before the door is shut again
        it.m_Ring = gate.Child("Ring")!;
        it.m_Lock = gate.Child("Lock")!;
        it.m_Glow = gate.Child("Glow")!;
        it.m_Price = price;
        it.m_Doorway = new Node("Doorway", front) { Active = false };
        it.m_Door = Glade.Door(it.m_Doorway, horse);
        (it.m_Inside, it.m_DoorOpen) = (V(0, 0, 4.4f), V(0, 108, 0));                       // behind the light in the doorway: it steps out of it nose first
        for (int i = 0; i < Embers; i++)
        {
            var ember = Ui.Picture(gate, "Ember" + i, "Ember", 0, 0, -20).Node;
            ember.Active = false;
            it.m_Embers.Add(ember);
        }
        (it.m_EmberSFX, it.m_DoorSFX) = (Sounds.All("Stable_EmberTap"), Sounds.Of("Menu_LeavesIn"));
        return it;
    }
}
