using TrophySystem;
using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Patterns.States;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Runs what follows a ride. Persists while views change, and covers the changes with white.</summary>
public class PayoffContext : Context
{
    public const float FADE_TO_WHITE_TIME = 0.75f;
    const string PAYOFF_CURRENCY_MESSAGE = "DoubleYourEmbers";
    static readonly Color CLEAR_COLOR = new(1, 1, 1, 0);

    [Stored] public Renderer m_WhiteRenderer = null!;

    Action? m_OnPayoffComplete;
    StoppableCoroutine? fade;

    public RideDefinition CurrentRide { get; private set; } = null!;
    public eBiomeId LastBiomeEncountered { get; private set; } = eBiomeId.DESERT;
    public List<Trophy> NewTrophies { get; private set; } = [];
    public Dictionary<string, float> InitialTrophyCompletion { get; private set; } = [];
    public int StartEmberAmount { get; private set; }
    public int EmbersCollected { get; private set; }
    public EmberUIController? EmberUI { get; private set; }
    public PetalMeter? PetalUI { get; private set; }
    public bool IsFtuxPayoff { get; private set; }
    public Action? OnPayoffComplete { set => m_OnPayoffComplete = value; }

    public eCharacterId CharacterId => CurrentRide.CharacterId;
    public CharacterData CharacterData => CurrentRide.CharacterData;
    public Vorel.Achievements.Achievement? Achievement => CurrentRide.Achievement;
    public bool IsEndless => CurrentRide.IsEndless;
    public int PreviousHighScore => CurrentRide.StartHighScore;
    public bool HasSeenInsertCoins => CurrentRide.InsertCoinsShowCount > 0;

    public virtual void Initialize(RideDefinition rideDefinition, eBiomeId lastBiomeEncountered, int startEmberAmount, int embersCollected,
        EmberUIController? emberUI, PetalMeter? petalUIPanel, List<Trophy>? newTrophies,
        Dictionary<string, float>? initialTrophyCompletion, bool isFtuxPayoff)
    {
        CurrentRide = rideDefinition;
        LastBiomeEncountered = lastBiomeEncountered;
        StartEmberAmount = startEmberAmount;
        EmbersCollected = embersCollected;
        (EmberUI, PetalUI, IsFtuxPayoff) = (emberUI, petalUIPanel, isFtuxPayoff);
        NewTrophies = newTrophies ?? NewTrophies;
        InitialTrophyCompletion = initialTrophyCompletion ?? InitialTrophyCompletion;
        m_WhiteRenderer.Material.Tint = CLEAR_COLOR;
        if (CameraManager.Instance.GUICamera is { } camera) m_WhiteRenderer.Node.Position = camera.Node.Position + new Vector3(0, 0, 1 + camera.Near);
    }

    public virtual void StartPayoff(string startingPayoffStateId) { }

    /// <summary>Called by views when they are ready, and again when they are done.</summary>
    public virtual void ResumePayoff() => (CurrentState as PayoffState)?.ResumeState();

    public virtual void EndPayoff()
    {
        m_OnPayoffComplete?.Invoke();
        PayoffController.DestroyPayoff();
    }

    public void Skip() => (CurrentState as PayoffState)?.Skip();

    public void DoubleEmbers()
    {
        EmberManager.Instance.GiveEmbers(PAYOFF_CURRENCY_MESSAGE, EmbersCollected);
        EmbersCollected *= 2;
    }

    public void FadeToWhite(Action? onComplete) => Fade(1, onComplete);
    public void FadeFromWhite(Action? onComplete) => Fade(0, onComplete);

    // The latest fade wins: a hurried player may request white while the last white still clears. Clearing is never paused.
    void Fade(float alpha, Action? onComplete)
    {
        fade?.Stop();
        fade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_WhiteRenderer, alpha, FADE_TO_WHITE_TIME, onComplete), isPausable: alpha > 0);
    }
}

public class PayoffState : State
{
    public bool HasSkipped { get; private set; }
    public virtual void ResumeState() { }
    public virtual void Skip() => HasSkipped = true;
}
