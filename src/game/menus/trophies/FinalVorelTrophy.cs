using System.Collections;
using VelMora.Extensions;
using Vorel.Sprites;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>The final prize, shown under falling petals when nothing is left to win.</summary>
public class FinalVorelTrophy : Component
{
    public static readonly Vector3 OFFSCREEN_OFFSET = new(0, 768, 0);
    public const float GOD_RAY_FADE_TIME = 1.2f;

    [Stored] public BouncyScale? m_TextBounce, m_TrophyBounce;
    [Stored] public VorelSprite? m_GodRays;
    [Stored] public Particles? m_FallingPetals, m_GlowParticles;
    [Stored] public List<Particles> m_Fireworks = [];
    [Stored] public Sound? m_Fanfare;
    [Stored] public Camera? m_ShadowCamera, m_HighlightCamera;
    [Stored] public Renderer? m_ShadowRenderer, m_HighlightRenderer;

    public void Initialize(bool showIntro)
    {
        if (m_FallingPetals != null)
        {
            m_FallingPetals.IsPrewarmed = !showIntro;
            m_FallingPetals.Play();
        }
        SetupTextBlur(showIntro);
        if (showIntro)
        {
            BounceTrophy();
            foreach (var firework in m_Fireworks) firework.Play();
            CustomAudioManager.Instance.PlayJingle(m_Fanfare);
        }
        else m_GlowParticles?.Play();
    }

    /// <summary>Renders the title once, off-screen. The texture provides its soft shadow and its highlight.</summary>
    public void SetupTextBlur(bool bounce)
    {
        FitCamera(m_ShadowCamera, m_ShadowRenderer);
        FitCamera(m_HighlightCamera, m_HighlightRenderer);
        MoveTitle(OFFSCREEN_OFFSET);
        Run(CameraRender(bounce));
    }

    static void FitCamera(Camera? camera, Renderer? quad)
    {
        if (quad == null) return;
        if (camera == null)
        {
            quad.Node.Active = false;
            return;
        }
        var size = quad.Node.LocalScale;
        (camera.Size, camera.Aspect) = (size.Y / 2, size.X / size.Y);
    }

    void MoveTitle(Vector3 offset) => m_TextBounce?.Node.LocalPosition += offset;

    public IEnumerator CameraRender(bool bounce)
    {
        yield return null;
        m_ShadowCamera?.Render();
        m_HighlightCamera?.Render();
        MoveTitle(-OFFSCREEN_OFFSET);
        if (!bounce || m_TextBounce == null) yield break;
        m_TextBounce.Initialize(true);
        m_TextBounce.StartBounce(null);
    }

    public void BounceTrophy()
    {
        if (m_GodRays != null) m_GodRays.Color = m_GodRays.Color with { A = 0 };
        if (m_TrophyBounce == null) return;
        m_TrophyBounce.Initialize(true);
        m_TrophyBounce.StartBounce(OnBounceDone);
    }

    public void OnBounceDone()
    {
        PendingMoments.Remove(eMoment.Cup);
        m_GlowParticles?.Play();
        if (m_GodRays != null) this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprite(m_GodRays, GOD_RAY_FADE_TIME, 1), true);
    }
}
