using TrophySystem;

namespace Velmora;

/// <summary>Holds the collected trophies. The scene decides how they look.</summary>
public abstract class TrophyShelf : Component
{
    int count;

    public void Fill(List<Trophy> collected)
    {
        foreach (var trophy in collected) Put(trophy, count++, null);
    }

    /// <summary>Adds a trophy, which flies in from where its banner burned.</summary>
    public void Add(Trophy trophy, Vector3 from) => Put(trophy, count++, from);

    protected abstract void Put(Trophy trophy, int index, Vector3? from);
}
