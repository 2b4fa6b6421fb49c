namespace Engine;

/// <summary>The steps of a frame, in their order.</summary>
internal enum Step
{
    Clock, Posted, Input, FirstFrame, Frame, Routines, Tweens, Motion, Late, Contacts, Layout, Effects, Draw, EndOfFrame, Destruction, Present
}

/// <summary>What the parts of this layer do in each step. A part hangs itself in with one line here.</summary>
internal static class Steps
{
    static readonly List<Action>[] work = [.. Enum.GetValues<Step>().Select(_ => new List<Action>())];

    static Steps()
    {
        Add(Step.Clock, Time.Advance);
        Add(Step.Clock, static () => Speaker.Follow(Time.RealDelta));
        Add(Step.Posted, Messages.Deliver);
        Add(Step.Input, Input.Take);
        Add(Step.FirstFrame, Life.StartNewcomers);
        Add(Step.Frame, Life.CallFrames);
        Add(Step.Routines, Routine.StepAll);
        Add(Step.Tweens, Tween.StepAll);
        Add(Step.Motion, Animator.StepAll);
        Add(Step.Motion, ClipPlayer.StepAll);
        Add(Step.Late, Life.CallLateFrames);
        Add(Step.Layout, Canvases.Layout.Step);
        Add(Step.Effects, Hair.StepAll);
        Add(Step.Effects, Particles.StepAll);
        Add(Step.Effects, Trail.StepAll);
        Add(Step.Contacts, Contacts.Step);
        Add(Step.Draw, Drawing.Frame);
        Add(Step.EndOfFrame, Routine.StepAtEnd);
        Add(Step.EndOfFrame, Shots.Shoot);
        Add(Step.Destruction, Life.CarryOut);
        Add(Step.Destruction, Scenes.Leave);
        Add(Step.Destruction, Tidying.All);
        Add(Step.Destruction, () => Prefs.WriteSoon());
    }

    public static void Add(Step step, Action action) => work[(int)step].Add(action);

    /// <summary>One failing part must not take the others with it.</summary>
    public static void Run(Step step)
    {
        var actions = work[(int)step];
        for (int i = 0; i < actions.Count; i++)
        {
            try { actions[i](); }
            catch (Exception error) { Log.Error(error); }
        }
    }
}
