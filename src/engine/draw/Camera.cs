using System.Collections.Immutable;
using System.Numerics;

namespace Engine;

// what is cleared before the camera draws
public enum Backdrop { Sky, Color, Depth, Nothing }

public sealed class Camera : Component
{
    public bool IsFlat { get; set; }
    public float Size { get; set; }
    public float FieldOfView { get; set; }                                                // half height; degrees; independent of IsFlat
    public float Aspect { get; set; }
    public void FreeAspect() { }                                                          // set once it stays until freed
    public float Near { get; set; }
    public float Far { get; set; }
    public float Depth { get; set; }
    public int Mask { get; set; }
    public Area Viewport { get; set; }
    public Area Pixels { get; }                                                           // origin bottom left
    public Backdrop Backdrop { get; set; }
    public Color Background { get; set; }
    public Material? Sky { get; set; }
    public RenderTexture? Target { get; set; }
    public void Render() { }                                                              // now, as often as wanted in a frame
    public Vector3 ToScreen(Vector3 world) => default!;
    public Vector3 ToViewport(Vector3 world) => default!;                                 // z = distance along the view
    public Vector3 FromScreen(Vector3 point) => default!;
    public Vector3 FromViewport(Vector3 point) => default!;
    public Ray RayAt(Vector2 screen) => default!;
    public static Camera? Main { get; }
    public static ImmutableArray<Camera> All { get; } = [];                               // tagged "MainCamera"; enabled ones
}
