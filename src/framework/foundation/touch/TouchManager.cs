// Offers each finger to the objects under it, then reports it to those that claimed it.
using Vorel.Debugging;
using Vorel.Patterns.Singleton;

namespace Vorel.TouchInput;

/// <summary>Runs before all other components, so that they see a press in the frame in which it happens.</summary>
[Order(-1000)]
public partial class TouchManager : SingletonComponent<TouchManager>
{
    public const string DevorelTag = "VOREL_TOUCH_INPUT";

    [Stored] public List<Camera> _cameras = [];
    [Stored] public int _maxTouchesCount = 5;
    [Stored] public int _defaultMouseId;
    [Stored] public bool _isHandlingTouches = true;

    readonly List<TouchHandler> _touchHandlers = [];
    readonly Dictionary<Node, TouchHandler> _gameObjectTouchHandlerMap = [];
    readonly List<TouchHandler> _activeTouchHandlers = [];
    readonly List<TouchHandler> _activeTouchHandlersToRemove = [];
    readonly List<TouchHandler> _allowedTouchHandlers = [];
    readonly Dictionary<int, List<TouchHit>> _previousTouchHits = [];
    List<TouchHit> _touchHits = [];

    /// <summary>Raised for every finger, whoever claims it.</summary>
    public event Action<TouchEvent>? OnTouchBegan;
    public event Action<TouchEvent>? OnTouchMoved;
    public event Action<TouchEvent>? OnTouchEnded;

    public int MaxTouchesCount { get => _maxTouchesCount; set => _maxTouchesCount = value; }

    public bool IsHandlingTouches
    {
        get => _isHandlingTouches && !suspensions.Exists(static it => it.Allowed.Length == 0);
        set
        {
            if (_isHandlingTouches && !value) CancelAllTouches();
            _isHandlingTouches = value;
        }
    }

    public void SetIsHandlingTouches(bool isHandling) => IsHandlingTouches = isHandling;

    protected override void Initialize()
    {
        base.Initialize();
        if (_cameras.Count == 0 && Camera.Main is { } main) _cameras.Add(main);
    }

    public override void Clear()
    {
        base.Clear();
        ClearTouchManager();
    }

    void ClearTouchManager()
    {
        _touchHandlers.Clear();
        _touchHits.Clear();
        _activeTouchHandlers.Clear();
        _activeTouchHandlersToRemove.Clear();
    }

    protected override void OnFrame()
    {
        suspensions.RemoveAll(static it => !it.Owner.Exists || !it.IsNeeded());
        if (IsHandlingTouches) UpdateTouchInput();
    }

    public void AddTouchHandler(TouchHandler handler)
    {
        var owner = handler.Delegate?.Owner ?? throw new ArgumentException("A touch handler needs a delegate with an owner.", nameof(handler));
        if (_touchHandlers.Contains(handler) || !_gameObjectTouchHandlerMap.TryAdd(owner, handler))
            Devorel.LogWarning(DevorelTag, "Didn't add touch handler on gameobject " + owner.Name + " since it was already registered!");
        else
            _touchHandlers.Add(handler);
    }

    /// <summary>Fingers that it has claimed are still reported until the end of this input update or the next one.</summary>
    public void RemoveTouchHandler(TouchHandler handler)
    {
        _touchHandlers.Remove(handler);
        if (handler.Delegate?.Owner is { } owner && _gameObjectTouchHandlerMap.GetValueOrDefault(owner) == handler) _gameObjectTouchHandlerMap.Remove(owner);
        if (_activeTouchHandlers.Contains(handler) && !_activeTouchHandlersToRemove.Contains(handler)) _activeTouchHandlersToRemove.Add(handler);
        _allowedTouchHandlers.Remove(handler);
    }

    public void AddCamera(Camera camera)
    {
        if (!HasCamera(camera)) _cameras.Add(camera);
    }

    public bool HasCamera(Camera camera) => _cameras.Contains(camera);
    public void RemoveCamera(Camera camera) => _cameras.Remove(camera);

    public void CancelAllTouches()
    {
        // Iterates over a copy, because a canceled control may unregister.
        foreach (var handler in _touchHandlers.ToArray()) handler.CancelAllTouches();
    }

    /// <summary>Sorted by priority, then by distance. Throws for a finger that never began.</summary>
    public List<TouchHit> GetRaycastHitsList(int fingerId) => _previousTouchHits[fingerId];

    internal bool TryGetHits(int fingerId, out List<TouchHit>? hits) => _previousTouchHits.TryGetValue(fingerId, out hits);

    public void AddToAllowableTouches(TouchHandler handler)
    {
        if (!_allowedTouchHandlers.Contains(handler)) _allowedTouchHandlers.Add(handler);
    }

    public void AddToAllowableTouches(List<TouchHandler> handlers) => handlers.ForEach(AddToAllowableTouches);
    public void RemoveFromAllowableTouches(TouchHandler handler) => _allowedTouchHandlers.Remove(handler);
    public void RemoveFromAllowableTouches(List<TouchHandler> handlers) => handlers.ForEach(RemoveFromAllowableTouches);
    /// <summary>True if only handlers that are not registered are allowed, so that nothing reacts to touches.</summary>
    public bool IsFullyBlocked => _allowedTouchHandlers.Count > 0 && !_allowedTouchHandlers.Exists(_touchHandlers.Contains);

    public void ClearAllowableTouches() => _allowedTouchHandlers.Clear();
}
