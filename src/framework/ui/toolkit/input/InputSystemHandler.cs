namespace Vorel.UI;

/// <summary>One of several input systems, of which only one may be enabled.</summary>
public interface IInputSystemController
{
    string Id { get; }
    void DisableInputSystem();
    void EnableInputSystem();
}

/// <summary>Enables the input system of the latest view and disables the others.</summary>
public static class InputSystemHandler
{
    static readonly Dictionary<string, IInputSystemController> _registeredInputSystems = [];
    static readonly Stack<string> _idStack = new();
    static IInputSystemController? _defaultInputSystem;

    static InputSystemHandler() => Statics.OnReset(() =>
    {
        _registeredInputSystems.Clear();
        _idStack.Clear();
        _defaultInputSystem = null;
    });

    public static string? CurrentSystemId => _idStack.TryPeek(out string? id) ? id : null;

    static void SetEnabled(string? id, bool on)
    {
        if (id == null || !_registeredInputSystems.TryGetValue(id, out var system)) return;
        if (on) system.EnableInputSystem();
        else system.DisableInputSystem();
    }

    static bool IsRegistered(IInputSystemController system) => _registeredInputSystems.ContainsKey(system.Id) || _registeredInputSystems.ContainsValue(system);

    public static void RegisterDefaultSystem(IInputSystemController? defaultSystem)
    {
        if (_defaultInputSystem != null || defaultSystem == null || IsRegistered(defaultSystem)) return;
        SetEnabled(CurrentSystemId, false);
        _registeredInputSystems.Add(defaultSystem.Id, defaultSystem);
        _defaultInputSystem = defaultSystem;
        defaultSystem.EnableInputSystem();
        _idStack.Push(defaultSystem.Id);
    }

    public static void RegisterSystem(IInputSystemController systemController, bool activeOnRegistered)
    {
        string id = systemController.Id;
        if (string.IsNullOrEmpty(id) || IsRegistered(systemController))
        {
            Log.Error("Attempting to register the existing ID, " + id + ", or the existing systemcontroller is already registered.");
            return;
        }
        _registeredInputSystems.Add(id, systemController);
        if (activeOnRegistered) ActivateSystem(id);
        else systemController.DisableInputSystem();
    }

    public static void ActivateSystem(string id)
    {
        if (!_registeredInputSystems.ContainsKey(id) || CurrentSystemId == id) return;
        SetEnabled(CurrentSystemId, false);
        SetEnabled(id, true);
        _idStack.Push(id);
    }

    public static void DeregisterSystem(string id)
    {
        if (_registeredInputSystems.TryGetValue(id, out var system)) DeregisterSystem(system);
    }

    public static void DeregisterSystem(IInputSystemController systemController)
    {
        string id = systemController.Id;
        if (!_registeredInputSystems.ContainsKey(id)) return;
        if (CurrentSystemId == id)
        {
            _idStack.Pop();
            systemController.DisableInputSystem();
            if (_idStack.Count > 0) SetEnabled(CurrentSystemId, true);
            else if (_defaultInputSystem != null) ActivateSystem(_defaultInputSystem.Id);
        }
        _registeredInputSystems.Remove(id);
    }

    public static void DeactivateCurrentSystem()
    {
        if (_idStack.Count == 0) return;
        SetEnabled(_idStack.Pop(), false);
        while (CurrentSystemId is { } id && !_registeredInputSystems.ContainsKey(id)) _idStack.Pop();
        if (_idStack.Count > 0) SetEnabled(CurrentSystemId, true);
        else EnableDefault();
    }

    public static void DisableCurrentSystemAndEnableDefault()
    {
        SetEnabled(CurrentSystemId, false);
        _idStack.Clear();
        EnableDefault();
    }

    static void EnableDefault()
    {
        if (_defaultInputSystem == null) return;
        _defaultInputSystem.EnableInputSystem();
        _idStack.Push(_defaultInputSystem.Id);
    }
}
