using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The horse's own branch, seen up close, with one bundle of blossoms for each ride won.</summary>
public class ProgressionBranch : ProgressionVine
{
    const float BUNDLE_SCALE_DELAY = 1, BUNDLE_SCALE_TIME = 0.75f, PETALS_TIMER = 0.5f, CELEBRATION_TIME = 1, POST_SCALE_TIME = 1.5f,
        BRANCH_TEXTURE_SCALE_FACTOR = 1.6f, MaxSpeechTime = 10, PostSpeechDelay = 0.4f;

    [Stored] public List<Node> m_BundleTransforms = [];
    [Stored] public List<Vector3> m_FairyGuideOffsets = [];
    [Stored] public BudBloomPetalSwirl? m_PetalSwirl;
    [Stored] public Node? m_StartPosition;
    [Stored] public Sound? m_Clap, m_FairyIn, m_FlowerBloom;

    readonly Timer m_PetalsTimer = new(), m_CelebrationTimer = new();
    BudBloomFairyGuideBehaviour? m_FairyGuide;

    /// <summary>True once the flower has opened and the fairy speaks about it.</summary>
    public bool HasBloomed { get; private set; }

    protected override float TextureScale => BRANCH_TEXTURE_SCALE_FACTOR;

    protected override void OnFrame()
    {
        if (PayoffController.IsLoadingMainMenu) return;                                    // the player has left: start nothing new
        base.OnFrame();
        m_PetalsTimer.Update();
        m_CelebrationTimer.Update();
    }

    public virtual void Initialize(eCharacterId characterId, BudBloomFairyGuideBehaviour? fairy)
    {
        base.Initialize(characterId);
        DisplayBundles(m_NbItemsComplete);
        m_FairyGuide = fairy;
        if (fairy != null) fairy.Initialize();
        if (m_PetalSwirl != null && m_StartPosition != null) m_PetalSwirl.Initialize(m_StartPosition.Position);
    }

    public override void Refresh(eCharacterId characterId)
    {
        base.Refresh(characterId);
        DisplayBundles(m_NbItemsComplete);
    }

    public void DisplayBundles(int completedCount)
    {
        for (int i = 0; i < m_BundleTransforms.Count; i++) m_BundleTransforms[i].Active = i < completedCount;
    }

    public override void StartPayoff(Action? onPayoffDone)
    {
        m_OnPayoffDone = onPayoffDone;
        m_ItemIndex = PayoffController.PayoffAchievement is not null
            ? CustomAchievementManager.Instance.GetNbRewardsEarned(PayoffController.PayoffCharacter!) - 1 : -1;
        if (m_ItemIndex < 0 || m_ItemIndex >= m_Flowers.Count)
        {
            OnPayoffDone();
            return;
        }
        SendFairy();
        m_PetalsTimer.OnDone = SwirlPetals;
        m_PetalsTimer.Start(PETALS_TIMER);
    }

    void SendFairy()
    {
        Vector3 flowerPosition = m_Flowers[m_ItemIndex].Node.Position, offset = m_ItemIndex < m_FairyGuideOffsets.Count ? m_FairyGuideOffsets[m_ItemIndex] : default;
        m_FairyGuide?.MoveToPosition(new(flowerPosition.X + offset.X, flowerPosition.Y + offset.Y, offset.Z),
            offset.X > 0 ? FairyGuideContext.ePointDirection.LEFT : FairyGuideContext.ePointDirection.RIGHT, null);
        AudioManager.Instance.PlaySFX(m_FairyIn);
    }

    void SwirlPetals()
    {
        if (m_PetalSwirl != null) m_PetalSwirl.MovePetalsToPosition(m_BundleTransforms[m_ItemIndex].Position, GrowBundle);
        else GrowBundle();
    }

    void GrowBundle()
    {
        if (PayoffController.IsLoadingMainMenu) return;
        Node bundle = m_BundleTransforms[m_ItemIndex];
        bundle.Active = true;
        bundle.LocalScale = Vector3.Zero;
        Tween.Scale(bundle, Vector3.One, BUNDLE_SCALE_TIME).Delay(BUNDLE_SCALE_DELAY).With(Ease.OutBack).OnComplete(Bloom);
        m_CelebrationTimer.OnDone = Celebrate;
        m_CelebrationTimer.Start(CELEBRATION_TIME);
        AudioManager.Instance.PlaySFX(m_FlowerBloom);
    }

    void Celebrate()
    {
        m_FairyGuide?.Celebrate();
        AudioManager.Instance.PlaySFX(m_Clap);
    }

    void Bloom()
    {
        PlayBlooming();
        m_PayoffTimer.OnDone = Speak;
        m_PayoffTimer.Start(POST_SCALE_TIME);
    }

    // While the fairy speaks, the bloom's music changes to the menu music.
    void Speak()
    {
        HasBloomed = true;
        m_PayoffTimer.OnDone = OnPayoffDone;
        m_PayoffTimer.Start(MaxSpeechTime);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_PAYOFF_STARTED, m_Character, line =>
        {
            if (line != null) CustomAudioManager.Instance.PlayMainMenuMusic();
        }, _ => m_PayoffTimer.Start(PostSpeechDelay)));
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var bundle in m_BundleTransforms) Tween.KillAll(bundle);
    }
}
