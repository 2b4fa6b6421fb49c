namespace Engine.Canvases;

public class Button : Choice
{
    public Signal Clicked { get; set; } = new();
}

public class Toggle : Choice
{
    public bool IsOn { get; set; }
    public Signal<bool> Changed = new();
    public ToggleSet? Set;
}

public class ToggleSet : Component
{
    public bool MayBeNone;
}

public class Slider : Choice
{
    public float Min, Max;
    public float Value { get; set; }
    public Signal<float> Changed = new();
}

public class DropDown : Choice
{
    public List<string> Options = [];
    public int Chosen { get; set; }
    public Signal<int> Changed = new();
}
