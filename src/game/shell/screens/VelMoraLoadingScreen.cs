using VelMora.Extensions;
using Vorel.Flow;

namespace Velmora;

/// <summary>Covers the change of screens: with white, with a picture of the screen that is left, or with a curtain of trees.</summary>
public partial class VelMoraLoadingScreen : LoadingScreen
{
    public enum eLoadingScreenType { WHITE, TREES, FADE_TO_WHITE }

    public const string LOADING_SCREEN_TYPE_KEY = "LOADING_SCREEN_TYPE", LOADING_SCREEN_SHOT = "LOADING_SCREEN_SHOT";
    const float WhiteFade = 1, Whitening = 0.12f, Melting = 0.35f;

    [Stored] public Renderer? m_WhiteLoadingScreen;
    eLoadingScreenType m_LoadingScreenType;
    Texture? white, screenshot;
    Color paper;
    System.Numerics.Vector3 whole;
    bool isKnown, isUnderWhite;                       // of a payoff, which clears its white itself
    Routine? melting;

    /// <summary>Nothing but paper is to be seen.</summary>
    public bool IsBlank => m_LoadingScreenType != eLoadingScreenType.TREES && screenshot == null && !isUnderWhite
        && m_WhiteLoadingScreen is { Node.Active: true } cover && cover.Material.Tint.A >= 1;
    /// <summary>The next screen has begun, and is still seen through what covered it.</summary>
    public bool IsMelting => melting != null;
    public bool HasGuest;
    public override bool IsStill => m_LoadingScreenType != eLoadingScreenType.TREES && !HasGuest;

    protected override void StartShowSequence()
    {
        if (melting != null) EndMelting();
        m_LoadingScreenType = TypeOf(FlowParameters?.GetValueOrDefault(LOADING_SCREEN_TYPE_KEY));
        ResetCover();
        screenshot = FlowParameters?.GetValueOrDefault(LOADING_SCREEN_SHOT) as Texture;
        isUnderWhite = PayoffController.IsWhite;
        if (m_LoadingScreenType == eLoadingScreenType.TREES) Run(PrepareTrees());
        else if (m_LoadingScreenType == eLoadingScreenType.FADE_TO_WHITE) FadeInWhite(WhiteFade);
        else if (screenshot == null && !isUnderWhite) FadeInWhite(Whitening);
        else
        {
            if (screenshot != null && m_WhiteLoadingScreen != null)
            {
                m_WhiteLoadingScreen.Material.Picture = screenshot;
                m_WhiteLoadingScreen.Material.Tint = new(1, 1, 1);      // a picture keeps its colours
                m_WhiteLoadingScreen.Node.LocalScale = CameraScreenshot.GetScreenshotScale();
            }
            ShowWhite();
        }
    }

    // The type itself or its name; a number as text is no name.
    static eLoadingScreenType TypeOf(object? given) => given switch
    {
        eLoadingScreenType type => type,
        not null when Array.IndexOf(Enum.GetNames<eLoadingScreenType>(), given.ToString()) is >= 0 and var at => (eLoadingScreenType)at,
        _ => eLoadingScreenType.WHITE,
    };

    // What an earlier change left on the cover, its picture or its alpha, is gone.
    void ResetCover()
    {
        if (m_WhiteLoadingScreen == null) return;
        if (!isKnown)
        {
            white = m_WhiteLoadingScreen.Material.Picture;
            whole = m_WhiteLoadingScreen.Node.LocalScale;
            paper = m_WhiteLoadingScreen.Material.Tint;
            isKnown = true;
        }
        m_WhiteLoadingScreen.Material.Picture = white;
        m_WhiteLoadingScreen.Material.Tint = paper;
        m_WhiteLoadingScreen.Node.LocalScale = whole;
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
            Run(FadeExtensions.FadeRenderer(m_WhiteLoadingScreen, 0, WhiteFade, OnHidden));
        else OnHidden();
    }

    // A picture that no transition has taken over belongs to nobody else.
    bool IsOwnPicture => screenshot != null && !Node.Everywhere<BaseTransitionController>().Any(it => it.ScreenshotTexture == screenshot);

    /// <summary>The next screen begins at once, and what covered it melts away above it. A payoff clears its own white.</summary>
    protected override void OnHidden()
    {
        bool melts = m_LoadingScreenType == eLoadingScreenType.WHITE && m_WhiteLoadingScreen != null && !DestroyOnHidden
            && (screenshot == null ? !isUnderWhite : IsOwnPicture);
        DropTrees();
        if (!melts) DropPicture();
        bool rests = DeactivateAfterLoading;
        DeactivateAfterLoading = rests && !melts;
        base.OnHidden();
        DeactivateAfterLoading = rests;
        if (melts) melting = Run(FadeExtensions.FadeRenderer(m_WhiteLoadingScreen!, 0, Melting, EndMelting));
    }

    void EndMelting()
    {
        melting!.Stop();
        melting = null;
        DropPicture();
        if (DeactivateAfterLoading && !IsBusy) Node.Active = false;
    }

    void DropPicture()
    {
        if (IsOwnPicture)
        {
            ResetCover();
            Destroy(screenshot);
        }
        screenshot = null;
    }
}
