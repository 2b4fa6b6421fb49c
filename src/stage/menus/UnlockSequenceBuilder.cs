namespace Velmora.Stage;

/// <summary>Builds the parts of the sequence that celebrates an unlocked horse.</summary>
static class UnlockSequenceBuilder
{
    const int EmberCount = 12;

    public static UnlockSequence Make(Node lockNode, Node price, Node front, Breed horse)
    {
        var it = front.Add<UnlockSequence>();                         // not on the lock, which is deactivated before the door closes again
        it.m_Ring = lockNode.FindChild("Ring")!;
        it.m_Lock = lockNode.FindChild("Lock")!;
        it.m_Glow = lockNode.FindChild("Glow")!;
        it.m_Price = price;
        it.m_Doorway = new Node("Doorway", front) { Active = false };
        it.m_Door = Glade.AddDoor(it.m_Doorway, horse);
        (it.m_InsidePosition, it.m_DoorOpenAngles) = (V(0, 0, 4.4f), V(0, 108, 0));         // behind the doorway's light, so that the horse steps out nose first
        for (int i = 0; i < EmberCount; i++)
        {
            var ember = Ui.Sprite(lockNode, "Ember" + i, "Ember", 0, 0, -20).Node;
            ember.Active = false;
            it.m_Embers.Add(ember);
        }
        (it.m_EmberSFX, it.m_DoorSFX) = (Sounds.All("Stable_EmberTap"), Sounds.Effect("Menu_LeavesIn"));
        return it;
    }
}
