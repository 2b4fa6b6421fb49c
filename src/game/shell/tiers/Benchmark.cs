using System.Collections;
using Vorel.Flow;
using Vorel.Saving;

namespace Velmora;

/// <summary>Counts how often the machine can draw within a second, behind a still image. All but high-end machines are measured at
/// every start, as one that was busy before may do better. The grade never drops, or the game would look different each time.</summary>
public class Benchmark : View
{
    public const int LOW_END_BENCHMARK = 1500, WEAK = 500;                                  // renders; fewer means the middle or the lowest grade
    public const long SECOND = TimeSpan.TicksPerSecond;

    [Stored] public Material? m_Material;
    [Stored] public Camera m_Camera = null!;
    static bool m_IsDone;
    int m_Score;
    Node? m_Quad;

    static Benchmark() => Statics.OnReset(() => (m_IsDone, Clock) = (false, ReadClock));

    /// <summary>Assigns this grade to the machine, whatever it can do.</summary>
    public static void ForceGrade(int grade)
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
        if (!m_IsDone && SavedGrade < 2) return;
        (m_IsDone, m_Score) = (true, 0);
        Run(GoToSplash());
    }

    static int SavedGrade => SaveManager.Instance.Load(GameConstants.ANDROID_QUALITY_KEY, 0);

    protected override void OnFrame()
    {
        if (m_IsDone) return;
        (m_IsDone, m_Score) = (true, 0);
        m_Camera.Enabled = true;
        m_Camera.Render();                                                                  // excludes what is created for the first frame
        _ = m_Camera.Target?.Pixels;
        for (long start = Clock(); Clock() - start < SECOND; m_Score++)
        {
            m_Camera.Render();
            if (m_Score % 100 == 0) _ = m_Camera.Target?.Pixels;    // waits until all draw calls are done
        }
        m_Camera.Enabled = false;
        Destroy(m_Camera.Target);                                                           // it would stay allocated for the whole session
        SaveManager.Instance.Save(GameConstants.ANDROID_QUALITY_KEY, Math.Max(SavedGrade, GetBenchmarkResult()));
        TieredOptimizationHelper.SetFrameRate();
        Run(GoToSplash());
    }

    /// <summary>In ticks. Not the frame time, which stands still meanwhile.</summary>
    internal static Func<long> Clock { get; set; } = ReadClock;
    static long ReadClock() => System.Diagnostics.Stopwatch.GetElapsedTime(0).Ticks;

    IEnumerator GoToSplash()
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
