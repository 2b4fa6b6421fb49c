namespace Engine;

/// <summary>What the graphics driver holds, and what of it goes back to the system.</summary>
static unsafe partial class Gpu
{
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
        int frames = Time.Frame - LatestLeft;
        Texture.SendBack(frames);
        if (IsSoftware) Shader.ForgetUnseen(frames);
        LatestLeft = 0;
        GiveMemoryBack();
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
        SystemHeap.GiveBack();
    }
}
