using System.Globalization;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>One box of the daily reward, in rotating rays of light.</summary>
public class DailyBonusReward : Component
{
    public enum eRewardButtonType { REGULAR, ADINCENTIVE }

    public const string DAILY_BONUS_CURRENCY_MESSAGE = "DailyBonus", TITLE_FORMAT = "{0} {1}", NO_AD_REWARD_CONFIG_KEY = "DailyBonusNoAdReward",
        AD_REWARD_CONFIG_KEY = "DailyBonusAdReward";
    const int DEFAULT_EMBER_VALUE = 10;
    const float GOD_RAY_ALPHA_DEFAULT = 0.5f;

    [Stored] public eRewardButtonType m_RewardButtonType;
    [Stored] public UIButton m_RewardButton = null!;
    [Stored] public UIPanel? m_Panel;
    [Stored] public string m_TitleKey = "";
    [Stored] public WorldText? m_TitleText;
    [Stored] public Node? m_GodRayAnchor, m_OffscreenTransform;
    [Stored] public float m_TurnSpeed = 20, m_MoveTime = 0.5f, m_FadeTime = 0.4f, m_GodRayIntensityFactor = 1;
    [Stored] public BouncyScale m_Bounce = null!;
    [Stored] public TrophyCollectionCounter? m_FloatingAmount;
    [Stored] public EmberScaleAndBounce m_EmberScaleAndBounce = null!;
    [Stored] public Sound? m_EmberDailyBonusSFX, m_EmberDailyJingle;

    Action<DailyBonusReward>? m_OnFired;
    Action? m_OnExplode, m_OnFirstParticleReachedTarget;
    Node? m_SteeringTarget;
    VorelSprite[] m_GodRaySprites = [];
    float[] m_GodRaysStartTimes = [];
    float m_GodRayAnimationTime;
    bool m_IsSelected;
    StoppableCoroutine? m_ExplosionFade;

    public int EmberReward { get; private set; }

    public void Initialize(Node? steeringTarget, Action<DailyBonusReward> onFired, Action onExplode, Action onFirstParticleReachedTarget)
    {
        m_SteeringTarget = steeringTarget;
        m_OnFired = onFired;
        m_OnExplode = onExplode;
        m_OnFirstParticleReachedTarget = onFirstParticleReachedTarget;
        m_RewardButton.ButtonFiredResponse -= OnRewardButtonFired;
        m_RewardButton.ButtonFiredResponse += OnRewardButtonFired;
        EmberReward = DataParser.GetIntSetting(m_RewardButtonType == eRewardButtonType.ADINCENTIVE
            ? AD_REWARD_CONFIG_KEY : NO_AD_REWARD_CONFIG_KEY, DEFAULT_EMBER_VALUE);
        if (m_TitleText != null && CoreServices.Get<ILocalizationService>() is { } texts)
            m_TitleText.Text = string.Format(CultureInfo.InvariantCulture, TITLE_FORMAT, EmberReward, texts.GetText(m_TitleKey));
        if (m_GodRayAnchor == null) return;
        m_GodRaySprites = m_GodRayAnchor.FindAll<VorelSprite>(includeInactive: true);
        m_GodRaysStartTimes = [.. m_GodRaySprites.Select(_ => Rng.Range(0f, MathF.PI))];
    }

    void OnRewardButtonFired()
    {
        var popup = Vorel.Flow.FlowManager.Instance.CurrentView as DailyBonusPopupView;
        if (m_RewardButtonType == eRewardButtonType.ADINCENTIVE)
        {
            popup?.RequestAd(this);
            return;
        }
        if (m_IsSelected || popup is { IsAdRequested: true }) return;                       // another finger chose the ad
        SetRewardButtonActive(false);
        m_OnFired?.Invoke(this);
        VelmoraAnalyticsEvents.GetEmbersEvent(DAILY_BONUS_CURRENCY_MESSAGE, EmberReward, "");
        EmberManager.Instance.GiveEmbers(DAILY_BONUS_CURRENCY_MESSAGE, EmberReward);
    }

    public void SetRewardButtonActive(bool isActive)
    {
        m_RewardButton.IsActive = isActive;
        m_RewardButton.ButtonFiredResponse -= OnRewardButtonFired;
        if (isActive) m_RewardButton.ButtonFiredResponse += OnRewardButtonFired;
        m_RewardButton.SetEnabled(isActive);
        m_IsSelected = !isActive;
    }

    /// <summary>Called once a box is chosen: the others move away.</summary>
    public void RemoveButtonTouches()
    {
        m_RewardButton.ButtonFiredResponse -= OnRewardButtonFired;
        m_RewardButton.SetEnabled(false);
        if (!m_IsSelected && m_OffscreenTransform != null) Tween.Move(Node, m_OffscreenTransform.Position, m_MoveTime).With(Ease.Linear);
    }

    public void StartBouncyScale()
    {
        AudioManager.Instance.PlaySFX(m_EmberDailyBonusSFX);
        m_EmberScaleAndBounce.StartBouncyScale(m_Bounce, m_MoveTime, m_FadeTime, m_SteeringTarget, OnExplode,
            m_OnFirstParticleReachedTarget, null, MoveEmberUiIn);
    }

    void MoveEmberUiIn()
    {
        CustomAudioManager.Instance.PlayJingle(m_EmberDailyJingle);
        if (m_Panel != null) m_Panel.Show(true, true, false);
    }

    void OnExplode()
    {
        m_ExplosionFade = this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(Node.FindAll<Renderer>(), 0, m_FadeTime, () => m_ExplosionFade = null));
        Pending.Take(ref m_OnExplode)?.Invoke();
        m_FloatingAmount?.Initialize(EmberReward);
    }

    protected override void OnFrame() => UpdateGodRaysAnimation();

    void UpdateGodRaysAnimation()
    {
        if (m_GodRayAnchor == null) return;
        m_GodRayAnchor.Rotate(new(0, 0, Time.Delta * m_TurnSpeed));
        float t = m_GodRayAnimationTime + Time.Delta;
        m_GodRayAnimationTime = t > MathF.PI ? 0 : t;
        for (int i = 0; i < m_GodRaySprites.Length; i++)
        {
            float strength = MathF.Abs(MathF.Sin(m_GodRaysStartTimes[i] + m_GodRayAnimationTime)), size = m_GodRayIntensityFactor * strength;
            VorelSprite ray = m_GodRaySprites[i];
            if (m_ExplosionFade == null) ray.Color = ray.Color with { A = Math.Clamp(size * GOD_RAY_ALPHA_DEFAULT, 0, 1) };
            if (ray.Node.Parent is { } arm) arm.LocalScale = new Vector3(size, size, ray.Node.LocalScale.Z);
        }
    }

    protected override void OnDestroyed()
    {
        m_ExplosionFade?.Stop();
        m_RewardButton.ButtonFiredResponse -= OnRewardButtonFired;
        Tween.KillAll(Node);
    }
}
