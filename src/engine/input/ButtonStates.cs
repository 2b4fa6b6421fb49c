namespace Engine;

/// <summary>Which buttons are down, and which have changed in this frame.</summary>
sealed class ButtonStates(int count)
{
    readonly bool[] down = new bool[count], changed = new bool[count];

    internal bool IsAnyDown => down.AsSpan().Contains(true);
    internal bool IsDown(int i) => (uint)i < (uint)count && down[i];
    internal bool JustPressed(int i) => (uint)i < (uint)count && down[i] && changed[i];
    internal bool JustReleased(int i) => (uint)i < (uint)count && !down[i] && changed[i];

    internal void BeginFrame() => Array.Clear(changed);

    /// <summary>False when the button has already changed in this frame.</summary>
    internal bool Set(int i, bool on)
    {
        if ((uint)i >= (uint)count || down[i] == on) return true;
        if (changed[i]) return false;
        down[i] = on;
        return changed[i] = true;
    }

    internal void ReleaseAll()
    {
        for (int i = 0; i < count; i++) (changed[i], down[i]) = (down[i], false);
    }

    internal void Clear()
    {
        Array.Clear(down);
        Array.Clear(changed);
    }
}
