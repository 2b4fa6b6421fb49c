using Engine;
using TrophySystem;

namespace Velmora;

/// <summary>Where taken trophies stay. The scene decides how they look.</summary>
public abstract class TrophyShelf : Component
{
    int count;

    public void Fill(List<Trophy> taken)
    {
        foreach (var trophy in taken) Put(trophy, count++, false);
    }

    public void Add(Trophy trophy) => Put(trophy, count++, true);

    protected abstract void Put(Trophy trophy, int place, bool isNew);
}
