using System.Collections.Immutable;
using System.Globalization;

namespace Engine;

/// <summary>Decides which clip plays when: states, blends and transitions. Each layer begins in its first state.</summary>
public sealed class StateMachine : EngineObject
{
    internal readonly List<StateMachineParameter> Parameters = [];
    internal readonly List<AnimationState> States = [];
    internal readonly List<StateTransition> Transitions = [];
    ImmutableArray<AnimationClip> clips = [];

    public ImmutableArray<AnimationClip> Clips => clips;
    internal int LayerCount { get; private set; }

    public StateMachine AddFloat(string name, float value = 0) => AddParameter(name, typeof(float), value);
    public StateMachine AddInteger(string name) => AddParameter(name, typeof(int), 0);
    public StateMachine AddBool(string name) => AddParameter(name, typeof(bool), 0);
    public StateMachine AddTrigger(string name) => AddParameter(name, typeof(void), 0);

    StateMachine AddParameter(string name, Type kind, float value)
    {
        if (IndexOfParameter(Maths.HashOf(name)) < 0) Parameters.Add(new(name, Maths.HashOf(name), kind, value));
        return this;
    }

    internal int IndexOfParameter(int hash)
    {
        for (int i = 0; i < Parameters.Count; i++)
            if (Parameters[i].Hash == hash) return i;
        return -1;
    }

    int RequireParameter(string parameter) => IndexOfParameter(Maths.HashOf(parameter)) is >= 0 and var index
        ? index : throw new ArgumentException($"The state machine has no parameter \"{parameter}\": add it first");

    /// <summary>"speed" names a parameter that multiplies the playback speed.</summary>
    public StateMachine AddState(string name, AnimationClip clip, string tag = "", string speed = "", int layer = 0)
    {
        Register(new(name, layer, tag, speed.Length > 0 ? RequireParameter(speed) : -1) { Clips = [(default, clip)] });
        return this;
    }

    public StateMachine AddBlendSpace(string name, string parameter, params (float at, AnimationClip clip)[] clips)
    {
        Register(new(name, 0, "", -1) { Clips = [.. clips.OrderBy(it => it.at).Select(it => (new Vector2(it.at, 0), it.clip))],
            BlendX = RequireParameter(parameter) });
        return this;
    }

    public StateMachine AddBlendSpace(string name, string x, string y, params (Vector2 at, AnimationClip clip)[] clips)
    {
        Register(new(name, 0, "", -1) { Clips = clips, BlendX = RequireParameter(x), BlendY = RequireParameter(y) });
        return this;
    }

    void Register(AnimationState state)
    {
        if (state.Clips.Length == 0) throw new ArgumentException($"The state \"{state.Name}\" has no clip");
        States.Add(state);
        LayerCount = Math.Max(LayerCount, state.Layer + 1);
        foreach (var (_, clip) in state.Clips)
            if (!clips.Contains(clip)) clips = clips.Add(clip);
    }

    internal int IndexOfState(string name, int layer = -1) => States.FindIndex(state => state.Name == name && (layer < 0 || state.Layer == layer));

    /// <summary>"from": "*" for any state. "when": conditions such as "Speed &gt; 3, JumpStart, !IsTired"; if empty, only time decides.
    /// "after": how much of the state must have passed, 1 = a whole clip. "inStep": the next clip starts at the current position.</summary>
    public StateMachine AddTransition(string from, string to, string when, float fade = 0.1f, float after = -1, string name = "", bool inStep = false)
    {
        var (start, end) = (from == "*" ? -1 : IndexOfState(from), IndexOfState(to));
        if (end < 0 || start < 0 && from != "*") throw new ArgumentException($"The transition from \"{from}\" to \"{to}\" needs both states: add them first");
        TransitionCondition[] conditions = [.. when.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries).Select(ParseCondition)];
        if (conditions.Length == 0 && after < 0) after = 1;
        Transitions.Add(new(start, end, conditions, fade, after, name, conditions.Any(it => it.Operator == 't'), inStep));
        return this;
    }

    TransitionCondition ParseCondition(string text)
    {
        foreach (var (sign, test) in (ReadOnlySpan<(string, char)>)[("!=", '#'), ("==", '='), (">", '>'), ("<", '<')])
        {
            int at = text.IndexOf(sign, StringComparison.Ordinal);
            if (at < 0) continue;
            return new(RequireParameter(text[..at].Trim()), test, float.Parse(text[(at + sign.Length)..], CultureInfo.InvariantCulture));
        }
        if (text[0] == '!') return new(RequireParameter(text[1..].Trim()), '=', 0);
        int index = RequireParameter(text);
        return new(index, Parameters[index].Type == typeof(void) ? 't' : '#', 0);
    }

    /// <summary>Each animator gets its own instance, set up by the given action.</summary>
    public StateMachine AddBehaviour<T>(string state, Action<T>? with = null) where T : StateBehaviour, new()
    {
        int index = IndexOfState(state);
        if (index < 0) throw new ArgumentException($"The state machine has no state \"{state}\"");
        States[index].Behaviours.Add(() =>
        {
            var it = new T();
            with?.Invoke(it);
            return it;
        });
        return this;
    }
}

internal sealed record StateMachineParameter(string Name, int Hash, Type Type, float DefaultValue);
internal sealed record TransitionCondition(int Parameter, char Operator, float Value);       // '>', '<', '=', '#' (not equal), 't' (trigger)
// From < 0: any
internal sealed record StateTransition(int From, int To, TransitionCondition[] Conditions, float FadeDuration, float MinProgress, string Name,
    bool HasTrigger, bool IsSynced);

internal sealed class AnimationState(string name, int layer, string tag, int speed)
{
    public readonly string Name = name, Tag = tag;
    public readonly int Hash = Maths.HashOf(name), Layer = layer, SpeedParameter = speed;
    public (Vector2 at, AnimationClip clip)[] Clips = [];                             // one, or a blend over one or two parameters
    public int BlendX = -1, BlendY = -1;
    public readonly List<Func<StateBehaviour>> Behaviours = [];
}
