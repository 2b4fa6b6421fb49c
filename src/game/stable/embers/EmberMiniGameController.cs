using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A reward for good care: embers fly in to be caught. The remaining ones are collected automatically.
/// They are credited at the start, whatever the player does next; only the counter waits until they arrive.</summary>
public class EmberMiniGameController : Component
{
    public const float EMBER_FILL_TIME = 0.25f, BOTTOM_POSITION_OFFSET = 50;
    public const string MINIGAME_CURRENCY_MESSAGE = "Minigame", MIN_EMBER_NUMBER_KEY = "MinNumberOfEmbersForMiniGame",
        MAX_EMBER_NUMBER_KEY = "MaxNumberOfEmbersForMiniGame";
    public const int MIN_EMBER_NUMBER_VALUE = 3, MAX_EMBER_NUMBER_VALUE = 5;
    const float CollectInterval = 0.12f;
    const int MaxTries = 60;                                       // to place an ember in its own strip, then as many in wider ones

    [Stored] public Vector3 m_IPhoneEmberScale = new(1.8f, 1.8f, 1);
    [Stored] public Node m_StartPosEmbers = null!, m_RightPosBox = null!, m_LeftPosBox = null!, m_BottomPosBox = null!, m_TopPosBox = null!;
    [Stored] public List<FlatCollider> m_BlockedAreas = [];                                 // no embers are placed here
    [Stored] public MiniGameEmber m_Ember = null!;
    [Stored] public Node? m_EmberAnchor;
    [Stored] public float m_GameTimeLimit = 10, m_DelayBetweenEmbers = 0.3f, m_MinSpacing = 105;  // seconds, seconds, units
    [Stored] public PulseTapHint? m_PulseHint;
    [Stored] public Particles? m_ParticleCollect, m_ParticleCollectBubble;
    [Stored] public List<Sound> m_CollectSFX = [];
    readonly List<MiniGameEmber> m_EmberPool = [], m_EmbersInUse = [];
    readonly Timer m_Timer = new();
    EmberUIController? m_EmberController;
    Action? m_OnComplete;
    float? sceneBottom;

    /// <summary>Whether the screen is as small as a phone's.</summary>
    public static bool IsSmallScreen => CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>() is { } display
        && display.PhysicalSize < StableTouchableGameController.SMALL_SCREEN;

    public bool isPlayingGame() => m_EmbersInUse.Count > 0;

    protected override void OnFirstFrame() => (m_Timer.StartTime, m_Timer.OnDone) = (m_GameTimeLimit, OnTimerEnd);
    [Pausable] protected override void OnFrame() => m_Timer.Update();
    protected override void OnDestroyed() => m_Timer.OnDone = null;

    public void Initialize(EmberUIController? emberUiController)
    {
        m_EmberController = emberUiController;
        if (emberUiController?.EmberTransForm is not { } icon || m_ParticleCollect == null) return;
        float depth = m_ParticleCollect.Node.Position.Z;
        foreach (var burst in (Particles?[])[m_ParticleCollect, m_ParticleCollectBubble])
        {
            if (burst == null) continue;
            burst.Node.SetParent(icon);
            burst.Node.LocalPosition = Vector3.Zero;
            burst.Node.Position = burst.Node.Position with { Z = depth };
        }
        m_ParticleCollectBubble?.Node.LocalScale = Vector3.One;
    }

    public void StartMiniGame(ActivityScrollableObject.eActivity activity, string details)
    {
        float bottom = sceneBottom ??= m_BottomPosBox.Position.Y;
        if (IsSmallScreen)
        {
            m_EmberAnchor?.LocalScale = m_IPhoneEmberScale;
            bottom += BOTTOM_POSITION_OFFSET;
        }
        int count = Rng.Range(DataParser.GetIntSetting(MIN_EMBER_NUMBER_KEY, MIN_EMBER_NUMBER_VALUE),
            DataParser.GetIntSetting(MAX_EMBER_NUMBER_KEY, MAX_EMBER_NUMBER_VALUE));
        VelmoraAnalyticsEvents.GetEmbersEvent(activity.ToString(), count * m_Ember.EmberAmount, details);
        while (m_EmberPool.Count < count)
        {
            var ember = Copy(m_Ember, m_StartPosEmbers);
            ember.Node.Active = true;
            m_EmberPool.Add(ember);
        }
        float left = m_LeftPosBox.Position.X, right = m_RightPosBox.Position.X, stripWidth = (right - left) / count;
        EmberManager.Instance.GiveEmbers(MINIGAME_CURRENCY_MESSAGE, count * m_Ember.EmberAmount);
        m_EmberController?.EmbersInFlight += count * m_Ember.EmberAmount;
        var counter = m_EmberController?.EmberTransForm ?? m_TopPosBox;
        for (int i = 0; i < count; i++)
        {
            var ember = m_EmberPool[0];
            m_EmberPool.RemoveAt(0);
            ember.Node.SetParent(m_StartPosEmbers);
            ember.Node.LocalPosition = Vector3.Zero;
            Vector3 position;
            int tries = 0;
            do
            {
                float extraWidth = stripWidth * (tries / MaxTries);  // its own strip may be full
                position = new(Rng.Range(MathF.Max(left, right - stripWidth * (i + 1) - extraWidth), MathF.Min(right, right - stripWidth * i + extraWidth)),
                    Rng.Range(bottom, m_TopPosBox.Position.Y), ember.Node.Position.Z);
            }
            while (IsOccupied(position) && ++tries < MaxTries * count);
            if (i == 0 && !StableSaveManager.Instance.EmberGameFtuxComplete) ember.PulseHint = m_PulseHint;
            ember.Initialize(position, counter, OnEmberCollectIntoUI, PlayCollectSFX);
            m_EmbersInUse.Add(ember);
            ember.Move(i * m_DelayBetweenEmbers);
        }
        m_Timer.Start();
    }

    bool IsOccupied(Vector3 position) => m_BlockedAreas.Exists(it => it.Bounds.Contains(position with { Z = it.Bounds.Center.Z }))
        || m_EmbersInUse.Exists(it => Vector3.DistanceSquared(it.EndPosition with { Z = position.Z }, position) < m_MinSpacing * m_MinSpacing);

    void PlayCollectSFX() => AudioManager.Instance.PlayRandomSFX(m_CollectSFX);

    void OnEmberCollectIntoUI(MiniGameEmber ember)
    {
        foreach (var burst in (Particles?[])[m_ParticleCollect, m_ParticleCollectBubble])
        {
            if (burst == null) continue;
            burst.Stop();
            burst.Play();
        }
        m_EmberController?.EmbersInFlight -= ember.EmberAmount;
        m_EmberController?.UpdateEmberCounter(EMBER_FILL_TIME);
        RemoveEmber(ember);
        if (m_EmbersInUse.Count > 0) return;
        m_Timer.Stop();
        Pending.Take(ref m_OnComplete)?.Invoke();
    }

    void RemoveEmber(MiniGameEmber ember)
    {
        if (ember.PulseHint is { } hint)
        {
            ember.PulseHint = null;
            hint.Node.SetParent(Node, keepWorld: false);
            hint.Node.LocalPosition = Vector3.Zero;
        }
        m_EmbersInUse.Remove(ember);
        m_EmberPool.Add(ember);
        ember.Node.SetParent(m_Ember.Node.Parent);
        ember.Node.LocalScale = Vector3.Zero;                                               // stays at the counter, where its last sparks fly
    }

    /// <summary>Collects all remaining embers.</summary>
    public void CleanGame(Action? onComplete)
    {
        if (onComplete != null && m_EmbersInUse.Count == 0)
        {
            onComplete();
            return;
        }
        m_OnComplete = onComplete;
        float delay = 0;
        foreach (var ember in m_EmbersInUse.ToArray())
        {
            if (ember.Tapped) continue;
            ember.Collect(delay);
            if (onComplete == null) delay += CollectInterval;                               // otherwise a caller is waiting
        }
    }

    void OnTimerEnd() => CleanGame(null);
}
