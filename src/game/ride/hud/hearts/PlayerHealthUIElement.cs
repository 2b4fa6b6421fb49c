using Vorel.Sprites;
using Vorel.Utilities;

namespace Velmora;

/// <summary>One heart: a socket, its red fill and an optional armor plate.</summary>
public partial class PlayerHealthUIElement : Component
{
    const string TEXTURE_PROPERTY = "_MainTex";
    const float ARMOUR_EFFECT_TIME = 0.2f, Idle = -1, FlightTime = 0.65f, FlightSize = 1.9f, FlightArc = 70;
    static readonly Vector2 START_SHINE_OFFSET = new(0.5f, 0), END_SHINE_OFFSET = new(-0.6f, 0);

    [Stored] public Renderer? m_Socket, m_ShineElement;
    [Stored] public VorelSprite? m_FillingSprite, m_HeartArmor;
    [Stored] public Particles? m_RevealSparkles, m_HeartArmorParticles, m_ArmourLossEffect;
    [Stored] public float m_ScaleHeartTime = 0.8f, m_ShineEffectTime = 0.6f;
    [Stored] public Vector3 m_MaxScale = new(2, 2, 1);

    static Material? sharedShine;                     // shared by all hearts
    static PlayerHealthUIElement() => Statics.OnReset(() => sharedShine = null);

    readonly Timer m_SequenceTimer = new();
    Vector3 m_OriginalScale = Vector3.One, originalPosition;
    bool m_PreviousFillValue = true, m_IsArmored;
    float m_CurrentArmourEffectTime = Idle;

    Bounds SocketBounds => m_Socket?.Bounds ?? default;
    public float RendererWidth => SocketBounds.Size.X;
    public Vector3 RendererMin => SocketBounds.Min;
    public Vector3 RendererMax => SocketBounds.Max;

    protected override void OnCreated()
    {
        if (m_FillingSprite != null) (m_OriginalScale, originalPosition) = (m_FillingSprite.Node.LocalScale, m_FillingSprite.Node.LocalPosition);
        if (m_ShineElement == null) return;
        if (sharedShine is not { Exists: true } && m_ShineElement.SharedMaterial is { } shine) sharedShine = new(shine);
        m_ShineElement.SharedMaterial = sharedShine;
        EndShine();
    }

    protected override void OnDestroyed() => m_SequenceTimer.OnUpdate = m_SequenceTimer.OnDone = null;

    public void Initialize(bool isArmored)
    {
        m_IsArmored = isArmored;
        HideArmour();
    }

    /// <summary>A lost heart flies from the horse toward its socket and fades on the way. The socket stays empty.</summary>
    public void UpdateHeartState(bool isFilled, bool hasArmour, Node? horse = null)
    {
        if (m_IsArmored && !hasArmour)
        {
            m_CurrentArmourEffectTime = 0;
            m_ArmourLossEffect?.Play();
            m_IsArmored = false;
        }
        if (isFilled == m_PreviousFillValue || m_FillingSprite == null) return;
        m_FillingSprite.Node.Active = true;
        if (isFilled)
        {
            m_FillingSprite.Alpha = 0;
            StartSequence(m_ScaleHeartTime, r => ShowFill(1 - r), StartShine);
            m_RevealSparkles?.Play();
        }
        else if (horse != null) StartSequence(FlightTime, r => Fly(horse, r), HideFill);
        else StartSequence(m_ScaleHeartTime, ShowFill, HideFill);
        m_PreviousFillValue = isFilled;
    }

    void HideFill() => m_FillingSprite!.Node.Active = false;

    // Follows the horse while the heart flies: after a fall it is put back on the road only once the flight has begun.
    void Fly(Node horse, float ratio)
    {
        Node heart = m_FillingSprite!.Node;
        ShowFill(0);
        Vector3 home = heart.Parent!.ToWorld(originalPosition);
        if (!MeterHelper.TryWorldToGui(horse.Position + Vector3.UnitY, out Vector3 start)) start = home;
        float t = ratio * ratio * (3 - 2 * ratio);
        heart.Position = Vector3.Lerp(start with { Z = home.Z }, home, t) + new Vector3(FlightArc * MathF.Sin(MathF.PI * t), 0, 0);
        heart.LocalScale = m_OriginalScale * Maths.Lerp(FlightSize, 1, t) * MathF.Min(1, ratio * 8);
        m_FillingSprite.Alpha = MathF.Min(1, 2.5f * (1 - ratio));
    }

    // fadeOutRatio: 0 is at rest, 1 is enlarged and invisible.
    void ShowFill(float fadeOutRatio)
    {
        m_FillingSprite!.Node.LocalPosition = originalPosition;
        m_FillingSprite.Node.LocalScale = Vector3.Lerp(m_OriginalScale, m_MaxScale, fadeOutRatio);
        m_FillingSprite.Alpha = 1 - fadeOutRatio;
    }

    void StartShine()
    {
        ShowFill(0);
        if (m_ShineElement == null) return;
        m_ShineElement.Enabled = true;
        StartSequence(m_ShineEffectTime, r => MoveShine(Vector2.Lerp(START_SHINE_OFFSET, END_SHINE_OFFSET, r)), EndShine);
    }

    void EndShine()
    {
        MoveShine(START_SHINE_OFFSET);
        if (m_ShineElement != null) m_ShineElement.Enabled = false;
    }

    static void MoveShine(Vector2 offset) => sharedShine.IfExists()?.SetTiling(TEXTURE_PROPERTY, sharedShine!.GetTextureScale(TEXTURE_PROPERTY), offset);

    void StartSequence(float time, Action<float> onUpdate, Action onDone)
    {
        if (m_SequenceTimer.IsStarted)
        {
            m_SequenceTimer.Stop();
            MoveShine(START_SHINE_OFFSET);
            m_RevealSparkles?.Stop();
        }
        m_SequenceTimer.OnUpdate = () => onUpdate(m_SequenceTimer.Ratio);
        m_SequenceTimer.OnDone = onDone;
        m_SequenceTimer.Start(time);
    }

    protected override void OnFrame()
    {
        if (Time.IsPaused && !m_PreviousFillValue)
        {
            if (m_SequenceTimer.IsStarted) HideFill();                                // else a lost heart hangs in the air while a popup is open
            return;
        }
        m_SequenceTimer.Update();                                                     // bought hearts fill their sockets before the popup has closed
        if (Time.IsPaused) return;
        UpdateArmourLoss();
        if (m_IsArmored) UpdateShine();
    }

    void UpdateArmourLoss()
    {
        if (m_CurrentArmourEffectTime < 0) return;
        m_CurrentArmourEffectTime += Time.Delta;
        if (m_CurrentArmourEffectTime < ARMOUR_EFFECT_TIME) return;
        m_CurrentArmourEffectTime = Idle;
        m_HeartArmorParticles?.Play();
        if (m_HeartArmor != null) m_HeartArmor.Node.Active = false;
    }
}
