using Vorel.Patterns.Observer;

namespace Vorel.TouchInput.Components;

public enum BaseTouchableState { IsActive, IsDeactive }

/// <summary>Base class of touchable controls, which can be disabled, locked, and found by two keys.</summary>
public class BaseTouchable : Subject
{
    [Stored] public BaseTouchableState State = BaseTouchableState.IsActive;
    [Stored] public bool _isActive = true;
    [Stored] public bool ActiveStateOverride;
    [Stored] public int GroupKey = -1;
    [Stored] public int ObjKey = -1;
    protected bool _isTouchLocked;

    public bool IsActive { get => _isActive; set => _isActive = value; }
    public bool IsTouchLocked { get => _isTouchLocked; set => _isTouchLocked = value; }

    public void SetActive(bool isActive)
    {
        if (!ActiveStateOverride) _isActive = isActive;
    }

    public bool IsActiveStateOverride() => ActiveStateOverride;
    public void SetActiveStateOverride(bool isOverridden) => ActiveStateOverride = isOverridden;
    public int GetObjKey() => ObjKey;
    public void SetObjKey(int key) => ObjKey = key;
    public int GetGroupKey() => GroupKey;
    public void SetGroupKey(int key) => GroupKey = key;
}
