using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>A screen of the menus. Its UI appears and disappears as a whole. It leaves a screenshot for the next screen,
/// and opens only once the transition has finished.</summary>
public class TransitionView : View
{
    public const float UI_FADE_TIME = 0.5f;
    public const string AMBIENCE_TAG_FORMAT = "MainMenuAmbience{0}", GO_TO_MAIN_MENU_ACTION = "GO_TO_MAIN_MENU";

    [Stored] public CameraScreenshot? m_Screenshot;
    [Stored] public List<Node> m_UIElements = [];
    [Stored] public List<VorelSprite> m_UISprites = [];
    [Stored] public List<WorldText> m_UITexts = [];
    [Stored] public List<Renderer> m_UIRenderers = [];
    [Stored] public List<string> m_LayersToIgnore = [], m_TagsToIgnore = [];
    [Stored] public Sound? m_AmbStartSFX, m_AmbLoopSFX, m_AmbEndSFX;
    protected BaseTransitionController? m_TransitionController;
    bool hasScreenshot;                                             // of itself, for the next screen
    List<BoxCollider>? m_UIColliders;
    List<StoppableCoroutine> m_UIStoppableCoroutines = [];

    string AmbienceTag => string.Format(AMBIENCE_TAG_FORMAT, Node.Name);

    protected virtual void InitializeTransitionController(string templatePath, BaseTransitionController.eTransitionDirection direction)
    {
        if (Resources.Load<Node>(templatePath) is not { } template)
        {
            Log.Warning($"No transition at \"{templatePath}\"");               // the screen opens without it
            return;
        }
        m_TransitionController = Copy(template, Node).Get<BaseTransitionController>();
        m_TransitionController?.Initialize(direction, OnTransitionMoveToTarget, OnTransitionComplete);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (m_TransitionController != null)
        {
            DisplayUI(false, immediate: true);                      // not earlier: counters create their panels first
            m_TransitionController.SetTexture(parameters?.GetValueOrDefault(VelMoraLoadingScreen.LOADING_SCREEN_SHOT) as Texture);
            m_TransitionController.StartTransition();
        }
        PlayAmbienceSFX();
    }

    protected override void StartOpeningSequence()
    {
        if (m_TransitionController != null) m_TransitionController.SceneIsLoaded = true;
        else base.StartOpeningSequence();
    }

    protected virtual void OnTransitionMoveToTarget() { }

    protected virtual void OnTransitionComplete()
    {
        if (m_TransitionController != null) Destroy(m_TransitionController.Node);
        m_TransitionController = null;
        Resources.UnloadUnused();
        base.StartOpeningSequence();
    }

    public void TakeScreenshot()
    {
        if (m_Screenshot != null) m_Screenshot.TakeScreenshot(OnScreenshotTaken);
        else OnScreenshotTaken();
    }

    public void OnScreenshotTaken() => OnScreenshotTaken(null);
    protected virtual void OnScreenshotTaken(Texture? texture) => hasScreenshot = true;

    /// <summary>Starts the transition to the main menu, unless it is already running. Returns false if the screen has none of its own.</summary>
    protected virtual bool GoHome() => false;

    /// <summary>A link, or pressing the back key again, would close the screen abruptly. Instead, it leaves as with its own button.</summary>
    public override bool OnTriggerAction(string? action, FlowParameters? parameters) =>
        (action != GO_TO_MAIN_MENU_ACTION || hasScreenshot || !GoHome()) && base.OnTriggerAction(action, parameters);

    public void DisplayUI(bool enableColliders, bool immediate = false, bool isPausable = true)
    {
        ToggleUIColliders(enableColliders);
        float time = immediate ? 0 : UI_FADE_TIME, alpha = enableColliders ? 1 : 0;
        m_UIStoppableCoroutines.Add(this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(m_UISprites, time, alpha), isPausable));
        m_UIStoppableCoroutines.Add(this.StartStoppableCoroutine(FadeExtensions.FadeTextMesh(m_UITexts, 0, alpha, time), isPausable));
        m_UIStoppableCoroutines.Add(this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_UIRenderers, alpha, time), isPausable));
    }

    /// <summary>The first call searches the UI; elements added later are not found.</summary>
    public void ToggleUIColliders(bool enableColliders)
    {
        if (m_UIColliders is null)
        {
            m_UIColliders = [];
            foreach (var root in m_UIElements) Collect(root, m_UIColliders);
        }
        foreach (var it in m_UIColliders)
            it?.Enabled = enableColliders;
    }

    void Collect(Node root, List<BoxCollider> colliders)
    {
        colliders.AddRange(root.FindAll<BoxCollider>(includeInactive: true));
        foreach (var renderer in root.FindAll<Renderer>(includeInactive: true))
        {
            if (m_LayersToIgnore.Contains(Layers.NameOf(renderer.Node.Layer)) || m_TagsToIgnore.Contains(renderer.Node.Tag)) continue;
            if (renderer.Node.Get<VorelSprite>() is { } sprite) m_UISprites.Add(sprite);
            else if (renderer.Node.Get<WorldText>() is { } text) m_UITexts.Add(text);
            else m_UIRenderers.Add(renderer);
        }
    }

    public void HideUiImmediate()
    {
        foreach (var fade in m_UIStoppableCoroutines) fade.Stop();
        m_UIStoppableCoroutines = [];
        DisplayUI(false, immediate: true, isPausable: false);
    }

    public void PlayAmbienceSFX()
    {
        if (!AudioManager.Instance.IsLoopingSFXOn(AmbienceTag))
            AudioManager.Instance.PlayLoopingSFX(AmbienceTag, m_AmbStartSFX, m_AmbLoopSFX, m_AmbEndSFX, 1, false);
    }

    public void StopAmbienceSFX() => AudioManager.Current?.StopLoopingSFX(AmbienceTag, false);

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopAmbienceSFX();
    }
}

/// <summary>The main menu and the treetop.</summary>
public class MainMenuTransitionView : TransitionView
{
    public const string TRANSITION_SFX = "VlM_MM_ZoomDown";

    [Stored] public FairyGuideBehaviour? m_FairyGuide;
    protected readonly MainMenuMarketing m_MainMenuMarketing = new();

    protected override void OnTransitionMoveToTarget() => AudioManager.Instance.PlaySFX(TRANSITION_SFX);
}
