// Commands that can be undone and redone.
namespace Vorel.Commands;

public interface ICommand : IDisposable
{
    void Execute();
    void Revert();
}

public interface IAsyncCommand : ICommand
{
    event Action<IAsyncCommand>? Executed;
    event Action<IAsyncCommand>? Reverted;
}

public interface ICommandInvoker
{
    bool HasNext { get; }
    bool HasPrevious { get; }
    void Clear();
    void Execute(ICommand command);
    ICommand? ExecuteNext();
    ICommand? RevertPrevious();
}

public class CommandInvoker : ICommandInvoker
{
    readonly Stack<ICommand> undo = new();
    readonly Stack<ICommand> redo = new();

    public virtual bool HasNext => redo.Count > 0;
    public virtual bool HasPrevious => undo.Count > 0;

    public virtual void Clear()
    {
        while (redo.TryPop(out var command)) command.Dispose();
        while (undo.TryPop(out var command)) command.Dispose();
    }

    public virtual void Execute(ICommand command)
    {
        ArgumentNullException.ThrowIfNull(command);
        command.Execute();
        undo.Push(command);
        redo.Clear();
    }

    public virtual ICommand? ExecuteNext()
    {
        if (!redo.TryPop(out var command)) return null;
        command.Execute();
        undo.Push(command);
        return command;
    }

    public virtual ICommand? RevertPrevious()
    {
        if (!undo.TryPop(out var command)) return null;
        command.Revert();
        redo.Push(command);
        return command;
    }
}

/// <summary>Sets a value, and restores the previous one when reverted.</summary>
public abstract class SetValueCommand<TReceiver, TValue> : ICommand where TReceiver : class
{
    TReceiver? receiver;
    TValue? next;
    TValue? previous;

    protected SetValueCommand(TReceiver receiver, TValue value)
    {
        ArgumentNullException.ThrowIfNull(receiver);
        this.receiver = receiver;
        next = value;
    }

    public virtual void Execute()
    {
        previous = GetValue(receiver!);
        SetValue(receiver!, next!);
    }

    public virtual void Revert() => SetValue(receiver!, previous!);

    public virtual void Dispose()
    {
        next = default;
        receiver = null;
    }

    protected abstract TValue GetValue(TReceiver receiver);
    protected abstract void SetValue(TReceiver receiver, TValue value);
}

public class SetPrivateValueCommand<TReceiver, TValue> : SetValueCommand<TReceiver, TValue> where TReceiver : class
{
    Func<TValue>? getter;
    Action<TValue>? setter;

    public SetPrivateValueCommand(TReceiver receiver, TValue value, Func<TValue> getter, Action<TValue> setter) : base(receiver, value)
    {
        ArgumentNullException.ThrowIfNull(getter);
        ArgumentNullException.ThrowIfNull(setter);
        this.getter = getter;
        this.setter = setter;
    }

    protected override TValue GetValue(TReceiver receiver)
    {
        ArgumentNullException.ThrowIfNull(receiver);
        return getter!();
    }

    protected override void SetValue(TReceiver receiver, TValue value)
    {
        ArgumentNullException.ThrowIfNull(receiver);
        setter!(value);
    }

    public override void Dispose()
    {
        base.Dispose();
        getter = null;
        setter = null;
    }
}
