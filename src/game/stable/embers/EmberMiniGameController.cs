using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A thank-you for good care: embers fly in to be caught. Those left over come by themselves.
/// The purse has them from the first moment, whatever the child does next; only the counter waits for their flight.</summary>
public class EmberMiniGameController : Component
{
    public const float EMBER_FILL_TIME = 0.25f, BOTTOM_POSITION_OFFSET = 50;
    public const string MINIGAME_CURRENCY_MESSAGE = "Minigame", MIN_EMBER_NUMBER_KEY = "MinNumberOfEmbersForMiniGame",
        MAX_EMBER_NUMBER_KEY = "MaxNumberOfEmbersForMiniGame";
    public const int MIN_EMBER_NUMBER_VALUE = 3, MAX_EMBER_NUMBER_VALUE = 5;
    const float LeaveApart = 0.12f;
    const int Tries = 60;                                          // to find room for an ember in its own strip, then as often in a wider one

    [Stored] public Vector3 m_IPhoneEmberScale = new(1.8f, 1.8f, 1);
    [Stored] public Node m_StartPosEmbers = null!, m_RightPosBox = null!, m_LeftPosBox = null!, m_BottomPosBox = null!, m_TopPosBox = null!;
    [Stored] public List<FlatCollider> m_KeptFree = [];                                     // no ember lies there
    [Stored] public MiniGameEmber m_Ember = null!;
    [Stored] public Node? m_EmberAnchor;
    [Stored] public float m_GameTimeLimit = 10, m_DelayBetweenEmbers = 0.3f, m_Room = 105;  // each is seen whole and tapped by itself
    [Stored] public PulseTapHint? m_PulseHint;
    [Stored] public Particles? m_ParticleCollect, m_ParticleCollectBubble;
    [Stored] public List<Sound> m_CollectSFX = [];
    readonly List<MiniGameEmber> m_EmberPool = [], m_EmbersInUse = [];
    readonly Timer m_Timer = new();
    EmberUIController? m_EmberController;
    Action? m_OnComplete;
    float? sceneBottom;

    /// <summary>Held in one hand rather than standing on a table.</summary>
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
        int count = Dice.Range(DataText.Count(MIN_EMBER_NUMBER_KEY, MIN_EMBER_NUMBER_VALUE),
            DataText.Count(MAX_EMBER_NUMBER_KEY, MAX_EMBER_NUMBER_VALUE));
        VelmoraAnalyticsEvents.GetEmbersEvent(activity.ToString(), count, details);
        while (m_EmberPool.Count < count)
        {
            var ember = Copy(m_Ember, m_StartPosEmbers);
            ember.Node.Active = true;
            m_EmberPool.Add(ember);
        }
        float left = m_LeftPosBox.Position.X, right = m_RightPosBox.Position.X, slice = (right - left) / count;
        EmberManager.Instance.GiveEmbers(MINIGAME_CURRENCY_MESSAGE, count * m_Ember.EmberAmount);
        m_EmberController?.OnTheWay += count * m_Ember.EmberAmount;
        var home = m_EmberController?.EmberTransForm?.Position ?? m_TopPosBox.Position;
        for (int i = 0; i < count; i++)
        {
            var ember = m_EmberPool[0];
            m_EmberPool.RemoveAt(0);
            ember.Node.SetParent(m_StartPosEmbers);
            ember.Node.LocalPosition = new(0, 0, ember.Node.LocalPosition.Z);
            Vector3 place;
            int tries = 0;
            do
            {
                float wider = slice * (tries / Tries);               // its own strip may be full
                place = new(Dice.Range(MathF.Max(left, right - slice * (i + 1) - wider), MathF.Min(right, right - slice * i + wider)),
                    Dice.Range(bottom, m_TopPosBox.Position.Y), ember.Node.Position.Z);
            }
            while (IsTaken(place) && ++tries < Tries * count);
            if (i == 0 && !StableSaveManager.Instance.EmberGameFtuxComplete) ember.PulseHint = m_PulseHint;
            ember.Initialize(place, home, OnEmberCollectIntoUI, PlayCollectSFX);
            m_EmbersInUse.Add(ember);
            ember.Move(i * m_DelayBetweenEmbers);
        }
        m_Timer.Start();
    }

    bool IsTaken(Vector3 place) => m_KeptFree.Exists(it => it.Bounds.Has(place with { Z = it.Bounds.Center.Z }))
        || m_EmbersInUse.Exists(it => Vector3.DistanceSquared(it.EndPosition with { Z = place.Z }, place) < m_Room * m_Room);

    void PlayCollectSFX() => AudioManager.Instance.PlayRandomSFX(m_CollectSFX);

    void OnEmberCollectIntoUI(MiniGameEmber ember)
    {
        foreach (var burst in (Particles?[])[m_ParticleCollect, m_ParticleCollectBubble])
        {
            if (burst == null) continue;
            burst.Stop();
            burst.Play();
        }
        m_EmberController?.OnTheWay -= ember.EmberAmount;
        m_EmberController?.UpdateEmberCounter(EMBER_FILL_TIME);
        RemoveEmber(ember);
        if (m_EmbersInUse.Count > 0) return;
        m_Timer.Stop();
        Once.Take(ref m_OnComplete)?.Invoke();
    }

    void RemoveEmber(MiniGameEmber ember)
    {
        if (ember.PulseHint is { } hint)
        {
            ember.PulseHint = null;
            hint.Node.SetParent(Node);
            hint.Node.LocalPosition = Vector3.Zero;
        }
        m_EmbersInUse.Remove(ember);
        m_EmberPool.Add(ember);
        ember.Node.SetParent(m_Ember.Node.Parent);
        (ember.Node.LocalPosition, ember.Node.LocalScale) = (Vector3.Zero, Vector3.Zero);
    }

    /// <summary>All that still wait fly home.</summary>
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
            if (onComplete == null) delay += LeaveApart;                                    // else somebody waits
        }
    }

    void OnTimerEnd() => CleanGame(null);
}
