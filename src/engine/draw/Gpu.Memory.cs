using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What the graphics driver holds, and what of it goes back to the system.</summary>
static unsafe partial class Gpu
{
    // A software renderer takes and frees megabytes in every frame. Given back to the system each time, they would cost a tenth of the frame.
    static void KeepMemory()
    {
        if (!OperatingSystem.IsLinux()) return;
        const int trimThreshold = -1, topPad = -2;
        try
        {
            SetAllocation(trimThreshold, 64 << 20);
            SetAllocation(topPad, 1 << 20);
        }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }      // another C library: it has its own ways
    }

    internal static int LatestLeft;                  // the first frame without a screen that was left,
    internal static int Unsettled;                   // and how many pictures later the next one has all it needs

    static void Settle()
    {
        if (Unsettled > 0 && !Rehearsal.IsGoingOn && --Unsettled == 0) SettleNow();                   // the world rests while it is rehearsed
    }

    /// <summary>While the cover is still there, if all that will be seen is ready.</summary>
    internal static void SettleNow()
    {
        Unsettled = 0;
        if (LatestLeft == 0) return;
        LeaveUnseen(Time.Frame - LatestLeft);
        LatestLeft = 0;
        GiveMemoryBack();
    }

    internal static void LeaveUnseen(int frames)
    {
        if (!IsUp) return;
        Texture.SendBack(frames);
        if (IsSoftware) Shader.ForgetUnseen(frames);
    }

    // It holds 7 MB for the words of its language, and comes back when needed.
    static void ReleaseCompiler()
    {
        if (!sparesCompiler || GpuProgram.LatestMade == latestProgram || Time.Frame - GpuProgram.LatestMade < 60) return;
        latestProgram = GpuProgram.LatestMade;
        Gl.ReleaseShaderCompiler();
    }
    static int latestProgram;

    /// <summary>What was kept in vain goes back. Takes some milliseconds: for moments when nothing moves.</summary>
    internal static void GiveMemoryBack()
    {
        if (!OperatingSystem.IsLinux() || !IsUp) return;
        RenderTexture.FreeUnused(0);
        FreeDropped();
        if (sparesCompiler) Gl.ReleaseShaderCompiler();
        try { Trim(0); }
        catch (Exception error) when (error is EntryPointNotFoundException or DllNotFoundException) { }
    }

    [DllImport("libc", EntryPoint = "mallopt")]
    static extern int SetAllocation(int what, int value);
    [DllImport("libc", EntryPoint = "malloc_trim")]
    static extern int Trim(nuint kept);
}
