using System.Collections.Immutable;
using System.Numerics;

namespace Engine;

// the animator's controller, written in C#
public sealed class Machine : EngineObject
{
    public ImmutableArray<Clip> Clips { get; } = [];
    public Machine Number(string name, float value = 0) => default!;
    public Machine Whole(string name, int value = 0) => default!;
    public Machine Flag(string name) => default!;
    public Machine Trigger(string name) => default!;
    public Machine State(string name, Clip clip, string tag = "", string speed = "", int layer = 0) => default!;
    public Machine Blend(string name, string parameter, params (float at, Clip clip)[] clips) => default!;
    public Machine Blend(string name, string x, string y, params (Vector2 at, Clip clip)[] clips) => default!;
    // from "*" = any; when: "Speed > 3, JumpStart"
    public Machine Link(string from, string to, string when, float fade = 0.1f, float after = -1, string name = "") => default!;
    public Machine Attach<T>(string state) where T : StateBehaviour, new() => default!;
}
