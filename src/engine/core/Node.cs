using System.Collections.Immutable;
using System.Numerics;
using Engine.Canvases;

namespace Engine;

public sealed class Node : EngineObject
{
    public Node(string name = "Node", Node? parent = null, bool rect = false) { }         // else: top of the active scene
    public bool Active { get; set; }                                                      // own flag; hooks run inside the call
    public bool ActiveInTree { get; }
    public string Tag { get; set; } = "";
    public int Layer { get; set; }
    public void SetLayer(int layer, bool below) { }
    public Scene? Scene { get; }                                                          // none in a template
    public void Persist() { }                                                             // moves this node to the top of the lasting scene
    public Node? Parent { get; }
    public void SetParent(Node? parent, bool keepWorld = true) { }                        // appended as last child
    public ImmutableArray<Node> Children { get; } = [];
    public int SiblingIndex { get; set; }
    public RectPlace? Rect { get; }                                                       // on canvases

    public T Add<T>() where T : Component, new() => default!;
    public Component Add(Type type) => default!;                                          // its hooks have run when this returns
    public ImmutableArray<Component> Components { get; } = [];                            // its own, in the order they were added
    public T? Get<T>() where T : class => default!;                                       // classes, base classes and interfaces alike; All<Node>() lists the nodes
    public T GetOrAdd<T>() where T : Component, new() => default!;
    public T? Find<T>(bool inactive = false) where T : class => default!;                 // itself first, then depth first in child order
    public T[] All<T>(bool inactive = false) where T : class => default!;                 // same order; All(List<T>) does not allocate
    public void All<T>(List<T> into, bool inactive = false) where T : class { }
    public T? FindUp<T>() where T : class => default!;                                    // itself first, then its parents
    public Node? Child(string path) => default!;                                          // "MovementAnchor/SpecializedAnchor"
    public static Node? Named(string name) => default!;                                   // first ACTIVE one of exactly that name, lasting ones too
    public static Node[] Tagged(string tag) => default!;                                  // active ones
    public static T[] Everywhere<T>() where T : class => default!;                        // on active nodes: scenes in load order, then tree order

    public Vector3 Position { get; set; }
    public Vector3 LocalPosition { get; set; }
    public Quaternion Rotation { get; set; }
    public Quaternion LocalRotation { get; set; }
    public Vector3 Angles { get; set; }
    public Vector3 LocalAngles { get; set; }                                              // degrees
    public Vector3 LocalScale { get; set; }
    public Vector3 WorldScale { get; }
    public Vector3 Forward { get; set; }
    public Vector3 Up { get; set; }
    public Vector3 Right { get; }
    public Matrix4x4 ToWorldMatrix { get; }
    public Vector3 ToWorld(Vector3 point) => default!;
    public Vector3 ToLocal(Vector3 point) => default!;
    public void Turn(Vector3 angles) { }                                                  // about its own axes
    public void TurnAround(Vector3 point, Vector3 axis, float degrees) { }
    public void LookAt(Vector3 point, Vector3? up = null) { }
}
