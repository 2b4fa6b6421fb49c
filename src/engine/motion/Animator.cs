using System.Collections.Immutable;

namespace Engine;

/// <summary>Lets a machine move the nodes below. What is asked for happens in the step Motion of the frame.</summary>
public sealed class Animator : Component
{
    static readonly LiveList<Animator> animators = new();

    readonly Dictionary<string, Clip> replaced = [];
    readonly List<(int parameter, int layer)> used = [];                                  // triggers that a layer took in this step
    Machine? machine;
    AnimatorLayer[] layers = [];
    float[] values = [];
    Placement[] pose = [], below = [];                                                    // below: what a half-seen layer covers
    Rig? rig;
    bool wasInactive;

    public Machine? Machine
    {
        get => machine.IfExists();
        set
        {
            if (ReferenceEquals(machine, value)) return;
            machine = value;
            values = value is null ? [] : [.. value.Parameters.Select(it => it.First)];
            Build();
        }
    }

    public float Speed { get; set; } = 1;                                                 // 0 pauses, below 0 runs backwards

    void Build() =>
        layers = machine is null ? [] : [.. Enumerable.Range(0, machine.LayerCount).Select(layer => new AnimatorLayer(this, machine, layer))];

    internal override void CopyFrom(Component source, Func<object, object> counterpart)
    {
        var other = (Animator)source;
        Machine = other.machine;
        foreach (var (name, clip) in other.replaced) replaced[name] = clip;
    }

    public bool Has(Property p) => IndexOf(p) >= 0;
    public void Set(Property p, float value) => Put(p, value);
    public void Set(Property p, int value) => Put(p, value);
    public void Set(Property p, bool value) => Put(p, value ? 1 : 0);
    public void Pull(Property trigger) => Put(trigger, 1);                                // stays until a link uses it
    public void Release(Property trigger) => Put(trigger, 0);
    public float Number(Property p) => IndexOf(p) is >= 0 and var index ? values[index] : 0;
    public bool Flag(Property p) => Number(p) != 0;

    /// <summary>Triggers have the kind void.</summary>
    public ImmutableArray<(string name, Type kind)> Parameters =>
        machine is null ? [] : [.. machine.Parameters.Select(it => (it.Name, it.Kind))];

    int IndexOf(Property p)
    {
        if (machine is null) return -1;
        if (values.Length < machine.Parameters.Count) values = [.. values, .. machine.Parameters.Skip(values.Length).Select(it => it.First)];
        return machine.IndexOf(p.Hash);
    }

    void Put(Property p, float value)
    {
        if (IndexOf(p) is >= 0 and var index) values[index] = value;
    }

    internal float ValueOf(int parameter) => values[parameter];

    internal bool Holds(MachineCondition it, int layer) => it.Test switch
    {
        '>' => values[it.Parameter] > it.Value,
        '<' => values[it.Parameter] < it.Value,
        '=' => values[it.Parameter] == it.Value,
        '#' => values[it.Parameter] != it.Value,
        _ => values[it.Parameter] != 0 || WasUsedBelow(it.Parameter, layer),
    };

    // Every layer may answer the same trigger.
    bool WasUsedBelow(int parameter, int layer)
    {
        foreach (var (used, by) in used)
            if (used == parameter && by < layer) return true;
        return false;
    }

    internal void Use(int trigger, int layer)
    {
        values[trigger] = 0;
        used.Add((trigger, layer));
    }

    /// <summary>The last call before the step wins. "at": part of the clip, 0 to 1.</summary>
    public void Play(string state, int layer = 0, float at = 0) => Ask(state, layer, at, 0);
    public void Play(int state, int layer = 0, float at = 0)                              // a "Path" that "Now" told before
    {
        if (machine?.States.Find(it => it.Hash == state && it.Layer == layer) is { } known) Ask(known.Name, layer, at, 0);
    }

    public void Fade(string state, float seconds) => Ask(state, -1, 0, seconds);

    void Ask(string state, int layer, float at, float fade)
    {
        if (machine is null) return;
        int index = machine.StateOf(state, layer);
        if (index < 0) index = machine.StateOf(state);                                    // whichever layer holds it
        if (index < 0) Log.Warning($"{this} has no state \"{state}\"");
        else layers[machine.States[index].Layer].Ask(index, at, fade);
    }

    /// <summary>From the first states again; looks for its nodes anew.</summary>
    public void Restart()
    {
        rig = null;
        pose = [];
        foreach (var layer in layers) layer.Reset();
    }

    public int Layers => layers.Length;

    /// <summary>How much a layer covers of those below it, 0 to 1. The first one always counts whole.</summary>
    public void SetWeight(int layer, float weight)
    {
        if (layer > 0 && layer < layers.Length) layers[layer].Weight = Math.Clamp(weight, 0, 1);
    }

    public StateNow Now(int layer = 0) => layer >= 0 && layer < layers.Length ? layers[layer].Now : default;
    public bool IsFading(int layer = 0) => layer >= 0 && layer < layers.Length && layers[layer].IsFading;
    public string FadeName(int layer = 0) => IsFading(layer) ? layers[layer].FadeName : ""; // that of the running link

    public Clip? Replacement(string clip) => replaced.GetValueOrDefault(clip).IfExists();

    /// <summary>Null: the machine's own clip again.</summary>
    public void Replace(string clip, Clip? with)
    {
        if (with is not { Exists: true }) replaced.Remove(clip);
        else replaced[clip] = with;
    }

    internal Clip Played(Clip clip) => replaced.Count > 0 && replaced.TryGetValue(clip.Name, out var other) && other.Exists ? other : clip;

    public T[] Behaviours<T>() where T : StateBehaviour => [.. layers.SelectMany(layer => layer.Behaviours).OfType<T>()];

    internal override void WentLive()
    {
        if (wasInactive)
            foreach (var layer in layers) layer.Reset();                                  // shown again: from the beginning
        wasInactive = false;
        animators.Add(this);
    }

    internal override void WentStill()
    {
        wasInactive = !Node.ActiveInTree;
        animators.Remove(this);
    }

    /// <summary>The step Motion.</summary>
    internal static void StepAll()
    {
        foreach (var it in animators.Items)
            if (it is { IsHushed: false, machine.IsGone: false })
                try { it.Step(Time.Delta * it.Speed); }
                catch (Exception error) { Log.Error(error); }
    }

    void Step(float delta)
    {
        if (rig is null)
        {
            rig = new(Node);
            foreach (var clip in machine!.Clips) rig.Bind(clip);
        }
        used.Clear();
        IndexOf(default);
        var now = layers;
        foreach (var layer in now) layer.Advance(delta);
        if (!ReferenceEquals(now, layers)) return;                                        // an event changed the machine
        rig.Fit(ref pose);
        rig.Rest.CopyTo(pose);
        foreach (var layer in now)
        {
            if (layer.Weight < 1)
            {
                if (below.Length < pose.Length) below = new Placement[pose.Length];
                pose.CopyTo(below, 0);
            }
            layer.Sample(rig, ref pose);
            for (int i = 0; layer.Weight < 1 && i < below.Length; i++) pose[i] = Placement.Blend(below[i], pose[i], layer.Weight);
        }
        rig.Show(pose);
    }
}
