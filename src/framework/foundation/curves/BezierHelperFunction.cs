using Vorel.Extensions;

namespace Vorel.Curves;

/// <summary>An editing aid that is active while its key is held.</summary>
public class BezierHelperFunction(Keys key, string name, Func<Vector3>? eventFunction, Func<Vector3, Vector3>? positionFunction)
{
    Keys _shortcutKeyCode = key;
    string _functionName = name;
    bool _isBeingUsed;
    Vector3 _outputPosition;

    public Func<Vector3>? EventFunction { get; } = eventFunction;
    public Func<Vector3, Vector3>? PositionFunction { get; } = positionFunction;

    public string FunctionName { get => _functionName; set => _functionName = value; }
    public Keys ShortcutKeyCode { get => _shortcutKeyCode; set => _shortcutKeyCode = value; }
    public bool IsBeingUsed { get => _isBeingUsed; set => _isBeingUsed = value; }
    public Vector3 OutputPosition { get => _outputPosition; set => _outputPosition = value; }

    public BezierHelperFunction(Keys key, string name = "") : this(key, name, null, null) { }
    public BezierHelperFunction(Keys key, string name, Func<Vector3>? eventFunction) : this(key, name, eventFunction, null) { }
    public BezierHelperFunction(Keys key, string name, Func<Vector3, Vector3>? positionFunction) : this(key, name, null, positionFunction) { }

    public void ProcessHelperFunction(Keys currentlyHeldKey)
    {
        if (currentlyHeldKey != _shortcutKeyCode) return;
        if (EventFunction is not null) _outputPosition = EventFunction();
        _isBeingUsed = EventFunction is null || IsOutputValid(_outputPosition);
    }

    public void ProcessHelperFunction(Vector3 position)
    {
        if (!_isBeingUsed) return;
        if (PositionFunction is not null) _outputPosition = PositionFunction(position);
        else _isBeingUsed = IsOutputValid(_outputPosition);
    }

    public void CheckFunctionRelease(Keys currentlyHeldKey)
    {
        if (currentlyHeldKey != _shortcutKeyCode) _isBeingUsed = false;
    }

    public static bool IsOutputValid(Vector3 output) => !output.IsNaN();
}
