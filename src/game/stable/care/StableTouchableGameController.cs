using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Patterns.Observer;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>A brush or fruit that is off its shelf: held, or floating in front of the horse.</summary>
public partial class StableTouchableGameController : Subject, ITouchable
{
    public const float CONTROLLER_DEPTH = -50, SMALL_SCREEN = 5.56f;                        // the second in inches

    [Stored] public StableHappinessMeterController? m_HappinessMeter;
    [Stored] public EmberMiniGameController? m_EmberMiniGameController;
    [Stored] public FlatCollider? m_Collider, m_SceneBounds;
    [Stored] public float m_DragRepositionSpeed = 1000;
    [Stored] public Vector3 m_DraggedVisualOffset = new(-10, 20, 0);                        // a finger must not hide what it holds
    [Stored] public Camera? m_CharacterCamera;
    [Stored] public List<BoxCollider> m_ReturnToTrayBoxColliders = [];
    [Stored] public Node? m_SpawnLocation;
    [Stored] public Vector3 m_DragOffsetFromTray;
    [Stored] public Particles? m_RevealSmokeCloud;
    [Stored] public Sound? m_ItemSnapSFX, m_ItemInSFX;
    protected Vector3 m_InitialLocalPosition, m_LastTouchPosition;
    protected float m_DragOffset, m_DeltaDrag;
    protected eCharacterId? m_CharacterId;
    protected StableBaseTrayItem? m_StableBaseTrayItem;
    protected Node? m_CurrentItem;
    protected TouchableComponent? m_TouchableComponent;

    public Node? CurrentItem => m_CurrentItem;
    public bool HasItem => m_StableBaseTrayItem != null;

    /// <summary>Whether an item is out and still of use.</summary>
    public virtual bool IsItemWanted => HasItem;
    public bool IsHeld { get; private set; }
    public string CurrentItemId => m_StableBaseTrayItem?.ItemID ?? "";

    protected override void OnCreated()
    {
        m_TouchableComponent ??= new(this);
        m_TouchableComponent.RegisterTouchComponent(TouchPriority.Interface6);
        (m_TouchableComponent.TouchHandler.HandleMultipleTouch, m_TouchableComponent.TouchHandler.SwallowsTouches) = (true, true);
        m_Collider?.Enabled = false;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_TouchableComponent?.UnregisterTouchComponent();
    }

    public virtual void Initialize(eCharacterId character) => m_CharacterId = character;

    public virtual void NewItem(Node? item, StableBaseTrayItem? stableTrayDataItem, bool draggedFromTray)
    {
        RemoveCurrentItem();
        if (item == null) return;
        m_CurrentItem = CreateNewItem(item, !draggedFromTray);
        Node.LocalPosition = Node.LocalPosition with { Z = 0 };
        m_StableBaseTrayItem = stableTrayDataItem;
        idleTime = 0;
        m_Collider?.Enabled = true;
        if (draggedFromTray) return;
        Node.Get<FocusableItem>()?.RequestFocus();
        NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);
        NotifyObservers(StableHintManager.USER_ACTIVE_TAP);
    }

    public Node CreateNewItem(Node oldItem, bool spawnAtDefaultLocation)
    {
        var item = Copy(oldItem, Node);
        item.LocalPosition = Vector3.Zero;
        item.Active = true;
        foreach (var sprite in item.FindAll<VorelSprite>(includeInactive: true)) sprite.Alpha = 1;
        if (spawnAtDefaultLocation && m_SpawnLocation != null) Node.Position = m_SpawnLocation.Position;
        return item;
    }

    public virtual void RemoveCurrentItem()
    {
        Release();
        ShrinkAndDestroy(returningItem);
        ShrinkAndDestroy(DetachItem());
        m_StableBaseTrayItem = null;
        m_Collider?.Enabled = false;
    }

    public virtual bool OnTouchBegan(TouchEvent touch)
    {
        if (IsHeld) return false;
        AudioManager.Instance.PlaySFX(m_ItemSnapSFX);
        return OnItemTouchBegin(new(touch.Position, 0));
    }

    public virtual void OnTouchMoved(TouchEvent touch) => OnItemTouchMoved(new(touch.Position, 0));

    public virtual void OnTouchEnded(TouchEvent touch)
    {
        if (touch.Phase == TouchPhase.Canceled) Float();                                    // not a tap, so it must not feed the horse
        else OnItemTouchEnded(new(touch.Position, 0), false);
    }

    protected static Vector3 WorldPoint(Vector3 screen) =>
        CameraManager.Instance.MainCamera is { } camera ? camera.ScreenToWorld(screen with { Z = 0 }) : screen;

    public virtual bool OnItemTouchBegin(Vector3 touchPosition)
    {
        NotifyObservers(eStableFtuxStateId.DRAGGING_ITEM);
        IsHeld = true;
        m_LastTouchPosition = WorldPoint(touchPosition) + m_DraggedVisualOffset;
        m_CurrentItem?.LocalPosition = m_DraggedVisualOffset;
        Node.Position = m_LastTouchPosition with { Z = Node.Position.Z };
        m_DragOffset = m_Collider != null ? Node.Position.Y - m_Collider.Bounds.Min.Y : 0;
        ClampItem();
        return true;
    }

    public virtual void OnItemTouchMoved(Vector3 touchPosition)
    {
        var step = WorldPoint(touchPosition) + m_DraggedVisualOffset - m_LastTouchPosition;
        m_DeltaDrag = new Vector2(step.X, step.Y).Length();
        Node.Position += step;
        ClampItem();
        m_LastTouchPosition = Node.Position;
    }

    protected void ClampItem()
    {
        var offset = m_CurrentItem != null ? GenericFunctions.ClampObjectPosition(m_CurrentItem, m_SceneBounds) : default;
        Node.Position = new(Node.Position.X + offset.X, Node.Position.Y + offset.Y, CONTROLLER_DEPTH);
    }

    public virtual void OnItemTouchEnded(Vector3 touchPosition, bool draggedFromTray)
    {
        if (IsPositionInTray(WorldPoint(touchPosition))) PutBack();
        else
        {
            Float();
            NotifyIfStillInGame();
        }
    }

    public bool IsPositionInTray(Vector3 position) =>
        m_ReturnToTrayBoxColliders.Exists(area => area != null && area.Bounds is var bounds && bounds.Contains(position with { Z = bounds.Center.Z }));

    public void CheckInTray(Vector3 position)
    {
        if (IsPositionInTray(position)) ReturnToTray();
    }

    public void RepositionCollider()
    {
        if (m_CurrentItem == null) return;
        var position = m_CurrentItem.Position;
        (Node.Position, m_CurrentItem.Position) = (position, position);
    }

    public virtual void ReturnToTray() => RemoveCurrentItem();
    public void NotifyNoCurrentItem() => NotifyObservers(eStableFtuxStateId.ITEM_IN_TRAY);
    protected virtual void NotifyIfStillInGame() => NotifyObservers(eStableFtuxStateId.TEACH_ACTIVITY);

    /// <summary>Parameters for requesting a hint after some idle time, or for canceling it.</summary>
    public Dictionary<string, object?> BuildInactivityVoParameters(bool cancelVO, eActivity activity) =>
        new() { [StableVoiceoverEventHandler.ACTIVITY] = activity, [StableVoiceoverEventHandler.CANCEL_VO] = cancelVO };

    protected void NotifyInactivity(bool cancelVO, eActivity activity) => NotifyObservers(
        VoiceoverEventHandler.BuildParameters(StableVoiceoverEventHandler.INACTIVITY_IN_ACTIVITY_VO_EVENT, BuildInactivityVoParameters(cancelVO, activity)));

    /// <summary>Enlarges items on small screens.</summary>
    protected void Rescale(Vector3 smallScreenScale)
    {
        if (EmberMiniGameController.IsSmallScreen) Node.LocalScale = smallScreenScale;
    }
}
