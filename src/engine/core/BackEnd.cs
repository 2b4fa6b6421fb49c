namespace Engine;

/// <summary>The platform side of a frame: window, events, presentation. This base class has none of them and always succeeds.</summary>
internal class BackEnd
{
    /// <summary>Called once, while the stage is being registered.</summary>
    public virtual void Open(HostOptions options) => (Width, Height) = (options.Width, options.Height);

    /// <summary>In pixels of the framebuffer. Call Host.RaiseResized() after changing them.</summary>
    public int Width { get; protected set; }
    public int Height { get; protected set; }

    /// <summary>Called first in the Input step: fills InputQueue, calls Frame.SetFocus, Frame.SetSuspended and Frame.RequestClose.
    /// Also called while frames are halted without focus.</summary>
    public virtual void PollEvents() { }

    /// <summary>Called last in the Present step: shows the frame and waits for the target frame rate.</summary>
    public virtual void Present() { }

    /// <summary>Total ticks spent on showing frames, without the wait for the frame rate.</summary>
    public long PresentTicks { get; protected set; }

    /// <summary>Called in place of a frame while frames are halted: waits a moment.</summary>
    public virtual void Idle() { }

    public virtual void Close() { }
}
