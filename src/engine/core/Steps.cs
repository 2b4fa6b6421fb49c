namespace Engine;

/// <summary>The steps of a frame, in order.</summary>
internal enum Step
{
    Clock, Posted, Input, FirstFrame, Frame, Coroutines, Tweens, Animation, LateFrame, Contacts, Layout, Effects, Draw, EndOfFrame, Destruction, Present
}

/// <summary>What the engine does in each step. Each part registers itself with one line here.</summary>
internal static class Steps
{
    static readonly List<Action>[] work = [.. Enum.GetValues<Step>().Select(_ => new List<Action>())];

    static Steps()
    {
        Add(Step.Clock, Time.Advance);
        Add(Step.Clock, static () => AudioOutput.Update(Time.RealDelta));
        Add(Step.Posted, MainThread.RunPosted);
        Add(Step.Input, Input.Process);
        Add(Step.FirstFrame, Lifecycle.StartQueued);
        Add(Step.Frame, Lifecycle.CallFrames);
        Add(Step.Coroutines, Coroutine.StepAll);
        Add(Step.Tweens, Tween.StepAll);
        Add(Step.Animation, Animator.StepAll);
        Add(Step.Animation, AnimationPlayer.StepAll);
        Add(Step.LateFrame, Lifecycle.CallLateFrames);
        Add(Step.Layout, Canvases.Layout.Step);
        Add(Step.Effects, Hair.StepAll);
        Add(Step.Effects, Particles.StepAll);
        Add(Step.Effects, Trail.StepAll);
        Add(Step.Contacts, CollisionWorld.Step);
        Add(Step.Draw, RenderPipeline.RenderFrame);
        Add(Step.EndOfFrame, Coroutine.StepAtEnd);
        Add(Step.EndOfFrame, Screenshots.Capture);
        Add(Step.Destruction, Lifecycle.FlushDestroyQueue);
        Add(Step.Destruction, Scenes.FinishUnloading);
        Add(Step.Destruction, Compaction.Run);
        Add(Step.Destruction, () => Prefs.AutoSave());
    }

    public static void Add(Step step, Action action) => work[(int)step].Add(action);

    /// <summary>One failing part must not stop the others.</summary>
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
