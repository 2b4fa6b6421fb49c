using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Sprites;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>The stable's meter: rises when the horse has eaten, with the horse's own head at its edge. The other part celebrates and warns.</summary>
public partial class StableHappinessMeterController : HappinessMeterController
{
    public const string FIRST_TIME_HAPPY_VO_EVENT = "FIRST_TIME_HAPPY_VO_EVENT", ACTIVE_APPLE_SPRITE_ID = "HM_Active_Apple_Icon",
        INACTIVE_APPLE_SPRITE_ID = "HM_Inactive_Apple_Icon";
    public const float METER_SCALE_TIME = 0.5f, METER_SCALE_TIME_BEGIN_SCALE_UP_TIME = 0.2f, OUTLINE_FADE_TIME = 0.3f;

    [Stored] public float m_MeterDuration = 2;
    [Stored] public Node? m_HorseHead, m_Container, m_Highlight;
    [Stored] public VorelSprite? m_AppleSprite, m_RedOutline;
    [Stored] public StableRunUIButton? m_PlayButton;
    [Stored] public Sound? m_MeterFillSFX, m_MeterFullSFX;
    [Stored] public Vector3 m_MeterScaleUpValue = new(1.3f, 1.3f, 1), m_MeterFilledScaledUpValue = new(1.5f, 1.5f, 1), m_TextPunchScale = new(1.8f, 1.8f, 1);
    float m_IncrementAmount = 0.1f, m_TargetRatio, m_LastRatio = -10;
    bool m_IsAnimating;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_ShineElement?.Enabled = false;
        m_SpeedText?.Enabled = false;
        m_ShineTimer.OnUpdate = UpdateShine;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_ShineTimer.OnUpdate = null;
        foreach (var node in (Node?[])[m_ExclamationMark, m_Container, m_SpeedText?.Node])
            if (node != null) Tween.KillAll(node);
        StopCoroutines();
    }

    public override void Initialize(eCharacterId character)
    {
        m_Character = character;
        SetMeter();
        SetMeter(false);
        m_IsAnimating = false;
        EnableHorse();
        DisableHorse();
        SetHorseStartingPosition();
    }

    /// <summary>Almost empty counts as empty, almost full as full. With visualEffect, a rise is animated.</summary>
    public void SetMeter(bool visualEffect)
    {
        m_FadingShine = false;
        var stable = StableDataManager.Instance;
        if (stable.RatioLessThanMinShowingMeterValue(m_Character)) stable.DecreaseAppetite(m_Character, 1);
        else if (stable.RatioMoreThanMaxShowingMeterValue(m_Character)) stable.IncreaseAppetite(m_Character, 1);
        float happiness = stable.GetHappinessPoints(m_Character);
        if (m_RedOutline != null)
        {
            m_RedOutline.Node.Active = happiness == 0;
            m_RedOutline.Alpha = 1;
        }
        m_PlayButton?.LowEnergy(happiness != 0);
        if (happiness < m_CurrentRatio || !visualEffect)
        {
            if (m_CurrentRatio == 0) RemoveExclamationMark();
            SetMeter();
            return;
        }
        m_IncrementAmount = (happiness - m_CurrentRatio) / m_MeterDuration;
        m_TargetRatio = happiness;
        if (m_IsAnimating) return;
        AudioManager.Instance.PlaySFX(m_MeterFillSFX);
        IncreaseMeter();
    }

    void IncreaseMeter()
    {
        SetHorseStartingPosition();
        m_HorseHead?.LocalScale = new(0.5f, 0.5f, 1);
        EnableHorse();
        ShowFullOutline(1);
        ScaleContainer(m_MeterScaleUpValue, METER_SCALE_TIME_BEGIN_SCALE_UP_TIME, Ease.InOutCubic);
        m_IsAnimating = true;
    }

    void ShowFullOutline(float alpha)
    {
        if (m_MaxOutlineAsset == null) return;
        m_MaxOutlineAsset.Node.Active = true;
        m_MaxOutlineAsset.Alpha = alpha;
    }

    void ScaleContainer(Vector3 scale, float time, Ease ease)
    {
        if (m_Container == null) return;
        Tween.KillAll(m_Container);
        Tween.Scale(m_Container, scale, time).With(ease);
    }

    void EnableHorse()
    {
        m_AppleSprite?.SwitchSprite(ACTIVE_APPLE_SPRITE_ID);
        m_Highlight?.Active = true;
        if (m_HorseHead == null) return;
        m_HorseHead.Active = true;
        Tween.KillAll(m_HorseHead);
        Tween.Scale(m_HorseHead, Vector3.One, METER_SCALE_TIME).With(Ease.InOutCubic);
    }

    void DisableHorse()
    {
        m_AppleSprite?.SwitchSprite(INACTIVE_APPLE_SPRITE_ID);
        m_Highlight?.Active = false;
    }

    public void ScaleDownHorse()
    {
        if (m_HorseHead != null) Tween.Scale(m_HorseHead, Vector3.Zero, METER_SCALE_TIME).With(Ease.InOutCubic).OnComplete(DisableHorse);
    }

    // Puts the head at the edge of the filled part.
    void SetHorseStartingPosition()
    {
        if (m_HorseHead == null || m_NotFullMeterAsset == null) return;
        var bar = m_NotFullMeterAsset.Bounds;
        m_HorseHead.Position = m_HorseHead.Position with { X = bar.Min.X + bar.Size.X * m_CurrentRatio };
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsAnimating) Fill();
        m_ShineTimer.Update();
    }

    void Fill()
    {
        m_NotFullMeterAsset?.Node.Active = true;
        if (m_CurrentRatio < m_TargetRatio)
        {
            if (m_HorseHead is { Active: false }) EnableHorse();
            float nextRatio = m_CurrentRatio + m_IncrementAmount * Time.Delta;
            if (nextRatio == m_LastRatio) nextRatio = m_TargetRatio;
            m_LastRatio = nextRatio;
            m_CurrentRatio = Math.Clamp(nextRatio, 0, m_TargetRatio);
            ShowRatio();
            SetHorseStartingPosition();
        }
        if (m_CurrentRatio < m_TargetRatio) return;
        m_IsAnimating = false;
        if (m_TargetRatio >= MAX_RATIO) OnMaxReached();
        else AnimationScaleDown();
        DisableHorse();
    }

    void AnimationScaleDown()
    {
        if (m_CurrentRatio < MAX_RATIO && m_MaxOutlineAsset != null && IsLive)
        {
            var outline = m_MaxOutlineAsset;
            this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprite(outline, OUTLINE_FADE_TIME, 0, () => outline.Node.Active = false), true);
        }
        ScaleContainer(Vector3.One, METER_SCALE_TIME, Ease.Linear);
    }
}
