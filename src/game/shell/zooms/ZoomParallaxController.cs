using Vorel.Sprites;

namespace Velmora;

/// <summary>Animates several layers at once and reports when the last one has finished.</summary>
public class ZoomParallaxController : Component
{
    [Stored] public List<ZoomParallaxInfo> m_ZoomInfos = [];
    [Stored] public bool m_LoopCallbacks;
    Action? m_OnSequenceEnded;
    int m_NbCompletedSequences, m_NbSequencesToComplete;
    bool m_IsRunning;

    public Action? OnSequenceEnded { get => m_OnSequenceEnded; set => m_OnSequenceEnded = value; }
    public bool IsRunning => m_IsRunning;

    public void Initialize()
    {
        foreach (var it in m_ZoomInfos) it.Initialize();
    }

    public void Initialize(List<ZoomParallaxInfo> additionalZoomInfos)
    {
        m_ZoomInfos.AddRange(additionalZoomInfos);
        Initialize();
    }

    /// <summary>A callback that was set before is kept, which allows loops.</summary>
    public void StartSequence(Action? onSequenceEnded)
    {
        if (m_IsRunning) return;
        m_OnSequenceEnded ??= onSequenceEnded;
        Begin(m_ZoomInfos);
    }

    public void StartSequence(List<ZoomParallaxInfo> zoomParallaxInfos, Action? onSequenceEnded)
    {
        if (m_IsRunning && zoomParallaxInfos.Count > 0) return;
        m_OnSequenceEnded = onSequenceEnded;
        Begin(zoomParallaxInfos);
    }

    void Begin(List<ZoomParallaxInfo> layers)
    {
        (m_IsRunning, m_NbCompletedSequences, m_NbSequencesToComplete) = (true, 0, layers.Count);
        if (layers.Count == 0) End();
        foreach (var it in layers.ToArray()) it.StartSequence(OnLayerEnded);
    }

    void OnLayerEnded()
    {
        if (++m_NbCompletedSequences >= m_NbSequencesToComplete) End();
    }

    void End()
    {
        (m_IsRunning, m_NbCompletedSequences, m_NbSequencesToComplete) = (false, 0, 0);
        var ended = m_OnSequenceEnded;
        if (!m_LoopCallbacks) m_OnSequenceEnded = null;
        ended?.Invoke();
    }

    protected override void OnDestroyed() => m_OnSequenceEnded = null;
}

/// <summary>One layer: animates position, scale and opacity from start to end.</summary>
public class ZoomParallaxInfo : Component
{
    [Stored] public Node? m_Target;
    [Stored] public string m_Id = "";
    [Stored] public float m_Delay, m_Time, m_StartAlpha = 1, m_EndAlpha = 1;
    [Stored] public Vector3 m_StartPosition, m_EndPosition, m_StartScale = Vector3.One, m_EndScale = Vector3.One;
    [Stored] public Ease m_EaseType = Ease.InOutQuad;
    Action? m_OnSequenceEnded;
    VorelSprite? m_TargetVorelSprite;

    public string ID { get => m_Id; set => m_Id = value; }
    public Node? Target { get => m_Target; set => m_Target = value; }
    public Vector3 StartPosition { get => m_StartPosition; set => m_StartPosition = value; }
    public Vector3 EndPosition { get => m_EndPosition; set => m_EndPosition = value; }
    public Vector3 StartScale { get => m_StartScale; set => m_StartScale = value; }
    public Vector3 EndScale { get => m_EndScale; set => m_EndScale = value; }

    public void Initialize()
    {
        if (m_Target == null) m_Target = Node;
        (m_Target.LocalPosition, m_Target.LocalScale) = (m_StartPosition, m_StartScale);
        m_TargetVorelSprite = m_Target.Get<VorelSprite>();
        UpdateAlpha(m_StartAlpha);
    }

    void UpdateAlpha(float alpha) => m_TargetVorelSprite?.Alpha = alpha;

    public void StartSequence(Action? onSequenceEnded)
    {
        Initialize();
        m_OnSequenceEnded = onSequenceEnded;
        var target = m_Target!;
        Tween.Scale(target, m_EndScale, m_Time).With(m_EaseType).Delay(m_Delay);
        Tween.Value(this, () => m_TargetVorelSprite?.Alpha ?? 1, UpdateAlpha, m_EndAlpha, m_Time);
        Tween.Move(target, m_EndPosition, m_Time, local: true).OnComplete(() =>
        {
            Pending.Take(ref m_OnSequenceEnded)?.Invoke();
        });
    }
}
