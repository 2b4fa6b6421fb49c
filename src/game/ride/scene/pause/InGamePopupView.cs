using VelMora.Extensions;
using Vorel.Flow;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A popup over the ride or the stable, with a blurred screenshot behind it.</summary>
public class InGamePopupView : View
{
    public const string FLOW_PARAMETER_SCREENSHOT = "Screenshot";
    public const float BLUR_TIME = 0.25f;

    [Stored] public Node m_ScreenshotAnchor = null!;
    [Stored] public Renderer m_ScreenshotRenderer = null!, m_BlurRenderer = null!;
    [Stored] public CameraScreenshot? m_BlurCamera;

    protected RuntimeBlurChanger? m_Blur;
    Texture? screenshot, blurredScreenshot;                                // window-sized, and owned by this view

    protected virtual string ScreenshotKey => FLOW_PARAMETER_SCREENSHOT;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Destroy(screenshot);
        Destroy(blurredScreenshot);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        m_ScreenshotAnchor.LocalScale = CameraScreenshot.GetScreenshotScale();
        m_BlurRenderer.Enabled = false;
        if (parameters?.GetValueOrDefault(ScreenshotKey) is Texture texture)
        {
            m_ScreenshotRenderer.Material.Texture = screenshot = texture;
            m_Blur = m_BlurCamera?.Node.Find<RuntimeBlurChanger>(true);
        }
        else m_ScreenshotRenderer.Enabled = false;
    }

    public void BlurTexture()
    {
        if (m_Blur == null)
        {
            OnBlurFadeIn();
            return;
        }
        m_Blur.m_BlurComplete = OnBlurComplete;
        m_Blur.Blur();
    }

    void OnBlurComplete() => m_BlurCamera!.TakeScreenshot(texture =>
    {
        m_BlurRenderer.Material.Texture = blurredScreenshot = texture;
        m_Blur!.UnBlur();
        FadeBlurIn();
    });

    public void FadeBlurIn()
    {
        m_BlurRenderer.Enabled = true;
        FadeExtensions.SetRendererAlpha(m_BlurRenderer, 0, false);
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_BlurRenderer, 1, BLUR_TIME, OnBlurFadeIn));
    }

    protected virtual void OnBlurFadeIn()
    {
        m_ScreenshotRenderer.Enabled = false;
        Destroy(m_ScreenshotRenderer.SharedMaterial);
        m_ScreenshotRenderer.SharedMaterial = null;
    }

    public void FadeBlurOut(Action? onDone) => this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_BlurRenderer, 0, BLUR_TIME, onDone));
}
