namespace Engine;

/// <summary>One layer of an animator: the state it is in, how far it is, and the fade into it.</summary>
internal sealed class AnimatorLayer
{
    const int MostChanges = 4;                                                            // states entered in one step, when each asks for another

    readonly Animator animator;
    readonly Machine machine;
    readonly int index;
    readonly Dictionary<int, StateBehaviour[]> behaviours = [];
    int current, asked = -1;
    float askedAt, askedFade, part, fade, faded;
    int left = -1;                                                                        // the state that fades out; -1 when only its picture does
    float leftPart, leftPace;
    float begun;                                                                          // the part at which a state that goes on in step began
    bool isFresh = true;
    bool hasBefore;                                                                       // taken in this step already
    bool[] own = [];                                                                      // the nodes that this layer's clips move
    Placement[] shown = [], before = [];                                                  // the layer's own pose; where the fade began
    readonly float[] shares;

    public AnimatorLayer(Animator animator, Machine machine, int index)
    {
        (this.animator, this.machine, this.index) = (animator, machine, index);
        current = First;
        shares = new float[machine.States.Max(state => state.Motion.Length)];
        for (int i = 0; i < machine.States.Count; i++)
            if (machine.States[i].Layer == index && machine.States[i].Behaviours.Count > 0)
                behaviours[i] = [.. machine.States[i].Behaviours.Select(make =>
                {
                    var it = make();
                    it.Animator = animator;
                    return it;
                })];
    }

    int First => machine.States.FindIndex(state => state.Layer == index);
    MachineState State => machine.States[current];

    public IEnumerable<StateBehaviour> Behaviours => behaviours.OrderBy(it => it.Key).SelectMany(it => it.Value);
    public float Weight = 1;
    public bool IsFading => faded < fade;
    public string FadeName { get; private set; } = "";

    public StateNow Now
    {
        get
        {
            if (current < 0) return default;
            Weigh();
            return new(State.Hash, State.Tag, index, part, Length, Main.Loops);
        }
    }

    public void Reset()
    {
        current = First;
        asked = -1;
        part = fade = faded = 0;
        isFresh = true;
        FadeName = "";
        shown = before = [];
    }

    public void Ask(int state, float at, float seconds) => (asked, askedAt, askedFade) = (state, at, seconds);

    public void Advance(float delta)
    {
        if (current < 0) return;
        faded += MathF.Abs(delta);
        leftPart += delta * leftPace;
        hasBefore = false;
        if (isFresh && asked < 0) Enter(current, 0, 0, "");
        else if (asked < 0)
        {
            Move(delta);
            Tell(static (it, now) => it.OnStay(now));
        }
        for (int i = 0; i < MostChanges; i++)
        {
            if (asked >= 0)
            {
                int state = asked;
                asked = -1;
                Enter(state, askedAt, askedFade, "");
            }
            else if (Find() is { } link)
            {
                float at = link.InStep ? part - MathF.Floor(part) : 0;
                Enter(link.To, at, link.Fade, link.Name);
                begun = at;
            }
            else break;
        }
    }

    MachineLink? Find()
    {
        for (int i = 0; i < machine.Links.Count; i++)
        {
            var link = machine.Links[i];
            if (machine.States[link.To].Layer != index || link.From >= 0 && link.From != current) continue;
            if (link.From < 0 && link.To == current && !link.HasTrigger) continue;        // it is there already
            if (link.After >= 0 && MathF.Abs(part - begun) < link.After) continue;
            bool holds = true;
            foreach (var condition in link.When) holds &= animator.Holds(condition, index);
            if (!holds) continue;
            foreach (var condition in link.When)
                if (condition.Test == 't') animator.Use(condition.Parameter, index);
            return link;
        }
        return null;
    }

    void Enter(int state, float at, float seconds, string name)
    {
        if (!isFresh) Tell(static (it, now) => it.OnLeave(now));
        // What fades out goes on meanwhile, or legs would stand still at every change. Fades that interrupt another begin from what is seen.
        if (!hasBefore)
        {
            (left, leftPart, leftPace) = (isFresh || IsFading || state == current ? -1 : current, part, Pace / MathF.Max(Length, 1e-3f));
            (before, shown) = (shown, before);
        }
        hasBefore = true;
        (fade, faded, FadeName) = (isFresh ? 0 : seconds, 0, name);
        (current, part, begun, isFresh) = (state, at, 0, false);
        Tell(static (it, now) => it.OnEnter(now));
        Weigh();
        var clip = Main;
        clip.Fire(animator.Node, at * clip.Length, at * clip.Length, true);
    }

    void Tell(Action<StateBehaviour, StateNow> hook)
    {
        if (!behaviours.TryGetValue(current, out var all)) return;
        foreach (var it in all)
        {
            try { hook(it, Now); }
            catch (Exception error) { Log.Error(error); }
        }
    }

    // Each pass ends with its events before the next one begins; they may ask for another state or turn the direction.
    void Move(float delta)
    {
        Weigh();
        var clip = Main;
        float pace = Pace;
        float length = MathF.Max(Length, 1e-3f);
        float way = delta * pace / length;
        for (int passes = 0; way != 0 && passes < 8; passes++)
        {
            float pass = clip.Loops ? way > 0 ? MathF.Floor(part) : MathF.Ceiling(part) - 1 : 0;
            float end = way > 0 ? pass + 1 : pass;
            float from = part;
            bool isAtEnd = way > 0 ? part + way >= end : part + way <= end;
            part = isAtEnd ? end : part + way;
            way -= part - from;
            if (from != part) clip.Fire(animator.Node, (from - pass) * clip.Length, (part - pass) * clip.Length, false);
            if (!isAtEnd || !clip.Loops || asked >= 0) return;
            float now = Pace;
            if (now * pace <= 0) return;
            float begin = delta * pace > 0 ? 0 : clip.Length;
            clip.Fire(animator.Node, begin, begin, true);
            if (asked >= 0) return;
        }
    }

    float Pace => State.Speed < 0 ? 1 : animator.ValueOf(State.Speed);
    float Length { get; set; }
    Clip Main { get; set; } = null!;

    // How much of each clip of a blend is seen; their lengths mix alike, so that hooves stay in step.
    void Weigh()
    {
        var (motion, state) = (State.Motion, State);
        Array.Clear(shares);
        if (state.X < 0 || motion.Length == 1) shares[0] = 1;
        else if (state.Y < 0) WeighLine(motion, animator.ValueOf(state.X));
        else WeighPlane(motion, new(animator.ValueOf(state.X), animator.ValueOf(state.Y)));

        int most = 0;
        Length = 0;
        for (int i = 0; i < motion.Length; i++)
        {
            Length += animator.Played(motion[i].clip).Length * shares[i];
            if (shares[i] > shares[most]) most = i;
        }
        Main = animator.Played(motion[most].clip);
    }

    void WeighLine((Vector2 at, Clip clip)[] motion, float value)
    {
        int i = 0;
        while (i < motion.Length - 1 && motion[i + 1].at.X <= value) i++;
        if (i == motion.Length - 1 || value <= motion[0].at.X)
        {
            shares[i] = 1;
            return;
        }
        shares[i + 1] = (value - motion[i].at.X) / (motion[i + 1].at.X - motion[i].at.X);
        shares[i] = 1 - shares[i + 1];
    }

    // The nearer, the more.
    void WeighPlane((Vector2 at, Clip clip)[] motion, Vector2 value)
    {
        float sum = 0f;
        for (int i = 0; i < motion.Length; i++)
        {
            // A clip counts until another one lies right between it and the value.
            float share = 1f;
            for (int j = 0; j < motion.Length; j++)
            {
                var way = motion[j].at - motion[i].at;
                if (i == j || way.LengthSquared() < 1e-12f) continue;
                share = MathF.Min(share, 1 - Vector2.Dot(value - motion[i].at, way) / way.LengthSquared());
            }
            sum += shares[i] = MathF.Max(share, 0);
        }
        if (sum <= 0) shares[0] = sum = 1;
        for (int i = 0; i < motion.Length; i++) shares[i] /= sum;
    }

    float TimeIn(Clip clip)
    {
        float at = clip.Loops ? part - MathF.Floor(part) : Math.Clamp(part, 0, 1);
        return at * clip.Length;
    }

    public void Sample(Rig rig, ref Placement[] pose)
    {
        if (current < 0) return;
        if (IsFading && left >= 0)
        {
            rig.Fit(ref before);
            pose.AsSpan(0, rig.Count).CopyTo(before);
            (current, left, part, leftPart) = (left, current, leftPart, part);
            Mix(rig, ref before);
            (current, left, part, leftPart) = (left, current, leftPart, part);
        }
        Mix(rig, ref pose);
        if (IsFading && before.Length > 0)
        {
            rig.Fit(ref before);
            float t = Ease.InOutQuad.At(faded / fade);
            if (index > 0 && own.Length < rig.Count) own = Mark(rig);
            for (int i = 0; i < rig.Count; i++)
                if (index == 0 || own[i]) pose[i] = Placement.Blend(before[i], pose[i], t);
        }
        rig.Fit(ref shown);
        pose.AsSpan(0, rig.Count).CopyTo(shown);
    }

    void Mix(Rig rig, ref Placement[] pose)
    {
        Weigh();
        var motion = State.Motion;
        float sum = 0f;
        for (int i = 0; i < motion.Length; i++)
        {
            if (shares[i] <= 0) continue;
            sum += shares[i];
            var clip = animator.Played(motion[i].clip);
            rig.Sample(clip, TimeIn(clip), ref pose, shares[i] / sum);
        }
    }

    bool[] Mark(Rig rig)
    {
        bool[] marks = new bool[rig.Count];
        foreach (var state in machine.States)
            if (state.Layer == index)
                foreach (var (_, clip) in state.Motion)
                    foreach (int node in rig.Bind(animator.Played(clip)))
                        if (node >= 0) marks[node] = true;
        return marks;
    }
}
