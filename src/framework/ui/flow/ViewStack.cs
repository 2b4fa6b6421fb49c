namespace Vorel.Flow;

/// <summary>The open views, bottom first.</summary>
public sealed class ViewStack : List<View>
{
    public void Push(View view) => Add(view);

    public View? Pop()
    {
        if (Count == 0) return null;
        var top = this[^1];
        RemoveAt(Count - 1);
        return top;
    }

    public View? Peek() => Count == 0 ? null : this[^1];

    public int IndexOf(string? viewKey)
    {
        for (int i = 0; i < Count; i++)
            if (this[i].Key == viewKey) return i;
        return -1;
    }
}

/// <summary>An action triggered while the flow was busy. With a view node, it runs only while that view is on top.</summary>
public sealed record QueuedAction(Action Action, ViewNode? ViewNode);

/// <summary>Asks the player whether to leave the program.</summary>
public interface IConfirmationDialog
{
    void Show();
}
