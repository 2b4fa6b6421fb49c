using System.Collections.Immutable;
using System.Globalization;

namespace Engine;

/// <summary>Which clip plays when: states, blends and the links between them. The first state of a layer is where it begins.</summary>
public sealed class Machine : EngineObject
{
    internal readonly List<MachineParameter> Parameters = [];
    internal readonly List<MachineState> States = [];
    internal readonly List<MachineLink> Links = [];
    ImmutableArray<Clip> clips = [];

    public ImmutableArray<Clip> Clips => clips;
    internal int LayerCount { get; private set; }

    public Machine Number(string name, float value = 0) => Add(name, typeof(float), value);
    public Machine Whole(string name, int value = 0) => Add(name, typeof(int), value);
    public Machine Flag(string name) => Add(name, typeof(bool), 0);
    public Machine Trigger(string name) => Add(name, typeof(void), 0);

    Machine Add(string name, Type kind, float value)
    {
        if (IndexOf(Maths.HashOf(name)) < 0) Parameters.Add(new(name, Maths.HashOf(name), kind, value));
        return this;
    }

    internal int IndexOf(int hash)
    {
        for (int i = 0; i < Parameters.Count; i++)
            if (Parameters[i].Hash == hash) return i;
        return -1;
    }

    int Known(string parameter) => IndexOf(Maths.HashOf(parameter)) is >= 0 and var index
        ? index : throw new ArgumentException($"The machine has no parameter \"{parameter}\": name it first");

    /// <summary>"speed" names a parameter that its pace is multiplied by.</summary>
    public Machine State(string name, Clip clip, string tag = "", string speed = "", int layer = 0)
    {
        Enter(new(name, layer, tag, speed.Length > 0 ? Known(speed) : -1) { Motion = [(default, clip)] });
        return this;
    }

    public Machine Blend(string name, string parameter, params (float at, Clip clip)[] clips)
    {
        Enter(new(name, 0, "", -1) { Motion = [.. clips.OrderBy(it => it.at).Select(it => (new Vector2(it.at, 0), it.clip))], X = Known(parameter) });
        return this;
    }

    public Machine Blend(string name, string x, string y, params (Vector2 at, Clip clip)[] clips)
    {
        Enter(new(name, 0, "", -1) { Motion = clips, X = Known(x), Y = Known(y) });
        return this;
    }

    void Enter(MachineState state)
    {
        if (state.Motion.Length == 0) throw new ArgumentException($"The state \"{state.Name}\" has no clip");
        States.Add(state);
        LayerCount = Math.Max(LayerCount, state.Layer + 1);
        foreach (var (_, clip) in state.Motion)
            if (!clips.Contains(clip)) clips = clips.Add(clip);
    }

    internal int StateOf(string name, int layer = -1) => States.FindIndex(state => state.Name == name && (layer < 0 || state.Layer == layer));

    /// <summary>From "*": any state. When: "Speed &gt; 3, JumpStart, !IsTired"; empty: only time decides.
    /// After: how much of the state must have passed, 1 = a whole clip. InStep: the next clip goes on at the same part.</summary>
    public Machine Link(string from, string to, string when, float fade = 0.1f, float after = -1, string name = "", bool inStep = false)
    {
        var (start, end) = (from == "*" ? -1 : StateOf(from), StateOf(to));
        if (end < 0 || start < 0 && from != "*") throw new ArgumentException($"A link needs both its states: \"{from}\", \"{to}\"");
        MachineCondition[] conditions = [.. when.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(Read)];
        if (conditions.Length == 0 && after < 0) after = 1;
        Links.Add(new(start, end, conditions, fade, after, name, conditions.Any(it => it.Test == 't'), inStep));
        return this;
    }

    MachineCondition Read(string text)
    {
        foreach (var (sign, test) in (ReadOnlySpan<(string, char)>)[("!=", '#'), ("==", '='), (">", '>'), ("<", '<')])
        {
            int at = text.IndexOf(sign, StringComparison.Ordinal);
            if (at < 0) continue;
            return new(Known(text[..at].Trim()), test, float.Parse(text[(at + sign.Length)..], CultureInfo.InvariantCulture));
        }
        if (text[0] == '!') return new(Known(text[1..].Trim()), '=', 0);
        int index = Known(text);
        return new(index, Parameters[index].Kind == typeof(void) ? 't' : '#', 0);
    }

    /// <summary>Each animator gets its own one, set up by the given step.</summary>
    public Machine Attach<T>(string state, Action<T>? with = null) where T : StateBehaviour, new()
    {
        int index = StateOf(state);
        if (index < 0) throw new ArgumentException($"The machine has no state \"{state}\"");
        States[index].Behaviours.Add(() =>
        {
            var it = new T();
            with?.Invoke(it);
            return it;
        });
        return this;
    }
}

internal sealed record MachineParameter(string Name, int Hash, Type Kind, float First);
internal sealed record MachineCondition(int Parameter, char Test, float Value);              // '>', '<', '=', '#' (not equal), 't' (trigger)
internal sealed record MachineLink(int From, int To, MachineCondition[] When, float Fade, float After, string Name, bool HasTrigger, bool InStep);   // From below 0: any

internal sealed class MachineState(string name, int layer, string tag, int speed)
{
    public readonly string Name = name, Tag = tag;
    public readonly int Hash = Maths.HashOf(name), Layer = layer, Speed = speed;
    public (Vector2 at, Clip clip)[] Motion = [];                                     // one, or a blend by one or two parameters
    public int X = -1, Y = -1;
    public readonly List<Func<StateBehaviour>> Behaviours = [];
}
