using System.Collections;
using Vorel.Flow;
using Vorel.Saving;

namespace Velmora;

/// <summary>Measures the machine behind a still picture: how often can it draw within a second? All but strong ones are measured at every start: a machine
/// that was busy with other work so far may do better. None falls again, or one would see another world each time.</summary>
public class Benchmark : View
{
    public const int LOW_END_BENCHMARK = 1500, WEAK = 500;                                  // renders: who makes fewer gets the middle grade, the lowest one
    public const long SECOND = TimeSpan.TicksPerSecond;

    [Stored] public Material? m_Material;
    [Stored] public Camera m_Camera = null!;
    static bool m_IsDone;
    int m_Score;
    Node? m_Quad;

    static Benchmark() => Statics.OnReset(() => m_IsDone = false);

    /// <summary>From now on this machine counts as one of this grade, whatever it can do.</summary>
    public static void Pretend(int grade)
    {
        Prefs.Set(GameConstants.ANDROID_QUALITY_KEY, grade);
        m_IsDone = true;
    }

    public int GetBenchmarkResult() => m_Score < WEAK ? 0 : m_Score < LOW_END_BENCHMARK ? 1 : 2;

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        m_Quad = new("Quad", Node);
        m_Quad.Position = default;
        var renderer = m_Quad.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (Mesh.Quad, m_Material);
        if (!m_IsDone && Measured < 2) return;
        (m_IsDone, m_Score) = (true, 0);
        Run(Leave());
    }

    static int Measured => SaveManager.Instance.Load(GameConstants.ANDROID_QUALITY_KEY, 0);

    protected override void OnFrame()
    {
        if (m_IsDone) return;
        (m_IsDone, m_Score) = (true, 0);
        m_Camera.Enabled = true;
        m_Camera.Render();                                                                  // what is made for the first picture does not count
        _ = m_Camera.Target?.Pixels;
        for (long start = Now; Now - start < SECOND; m_Score++)
        {
            m_Camera.Render();
            if (m_Score % 100 == 0) _ = m_Camera.Target?.Pixels;    // waits until all that was asked for is drawn
        }
        m_Camera.Enabled = false;
        Destroy(m_Camera.Target);                                                           // else it stays for the whole session
        SaveManager.Instance.Save(GameConstants.ANDROID_QUALITY_KEY, Math.Max(Measured, GetBenchmarkResult()));
        TieredOptimizationHelper.SetFrameRate();
        Run(Leave());
    }

    // Not the frame's time: that stands still meanwhile.
    static long Now => System.Diagnostics.Stopwatch.GetElapsedTime(0).Ticks;

    IEnumerator Leave()
    {
        Destroy(m_Quad);
        while (FlowManager.Instance.IsBusy) yield return null;
        FlowManager.Instance.TriggerAction(GameConstants.GO_TO_SPLASH_KEY);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Destroy(m_Quad);
    }
}
