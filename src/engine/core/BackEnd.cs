namespace Engine;

/// <summary>What a frame gets from outside: window, events, picture. This one has none of them and always succeeds.</summary>
internal class BackEnd
{
    /// <summary>Called once before the stage is registered.</summary>
    public virtual void Open(HostOptions options) => (Width, Height) = (options.Width, options.Height);

    /// <summary>In pixels of the drawable; whoever changes them calls Host.WasResized().</summary>
    public int Width { get; protected set; }
    public int Height { get; protected set; }

    /// <summary>The step Input, before the steps' own work: fills InputQueue, calls Frame.Focus, Frame.Suspend and Frame.Close.
    /// Also called while the frame stands still without focus.</summary>
    public virtual void ReadEvents() { }

    /// <summary>The step Present: shows the picture and waits for the target frame rate.</summary>
    public virtual void Present() { }

    /// <summary>Ticks that went by until pictures were shown, without the waiting for the frame rate.</summary>
    public long Waited { get; protected set; }

    /// <summary>In place of a frame while everything stands still: waits a moment.</summary>
    public virtual void Rest() { }

    public virtual void Close() { }
}
