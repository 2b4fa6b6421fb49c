using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.ResourceLoader;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Popup with the prize of a ride: one more flower on this horse's branch. Closes by itself.</summary>
public sealed class BudBloomView : View
{
    public const string PARAM_BLUR_TEXTURE = "BlurTexture", BRANCH_KEY_FORMAT = "{0}Branch";
    const float BRANCH_DEPTH = -1, FADE_TIME = 0.5f;
    const int BlossomStage = 3;                                                            // a brighter sound is used from this stage on

    [Stored] public Node m_AssetAnchor = null!;
    [Stored] public BudBloomFairyGuideBehaviour? m_FairyGuide;
    [Stored] public Loader? m_BranchLoader;
    [Stored] public BudBloomVoiceoverEventHandler? m_VoiceoverEventHandler;
    [Stored] public Renderer m_BlurRenderer = null!;
    [Stored] public Sound? m_PayoffMusic, m_Drone, m_DroneSunny;

    readonly ExitAction exitAction;
    ProgressionBranch? m_Branch;

    public ProgressionBranch? Branch => m_Branch;

    public BudBloomView() => exitAction = new(this);

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
        LoadBranch();
        if (parameters?.GetValueOrDefault(PARAM_BLUR_TEXTURE) is Texture texture)
        {
            m_BlurRenderer.Material.Texture = texture;
            m_BlurRenderer.Node.LocalScale = CameraScreenshot.GetScreenshotScale();
        }
        else m_BlurRenderer.Node.Active = false;
        AudioManager.Instance.SetMusicAsLooping(false);
        AudioManager.Instance.PlayMusic(m_PayoffMusic, false);
        AudioManager.Instance.PlaySFX(CustomAchievementManager.Instance.GetProgressionState() >= BlossomStage ? m_DroneSunny : m_Drone);
    }

    static string KeyOf(eCharacterId horse) => string.Format(BRANCH_KEY_FORMAT, horse.Value.EnumToAssetName());

    protected override void Preload()
    {
        if (PayoffController.PayoffCharacter is { } horse) Preload(m_BranchLoader?.GetAsset<Node>(KeyOf(horse)));
    }

    void LoadBranch()
    {
        if (m_BranchLoader != null && PayoffController.PayoffCharacter is { } horse)
        {
            m_Branch = m_BranchLoader.LoadAndAssignAssetAsChildren(KeyOf(horse), m_AssetAnchor)?.Get<ProgressionBranch>();
        }
        if (m_Branch == null)
        {
            Log.Error("Could not find branch to load.");
            Close();
            return;
        }
        if (m_VoiceoverEventHandler != null) m_Branch.RegisterObserver(m_VoiceoverEventHandler);
        m_Branch.Node.LocalPosition = new(0, 0, BRANCH_DEPTH);
        m_Branch.Initialize(PayoffController.PayoffCharacter!, m_FairyGuide);
    }

    protected override void StartOpeningSequence()
    {
        base.StartOpeningSequence();
        if (m_Branch != null) m_Branch.StartPayoff(Close);
    }

    void Close() => exitAction.TryRequest("CLOSE");

    protected override void OnFrame() => exitAction.Update();

    protected override void StartClosingSequence() =>
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_AssetAnchor.FindAll<Renderer>(), 0, FADE_TIME, base.StartClosingSequence), true);

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var drone in (Sound?[])[m_Drone, m_DroneSunny]) AudioManager.Current?.StopSFX(drone);
        if (m_Branch != null && m_VoiceoverEventHandler is { } voices) m_Branch.UnregisterObserver(voices);
    }
}
