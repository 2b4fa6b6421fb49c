namespace Velmora;

public delegate void BlurComplete();
public delegate void UnBlurComplete();

/// <summary>Makes a camera's picture soft over a while, and sharp again.</summary>
public class BlurEffect : ImageEffect
{
    public enum eState { BLURRED, UNBLURRED, BLURRING, UNBLURRING }

    const float SmallHeight = 192, UsualHeight = 270;                // of the softened picture

    static readonly Property spread = "_Spread", ratio = "_Ratio", sharp = "_Sharp", part = "_Part";

    public BlurComplete? m_BlurComplete;
    public UnBlurComplete? m_UnBlurComplete;
    [Stored] public int m_Iterations = 3;
    [Stored] public float m_BlurSpread = 0.6f;
    [Stored] public bool m_DownSample;
    readonly Vorel.Utilities.Timer m_Timer = new();
    Material? m_Material;
    float m_Ratio, m_CurrentBlurSpread;
    float sharpness = 1, sharpnessAtStart;                                 // how much of the sharp picture still lies over the soft one
    eState m_CurrentState = eState.UNBLURRED;
    RenderTexture? soft;                                                   // the latest picture
    int made;                                                              // in which frame

    public Material? Material => m_Material;
    protected override Material? Look => m_Material;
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
        sharpnessAtStart = sharpness;                                      // it may turn round half-way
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

    // What is soft looks as smooth with half as many pictures a second.
    protected override bool Repeats()
    {
        if (soft == null || IsChanging || Time.Frame != made + 1) return false;
        RenderTexture.Draw(soft, null);
        return true;
    }

    protected override void OnDisabled() => Forget();

    void Forget()
    {
        soft?.Return();
        soft = null;
    }

    protected override float Share => m_DownSample ? 0.5f : 1;

    protected override void Apply(RenderTexture from, RenderTexture? to)
    {
        Forget();
        if (m_Material == null) return;
        m_Material.Set(ratio, m_Ratio);
        int share = m_DownSample ? 4 : 1, width = Math.Clamp((to?.Width ?? Host.Width) / share, 1, from.Width),
            height = Math.Clamp((to?.Height ?? Host.Height) / share, 1, from.Height);
        float seen = height * Host.PictureHeight / Host.Height;      // between the bars
        float fineness = seen < SmallHeight ? seen / SmallHeight : MathF.Max(1, seen / UsualHeight);         // as soft on a large screen as on a small one
        var picture = Pass(from, 1);
        for (int i = 0; i < m_Iterations; i++)
        {
            var next = Pass(picture, m_CurrentBlurSpread * i * fineness + 0.5f);
            picture.Return();
            picture = next;
        }
        float rest = IsChanging ? sharpness : 0;
        if (rest > 0)
        {
            m_Material.Set(spread, 0f);
            m_Material.Set(sharp, from);
            m_Material.Set(part, rest);
            RenderTexture.Draw(picture, to, m_Material);
            m_Material.Set(sharp, null);                                   // others borrow it next
            m_Material.Set(part, 0f);
        }
        else RenderTexture.Draw(picture, to);
        (soft, made) = (picture, Time.Frame);

        RenderTexture Pass(RenderTexture source, float offset)
        {
            var target = RenderTexture.Borrow(width, height);
            m_Material.Set(spread, offset);
            RenderTexture.Draw(source, target, m_Material);
            return target;
        }
    }
}

/// <summary>Switches a ready-made blur on the same camera on and off.</summary>
public class RuntimeBlurChanger : Component
{
    public BlurComplete? m_BlurComplete;
    [Stored] public ImageEffect? m_Blurrer;

    public void Blur(float legacy = 0)
    {
        m_Blurrer?.Enabled = true;
        m_BlurComplete?.Invoke();
    }

    public void UnBlur(float legacy = 0) => m_Blurrer?.Enabled = false;
}
