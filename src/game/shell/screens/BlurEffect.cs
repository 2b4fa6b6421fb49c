namespace Velmora;

public delegate void BlurComplete();
public delegate void UnBlurComplete();

/// <summary>Blurs a camera's image over time, and sharpens it again.</summary>
public class BlurEffect : PostEffect
{
    public enum eState { BLURRED, UNBLURRED, BLURRING, UNBLURRING }

    const float MinReferenceHeight = 192, ReferenceHeight = 270;     // of the blurred image

    static readonly Property spread = "_Spread", ratio = "_Ratio", sharpTexture = "_SharpTex", sharpAmount = "_SharpAmount";

    public BlurComplete? m_BlurComplete;
    public UnBlurComplete? m_UnBlurComplete;
    [Stored] public int m_Iterations = 3;
    [Stored] public float m_BlurSpread = 0.6f;
    [Stored] public bool m_DownSample;
    readonly Vorel.Utilities.Timer m_Timer = new();
    Material? m_Material;
    float m_Ratio, m_CurrentBlurSpread;
    float sharpness = 1, sharpnessAtStart;                                 // opacity of the sharp image over the blurred one
    eState m_CurrentState = eState.UNBLURRED;
    RenderTexture? blurred;                                                // the last result
    int blurredFrame;                                                      // the frame it was drawn in

    public Material? Material => m_Material;
    protected override Material? EffectMaterial => m_Material;
    public eState CurrentState => m_CurrentState;

    protected override void OnCreated()
    {
        if (Shader.Find("Vorel Works/Blur Effect") is { } shader) m_Material = new(shader);
        if (CanRunOnDevice()) m_CurrentBlurSpread = m_BlurSpread;
        else Enabled = false;
    }

    public bool CanRunOnDevice() => m_Material != null && Host.CanDrawEffects;

    public void Blur(float time)
    {
        if (!CanRunOnDevice() || m_CurrentState is eState.BLURRED or eState.BLURRING)
        {
            m_BlurComplete?.Invoke();
            return;
        }
        m_Ratio = 0;
        Enabled = true;
        m_CurrentBlurSpread = time > 0 ? (1 - sharpness) * m_BlurSpread : m_BlurSpread;
        if (time > 0) Start(time, eState.BLURRING);
        else OnBlurDone();
    }

    public void UnBlur(float time)
    {
        if (!CanRunOnDevice() || m_CurrentState is eState.UNBLURRED or eState.UNBLURRING)
        {
            m_UnBlurComplete?.Invoke();
            return;
        }
        m_Ratio = time > 0 ? 0 : 1;
        if (time > 0) Start(time, eState.UNBLURRING);
        else OnUnBlurDone();
    }

    void Start(float time, eState state)
    {
        m_Timer.Start(time);
        m_CurrentState = state;
        sharpnessAtStart = sharpness;                                      // it may be reversed midway
        Enabled = true;
    }

    public void OnBlurDone()
    {
        m_CurrentState = eState.BLURRED;
        sharpness = 0;
        m_BlurComplete?.Invoke();
    }

    void OnUnBlurDone()
    {
        m_CurrentState = eState.UNBLURRED;
        sharpness = 1;
        Enabled = false;
        m_UnBlurComplete?.Invoke();
    }

    protected override void OnFrame()
    {
        m_Timer.Update();
        if (m_CurrentState == eState.BLURRING)
        {
            sharpness = sharpnessAtStart * (1 - m_Timer.Ratio);
            m_CurrentBlurSpread = (1 - sharpness) * m_BlurSpread;
            if (m_Timer.IsDone) OnBlurDone();
        }
        else if (m_CurrentState == eState.UNBLURRING)
        {
            m_Ratio = m_Timer.Ratio;
            sharpness = sharpnessAtStart + (1 - sharpnessAtStart) * m_Ratio;
            if (m_Timer.IsDone) OnUnBlurDone();
        }
    }

    bool IsChanging => m_CurrentState is eState.BLURRING or eState.UNBLURRING;

    // A blurred image looks just as smooth at half the frame rate.
    protected override bool TryReuseLast()
    {
        if (blurred == null || IsChanging || Time.Frame != blurredFrame + 1) return false;
        RenderTexture.Blit(blurred, null);
        return true;
    }

    protected override void OnDisabled() => ReleaseBlurred();

    void ReleaseBlurred()
    {
        blurred?.Return();
        blurred = null;
    }

    protected override float RenderScale => m_DownSample ? 0.5f : 1;

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        ReleaseBlurred();
        if (m_Material == null) return;
        m_Material.Set(ratio, m_Ratio);
        int divisor = m_DownSample ? 4 : 1, width = Math.Clamp((to?.Width ?? Host.Width) / divisor, 1, from.Width),
            height = Math.Clamp((to?.Height ?? Host.Height) / divisor, 1, from.Height);
        float visibleHeight = height * Host.ViewportHeight / Host.Height;  // without the letterbox bars
        // equal blur on all screens
        float spreadScale = visibleHeight < MinReferenceHeight ? visibleHeight / MinReferenceHeight : MathF.Max(1, visibleHeight / ReferenceHeight);
        var texture = Pass(from, 1);
        for (int i = 0; i < m_Iterations; i++)
        {
            var next = Pass(texture, m_CurrentBlurSpread * i * spreadScale + 0.5f);
            texture.Return();
            texture = next;
        }
        float sharpOpacity = IsChanging ? sharpness : 0;
        if (sharpOpacity > 0)
        {
            m_Material.Set(spread, 0f);
            m_Material.Set(sharpTexture, from);
            m_Material.Set(sharpAmount, sharpOpacity);
            RenderTexture.Blit(texture, to, m_Material);
            m_Material.Set(sharpTexture, null);                            // others will reuse this texture
            m_Material.Set(sharpAmount, 0f);
        }
        else RenderTexture.Blit(texture, to);
        (blurred, blurredFrame) = (texture, Time.Frame);

        RenderTexture Pass(RenderTexture source, float offset)
        {
            var target = RenderTexture.Rent(width, height);
            m_Material.Set(spread, offset);
            RenderTexture.Blit(source, target, m_Material);
            return target;
        }
    }
}

/// <summary>Turns an existing blur effect on and off, without a transition.</summary>
public class RuntimeBlurChanger : Component
{
    public BlurComplete? m_BlurComplete;
    [Stored] public PostEffect? m_Blurrer;

    public void Blur(float legacy = 0)
    {
        m_Blurrer?.Enabled = true;
        m_BlurComplete?.Invoke();
    }

    public void UnBlur(float legacy = 0) => m_Blurrer?.Enabled = false;
}
