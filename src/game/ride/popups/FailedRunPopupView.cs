using System.Globalization;
using Vorel.Achievements;
using Vorel.Advertising;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Popup after a lost ride: what it brought, what would help, and the way to the next one. It never blames the player.</summary>
public sealed partial class FailedRunPopupView : InGamePopupView
{
    public const string EVENT_RUN_FAILED = "EventRunFailed", FAILED_RUN_CHARACTER = "FAILED_RUN_CHARACTER", EVENT_ENDLESS_RUN_FAIL = "EventEndlessRunFail",
        NEW_ENDLESS_HIGH_SCORE = "NEW_ENDLESS_HIGH_SCORE", PARAMETER_ENDLESS_MODE = "PARAMETER_ENDLESS_MODE";
    public const float EMBER_REWARD_TIME = 0.75f;
    const float FAIRY_GUIDE_SPEED = 175, TROPHY_MOVE_DELAY = 1;
    const int RETRY_THRESHOLD = 2;
    const string FailLocation = "Fail";
    static readonly Vector3 FAIRY_GUIDE_SCALE = new(100);

    [Stored] public UIButton m_MainMenuButton = null!, m_StableButton = null!, m_RestartButton = null!;
    [Stored] public FailedRunNotification m_Notification = null!;
    [Stored] public UIPanel m_Panel = null!;
    [Stored] public RideEndTrophyController? m_TrophyController;
    [Stored] public int m_NumTrophyPanels = 2, m_StartingEmberCount, m_CollectedEmberCount;
    [Stored] public FailedRunEmberBonus m_EmberBonus = null!;
    [Stored] public EmberUIController m_EmberUI = null!;
    [Stored] public WorldText? m_TryAgainTitleText, m_WellDoneTitleText, m_HighscoreTitleText, m_HighscoreNumberText;
    [Stored] public FairyGuideContext? m_Fairy;
    [Stored] public Node? m_OffscreenTransform, m_IdleTransform;
    [Stored] public Particles? m_PetalParticles;
    [Stored] public Sound? m_HighScoreJingle;

    readonly Timer m_Timer = new();
    int m_CurrentEmberCount, m_HighScore;
    bool m_EmberUIPanelIn, m_BasePanelIn, m_IsEndless, m_IsNewHighscore, m_HasMultipleFails, m_HasLowEnergy, hasEmberIntroBegun;
    eCharacterId m_CharacterId = eCharacterId.THORN;
    CharacterData m_CharacterData = new();

    public eCharacterId CharacterId => m_CharacterId;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        float threshold = LowEnergySequence.LabelThreshold;
        if (PayoffController.IsInPayoff)
        {
            m_CharacterId = PayoffController.PayoffCharacter!;
            m_CharacterData = PayoffController.PayoffCharacterData!;
            m_IsEndless = PayoffController.IsEndless;
            m_HasLowEnergy = StableDataManager.Instance.GetHappinessPoints(m_CharacterId) <= threshold;
            m_HighScore = CustomAchievementManager.Instance.GetHighScore(m_CharacterId);
            m_IsNewHighscore = m_IsEndless && PayoffController.PreviousHighScore < m_HighScore;
            m_HasMultipleFails = !m_IsNewHighscore && PayoffController.RetryCounter >= RETRY_THRESHOLD;
            Initialize(PayoffController.StartEmberAmount, PayoffController.EmbersCollected);
            if (m_TrophyController != null) m_TrophyController.Initialize(m_NumTrophyPanels);
        }
        else
        {
            m_HasLowEnergy = m_CharacterData.Happiness <= threshold;
            Initialize(m_StartingEmberCount, m_CollectedEmberCount);
        }
        ListenToButtons();
    }

    void Initialize(int startingEmbers, int embersCollected)
    {
        // an endless ride has no goal to miss: its petals are shown instead
        if (m_IsEndless) Hide(m_TryAgainTitleText);
        else Hide(m_HighscoreNumberText);
        if (!m_IsEndless || m_IsNewHighscore) Hide(m_WellDoneTitleText);
        if (m_HighscoreNumberText != null)
            m_HighscoreNumberText.Text = (m_IsNewHighscore ? m_HighScore : PayoffController.PetalsCollected).ToString(CultureInfo.InvariantCulture);
        if (m_IsNewHighscore) PrepareFairy();
        else
        {
            Hide(m_HighscoreTitleText);
            if (m_Fairy != null) m_Fairy.Node.Active = false;
        }
        m_Panel.PanelAnimationComplete += OnPanelAnimationComplete;
        m_EmberBonus.Initialize(embersCollected);
        m_CurrentEmberCount = startingEmbers;
        m_EmberUI.UpdateEmberCounter(startingEmbers, 0, false);
        m_Notification.Initialize(m_HasLowEnergy, m_CharacterId, startingEmbers + embersCollected, m_CharacterData.EquippedArmours, m_HasMultipleFails);
    }

    static void Hide(WorldText? label) => label?.Node.Active = false;

    void PrepareFairy()
    {
        if (m_Fairy == null) return;
        m_Fairy.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        m_Fairy.FlightSpeed = FAIRY_GUIDE_SPEED;
        if (m_OffscreenTransform != null) m_Fairy.IdleAt(m_OffscreenTransform.Position, true);
        m_Fairy.Node.SetLayer(Layers.IndexOf("Fairy"), includeChildren: true);
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        AdvertisementHelper.PreloadAdvertisement(FailLocation, false);
        BlurTexture();
        VoiceoverManager.Current?.Stop();                                                  // cuts off what the ride was still saying
        if (m_IsEndless) PlayVoiceover(EVENT_ENDLESS_RUN_FAIL);
        else if (!m_Notification.HasNotification) PlayVoiceover(EVENT_RUN_FAILED);
        if (m_IsNewHighscore)
        {
            CustomAudioManager.Instance.StopInGameMusic();
            CustomAudioManager.Instance.PlayJingle(m_HighScoreJingle);
        }
        AdvertisementHelper.ShowAdvertisement(FailLocation, 0, "", false);
    }

    void PlayVoiceover(string eventKey) => NotifyObservers(VoiceoverEventHandler.BuildParameters(eventKey,
        new Dictionary<string, object?> { [FAILED_RUN_CHARACTER] = m_CharacterId, [NEW_ENDLESS_HIGH_SCORE] = m_IsNewHighscore }));

    protected override void OnBlurFadeIn()
    {
        base.OnBlurFadeIn();
        m_Panel.Show(true, true, false);
        m_EmberUI.Show(() =>
        {
            m_EmberUIPanelIn = true;
            StartEmberIntroSequence();
        });
        m_Timer.OnDone = MoveTrophies;
        m_Timer.Start(TROPHY_MOVE_DELAY);
        if (!m_IsNewHighscore) return;
        MoveFairy(m_IdleTransform);
        if (m_PetalParticles != null) m_PetalParticles.Play();
    }

    void MoveTrophies() => m_TrophyController?.MoveTrophiesOnScreen();

    void MoveFairy(Node? target)
    {
        if (target != null) m_Fairy?.MoveToPosition(target.Position, eFairyGuideStateId.TAP_ME_STATE, null, Vorel.Curves.Space.World);
    }

    void OnPanelAnimationComplete(bool isHidden)
    {
        if (m_BasePanelIn) return;
        m_BasePanelIn = true;
        m_Notification.Show();
        StartEmberIntroSequence();
    }

    void StartEmberIntroSequence()
    {
        if (!m_BasePanelIn || !m_EmberUIPanelIn || hasEmberIntroBegun) return;
        hasEmberIntroBegun = true;
        m_EmberBonus.IntroSequence(UpdateEmberUI, null);
    }

    void UpdateEmberUI(int emberCount)
    {
        m_CurrentEmberCount += emberCount;
        m_EmberUI.UpdateEmberCounter(m_CurrentEmberCount, EMBER_REWARD_TIME, false);
    }

    [Pausable] protected override void OnFrame() => m_Timer.Update();
}
