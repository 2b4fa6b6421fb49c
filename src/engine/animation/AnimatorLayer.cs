namespace Engine;

/// <summary>One layer of an animator: its current state, the progress in it, and the fade into it.</summary>
internal sealed class AnimatorLayer
{
    const int MaxTransitions = 4;                                                         // per step, when each state leads on to another

    readonly Animator animator;
    readonly StateMachine machine;
    readonly int index;
    readonly Dictionary<int, StateBehaviour[]> behaviours = [];
    int current, requestedState = -1;
    float requestedProgress, requestedFade, progress, fadeDuration, fadeElapsed;
    int fadingState = -1;                                                                 // the state fading out; -1 when fading from a fixed pose
    float fadingProgress, fadingSpeed;
    float startProgress;                                                                  // progress at which a synced transition entered the state
    bool isFresh = true;
    bool hasFadeStartPose;                                                                // captured in this step already
    bool[] nodeMask = [];                                                                 // nodes that this layer's clips animate
    BoneTransform[] lastPose = [], fadeStartPose = [];                                    // the layer's latest pose; the pose it fades from
    readonly float[] weights;

    public AnimatorLayer(Animator animator, StateMachine stateMachine, int index)
    {
        (this.animator, this.machine, this.index) = (animator, stateMachine, index);
        current = EntryState;
        weights = new float[stateMachine.States.Max(state => state.Clips.Length)];
        for (int i = 0; i < stateMachine.States.Count; i++)
            if (stateMachine.States[i].Layer == index && stateMachine.States[i].Behaviours.Count > 0)
                behaviours[i] = [.. stateMachine.States[i].Behaviours.Select(make =>
                {
                    var it = make();
                    it.Animator = animator;
                    return it;
                })];
    }

    int EntryState => machine.States.FindIndex(state => state.Layer == index);
    AnimationState State => machine.States[current];

    public IEnumerable<StateBehaviour> Behaviours => behaviours.OrderBy(it => it.Key).SelectMany(it => it.Value);
    public float Weight = 1;
    public bool IsFading => fadeElapsed < fadeDuration;
    public string TransitionName { get; private set; } = "";

    public StateInfo Info
    {
        get
        {
            if (current < 0) return default;
            ComputeWeights();
            return new(State.Hash, State.Tag, index, progress, MainClip.Loops);
        }
    }

    public void Reset()
    {
        current = EntryState;
        requestedState = -1;
        progress = fadeDuration = fadeElapsed = 0;
        isFresh = true;
        TransitionName = "";
        lastPose = fadeStartPose = [];
    }

    public void RequestState(int state, float at, float seconds) => (requestedState, requestedProgress, requestedFade) = (state, at, seconds);

    public void Advance(float delta)
    {
        if (current < 0) return;
        fadeElapsed += MathF.Abs(delta);
        fadingProgress += delta * fadingSpeed;
        hasFadeStartPose = false;
        if (isFresh && requestedState < 0) Enter(current, 0, 0, "");
        else if (requestedState < 0)
        {
            AdvanceTime(delta);
            Notify(static (it, info) => it.OnUpdate(info));
        }
        for (int i = 0; i < MaxTransitions; i++)
        {
            if (requestedState >= 0)
            {
                int state = requestedState;
                requestedState = -1;
                Enter(state, requestedProgress, requestedFade, "");
            }
            else if (FindTransition() is { } transition)
            {
                float at = transition.IsSynced ? progress - MathF.Floor(progress) : 0;
                Enter(transition.To, at, transition.FadeDuration, transition.Name);
                startProgress = at;
            }
            else break;
        }
    }

    StateTransition? FindTransition()
    {
        for (int i = 0; i < machine.Transitions.Count; i++)
        {
            var transition = machine.Transitions[i];
            if (machine.States[transition.To].Layer != index || transition.From >= 0 && transition.From != current) continue;
            if (transition.From < 0 && transition.To == current && !transition.HasTrigger) continue;  // already in that state
            if (transition.MinProgress >= 0 && MathF.Abs(progress - startProgress) < transition.MinProgress) continue;
            bool holds = true;
            foreach (var condition in transition.Conditions) holds &= animator.IsMet(condition, index);
            if (!holds) continue;
            foreach (var condition in transition.Conditions)
                if (condition.Operator == 't') animator.ConsumeTrigger(condition.Parameter, index);
            return transition;
        }
        return null;
    }

    void Enter(int state, float at, float seconds, string name)
    {
        if (!isFresh) Notify(static (it, info) => it.OnExit(info));
        // The state fading out keeps playing, or legs would freeze at every transition. A fade that interrupts another starts from the visible pose.
        if (!hasFadeStartPose)
        {
            (fadingState, fadingProgress, fadingSpeed) = (isFresh || IsFading || state == current ? -1 : current, progress, Speed / MathF.Max(Length, 1e-3f));
            (fadeStartPose, lastPose) = (lastPose, fadeStartPose);
        }
        hasFadeStartPose = true;
        (fadeDuration, fadeElapsed, TransitionName) = (isFresh ? 0 : seconds, 0, name);
        (current, progress, startProgress, isFresh) = (state, at, 0, false);
        Notify(static (it, info) => it.OnEnter(info));
        ComputeWeights();
        var clip = MainClip;
        clip.FireEvents(animator.Node, at * clip.Length, at * clip.Length, true);
    }

    void Notify(Action<StateBehaviour, StateInfo> hook)
    {
        if (!behaviours.TryGetValue(current, out var all)) return;
        foreach (var it in all)
        {
            try { hook(it, Info); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    // Fires the events of each pass before the next one begins: they may request another state or reverse the direction.
    void AdvanceTime(float delta)
    {
        ComputeWeights();
        var clip = MainClip;
        float speed = Speed;
        float length = MathF.Max(Length, 1e-3f);
        float step = delta * speed / length;
        for (int passes = 0; step != 0 && passes < 8; passes++)
        {
            float pass = clip.Loops ? step > 0 ? MathF.Floor(progress) : MathF.Ceiling(progress) - 1 : 0;
            float end = step > 0 ? pass + 1 : pass;
            float from = progress;
            bool isAtEnd = step > 0 ? progress + step >= end : progress + step <= end;
            progress = isAtEnd ? end : progress + step;
            step -= progress - from;
            if (from != progress) clip.FireEvents(animator.Node, (from - pass) * clip.Length, (progress - pass) * clip.Length, false);
            if (!isAtEnd || !clip.Loops || requestedState >= 0) return;
            float newSpeed = Speed;
            if (newSpeed * speed <= 0) return;
            float begin = delta * speed > 0 ? 0 : clip.Length;
            clip.FireEvents(animator.Node, begin, begin, true);
            if (requestedState >= 0) return;
        }
    }

    float Speed => State.SpeedParameter < 0 ? 1 : animator.ValueOf(State.SpeedParameter);
    float Length { get; set; }
    AnimationClip MainClip { get; set; } = null!;

    // Computes the weight of each clip in a blend. Lengths are blended alike, so that hooves stay in step.
    void ComputeWeights()
    {
        var (clips, state) = (State.Clips, State);
        Array.Clear(weights);
        if (state.BlendX < 0 || clips.Length == 1) weights[0] = 1;
        else if (state.BlendY < 0) ComputeWeights1D(clips, animator.ValueOf(state.BlendX));
        else ComputeWeights2D(clips, new(animator.ValueOf(state.BlendX), animator.ValueOf(state.BlendY)));

        int max = 0;
        Length = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            Length += animator.ResolveClip(clips[i].clip).Length * weights[i];
            if (weights[i] > weights[max]) max = i;
        }
        MainClip = animator.ResolveClip(clips[max].clip);
    }

    void ComputeWeights1D((Vector2 at, AnimationClip clip)[] clips, float value)
    {
        int i = 0;
        while (i < clips.Length - 1 && clips[i + 1].at.X <= value) i++;
        if (i == clips.Length - 1 || value <= clips[0].at.X)
        {
            weights[i] = 1;
            return;
        }
        weights[i + 1] = (value - clips[i].at.X) / (clips[i + 1].at.X - clips[i].at.X);
        weights[i] = 1 - weights[i + 1];
    }

    // Nearer clips weigh more.
    void ComputeWeights2D((Vector2 at, AnimationClip clip)[] clips, Vector2 value)
    {
        float sum = 0f;
        for (int i = 0; i < clips.Length; i++)
        {
            // Gradient band interpolation: the weight falls to 0 where the value draws level with another clip.
            float share = 1f;
            for (int j = 0; j < clips.Length; j++)
            {
                var offset = clips[j].at - clips[i].at;
                if (i == j || offset.LengthSquared() < 1e-12f) continue;
                share = MathF.Min(share, 1 - Vector2.Dot(value - clips[i].at, offset) / offset.LengthSquared());
            }
            sum += weights[i] = MathF.Max(share, 0);
        }
        if (sum <= 0) weights[0] = sum = 1;
        for (int i = 0; i < clips.Length; i++) weights[i] /= sum;
    }

    float TimeIn(AnimationClip clip)
    {
        float at = clip.Loops ? progress - MathF.Floor(progress) : Math.Clamp(progress, 0, 1);
        return at * clip.Length;
    }

    public void Sample(Rig rig, ref BoneTransform[] pose)
    {
        if (current < 0) return;
        if (IsFading && fadingState >= 0)
        {
            rig.EnsureSize(ref fadeStartPose);
            pose.AsSpan(0, rig.Count).CopyTo(fadeStartPose);
            (current, fadingState, progress, fadingProgress) = (fadingState, current, fadingProgress, progress);
            SampleClips(rig, ref fadeStartPose);
            (current, fadingState, progress, fadingProgress) = (fadingState, current, fadingProgress, progress);
        }
        SampleClips(rig, ref pose);
        if (IsFading && fadeStartPose.Length > 0)
        {
            rig.EnsureSize(ref fadeStartPose);
            float t = Ease.InOutQuad.Evaluate(fadeElapsed / fadeDuration);
            if (index > 0 && nodeMask.Length < rig.Count) nodeMask = BuildMask(rig);
            for (int i = 0; i < rig.Count; i++)
                if (index == 0 || nodeMask[i]) pose[i] = BoneTransform.Lerp(fadeStartPose[i], pose[i], t);
        }
        rig.EnsureSize(ref lastPose);
        pose.AsSpan(0, rig.Count).CopyTo(lastPose);
    }

    void SampleClips(Rig rig, ref BoneTransform[] pose)
    {
        ComputeWeights();
        var clips = State.Clips;
        float sum = 0f;
        for (int i = 0; i < clips.Length; i++)
        {
            if (weights[i] <= 0) continue;
            sum += weights[i];
            var clip = animator.ResolveClip(clips[i].clip);
            rig.Sample(clip, TimeIn(clip), ref pose, weights[i] / sum);
        }
    }

    bool[] BuildMask(Rig rig)
    {
        bool[] marks = new bool[rig.Count];
        foreach (var state in machine.States)
            if (state.Layer == index)
                foreach (var (_, clip) in state.Clips)
                    foreach (int node in rig.Bind(animator.ResolveClip(clip)))
                        if (node >= 0) marks[node] = true;
        return marks;
    }
}
