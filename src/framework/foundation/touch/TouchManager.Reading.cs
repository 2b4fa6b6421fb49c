// Fingers and mouse as touch events, and the colliders under them.

using Vorel.TouchInput.Components;

namespace Vorel.TouchInput;

public partial class TouchManager
{
    const float SameDistance = 9.9999994e-11f;

    readonly List<Hit> solids = [];
    readonly List<Collider> flats = [];
    Vector3 _previousMousePosition;
    float _previousTouchTimestamp;

    /// <summary>The engine reports the mouse as finger 0, so only an editor without touches needs the mouse itself.</summary>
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
            TapCount = touch.Taps,
            Phase = touch.Phase == Phase.Began && !IsTouchWithinCameraBounds(touch.Position) ? Phase.Canceled : touch.Phase,
        };
        return modifier is null ? result : modifier(result);
    }

    TouchEvent GetMouseTouchEvent(Func<TouchEvent, TouchEvent>? modifier)
    {
        var mouse = new Vector3(Input.Mouse, 0);
        float now = (float)Time.WallClock;
        var delta = mouse - _previousMousePosition;
        var result = new TouchEvent
        {
            FingerId = _defaultMouseId,
            Position = Input.Mouse,
            DeltaPosition = new(delta.X, delta.Y),
            DeltaTime = now - _previousTouchTimestamp,
            TapCount = 1,
            Phase = GetMouseTouchPhase(mouse),
        };
        if (modifier is not null) result = modifier(result);
        (_previousTouchTimestamp, _previousMousePosition) = (now, mouse);
        return result;
    }

    Phase GetMouseTouchPhase(Vector3 mouse)
    {
        if (Input.WentDown(_defaultMouseId)) return IsTouchWithinCameraBounds(Input.Mouse) ? Phase.Began : Phase.Canceled;
        if (Input.WentUp(_defaultMouseId)) return Phase.Ended;
        if (!Input.IsDown(_defaultMouseId)) return Phase.Canceled;
        return Vector3.DistanceSquared(mouse, _previousMousePosition) < SameDistance ? Phase.Stationary : Phase.Moved;
    }

    bool IsTouchWithinCameraBounds(Vector2 position)
    {
        foreach (var camera in _cameras)
            if (camera.Exists && camera.Pixels.Has(position)) return true;
        return false;
    }

    /// <summary>What a finger there would reach first.</summary>
    public Node? Under(Vector2 place) => !IsFeltByNobody && GetTouchHits(new() { Position = place }) is [var first, ..] ? first.ColliderTransform : null;

    /// <summary>Something keeps fingers there from what lies behind it.</summary>
    public bool IsBlocked(Node behind, Vector2 place)
    {
        foreach (var hit in GetTouchHits(new() { Position = place }))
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
                Contacts.Along(camera.RayAt(touch.Position), camera.Mask, solids);
                RaycastToTouchHits(touch.FingerId, hits);
                var world = camera.FromScreen(new Vector3(touch.Position, 0));
                Contacts.At(new Vector2(world.X, world.Y), camera.Mask, flats);
                Collider2DToTouchHits(camera, touch.FingerId, hits);
            }
            else if (camera.IsFlat)
            {
                AlongTextureCamera(camera, touch.Position);
                RaycastToTouchHits(touch.FingerId, hits);
            }
        }
        hits.Sort();
        return hits;
    }

    void RaycastToTouchHits(int fingerId, List<TouchHit> hits)
    {
        foreach (var hit in solids)
            if (_gameObjectTouchHandlerMap.TryGetValue(hit.Collider.Node, out var handler))
                hits.Add(new TouchHit(hit.Collider.Node, hit.Distance, fingerId, handler.Priority));
    }

    void Collider2DToTouchHits(Camera camera, int fingerId, List<TouchHit> hits)
    {
        foreach (var flat in flats)
            if (_gameObjectTouchHandlerMap.TryGetValue(flat.Node, out var handler))
                hits.Add(new TouchHit(flat.Node, flat.Node.Position.Z - camera.Node.Position.Z, fingerId, handler.Priority));
    }

    /// <summary>The whole screen is taken to show the texture of the camera.</summary>
    public Hit[] SimulateRenderTextureRaycastAll(Camera camera, Vector2 inputPosition)
    {
        if (camera.IsFlat)
        {
            AlongTextureCamera(camera, inputPosition);
            return [.. solids];
        }
        Log.Warning("RenderTexture RaycastAll() is currently unsupported when using perspective cameras.");
        return [];
    }

    void AlongTextureCamera(Camera camera, Vector2 position)
    {
        float height = 2 * camera.Size;
        float width = height * Host.Width / Host.Height;
        var local = new Vector3((position.X / Host.Width - 0.5f) * width, (position.Y / Host.Height - 0.5f) * height, 0);
        Contacts.Along(new Ray(camera.Node.ToWorld(local), camera.Node.Forward), Layers.Touchable, solids);
    }
}
