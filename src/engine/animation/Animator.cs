using System.Collections.Immutable;

namespace Engine;

/// <summary>Animates the nodes below it with a state machine. Requests take effect in the frame's Animation step.</summary>
public sealed class Animator : Component
{
    static readonly LiveList<Animator> animators = new();

    readonly Dictionary<string, AnimationClip> replaced = [];
    readonly List<(int parameter, int layer)> consumed = [];                              // triggers that a layer consumed in this step
    StateMachine? stateMachine;
    AnimatorLayer[] layers = [];
    float[] values = [];
    BoneTransform[] pose = [], lowerPose = [];                                            // lowerPose: the layers below a partly weighted one
    Rig? rig;
    bool wasInactive;

    public StateMachine? StateMachine
    {
        get => stateMachine.IfExists();
        set
        {
            if (ReferenceEquals(stateMachine, value)) return;
            stateMachine = value;
            values = value is null ? [] : [.. value.Parameters.Select(it => it.DefaultValue)];
            Build();
        }
    }

    public float Speed { get; set; } = 1;                                                 // 0 pauses, negative plays backwards

    void Build() =>
        layers = stateMachine is null ? [] : [.. Enumerable.Range(0, stateMachine.LayerCount).Select(layer => new AnimatorLayer(this, stateMachine, layer))];

    internal override void CopyFrom(Component source, Func<object, object> counterpart)
    {
        var other = (Animator)source;
        StateMachine = other.stateMachine;
        foreach (var (name, clip) in other.replaced) replaced[name] = clip;
    }

    public bool HasParameter(Property p) => IndexOf(p) >= 0;
    public void Set(Property p, float value) => Put(p, value);
    public void Set(Property p, int value) => Put(p, value);
    public void Set(Property p, bool value) => Put(p, value ? 1 : 0);
    public void Trigger(Property trigger) => Put(trigger, 1);                             // stays set until a transition consumes it
    public void ClearTrigger(Property trigger) => Put(trigger, 0);
    public float GetFloat(Property p) => IndexOf(p) is >= 0 and var index ? values[index] : 0;
    public bool GetBool(Property p) => GetFloat(p) != 0;

    /// <summary>Triggers have the type void.</summary>
    public ImmutableArray<(string name, Type kind)> Parameters =>
        stateMachine is null ? [] : [.. stateMachine.Parameters.Select(it => (it.Name, it.Type))];

    int IndexOf(Property p)
    {
        if (stateMachine is null) return -1;
        if (values.Length < stateMachine.Parameters.Count) values = [.. values, .. stateMachine.Parameters.Skip(values.Length).Select(it => it.DefaultValue)];
        return stateMachine.IndexOfParameter(p.Hash);
    }

    void Put(Property p, float value)
    {
        if (IndexOf(p) is >= 0 and var index) values[index] = value;
    }

    internal float ValueOf(int parameter) => values[parameter];

    internal bool IsMet(TransitionCondition it, int layer) => it.Operator switch
    {
        '>' => values[it.Parameter] > it.Value,
        '<' => values[it.Parameter] < it.Value,
        '=' => values[it.Parameter] == it.Value,
        '#' => values[it.Parameter] != it.Value,
        _ => values[it.Parameter] != 0 || WasConsumedBelow(it.Parameter, layer),
    };

    // Each layer may respond to the same trigger.
    bool WasConsumedBelow(int parameter, int layer)
    {
        foreach (var (used, by) in consumed)
            if (used == parameter && by < layer) return true;
        return false;
    }

    internal void ConsumeTrigger(int trigger, int layer)
    {
        values[trigger] = 0;
        consumed.Add((trigger, layer));
    }

    /// <summary>The last call before the step wins. "at" is the position in the clip, 0 to 1.</summary>
    public void Play(string state, int layer = 0, float at = 0) => RequestState(state, layer, at, 0);
    public void Play(int state, int layer = 0, float at = 0)                              // a StateInfo.PathHash from GetState
    {
        if (stateMachine?.States.Find(it => it.Hash == state && it.Layer == layer) is { } known) RequestState(known.Name, layer, at, 0);
    }

    public void CrossFade(string state, float seconds) => RequestState(state, -1, 0, seconds);

    void RequestState(string state, int layer, float at, float fade)
    {
        if (stateMachine is null) return;
        int index = stateMachine.IndexOfState(state, layer);
        if (index < 0) index = stateMachine.IndexOfState(state);                          // in whichever layer has it
        if (index < 0) Log.Warning($"{this} has no state \"{state}\"");
        else layers[stateMachine.States[index].Layer].RequestState(index, at, fade);
    }

    /// <summary>Restarts from the initial states and looks up the nodes again.</summary>
    public void Restart()
    {
        rig = null;
        pose = [];
        foreach (var layer in layers) layer.Reset();
    }

    public int LayerCount => layers.Length;

    /// <summary>How much a layer overrides those below it, 0 to 1. The first layer always has full weight.</summary>
    public void SetWeight(int layer, float weight)
    {
        if (layer > 0 && layer < layers.Length) layers[layer].Weight = Math.Clamp(weight, 0, 1);
    }

    public StateInfo GetState(int layer = 0) => layer >= 0 && layer < layers.Length ? layers[layer].Info : default;
    public bool IsFading(int layer = 0) => layer >= 0 && layer < layers.Length && layers[layer].IsFading;
    public string TransitionName(int layer = 0) => IsFading(layer) ? layers[layer].TransitionName : "";

    public AnimationClip? Replacement(string clip) => replaced.GetValueOrDefault(clip).IfExists();

    /// <summary>Null restores the state machine's own clip.</summary>
    public void Replace(string clip, AnimationClip? with)
    {
        if (with is not { Exists: true }) replaced.Remove(clip);
        else replaced[clip] = with;
    }

    internal AnimationClip ResolveClip(AnimationClip clip) => replaced.Count > 0 && replaced.TryGetValue(clip.Name, out var other) && other.Exists ? other : clip;

    public T[] Behaviours<T>() where T : StateBehaviour => [.. layers.SelectMany(layer => layer.Behaviours).OfType<T>()];

    internal override void Activate()
    {
        if (wasInactive)
            foreach (var layer in layers) layer.Reset();                                  // restart when shown again
        wasInactive = false;
        animators.Add(this);
    }

    internal override void Deactivate()
    {
        wasInactive = !Node.ActiveInTree;
        animators.Remove(this);
    }

    /// <summary>Runs in the Animation step.</summary>
    internal static void StepAll()
    {
        foreach (var it in animators.Items)
            if (it is { IsDestroyQueuedInTree: false, stateMachine.IsDestroyed: false })
                try { it.Step(Time.Delta * it.Speed); }
                catch (Exception error) { Log.Error(error); }
    }

    void Step(float delta)
    {
        if (rig is null)
        {
            rig = new(Node);
            foreach (var clip in stateMachine!.Clips) rig.Bind(clip);
        }
        consumed.Clear();
        IndexOf(default);
        var steppedLayers = layers;
        foreach (var layer in steppedLayers) layer.Advance(delta);
        if (!ReferenceEquals(steppedLayers, layers)) return;                              // an event replaced the state machine
        rig.EnsureSize(ref pose);
        rig.RestPose.CopyTo(pose);
        foreach (var layer in steppedLayers)
        {
            if (layer.Weight < 1)
            {
                if (lowerPose.Length < pose.Length) lowerPose = new BoneTransform[pose.Length];
                pose.CopyTo(lowerPose, 0);
            }
            layer.Sample(rig, ref pose);
            for (int i = 0; layer.Weight < 1 && i < lowerPose.Length; i++) pose[i] = BoneTransform.Lerp(lowerPose[i], pose[i], layer.Weight);
        }
        rig.ApplyPose(pose);
    }
}
