// Converts fingers and the mouse to touch events, and finds the colliders under them.

using Vorel.TouchInput.Components;

namespace Vorel.TouchInput;

public partial class TouchManager
{
    const float SquaredDistanceTolerance = 9.9999994e-11f;

    readonly List<Hit> rayHits = [];
    readonly List<Collider> flatHits = [];
    Vector3 _previousMousePosition;
    float _previousTouchTimestamp;

    /// <summary>The engine reports the mouse as finger 0, so the mouse itself is needed only in an editor without touches.</summary>
    public static bool IsEditorOrDesktop() => Host.IsEditor && Input.Touches.Length == 0;
    public static bool IsAppleTv() => false;

    TouchEvent TouchToTouchEvent(Touch touch, Func<TouchEvent, TouchEvent>? modifier)
    {
        var result = new TouchEvent
        {
            FingerId = touch.Finger,
            Position = touch.Position,
            DeltaPosition = touch.Delta,
            DeltaTime = touch.DeltaTime,
            TapCount = touch.TapCount,
            Phase = touch.Phase == TouchPhase.Began && !IsTouchWithinCameraBounds(touch.Position) ? TouchPhase.Canceled : touch.Phase,
        };
        return modifier is null ? result : modifier(result);
    }

    TouchEvent GetMouseTouchEvent(Func<TouchEvent, TouchEvent>? modifier)
    {
        var mouse = new Vector3(Input.MousePosition, 0);
        float now = (float)Time.WallClock;
        var delta = mouse - _previousMousePosition;
        var result = new TouchEvent
        {
            FingerId = _defaultMouseId,
            Position = Input.MousePosition,
            DeltaPosition = new(delta.X, delta.Y),
            DeltaTime = now - _previousTouchTimestamp,
            TapCount = 1,
            Phase = GetMouseTouchPhase(mouse),
        };
        if (modifier is not null) result = modifier(result);
        (_previousTouchTimestamp, _previousMousePosition) = (now, mouse);
        return result;
    }

    TouchPhase GetMouseTouchPhase(Vector3 mouse)
    {
        if (Input.JustPressed(_defaultMouseId)) return IsTouchWithinCameraBounds(Input.MousePosition) ? TouchPhase.Began : TouchPhase.Canceled;
        if (Input.JustReleased(_defaultMouseId)) return TouchPhase.Ended;
        if (!Input.IsDown(_defaultMouseId)) return TouchPhase.Canceled;
        return Vector3.DistanceSquared(mouse, _previousMousePosition) < SquaredDistanceTolerance ? TouchPhase.Stationary : TouchPhase.Moved;
    }

    bool IsTouchWithinCameraBounds(Vector2 position)
    {
        foreach (var camera in _cameras)
            if (camera.Exists && camera.PixelViewport.Contains(position)) return true;
        return false;
    }

    /// <summary>Returns the object that a finger at this position would reach first.</summary>
    public Node? HitTest(Vector2 position) => !IsFullyBlocked && GetTouchHits(new() { Position = position }) is [var first, ..] ? first.ColliderTransform : null;

    /// <summary>Returns whether a blocker keeps fingers at this position from the node behind it.</summary>
    public bool IsBlocked(Node behind, Vector2 position)
    {
        foreach (var hit in GetTouchHits(new() { Position = position }))
        {
            if (hit.ColliderTransform == behind) return false;
            if (hit.ColliderTransform?.Get<TouchBlocker>() != null) return true;
        }
        return false;
    }

    List<TouchHit> GetTouchHits(TouchEvent touch, List<TouchHit>? into = null)
    {
        var hits = into ?? [];
        hits.Clear();
        foreach (var camera in _cameras)
        {
            if (!camera.Exists || !camera.Node.ActiveInTree) continue;
            if (camera.Target == null)
            {
                CollisionWorld.RayCast(camera.ScreenToRay(touch.Position), camera.Mask, rayHits);
                RaycastToTouchHits(touch.FingerId, hits);
                var world = camera.ScreenToWorld(new Vector3(touch.Position, 0));
                CollisionWorld.IntersectPoint(new Vector2(world.X, world.Y), camera.Mask, flatHits);
                Collider2DToTouchHits(camera, touch.FingerId, hits);
            }
            else if (camera.IsOrthographic)
            {
                RaycastTextureCamera(camera, touch.Position);
                RaycastToTouchHits(touch.FingerId, hits);
            }
        }
        hits.Sort();
        return hits;
    }

    void RaycastToTouchHits(int fingerId, List<TouchHit> hits)
    {
        foreach (var hit in rayHits)
            if (_gameObjectTouchHandlerMap.TryGetValue(hit.Collider.Node, out var handler))
                hits.Add(new TouchHit(hit.Collider.Node, hit.Distance, fingerId, handler.Priority));
    }

    void Collider2DToTouchHits(Camera camera, int fingerId, List<TouchHit> hits)
    {
        foreach (var flat in flatHits)
            if (_gameObjectTouchHandlerMap.TryGetValue(flat.Node, out var handler))
                hits.Add(new TouchHit(flat.Node, flat.Node.Position.Z - camera.Node.Position.Z, fingerId, handler.Priority));
    }

    /// <summary>Assumes that the camera's texture fills the whole screen.</summary>
    public Hit[] SimulateRenderTextureRaycastAll(Camera camera, Vector2 inputPosition)
    {
        if (camera.IsOrthographic)
        {
            RaycastTextureCamera(camera, inputPosition);
            return [.. rayHits];
        }
        Log.Warning("RenderTexture RaycastAll() is currently unsupported when using perspective cameras.");
        return [];
    }

    void RaycastTextureCamera(Camera camera, Vector2 position)
    {
        float height = 2 * camera.Size;
        float width = height * Host.Width / Host.Height;
        var local = new Vector3((position.X / Host.Width - 0.5f) * width, (position.Y / Host.Height - 0.5f) * height, 0);
        CollisionWorld.RayCast(new Ray(camera.Node.ToWorld(local), camera.Node.Forward), Layers.TouchableMask, rayHits);
    }
}
