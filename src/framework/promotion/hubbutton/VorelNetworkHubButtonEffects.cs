using Engine.Canvases;
using Vorel.Debugging;
using Vorel.UI.Components;
using Vorel.UI.Components.Scaling;
using Status = Vorel.VorelNetwork.Hub.Button.VorelNetworkHubButtonService.eVorelNetworkHubButtonStatus;

namespace Vorel.VorelNetwork.Hub.Button
{
    /// <summary>Animates the button and signals when to switch to the next icon.</summary>
    public class VorelNetworkHubButtonUIEffect : Component
    {
        protected Tween? m_CurrentTween;
        protected VorelNetworkHubButton? m_VorelNetworkHubButton;

        protected static bool IsRealTime => VorelNetworkHubButtonManager.Current is { UseUnscaledTime: true };

        protected override void OnCreated() => m_VorelNetworkHubButton = GetComponentInObject<VorelNetworkHubButton>(Node);
        protected override void OnDestroyed() => m_CurrentTween?.Kill();

        public virtual void StartEffect() { }
        public virtual void PlaySlideEffect() { }

        public virtual void StopEffect(bool stopAnimation)
        {
            if (stopAnimation) m_CurrentTween?.Kill();
        }

        protected virtual bool CanSwitchIcon() => true;

        protected virtual void ChangeIcon()
        {
            if (CanSwitchIcon()) m_VorelNetworkHubButton?.SetCurrentStatus(Status.SWITCH_ICON);
        }

        protected static object WaitForSeconds(float duration, bool isRealtime) => VorelNetworkHubButton.WaitForSeconds(duration, isRealtime);

        public static T? GetComponentInObject<T>(Node node) where T : Component
        {
            var found = node.Get<T>();
            if (found == null) Devorel.LogException("Cannot find component");
            return found;
        }
    }

    /// <summary>Hides the change of icons behind a flash.</summary>
    public class VorelNetworkHubButtonUISparkle : VorelNetworkHubButtonUIEffect
    {
        public const string FlashProperty = "_FlashAmount";
        const float MaxShine = 0.7f, MinSwitchShine = 0.6f;
        static readonly Property s_flashAmount = FlashProperty;

        [Stored] public Renderer? m_Renderer;
        [Stored] public float m_ShiningTime = 0.5f;
        [Stored] public Particles? m_SparkleParticleSystem;
        float m_ShineLerp;
        bool hasSwitchedIcon;

        protected virtual Material? RendererMaterial { get => m_Renderer?.Material; set { } }
        public override void StartEffect()
        {
            StopCoroutines();
            Run(Shine());
        }

        IEnumerator Shine()
        {
            hasSwitchedIcon = false;
            for (float time = 0; time <= m_ShiningTime;)
            {
                time += IsRealTime ? Time.RealDelta : Time.Delta;
                SetFlashAmount(MaxShine * Math.Clamp(time / m_ShiningTime, 0, 1));
                ChangeIcon();
                m_SparkleParticleSystem?.Play();
                yield return null;
            }
            SetFlashAmount(0);
        }

        void SetFlashAmount(float amount)
        {
            m_ShineLerp = amount;
            RendererMaterial?.Set(s_flashAmount, amount);
        }

        protected override bool CanSwitchIcon() => m_ShineLerp is >= MinSwitchShine and <= MaxShine;

        /// <summary>Once per flash, because every change loads a texture.</summary>
        protected override void ChangeIcon()
        {
            if (hasSwitchedIcon || !CanSwitchIcon()) return;
            hasSwitchedIcon = true;
            base.ChangeIcon();
        }

        public override void StopEffect(bool stopAnimation)
        {
            base.StopEffect(stopAnimation);
            if (!stopAnimation) return;
            StopCoroutines();
            SetFlashAmount(0);
        }
    }

    public sealed class VorelNetworkHubButtonCanvasSparkle : VorelNetworkHubButtonUISparkle
    {
        [Stored] public Image? _imageRenderer;
        protected override Material? RendererMaterial { get => _imageRenderer?.Material; set { } }
    }

    /// <summary>A speech bubble that pops out, waves and comes to rest.</summary>
    public sealed class VorelNetworkHubButtonUIBlurbWave : VorelNetworkHubButtonUIEffect
    {
        public static class ANIMATION
        {
            public const string CHANGE_ICONS = "ChangeIcons", IDLE_SHAKE_ICON = "Idle_02", IDLE_BLINK_ICON = "Idle_01", STILL = "Still",
                BLURB_IN = "In", BLURB_OUT = "Out";
        }

        const float SparkleTime = 0.75f, ChangeTime = 0.5f, StillTime = 1.5f;

        [Stored] public AnimationPlayer m_Animation = null!;
        [Stored] public Particles? m_IntroSparkles;

        public override void PlaySlideEffect() => Begin(Intro());
        public override void StartEffect() => Begin(Change());

        void Begin(IEnumerator steps)
        {
            StopCoroutines();
            Run(steps);
        }

        IEnumerator Intro()
        {
            m_Animation.Play(ANIMATION.BLURB_IN);
            yield return WaitForSeconds(SparkleTime, IsRealTime);
            m_IntroSparkles?.Stop();
            yield return WaitForSeconds(m_Animation.LengthOf(ANIMATION.BLURB_IN), IsRealTime);
            yield return Rest();
        }

        IEnumerator Change()
        {
            m_Animation.Play(ANIMATION.CHANGE_ICONS);
            yield return WaitForSeconds(ChangeTime, IsRealTime);
            ChangeIcon();
            yield return WaitForSeconds(m_Animation.LengthOf(ANIMATION.CHANGE_ICONS) - ChangeTime, IsRealTime);
            yield return Rest();
        }

        IEnumerator Rest()
        {
            m_Animation.Play(ANIMATION.STILL);
            yield return WaitForSeconds(StillTime, IsRealTime);
            m_Animation.Play(ANIMATION.IDLE_SHAKE_ICON);
        }

        public override void StopEffect(bool stopAnimation)
        {
            StopCoroutines();
            if (!stopAnimation)
            {
                m_Animation.Play(ANIMATION.BLURB_OUT);
                return;
            }
            base.StopEffect(true);
            m_Animation.Stop();
            m_IntroSparkles?.Stop();
        }
    }

    public sealed class VorelNetworkHubButtonUIPanel : UIPanel
    {
        public enum eSlideAxis { HORIZONTAL, VERTICAL }

        [Stored] public eSlideAxis m_CustomSlideAxis;
        [Stored] public VorelNetworkHubButton m_VorelNetworkHubButton = null!;

        public override void Show(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
        {
            base.Show(playSFX, canPause, useUnscaledTime);
            m_VorelNetworkHubButton.SetCurrentStatus(Status.SLIDING_IN);
            m_VorelNetworkHubButton.IsVisible = false;
        }

        public override void Hide(bool playSFX = true, bool canPause = true, bool useUnscaledTime = false)
        {
            base.Hide(playSFX, canPause, useUnscaledTime);
            m_VorelNetworkHubButton.SetCurrentStatus(Status.SLIDING_OUT);
        }

        public override void HideImmediate(bool stopAnimation)
        {
            base.HideImmediate(stopAnimation);
            m_VorelNetworkHubButton.SetCurrentStatus(Status.HIDDEN);
        }

        protected override void InterpolationCompleteDelegate(Node animatedObject)
        {
            base.InterpolationCompleteDelegate(animatedObject);
            m_VorelNetworkHubButton.SetCurrentStatus(IsHidden ? Status.HIDDEN : Status.DISPLAYED);
            m_VorelNetworkHubButton.IsVisible = !IsHidden;
        }
    }
}

/// <summary>Keeps the button inside its corner or edge of the screen.</summary>
public sealed class VorelNetworkHubButtonUIAnchorScale : ScaleByDeviceScreenSize
{
    public enum eScreenPosition { TOP_LEFT, TOP_RIGHT, BOTTOM_RIGHT, BOTTOM_LEFT, RIGHT_EDGE, LEFT_EDGE, TOP_EDGE, BOTTOM_EDGE }

    public const float HALF = 0.5f;

    [Stored] public eScreenPosition m_ScreenPosition = eScreenPosition.BOTTOM_LEFT;
    [Stored] public Node? m_VorelNetworkHubButtonContainer, m_VorelNetworkHubButtonTransform;

    public override void UpdateScale()
    {
        SetAnchorPoint();
        base.UpdateScale();
    }

    public void SetAnchorPoint()
    {
        if (m_VorelNetworkHubButtonContainer == null || m_VorelNetworkHubButtonTransform == null)
        {
            Devorel.LogError("VorelNetworkHubButton button and/or the container have not been set. Check the prefab and make sure they're set in the Editor.");
            return;
        }
        m_VorelNetworkHubButtonContainer.LocalPosition = Vector3.Zero;
        float halfWidth = HALF * m_VorelNetworkHubButtonTransform.LocalScale.X, halfHeight = HALF * m_VorelNetworkHubButtonTransform.LocalScale.Y;
        var (x, y) = m_ScreenPosition switch
        {
            eScreenPosition.TOP_LEFT => (1, -1),
            eScreenPosition.TOP_RIGHT => (-1, -1),
            eScreenPosition.BOTTOM_RIGHT => (-1, 1),
            eScreenPosition.BOTTOM_LEFT => (1, 1),
            eScreenPosition.RIGHT_EDGE => (-1, 0),
            eScreenPosition.LEFT_EDGE => (1, 0),
            eScreenPosition.TOP_EDGE => (0, -1),
            _ => (0, 1),
        };
        m_VorelNetworkHubButtonContainer.LocalPosition = new(x * halfWidth, y * halfHeight, m_VorelNetworkHubButtonTransform.Position.Z);
    }
}
