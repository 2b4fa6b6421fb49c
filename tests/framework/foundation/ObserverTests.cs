using Engine;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Framework.Foundation;

public sealed class ObserverTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly List<string> told = [];
    public void Dispose() => game.Dispose();

    sealed class Ear(string name, List<string> told, Action? then = null) : IObserver
    {
        public void OnNotify(ISubject subject, object args)
        {
            told.Add(name);
            then?.Invoke();
        }
    }

    public sealed class Listener : SubjectObserver
    {
        public int Heard;
        public override void OnNotify(ISubject subject, object args) => Heard++;
    }

    [Fact]
    public void A_pass_follows_the_live_list()
    {
        var subject = new BaseSubject();
        Ear first = null!;
        first = new Ear("first", told, () =>
        {
            subject.UnregisterObserver(first);
            subject.RegisterObserver(new Ear("late", told));
        });
        subject.RegisterObserver(first);
        subject.RegisterObserver(first);
        subject.RegisterObserver(new Ear("second", told));
        subject.RegisterObserver(new Ear("third", told));

        subject.NotifyObservers(null);

        Assert.Equal(["first", "third", "late"], told);
    }

    [Fact]
    public void Wired_components_hear_their_subjects_until_they_are_destroyed()
    {
        var subject = new Node("Subject").Add<Subject>();
        var listener = new Node("Listener").Add<Listener>();
        listener.SubjectsList = [null!, subject];
        game.Frame();

        subject.NotifyObservers("news");
        EngineObject.DestroyNow(listener);
        subject.NotifyObservers("more");

        Assert.Equal(1, listener.Heard);
    }

    [Fact]
    public void Notifications_are_equal_when_they_share_their_arguments()
    {
        object[] args = [1];
        Assert.Equal(new Notification("A", args), new Notification("A", args));
        Assert.NotEqual(new Notification("A", args), new Notification("A", [1]));
    }
}
