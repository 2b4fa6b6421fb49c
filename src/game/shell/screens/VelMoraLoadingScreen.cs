using VelMora.Extensions;
using Vorel.Flow;

namespace Velmora;

/// <summary>Covers screen changes with white, with a screenshot of the previous screen, or with a curtain of trees.</summary>
public partial class VelMoraLoadingScreen : LoadingScreen
{
    public enum eLoadingScreenType { WHITE, TREES, FADE_TO_WHITE }

    public const string LOADING_SCREEN_TYPE_KEY = "LOADING_SCREEN_TYPE", LOADING_SCREEN_SHOT = "LOADING_SCREEN_SHOT";
    const float WhiteFadeTime = 1, QuickWhiteFadeTime = 0.12f, FadeOutTime = 0.35f;

    [Stored] public Renderer? m_WhiteLoadingScreen;
    eLoadingScreenType m_LoadingScreenType;
    Texture? coverTexture, screenshot;
    Color coverTint;
    System.Numerics.Vector3 coverScale;
    bool isCoverSaved, isUnderWhite;                  // under the white of a payoff, which clears it itself
    Coroutine? fadeOut;

    /// <summary>True while only the white cover is visible.</summary>
    public bool IsBlank => m_LoadingScreenType != eLoadingScreenType.TREES && screenshot == null && !isUnderWhite
        && m_WhiteLoadingScreen is { Node.Active: true } cover && cover.Material.Tint.A >= 1;
    /// <summary>True while the next screen has started and the cover is still fading out.</summary>
    public bool IsFadingOut => fadeOut != null;
    public bool HasAnimatedContent;
    public override bool IsStatic => m_LoadingScreenType != eLoadingScreenType.TREES && !HasAnimatedContent;

    protected override void StartShowSequence()
    {
        if (fadeOut != null) EndFadeOut();
        m_LoadingScreenType = TypeOf(FlowParameters?.GetValueOrDefault(LOADING_SCREEN_TYPE_KEY));
        ResetCover();
        screenshot = FlowParameters?.GetValueOrDefault(LOADING_SCREEN_SHOT) as Texture;
        isUnderWhite = PayoffController.IsScreenWhite;
        if (m_LoadingScreenType == eLoadingScreenType.TREES) Run(PrepareTrees());
        else if (m_LoadingScreenType == eLoadingScreenType.FADE_TO_WHITE) FadeInWhite(WhiteFadeTime);
        else if (screenshot == null && !isUnderWhite) FadeInWhite(QuickWhiteFadeTime);
        else
        {
            if (screenshot != null && m_WhiteLoadingScreen != null)
            {
                m_WhiteLoadingScreen.Material.Texture = screenshot;
                m_WhiteLoadingScreen.Material.Tint = new(1, 1, 1);      // a screenshot is not tinted
                m_WhiteLoadingScreen.Node.LocalScale = CameraScreenshot.GetScreenshotScale();
            }
            ShowWhite();
        }
    }

    // Accepts the value itself or its name, but not a number as text.
    static eLoadingScreenType TypeOf(object? value) => value switch
    {
        eLoadingScreenType type => type,
        not null when Array.IndexOf(Enum.GetNames<eLoadingScreenType>(), value.ToString()) is >= 0 and var index => (eLoadingScreenType)index,
        _ => eLoadingScreenType.WHITE,
    };

    // Removes the texture or alpha that an earlier change left on the cover.
    void ResetCover()
    {
        if (m_WhiteLoadingScreen == null) return;
        if (!isCoverSaved)
        {
            coverTexture = m_WhiteLoadingScreen.Material.Texture;
            coverScale = m_WhiteLoadingScreen.Node.LocalScale;
            coverTint = m_WhiteLoadingScreen.Material.Tint;
            isCoverSaved = true;
        }
        m_WhiteLoadingScreen.Material.Texture = coverTexture;
        m_WhiteLoadingScreen.Material.Tint = coverTint;
        m_WhiteLoadingScreen.Node.LocalScale = coverScale;
        FadeExtensions.SetRendererAlpha(m_WhiteLoadingScreen, 1, false);
    }

    void ShowWhite()
    {
        m_WhiteLoadingScreen?.Node.Active = true;
        base.StartShowSequence();
    }

    void FadeInWhite(float time)
    {
        if (m_WhiteLoadingScreen == null)
        {
            ShowWhite();
            return;
        }
        m_WhiteLoadingScreen.Node.Active = true;
        FadeExtensions.SetRendererAlpha(m_WhiteLoadingScreen, 0, false);
        Run(FadeExtensions.FadeRenderer(m_WhiteLoadingScreen, 1, time, base.StartShowSequence));
    }

    protected override void OnShowSequenceStarted()
    {
        if (m_LoadingScreenType == eLoadingScreenType.TREES && m_TreeLoadingAnimation != null) CloseTrees(m_TreeLoadingAnimation);
        else OnShown();
    }

    protected override void OnHidingSequenceStarted()
    {
        if (m_LoadingScreenType == eLoadingScreenType.TREES && m_TreeLoadingAnimation != null) OpenTrees(m_TreeLoadingAnimation);
        else if (m_LoadingScreenType == eLoadingScreenType.FADE_TO_WHITE && m_WhiteLoadingScreen != null)
            Run(FadeExtensions.FadeRenderer(m_WhiteLoadingScreen, 0, WhiteFadeTime, OnHidden));
        else OnHidden();
    }

    // A screenshot that no transition has taken over has no other owner.
    bool OwnsScreenshot => screenshot != null && !Node.FindEverywhere<BaseTransitionController>().Any(it => it.ScreenshotTexture == screenshot);

    /// <summary>The next screen starts at once, while the cover fades out above it. A payoff clears its own white.</summary>
    protected override void OnHidden()
    {
        bool willFadeOut = m_LoadingScreenType == eLoadingScreenType.WHITE && m_WhiteLoadingScreen != null && !DestroyOnHidden
            && (screenshot == null ? !isUnderWhite : OwnsScreenshot);
        DestroyTrees();
        if (!willFadeOut) ReleaseScreenshot();
        bool deactivates = DeactivateAfterLoading;
        DeactivateAfterLoading = deactivates && !willFadeOut;
        base.OnHidden();
        DeactivateAfterLoading = deactivates;
        if (willFadeOut) fadeOut = Run(FadeExtensions.FadeRenderer(m_WhiteLoadingScreen!, 0, FadeOutTime, EndFadeOut));
    }

    void EndFadeOut()
    {
        fadeOut!.Stop();
        fadeOut = null;
        ReleaseScreenshot();
        if (DeactivateAfterLoading && !IsBusy) Node.Active = false;
    }

    void ReleaseScreenshot()
    {
        if (OwnsScreenshot)
        {
            ResetCover();
            Destroy(screenshot);
        }
        screenshot = null;
    }
}
