using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Patterns.Observer;
using Vorel.Types;
using Vorel.Utilities;
using State = Velmora.ProgressionVineRenderer.eAnimationState;

namespace Velmora;

/// <summary>A vine with one flower for each ride won. After a ride, light runs along it to the new flower, which opens.</summary>
public class ProgressionVine : Subject
{
    public class ItemOffset : SerializableKeyValuePair<string, Vector3>;
    public class ItemOffsets : TextKeyedDictionary<Vector3, ItemOffset>;

    public const string EVENT_PAYOFF_STARTED = "EventPayoffStartred", FLOWER_PATH = "Animations/{0}BloomingFlower/Prefab/{0}BloomingFlower", STEM_NAME = "Tige";
    public const float TEXTURE_SCALE = 0.8f, BASE_VINE_DEPTH = -10, VINE_DEPTH_MULTIPLIER = -2;
    static int m_VineDepthCounter;

    [Stored] public List<MeshRenderer> m_Flowers = [];
    [Stored] public Particles? m_FlowerParticles;
    [Stored] public bool m_HideStem = true;
    [Stored] public GlowTrail? m_GlowTrail;
    [Stored] public Sound? m_PayoffSFX;
    [Stored] public ItemOffsets m_ItemOffsets = new();
    [Stored] public Node? m_DepthAnchor;
    protected ProgressionVineRenderer? m_ProgressionRenderer;
    protected readonly Timer m_PayoffTimer = new();
    protected int m_NbItemsComplete, m_ItemIndex;
    protected Action? m_OnPayoffDone;
    protected eCharacterId m_Character = eCharacterId.LILY;

    static ProgressionVine() => Statics.OnReset(() => m_VineDepthCounter = 0);

    protected virtual float TextureScale => TEXTURE_SCALE;

    /// <summary>Finds the renderer now, as it soon moves to the root of the view.</summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        m_ProgressionRenderer = Node.Find<ProgressionVineRenderer>(includeInactive: true);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_ProgressionRenderer?.CleanupTargetRenderers(m_Flowers);
    }

    [Pausable] protected override void OnFrame()
    {
        m_PayoffTimer.Update();
        m_GlowTrail?.UpdateVine();
    }

    public virtual void Initialize(eCharacterId characterId)
    {
        m_Character = characterId;
        m_NbItemsComplete = CustomAchievementManager.Instance.GetNbRewardsEarned(characterId);
        if (PendingMoments.Contains(eMoment.Flower, characterId)) m_NbItemsComplete--;
        m_ProgressionRenderer = Node.Find<ProgressionVineRenderer>(includeInactive: true) ?? m_ProgressionRenderer;
        DisplayFlowers();
        m_GlowTrail?.Initialize(m_NbItemsComplete);
    }

    void DisplayFlowers()
    {
        if (m_ProgressionRenderer == null) return;
        for (int i = 0; i < m_Flowers.Count; i++)
        {
            var state = i > m_NbItemsComplete ? State.Blossom : i == m_NbItemsComplete ? State.Blooming1 : i % 2 == 0 ? State.Bloomed1 : State.Bloomed2;
            m_ProgressionRenderer.SetupTargetRenderer(state, m_Flowers[i], TextureScale);
        }
    }

    public virtual void Refresh(eCharacterId characterId)
    {
        m_NbItemsComplete = CustomAchievementManager.Instance.GetNbRewardsEarned(characterId);
        if (m_NbItemsComplete - 1 < m_Flowers.Count) m_GlowTrail?.StartNextTrail(m_NbItemsComplete, DisplayFlowers);
    }

    public virtual void StartPayoff(Action? onPayoffDone)
    {
        int earned = CustomAchievementManager.Instance.GetNbRewardsEarned(m_Character);
        if (earned < 1 || earned > m_Flowers.Count)
        {
            onPayoffDone?.Invoke();
            return;
        }
        m_ItemIndex = earned - 1;
        m_PayoffTimer.Stop();                                                              // a page may have covered it, so it starts over
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_PAYOFF_STARTED, m_Character));
        m_OnPayoffDone = onPayoffDone;
        if (m_PayoffSFX != null) AudioManager.Instance.PlaySFX(m_PayoffSFX);
        if (m_GlowTrail != null) m_GlowTrail.StartNextTrail(earned, OpenFlower);
        else OpenFlower();
    }

    void OpenFlower()
    {
        float time = PlayBlooming();
        if (time <= 0)
        {
            OnPayoffDone();
            return;
        }
        m_PayoffTimer.OnDone = OnPayoffDone;
        m_PayoffTimer.Start(time);
    }

    /// <summary>Returns the duration in seconds.</summary>
    protected float PlayBlooming()
    {
        float time = m_ProgressionRenderer?.PlayBloomingAnimation(m_ItemIndex % 2 == 0 ? State.Blooming1 : State.Blooming2) ?? 0;
        if (m_FlowerParticles != null)
        {
            var particles = m_FlowerParticles.Node;
            float depth = particles.LocalPosition.Z;
            particles.SetParent(m_Flowers[m_ItemIndex].Node.Parent);
            (particles.LocalPosition, particles.LocalAngles) = (new(0, 0, depth), Vector3.Zero);
            m_FlowerParticles.Play();
        }
        return time;
    }

    public virtual void OnPayoffDone()
    {
        m_ProgressionRenderer?.EndBlooming();
        m_NbItemsComplete = CustomAchievementManager.Instance.GetNbRewardsEarned(m_Character);
        Pending.Take(ref m_OnPayoffDone)?.Invoke();
    }

    /// <summary>Used when the scene is built: attaches the horse's own flowers to the vine.</summary>
    public void PlaceAllItems(eCharacterId character)
    {
        if (m_DepthAnchor != null)
            m_DepthAnchor.LocalPosition = m_DepthAnchor.LocalPosition with { Z = BASE_VINE_DEPTH + VINE_DEPTH_MULTIPLIER * m_VineDepthCounter++ };
        if (FlowerOf(character) is not { } flower) return;
        foreach (var old in Node.FindAll<Vorel.Animations.VorelAnimator>(includeInactive: true))
        {
            var parent = old.Node.Parent;
            DestroyNow(old.Node);
            var copy = Copy(flower, parent);
            (copy.LocalAngles, copy.LocalScale) = (Vector3.Zero, Vector3.One);
            copy.LocalPosition = m_ItemOffsets.TryGetValue(character, out var offset) ? offset : Vector3.Zero;
            if (m_HideStem && copy.FindTransform(STEM_NAME, exactMatch: false, ignoreCase: true) is { } stem) stem.Active = false;
        }
    }

    static Node? FlowerOf(eCharacterId character)
    {
        if (Resources.Load<Node>(string.Format(FLOWER_PATH, character.Value.EnumToAssetName())) is { } own) return own;
        Log.Warning($"Could not find flower animation for {character}, using Lily's flower animation.");
        var fallback = Resources.Load<Node>(string.Format(FLOWER_PATH, eCharacterId.LILY.Value.EnumToAssetName()));
        if (fallback == null) Log.Error("Flower animation is null!");
        return fallback;
    }
}
