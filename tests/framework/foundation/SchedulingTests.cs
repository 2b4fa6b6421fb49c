using System.Collections;
using Engine;
using Vorel.Pausing;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora.Tests.Framework.Foundation;

public sealed class SchedulingTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> log = [];
    public void Dispose() => game.Dispose();

    public sealed class Worker : Component
    {
        public Action? Work;
        protected override void OnFrame() => Work?.Invoke();
    }

    [Fact]
    public void One_update_runner_exists_from_the_start()
    {
        Assert.Same(UpdateRunner.Instance, Assert.Single(Node.FindEverywhere<UpdateRunner>()));
        Assert.Equal("Update Runner", UpdateRunner.Instance.Node.Name);
    }

    [Fact]
    public void One_frame_later_means_the_next_frame()
    {
        var worker = new Node("Worker").Add<Worker>();
        game.Frame();
        worker.Work = () =>
        {
            worker.Work = null;
            int startFrame = Time.Frame;
            DelayCall.ByOneFrame(() =>
            {
                log.Add($"{Time.Frame - startFrame}");
                DelayCall.ByOneFrame(() => log.Add($"{Time.Frame - startFrame}"));
            });
        };
        game.Frame(5);
        Assert.Equal(["1", "2"], log);
    }

    [Fact]
    public void A_failing_call_ends_its_batch_and_is_logged()
    {
        DelayCall.ByOneFrame(() => log.Add("first"));
        DelayCall.ByOneFrame(() => throw new InvalidOperationException("broken"));
        DelayCall.ByOneFrame(() => log.Add("third"));
        game.Frame(3);
        Assert.Equal(["first"], log);
        Assert.Contains("broken", Assert.Single(game.Errors));
    }

    [Fact]
    public void Timed_calls_reuse_slots_and_can_be_cancelled()
    {
        Assert.Equal(1, DelayCall.BySeconds(0.1f, () => log.Add("a")));
        int cancelled = DelayCall.BySeconds(0.2f, () => log.Add("b"));
        DelayCall.BySeconds(0.3f, () => log.Add("c"), "tag");
        DelayCall.BySeconds(0.3f, () => log.Add("d"), "tag");
        DelayCall.BySeconds(0.3f, () => throw new InvalidOperationException());
        DelayCall.BySeconds(0.3f, () => log.Add("e"));
        Assert.True(DelayCall.CancelWithID(cancelled));
        Assert.False(DelayCall.CancelWithID(cancelled));
        Assert.False(DelayCall.CancelWithTag(""));
        Assert.True(DelayCall.CancelWithTag("tag"));
        game.Seconds(0.2f);
        DelayCall.BySeconds(0.05f, () => log.Add("f"));
        game.Seconds(0.3f);
        Assert.Equal(["a", "f", "e"], log);
        Assert.Contains("[Non-Debug Build]", game.Errors[0]);
    }

    [Fact]
    public void A_delayed_call_may_cancel_and_reschedule_itself()
    {
        void Again()
        {
            log.Add("again");
            DelayCall.CancelWithTag("tag");
            if (log.Count < 3) DelayCall.BySeconds(0.1f, Again, "tag");
        }
        DelayCall.BySeconds(0.1f, Again, "tag");
        game.Seconds(1);
        Assert.Equal(3, log.Count);
    }

    sealed class Ticker(float time) : Vorel.Utilities.Timer(time)
    {
        public override float DeltaTime => 0.4f;
    }

    [Fact]
    public void A_timer_finishes_once_and_reports_its_overshoot()
    {
        var timer = new Ticker(1) { OnUpdate = () => log.Add("tick"), OnDone = () => log.Add("done"), OnTimerDone = _ => log.Add("timer") };
        timer.Update();
        timer.Start();
        for (int i = 0; i < 5; i++) timer.Update();
        Assert.Equal(["tick", "tick", "done", "timer"], log);
        Assert.Equal(0.2f, timer.DoneTimeOver, 1e-5f);
        Assert.True(timer is { IsDone: true, IsStarted: false, TimeLeft: 0, Ratio: 1 });

        timer.Pause();
        timer.Stop();
        Assert.True(timer is { IsDone: false, IsPaused: true, TimeLeft: 1 });
        timer.Resume();
        Assert.True(timer.IsStarted);
        timer.IsHandlingPauseManager = true;
        PauseManager.Instance.Pause();
        timer.Update();
        Assert.Equal(1, timer.TimeLeft);
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 5)]
    public void A_pausable_coroutine_stops_while_paused(bool isPausable, int stepsWhilePaused)
    {
        int steps = 0;
        IEnumerator Step()
        {
            steps++;
            yield return null;
        }
        IEnumerator Count()
        {
            while (true) yield return Step();
        }
        var routine = new Node("Worker").Add<Worker>().StartStoppableCoroutine(Count(), isPausable);
        game.Frame(3);
        PauseManager.Instance.Pause();
        int before = steps;
        game.Frame(5);
        Assert.Equal(stepsWhilePaused, steps - before);

        PauseManager.Instance.Resume();
        game.Frame();
        Assert.True(steps > before);
        routine.Stop();
        before = steps;
        game.Frame(3);
        Assert.Equal(before, steps);
    }

    public sealed class Pausable : PausableBehaviour
    {
        public List<string> Lines = [];
        protected override void OnPaused() => Lines.Add($"paused {PauseManager.Instance.IsPaused}");
        protected override void OnResumed() => Lines.Add($"resumed {PauseManager.Instance.IsPaused}");
    }

    sealed class Owner(List<string> log) : IPausable
    {
        public void OnPause() => log.Add($"owner {PauseManager.Instance.IsPaused}");
        public void OnResume() => log.Add($"owner again {PauseManager.Instance.IsPaused}");
    }

    [Fact]
    public void Pausing_notifies_each_object_once_and_in_order()
    {
        Assert.False(new WaitIfPaused().MoveNext());
        Assert.True(PauseManager.IsInstanceNull);
        var behaviour = new Node("Pausable").Add<Pausable>();
        behaviour.Lines = log;
        behaviour.Enabled = false;
        behaviour.Enabled = true;
        var registration = new PausableComponent(new Owner(log));

        PauseManager.Instance.Pause();
        PauseManager.Instance.Pause();
        Assert.True(new WaitIfPaused().MoveNext());
        PauseManager.Instance.Resume();
        PauseManager.Instance.Resume();
        Assert.Equal(["paused False", "owner True", "owner again True", "resumed False"], log);

        registration.Unregister();
        Assert.Throws<ArgumentException>(() => new PausableComponent("no owner"));
    }
}
