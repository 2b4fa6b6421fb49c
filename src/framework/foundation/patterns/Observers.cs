// Subjects notify their observers in the order of registration.

namespace Vorel.Patterns.Observer;

public interface ISubject
{
    void RegisterObserver(IObserver observer);
    void UnregisterObserver(IObserver observer);
    void NotifyObservers(object? args);
}

public interface IObserver
{
    // The argument can be null. An implementation that expects this declares it as "object?".
    void OnNotify(ISubject subject, object args);
}

public class BaseSubject : ISubject
{
    public ISubject Subject { get; }
    public List<IObserver> ObserverList { get; } = [];

    public BaseSubject() => Subject = this;
    public BaseSubject(ISubject subject) => Subject = subject;

    public virtual void RegisterObserver(IObserver observer)
    {
        if (!ObserverList.Contains(observer)) ObserverList.Add(observer);
    }

    public virtual void UnregisterObserver(IObserver observer) => ObserverList.Remove(observer);

    public virtual void NotifyObservers(object? args)
    {
        // By index, with the current count: an observer added during the loop is still notified.
        for (int i = 0; i < ObserverList.Count; i++)
            ObserverList[i].IfExists()?.OnNotify(Subject, args!);
    }
}

public class Subject : Component, ISubject
{
    BaseSubject? subject;
    BaseSubject Inner => subject ??= new BaseSubject(this);

    public virtual void RegisterObserver(IObserver observer) => Inner.RegisterObserver(observer);
    public virtual void UnregisterObserver(IObserver observer) => Inner.UnregisterObserver(observer);
    public virtual void NotifyObservers(object? args) => Inner.NotifyObservers(args);

    protected override void OnDestroyed() => subject = null;
}

public class Observer : Component, IObserver
{
    [Stored] public List<Subject>? SubjectsList = [];

    public virtual void OnNotify(ISubject subject, object args) { }

    protected override void OnFirstFrame() => RegisterSubjectsList();

    protected override void OnDestroyed()
    {
        SubjectsList?.Clear();
        SubjectsList = null;
    }

    protected virtual void RegisterSubjectsList() => SubjectLists.Register(SubjectsList, this);
}

public class SubjectObserver : Subject, IObserver
{
    [Stored] public List<Subject>? SubjectsList = [];

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        SubjectsList?.Clear();
        SubjectsList = null;
    }

    public virtual void OnNotify(ISubject subject, object args) { }

    protected override void OnFirstFrame() => RegisterSubjectsList();

    protected virtual void RegisterSubjectsList() => SubjectLists.Register(SubjectsList, this);
}

static class SubjectLists
{
    internal static void Register(List<Subject>? subjects, IObserver observer)
    {
        if (subjects == null) return;
        foreach (var subject in subjects)
            subject?.RegisterObserver(observer);
    }
}
