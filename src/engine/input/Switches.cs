namespace Engine;

/// <summary>Things that are down or up, with the edges of this frame.</summary>
sealed class Switches(int count)
{
    readonly bool[] down = new bool[count], went = new bool[count];

    internal bool AreAnyDown => down.AsSpan().Contains(true);
    internal bool IsDown(int i) => (uint)i < (uint)count && down[i];
    internal bool WentDown(int i) => (uint)i < (uint)count && down[i] && went[i];
    internal bool WentUp(int i) => (uint)i < (uint)count && !down[i] && went[i];

    internal void Begin() => Array.Clear(went);

    /// <summary>False when it has changed in this frame already.</summary>
    internal bool Set(int i, bool on)
    {
        if ((uint)i >= (uint)count || down[i] == on) return true;
        if (went[i]) return false;
        down[i] = on;
        return went[i] = true;
    }

    internal void Release()
    {
        for (int i = 0; i < count; i++) (went[i], down[i]) = (down[i], false);
    }

    internal void Clear()
    {
        Array.Clear(down);
        Array.Clear(went);
    }
}
