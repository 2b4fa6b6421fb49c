using TrophySystem;
using Vorel.Audio;

namespace Velmora;

/// <summary>A column of trophies: first the new ones, then those that made the most progress.</summary>
public class RideEndTrophyController : Component
{
    const float TROPHY_INITIAL_MOVE_TIME = 0.75f, TROPHY_DELAY_MULTIPLIER = 0.15f;

    [Stored] public PayoffTrophyBanner? m_TrophyBannerBase;
    [Stored] public Node m_TopTransform = null!, m_BottomTransform = null!, m_TrophyContainer = null!;
    [Stored] public float m_BufferBetweenTrophies = 12;
    [Stored] public Sound? m_TrophyUpSFX;

    readonly List<PayoffTrophyBanner> m_AllTrophies = [];
    Material? m_ScrollingTextMaterial;
    float m_TrophyHeight;

    public IReadOnlyList<PayoffTrophyBanner> Trophies => m_AllTrophies;

    public void Initialize(int trophyCount)
    {
        if (m_TrophyBannerBase == null)
        {
            Log.Error("Could not load trophy banner base. Trophy sequence will be skipped.");
            return;
        }
        foreach (Trophy trophy in PayoffController.NewTrophies.Take(trophyCount)) Add(trophy);
        if (m_AllTrophies.Count < trophyCount) AddProgressed(trophyCount);
        LayOut();
    }

    void AddProgressed(int trophyCount)
    {
        var before = PayoffController.InitialTrophyCompletion;
        List<Trophy> progressed = TrophyManager.Instance.GetProgressedTrophies();
        progressed.Sort(CompareProgress);
        foreach (Trophy trophy in progressed.Take(trophyCount - m_AllTrophies.Count)) Add(trophy).SetProgression(before.GetValueOrDefault(trophy.Id));
    }

    // Sorts by the progress made in this ride, then by total progress.
    static int CompareProgress(Trophy? a, Trophy? b)
    {
        if (a is null || b is null) return 0;
        var before = PayoffController.InitialTrophyCompletion;
        if (!before.TryGetValue(a.Id, out float initialA) || !before.TryGetValue(b.Id, out float initialB))
        {
            Log.Error($"Could not find key {a.Id} or {b.Id}.");
            return 0;
        }
        int byGain = (b.CompletionRatio - initialB).CompareTo(a.CompletionRatio - initialA);
        return byGain != 0 ? byGain : b.CompletionRatio.CompareTo(a.CompletionRatio);
    }

    PayoffTrophyBanner Add(Trophy trophy)
    {
        PayoffTrophyBanner banner = Copy(m_TrophyBannerBase!);
        banner.Initialize(trophy);
        banner.Description.SetTextMaterial(ref m_ScrollingTextMaterial, false);
        m_AllTrophies.Add(banner);
        return banner;
    }

    void LayOut()
    {
        m_TrophyHeight = m_AllTrophies.Count == 0 ? 0 : HeightOf(m_AllTrophies[0].Node);
        for (int i = 0; i < m_AllTrophies.Count; i++)
        {
            Node banner = m_AllTrophies[i].Node;
            banner.SetParent(m_TrophyContainer);
            banner.Position = m_BottomTransform.Position - new System.Numerics.Vector3(0, i * (m_TrophyHeight + m_BufferBetweenTrophies), 0);
            banner.SetLayer(Layers.IndexOf("GUI"), includeChildren: true);
        }
    }

    static float HeightOf(Node banner)
    {
        var renderers = banner.FindAll<Renderer>();
        if (renderers.Length == 0) return 0;
        Bounds all = renderers[0].Bounds;
        foreach (var renderer in renderers) all.Include(renderer.Bounds);
        return all.Size.Y;
    }

    public void MoveTrophiesOnScreen()
    {
        float distance = m_TopTransform.Position.Y - m_BottomTransform.Position.Y;
        for (int i = 0; i < m_AllTrophies.Count; i++)
        {
            Node banner = m_AllTrophies[i].Node;
            var move = Tween.Move(banner, banner.Position + new System.Numerics.Vector3(0, distance, 0), TROPHY_INITIAL_MOVE_TIME).Delay(i * TROPHY_DELAY_MULTIPLIER)
                .With(Ease.OutBack).OnStart(() => AudioManager.Instance.PlaySFX(m_TrophyUpSFX));
            if (i == m_AllTrophies.Count - 1) move.OnComplete(FillBars);
        }
    }

    void FillBars()
    {
        foreach (var banner in m_AllTrophies)
            if (banner.CompletionRatio < 1) banner.FillProgressBar();
    }

    protected override void OnDestroyed()
    {
        foreach (var banner in m_AllTrophies) Tween.KillAll(banner.Node);
        Destroy(m_ScrollingTextMaterial);
        m_ScrollingTextMaterial = null;
    }
}
