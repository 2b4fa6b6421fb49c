namespace Engine;

/// What a frame gets from outside: window, events, picture. This one has none of them and always succeeds.
internal class BackEnd
{
    /// Called once before the stage is registered.
    public virtual void Open(HostOptions options) => (Width, Height) = (options.Width, options.Height);

    /// In pixels of the drawable; whoever changes them calls Host.WasResized().
    public int Width { get; protected set; }
    public int Height { get; protected set; }

    /// The step Input, before the steps' own work: fills InputQueue, calls Frame.Focus, Frame.Suspend and Frame.Close.
    /// Also called while the frame stands still without focus.
    public virtual void ReadEvents() { }

    /// The step Present: shows the picture and waits for the target frame rate.
    public virtual void Present() { }

    /// In place of a frame while everything stands still: waits a moment.
    public virtual void Rest() { }

    public virtual void Close() { }
}
