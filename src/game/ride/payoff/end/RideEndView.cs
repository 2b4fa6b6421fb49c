using Vorel.Audio;
using Vorel.Curves;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Utilities;
using Vorel.VorelNetwork.Hub.Button;

namespace Velmora;

/// <summary>View after a won ride: the horse gallops in and rears, petals dance, embers fly to the counter.
/// Everything has already been paid and saved.</summary>
public sealed class RideEndView : View
{
    const string RUN_COMPLETE_BONUS_KEY = "RunCompleteBonus", RUN_COMPLETE_TITLE_KEY = "RUN_COMPLETE", HUB_BUTTON_IN_GAME_LOCATION = "InGame",
        GALLOP_SFX_TAG = "HomeGallop";
    const float EMBER_REWARD_TIME = 2, MOVE_TO_SHOWCASE_TIME = 1.5f, FAIRY_TIME = 4, PETAL_DELAY = 0.25f;
    const int DefaultBonus = 50;
    static readonly Vector3 FAIRY_GUIDE_SCALE = Vector3.One, CHARACTER_ROTATION = new(-12, 149, 0);

    [Stored] public EmberUIController m_EmberUI = null!;
    [Stored] public FairyGuideContext m_Fairy = null!;
    [Stored] public BezierPath m_EmberPath = null!, m_TrophyPath = null!;
    [Stored] public Node m_CharacterAnchor = null!, m_StartAnchor = null!, m_EndAnchor = null!;
    [Stored] public RideEndPetalPath m_PetalPath = null!;
    [Stored] public Sound? m_PayoffMusic, m_GallopSFX;
    [Stored] public BonusEmberPanel m_BonusEmberPanel = null!;

    readonly Timer m_Timer = new(), m_FairyTimer = new();
    RideEndCharacterBehaviour? m_Character;
    int m_CurrentEmberCount;
    bool m_EmberUIMoveIn, m_CharacterMoveIn;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (!PayoffController.IsInPayoff)
        {
            Log.Warning("In RideEnd without a payoff. Moving to MainMenu.");
            DelayCall.ByOneFrame(() => FlowManager.Instance.TriggerAction("GO_TO_MAIN_MENU"));
            return;
        }
        PayoffController.ResumePayoff();
        LoadCharacter();
        m_PetalPath.Initialize();
        InitializeFairy();
        AudioManager.Instance.SetMusicAsLooping(false);
        AudioManager.Instance.PlayMusic(m_PayoffMusic, true);
        m_CurrentEmberCount = PayoffController.StartEmberAmount;
        m_EmberUI.UpdateEmberCounter(m_CurrentEmberCount, 0, false);
    }

    void LoadCharacter()
    {
        eCharacterId horse = PayoffController.PayoffCharacter!;
        string path = string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID, horse.Value.EnumToAssetName());
        if (Resources.Load<MainMenuCharacterBehaviour>(path) is not { } template)
        {
            Log.Error($"No horse found at '{path}'.");          // the embers are shown even without it
            return;
        }
        MainMenuCharacterBehaviour menuHorse = Copy(template);
        m_Character = menuHorse.Node.Add<RideEndCharacterBehaviour>();
        menuHorse.Node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        m_Character.CopyCharacterComponents(menuHorse, true);
        m_Character.Initialize(horse, PayoffController.PayoffCharacterData);
        Destroy(menuHorse);
        m_Character.Node.SetParent(m_CharacterAnchor, false);
        m_CharacterAnchor.Position = m_StartAnchor.Position;
    }

    void InitializeFairy()
    {
        m_EmberPath.PreCalculatePoints();
        m_TrophyPath.PreCalculatePoints();
        m_Fairy.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        m_Fairy.IdleAt(m_TrophyPath.PathWorldPoints[0], true);
        m_Fairy.Node.SetLayer(Layers.IndexOf("Fairy"), includeChildren: true);
    }

    public void StartVictoryPoseSequence()
    {
        m_CharacterAnchor.Position = m_StartAnchor.Position;
        if (m_Character != null)
        {
            (m_Character.Node.LocalPosition, m_Character.Node.LocalAngles) = (Vector3.Zero, CHARACTER_ROTATION);
            AudioManager.Instance.PlayLoopingSFX(GALLOP_SFX_TAG, m_GallopSFX, 1, false);
        }
        Tween.Value(m_CharacterAnchor, () => 0, Gallop, 1, MOVE_TO_SHOWCASE_TIME).With(Ease.Linear).OnComplete(() => OnMovedIn(ref m_CharacterMoveIn));
        m_PetalPath.StartMoving(PETAL_DELAY);
        m_EmberUI.Show(() => OnMovedIn(ref m_EmberUIMoveIn));
    }

    // Slows the horse and its legs down in the last third of the time.
    void Gallop(float progress)
    {
        const float brakingRatio = 0.36f;
        float remaining = 1 - progress,
            remainingDistance = (remaining < brakingRatio ? remaining * remaining / (2 * brakingRatio) : remaining - brakingRatio / 2) / (1 - brakingRatio / 2);
        m_CharacterAnchor.Position = Vector3.Lerp(m_EndAnchor.Position, m_StartAnchor.Position, remainingDistance);
        m_Character?.MoveForward(MathF.Min(1, remaining / brakingRatio));
    }

    // Starts counting once both the horse and the counter have arrived.
    void OnMovedIn(ref bool hasMovedIn)
    {
        if (hasMovedIn) return;
        hasMovedIn = true;
        if (m_CharacterMoveIn && m_EmberUIMoveIn) ShowCollectedEmbers();
    }

    void ShowCollectedEmbers()
    {
        AudioManager.Instance.StopLoopingSFX(GALLOP_SFX_TAG, false);
        m_Character?.Stop();
        m_Character?.Speak();
        ShowPanel(PayoffController.EmbersCollected, ShowRunCompleteBonus, "");
    }

    void ShowRunCompleteBonus()
    {
        if (PayoffController.IsEndless)
        {
            MoveFairyOut();
            return;
        }
        int bonus = PayoffController.IsFtuxPayoff
            ? PayoffController.FtuxRunBonusAmount : DataParser.GetIntSetting(RUN_COMPLETE_BONUS_KEY, DefaultBonus);
        ShowPanel(bonus, MoveFairyOut, RUN_COMPLETE_TITLE_KEY);
    }

    // Ends at once if there is nothing to show: the panel must not reappear with its old content.
    void ShowPanel(int embers, Action onComplete, string titleKey)
    {
        m_BonusEmberPanel.Initialize(embers, OnEmbersRewarded, onComplete, titleKey);
        if (embers > 0) m_BonusEmberPanel.MoveToCenter();
    }

    void OnEmbersRewarded(int embers)
    {
        m_CurrentEmberCount += embers;
        m_EmberUI.UpdateEmberCounter(m_CurrentEmberCount, EMBER_REWARD_TIME, true);
    }

    void MoveFairyOut()
    {
        m_Fairy.MoveToPosition(m_TrophyPath.PathWorldPoints[0], eFairyGuideStateId.IDLE_STATE, null, Space.World);
        m_PetalPath.MoveFairy();
        m_Timer.OnDone = EndSequence;
        m_Timer.Start(FAIRY_TIME);
    }

    void EndSequence()
    {
        PayoffController.IsRewardRevealed = true;
        VorelNetworkHubButtonManager.Instance.ShowHubButton(HUB_BUTTON_IN_GAME_LOCATION, null);
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
    }

    [Pausable] protected override void OnFrame()
    {
        m_FairyTimer.Update();
        m_Timer.Update();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        AudioManager.Current?.RemoveLoopingSFX(GALLOP_SFX_TAG);
        // the hub button has no place on a ride
        VorelNetworkHubButtonManager.Current?.RemoveVorelNetworkHubButton(true);
        if (m_CharacterAnchor is { } anchor) Tween.KillAll(anchor);
    }
}
