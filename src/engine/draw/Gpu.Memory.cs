namespace Engine;

/// <summary>Gives memory that the graphics driver no longer needs back to the system.</summary>
static unsafe partial class Gpu
{
    internal static int ScreenLeftFrame;             // the first frame after a screen was left
    internal static int FramesUntilTrim;             // until the next screen has all it needs

    static void TrimWhenDue()
    {
        if (FramesUntilTrim > 0 && !ShaderWarmup.IsRunning && --FramesUntilTrim == 0) TrimNow();      // the world is frozen during the warmup
    }

    /// <summary>For use behind the loading screen, if all that will be visible is ready.</summary>
    internal static void TrimNow()
    {
        FramesUntilTrim = 0;
        if (ScreenLeftFrame == 0) return;
        int frames = Time.Frame - ScreenLeftFrame;
        Texture.Evict(frames);
        if (IsSoftware) Shader.FreeUnused(frames);
        ScreenLeftFrame = 0;
        TrimMemory();
    }

    // The shader compiler holds 7 MB, and comes back when needed.
    static void ReleaseCompiler()
    {
        if (!canReleaseCompiler || GpuProgram.LastCreatedFrame == compilerReleasedFor || Time.Frame - GpuProgram.LastCreatedFrame < 60) return;
        compilerReleasedFor = GpuProgram.LastCreatedFrame;
        Gl.ReleaseShaderCompiler();
    }
    static int compilerReleasedFor;

    /// <summary>Frees what is cached but unused. Takes some milliseconds: for moments when nothing moves.</summary>
    internal static void TrimMemory()
    {
        if (!OperatingSystem.IsLinux() || !IsInitialized) return;
        RenderTexture.FreeUnused(0);
        FreeReleased();
        if (canReleaseCompiler) Gl.ReleaseShaderCompiler();
        SystemHeap.ReleaseUnused();
    }
}
