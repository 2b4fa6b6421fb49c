using Engine;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Framework.Foundation;

public sealed class ObserverTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> log = [];
    public void Dispose() => game.Dispose();

    sealed class LoggingObserver(string name, List<string> log, Action? then = null) : IObserver
    {
        public void OnNotify(ISubject subject, object args)
        {
            log.Add(name);
            then?.Invoke();
        }
    }

    public sealed class Listener : SubjectObserver
    {
        public int Notifications;
        public override void OnNotify(ISubject subject, object args) => Notifications++;
    }

    [Fact]
    public void Observers_may_change_during_a_notification()
    {
        var subject = new BaseSubject();
        LoggingObserver first = null!;
        first = new LoggingObserver("first", log, () =>
        {
            subject.UnregisterObserver(first);
            subject.RegisterObserver(new LoggingObserver("late", log));
        });
        subject.RegisterObserver(first);
        subject.RegisterObserver(first);
        subject.RegisterObserver(new LoggingObserver("second", log));
        subject.RegisterObserver(new LoggingObserver("third", log));

        subject.NotifyObservers(null);

        Assert.Equal(["first", "third", "late"], log);
    }

    [Fact]
    public void Wired_components_are_notified_until_they_are_destroyed()
    {
        var subject = new Node("Subject").Add<Subject>();
        var listener = new Node("Listener").Add<Listener>();
        listener.SubjectsList = [null!, subject];
        game.Frame();

        subject.NotifyObservers("news");
        EngineObject.DestroyNow(listener);
        subject.NotifyObservers("more");

        Assert.Equal(1, listener.Notifications);
    }

    [Fact]
    public void Notifications_are_equal_when_they_share_their_arguments()
    {
        object[] args = [1];
        Assert.Equal(new Notification("A", args), new Notification("A", args));
        Assert.NotEqual(new Notification("A", args), new Notification("A", [1]));
    }
}
