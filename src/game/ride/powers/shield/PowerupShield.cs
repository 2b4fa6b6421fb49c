using System.Collections;
using VelMora.Extensions;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A shield in front of the horse: whatever it touches breaks before the horse gets there.</summary>
[Requires(typeof(KinematicBody))]
public class PowerupShield : Component
{
    const float FADE_TIME = 0.4f, GROW_TIME = 0.2f, START_SCALE = 0.3f;
    const string ANCHOR_PATH = "MovementAnchor/SpecializedAnchor";

    [Stored] public Vector3 m_OffsetFromPlayer;
    [Stored] public BoxCollider m_Collider = null!;
    [Stored] public Renderer m_Shield = null!;
    [Stored] public Particles? m_SpeedLines, m_GlowEffect;

    float m_OriginalAlpha = 1;
    Vector3 fullScale = Vector3.One;
    StoppableCoroutine? m_ShieldFadingRoutine;
    PlayerContext? m_PlayerContext;
    Material? material;

    public bool IsReady => m_PlayerContext != null;
    public bool IsFading => m_ShieldFadingRoutine is not null;
    public Node Shield => m_Shield.Node;
    public Particles? SpeedLines => m_SpeedLines;
    public Particles? GlowEffect => m_GlowEffect;

    public virtual void Initialize(PlayerContext playerContext)
    {
        m_PlayerContext = playerContext;
        if (playerContext.Node.FindChild(ANCHOR_PATH) is { } anchor)
        {
            anchor.LocalPosition = m_OffsetFromPlayer with { Y = 0 };
            Node.SetParent(anchor, false);
            Node.LocalPosition = new(0, m_OffsetFromPlayer.Y, 0);
        }
        else
        {
            Node.SetParent(playerContext.Node, false);
            Node.LocalPosition = m_OffsetFromPlayer;
        }
        if (m_Shield.SharedMaterial is { } shared) m_Shield.SharedMaterial = material = new(shared);
        m_OriginalAlpha = material?.Tint.A ?? 1;
        fullScale = Shield.LocalScale;
        EnableComponents(false);
    }

    public void Activate()
    {
        bool wasDisabled = !m_Shield.Enabled;
        EnableComponents(true);
        if (!wasDisabled) return;
        Tween.KillAll(Shield);
        Shield.LocalScale = fullScale * START_SCALE;
        Tween.Scale(Shield, fullScale, GROW_TIME).With(Ease.OutBack);
    }

    public void Disable() => EnableComponents(false);

    public void EnableComponents(bool enable)
    {
        m_Collider.Enabled = enable;
        FadeExtensions.SetRendererAlpha(m_Shield, enable ? m_OriginalAlpha : 0, true);
        m_Shield.Enabled = enable;
        EnableSpeedLines(enable);
        if (enable) m_GlowEffect?.Play();
        else m_GlowEffect?.Stop();
    }

    /// <summary>Shows the speed lines only at maximum speed.</summary>
    public void EnableSpeedLines(bool play)
    {
        if (m_SpeedLines == null) return;
        bool isOn = play && FrameUpdateVariables.IsMaxSpeed;
        if (isOn == m_SpeedLines.IsPlaying) return;
        if (isOn) m_SpeedLines.Play();
        else m_SpeedLines.Stop();
    }

    public virtual void UpdateShield() => EnableSpeedLines(true);

    public void FadeOutAndDisable(Action? onDisabled)
    {
        StopFading();
        m_ShieldFadingRoutine = this.StartStoppableCoroutine(Fade(false, onDisabled), true);
        if (hasFaded) StopFading();                       // it finished within the call
    }

    /// <summary>Stops the fade, as a new power may start while the last shield is still fading.</summary>
    public void StopFading()
    {
        m_ShieldFadingRoutine?.Stop();
        m_ShieldFadingRoutine = null;
        hasFaded = false;
    }

    bool hasFaded;

    IEnumerator Fade(bool isFadeIn, Action? onDone)
    {
        if (m_Shield.Enabled != isFadeIn)
        {
            m_Shield.Enabled = true;
            for (float t = 0; t < 1; t += Time.Delta / FADE_TIME)
            {
                FadeExtensions.SetRendererAlpha(m_Shield, m_OriginalAlpha * (isFadeIn ? t : 1 - t), true);
                yield return null;
            }
        }
        onDone?.Invoke();
        EnableComponents(isFadeIn);
        m_ShieldFadingRoutine = null;
        hasFaded = true;
    }

    protected override void OnContact(Collider mine, Collider other)
    {
        if (m_PlayerContext == null || !other.IsTrigger || other.Node.Tag != PathItemCollision.Tag) return;
        if (other.Node.Get<PathItemCollision>()?.PathItem is LethalObstacle obstacle) m_PlayerContext.OnPathItemCollision(obstacle);
    }

    protected override void OnDestroyed() => Destroy(material);
}
