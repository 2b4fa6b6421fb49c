using System.Collections;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Animations;
using Vorel.Patterns.Observer;
using Vorel.ResourceLoader;
using Vorel.Sprites;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Sets the tree up for the player's progress: its surroundings, the flowers of each branch, light, birds and wind.</summary>
public partial class TreetopController : Observer
{
    public const string IDLE_ANIM = "SlowLoop", WIND_ANIM = "WindLoop", NOT_MOVING_ANIM = "NotMoving", ENV_LOADER_KEY_FORMAT = "State{0}";
    public const float FADE_BANCH_TIME = 1;

    [Stored] public Vector2 m_WindDelayRange;
    [Stored] public List<TrailFX> m_WindTrails = [];
    [Stored] public TreePulse? m_GlowController;
    [Stored] public TreeRays? m_RayController;
    [Stored] public TreeVFX m_VFXController = null!;
    [Stored] public ApplyProgressionShader? m_ProgressionShaderController;
    [Stored] public Node m_EnvironmentAnchor = null!;
    [Stored] public Loader m_EnvironmentLoader = null!;
    [Stored] public PositionDataDictionary m_PayoffOffsets = new();
    [Stored] public List<Particles> m_HideableBranchParticles = [];
    [Stored] public List<string> m_HideableBranchNames = [];
    [Stored] public List<Node> m_HideableBranchTranforms = [];
    [Stored] public List<VorelSprite> m_HideableBranchSprites = [];
    [Stored] public VorelAnimator m_TreeAnimation = null!;
    [Stored] public CharacterTreeComponentDictionary m_CharacterTreeComponents = new();
    readonly Timer m_Windtimer = new();
    int m_ProgressionState, m_LastBGProgressionState;
    Node? m_EnvironmentObject;

    public VorelAnimator TreeAnimation { get => m_TreeAnimation; set => m_TreeAnimation = value; }
    public TreeVFX VFXController => m_VFXController;
    public CharacterTreeComponentDictionary CharacterTreeComponents => m_CharacterTreeComponents;

    public void Initialize(int progressionState, bool initPaused)
    {
        m_ProgressionState = progressionState;
        UpdateBackground();
        foreach (var horse in eCharacterId.ALL) UpdateBranchProgression(horse);
        HideBranches();
        UpdateLights();
        m_ProgressionShaderController?.Initialize(m_TreeAnimation.Node, progressionState);
        m_VFXController.Initialize(progressionState);
        UpdateAnimations();
        if (progressionState > 0 && !m_Windtimer.IsStarted)
        {
            m_Windtimer.OnDone = OnWindTimerComplete;
            StartWindTimer();
        }
        if (initPaused) Pause(true);
    }

    void UpdateBackground()
    {
        if (m_ProgressionState == m_LastBGProgressionState && m_EnvironmentObject != null) return;
        m_LastBGProgressionState = m_ProgressionState;
        DestroyBackground();
        m_EnvironmentObject = m_EnvironmentLoader.LoadAndAssignAssetAsChildren(string.Format(ENV_LOADER_KEY_FORMAT, m_ProgressionState + 1),
            m_EnvironmentAnchor);
        if (m_EnvironmentObject == null)
            Log.Warning($"The great tree has no look for stage {m_ProgressionState} of {CustomAchievementManager.PROGRESSION_THRESHOLDS_KEY}");
        m_EnvironmentObject?.SetParent(m_EnvironmentAnchor);
    }

    public bool DestroyBackground()
    {
        if (m_EnvironmentObject == null) return false;
        Destroy(m_EnvironmentObject);
        m_EnvironmentObject = null;
        return true;
    }

    public void UpdateBranchProgression(eCharacterId characterId)
    {
        if (!m_CharacterTreeComponents.TryGetValue(characterId, out var flowers)) return;
        int earned = CustomAchievementManager.Instance.GetNbRewardsEarned(characterId);
        foreach (var (number, component) in flowers) component.SetBloomState(earned >= number);
    }

    /// <summary>Hides the branches that are new to players of the first version. They grow after the first ride.</summary>
    public void HideBranches()
    {
        if (CustomSaveManager.Instance.UserType != GameConstants.RETURNING_USER_TYPE) return;
        if (CustomSaveManager.Instance.HasCompletedNewFtux && !PayoffController.IsFtuxPayoff) return;
        foreach (var branch in m_HideableBranchTranforms) branch.Active = false;
    }

    void UpdateLights()
    {
        foreach (var light in (ReadOnlySpan<TreePulse?>)[m_GlowController, m_RayController])
        {
            if (light == null) continue;
            light.Initialize(m_TreeAnimation.Node, m_ProgressionState);
            light.Enable(true);
        }
    }

    void UpdateAnimations()
    {
        m_TreeAnimation.RegisterObserver(this);
        m_TreeAnimation.PlayAutomatically = true;
        string name = m_ProgressionState != 0 ? IDLE_ANIM : NOT_MOVING_ANIM;
        m_TreeAnimation.DefaultAnimations = [m_TreeAnimation.GetAnimationClip(name)];
        m_TreeAnimation.Play(name);
    }

    void StartWindTimer() => m_Windtimer.Start(Rng.Range(m_WindDelayRange.X, m_WindDelayRange.Y));

    public void OnWindTimerComplete() => m_TreeAnimation.Play(WIND_ANIM, new() { [AnimationParameters.Queue] = true });

    public override void OnNotify(ISubject subject, object args)
    {
        if (args is not Notification { Args: [_, WIND_ANIM, ..] } notification) return;
        if (notification.Key == VorelAnimator.OnPlayAnimation)
        {
            foreach (var trail in m_WindTrails) trail.StartSequence();
        }
        else if (notification.Key == VorelAnimator.OnAnimationEnded)
        {
            m_TreeAnimation.Play(IDLE_ANIM);
            StartWindTimer();
        }
    }

    [Pausable] protected override void OnFrame() => m_Windtimer.Update();

    public void Pause(bool pause)
    {
        m_TreeAnimation.Speed = pause ? 0 : 1;
        if (pause)
        {
            m_GlowController?.Pause(true);
            m_RayController?.Pause(true);
            m_VFXController.PauseVFX();
        }
        else
        {
            UpdateLights();
            m_VFXController.Initialize(m_ProgressionState);
        }
    }

    /// <summary>Slows everything to a stop, for the screenshot that the next screen starts with.</summary>
    public IEnumerator GradualPause(float duration, Action? onDone)
    {
        for (float elapsed = 0; elapsed < duration;)
        {
            elapsed += Time.Delta;
            float remaining = 1 - Math.Clamp(elapsed / duration, 0, 1);
            m_TreeAnimation.Speed = remaining;
            m_VFXController.SetParticleAlpha(remaining);
            yield return null;
        }
        onDone?.Invoke();
    }

    /// <summary>Position where the fairy waits beside the new flower.</summary>
    public Vector3 GetFairyPayoffPosition()
    {
        if (PayoffController.PayoffCharacter is not { } horse) return default;
        int number = CustomAchievementManager.Instance.GetNbRewardsEarned(horse);
        var position = m_CharacterTreeComponents.TryGetValue(horse, out var flowers) && flowers.TryGetValue(number, out var flower)
            ? flower.FlowerPosition : default;
        if (m_PayoffOffsets.TryGetValue(horse, out var offsets) && number >= 1 && number <= offsets.Count) position += offsets[number - 1];
        return position;
    }

    public void ShowBranches()
    {
        foreach (var branch in m_HideableBranchTranforms) branch.Active = true;
        foreach (var sprite in m_HideableBranchSprites) sprite.Color = sprite.Color with { A = 0 };
        this.StartStoppableCoroutine(FadeExtensions.FadeVorelSprites(m_HideableBranchSprites, FADE_BANCH_TIME, 1));
        foreach (var particles in m_HideableBranchParticles) particles.Play();
    }

    /// <summary>Used when the scene is built: fills the lists from the names.</summary>
    public void FindHideableBranches()
    {
        m_HideableBranchTranforms.Clear();
        m_HideableBranchSprites.Clear();
        foreach (string name in m_HideableBranchNames)
        {
            if (m_TreeAnimation.Node.FindTransform(name) is not { } branch) continue;
            m_HideableBranchTranforms.Add(branch);
            m_HideableBranchSprites.AddRange(branch.FindAll<VorelSprite>(includeInactive: true));
        }
    }

    public void StartBranchCompletePayoff() => m_VFXController.StartBranchCompletePayoff();
    public void PlayBirdParticle() => m_VFXController.PlayBirdImmediate();

    public void PauseVFX(Action? onPauseComplete)
    {
        m_VFXController.PauseVFX();
        onPauseComplete?.Invoke();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_VFXController.SetParticleAlpha(1);                                               // the materials are shared and outlive the scene
    }
}
