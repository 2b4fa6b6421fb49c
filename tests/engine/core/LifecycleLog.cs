namespace Velmora.Tests.Engine;

// Logs which of its hooks ran.
class LifecycleLog : Component
{
    public static readonly List<string> Lines = [];

    [Stored] public string Label = "";
    public static string Text => string.Join(" ", Lines);

    protected void Note(string what) => Lines.Add($"{(Label.Length > 0 ? Label : Node.Name)}.{what}");

    protected override void OnCreated() => Note("created");
    protected override void OnEnabled() => Note("enabled");
    protected override void OnFirstFrame() => Note("first");
    protected override void OnFrame() => Note("frame");
    protected override void OnLateFrame() => Note("late");
    protected override void OnDisabled() => Note("disabled");
    protected override void OnDestroyed() => Note("destroyed");

    // Returns the log and clears it.
    public static string Take()
    {
        string text = Text;
        Lines.Clear();
        return text;
    }
}
