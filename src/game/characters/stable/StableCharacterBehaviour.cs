using System.Collections;
using VelMora.Extensions;
using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>The horse in its stable: brushed, fed and dressed, and reacting to it. Armor is handled in the other part of this class.</summary>
public partial class StableCharacterBehaviour : CharacterBehaviour, IObserver
{
    public const float ARMOUR_FADE_SPEED = 1;
    public const string HEAD_ANCHOR = "Bip001 Head", BODY_DIRT_ANCHOR = "Bip001 Neck", LEGS_DIRT_ANCHOR = "Bip001 Pelvis",
        FOOD_PARTICLE_ANCHOR = "Bip001 MouthEdgeRight";
    public const string FOOD_PARTICLE_PATH = "Prefabs/Scenes/Stable/EatingParticleSystemCharacter",
        FOOD_COLOUR_RAMP_PATH = "Textures/FoodColourRamps/{0}_ColourRamp";

    const string OpenMouthEvent = "OpenMouth", CloseMouthEvent = "CloseMouth", NoEvent = "No", MouthChewEvent = "MouthChew",
        NewStickerEvent = "NewStickerInSceneThisSession";
    static readonly Property ramp = "_RampTex";

    [Stored] public Vector3 m_HeadBoxCenter = new(0, 0.1f, 0), m_HeadBoxSize = new(0.6f, 0.6f, 0.6f);
    [Stored] public Vector3 m_BodyBoxCenter = new(0.64f, -0.01f, 0), m_BodyBoxSize = new(1.4f, 1, 0.6f);
    [Stored] public Vector3 m_LegsBoxCenter = new(-0.12f, 0.47f, 0), m_LegsBoxSize = new(0.8f, 1.5f, 0.5f);
    [Stored] public Particles? m_EatingParticles;

    StableAnimatorData m_AnimatorData = new();
    float m_CurrentHappiness, m_CurrentCleaniness;
    string m_CurrentFoodColourRamp = "";
    MouthChewAnimationTimerEvent? m_MouthChewAnimationEvent;
    CharacterHeadFollow? m_HeadFollow;
    bool isLeaving;

    protected override string TrickState => "Overjoyed";
    protected override bool IsBusy => isLeaving || base.IsBusy;

    /// <summary>Time at which a brush last took dirt off the horse.</summary>
    public float LastBrushTime { get; private set; } = float.MinValue;

    protected override void OnCreated()
    {
        m_Animator = Node.Find<Animator>();
        m_AnimatorData = new();
        GenerateDirtBoxes();
        CreatePuffPool();
        CreateEatingParticles();
        m_MouthChewAnimationEvent = m_Animator?.Behaviours<MouthChewAnimationTimerEvent>().FirstOrDefault();
        m_MouthChewAnimationEvent?.Timer.OnDone += PlayEatingParicles;
    }

    // Adds the colliders that the brush touches.
    void GenerateDirtBoxes()
    {
        Add(HEAD_ANCHOR, m_HeadBoxCenter, m_HeadBoxSize, eBodyPartId.HEAD);
        Add(BODY_DIRT_ANCHOR, m_BodyBoxCenter, m_BodyBoxSize, eBodyPartId.BODY);
        Add(LEGS_DIRT_ANCHOR, m_LegsBoxCenter, m_LegsBoxSize, eBodyPartId.LEGS);

        void Add(string bone, Vector3 center, Vector3 size, eBodyPartId part)
        {
            if (Node.FindTransform(bone) is not { } anchor) return;
            var box = anchor.Add<BoxCollider>();
            (box.Center, box.Size) = (center, size);
            anchor.Add<CharacterChannelDirtController>().BodyPart = part;
        }
    }

    void CreateEatingParticles()
    {
        var template = m_EatingParticles != null ? m_EatingParticles : Resources.Load<Node>(FOOD_PARTICLE_PATH)?.Find<Particles>();
        if (template == null) return;
        m_EatingParticles = Copy(template);
        if (Node.FindTransform(FOOD_PARTICLE_ANCHOR) is not { } mouth) return;
        m_EatingParticles.Node.SetParent(mouth);
        m_EatingParticles.Node.LocalPosition = Vector3.Zero;
    }

    public override void Initialize(eCharacterId characterId, CharacterData? characterData)
    {
        base.Initialize(characterId, characterData);
        m_HeadFollow = GetCharacterComponent<CharacterHeadFollow>();
        m_HeadFollow?.m_NeckAnchor = Node.FindTransform(HEAD_ANCHOR);
        if (characterData == null) return;
        characterData.RegisterObserver(this);
        m_CurrentArmours = [.. characterData.EquippedArmours];
        m_CurrentHappiness = characterData.Happiness;
        m_CurrentCleaniness = characterData.Cleanliness;
        CheckHappiness(true);
    }

    /// <summary>Handles changes of the horse's data, and requests of the stable's activities: food to look at (a node) or the name of an event.</summary>
    public void OnNotify(ISubject subject, object args)
    {
        if (ReferenceEquals(subject, m_CharacterData))
        {
            if (args is not CharacterData.EVENT_DATA_UPDATED) return;
            CheckForNewArmours();
            CheckHappiness(false);
            CheckCleaniness();
            return;
        }
        switch (args)
        {
            case Node food: StartHeadFollow(food); break;
            case OpenMouthEvent: OpenMouth(true); break;
            case CloseMouthEvent:
                EndHeadFollow();
                OpenMouth(false);
                break;
            case NoEvent: NoEatAnimation(); break;
            case string[] and [MouthChewEvent, var foodId]:
                SetFoodColourRamp(foodId);
                FeedCharacter();
                break;
            case NewStickerEvent: OnNewDecorationInScene(); break;
        }
    }

    void CheckHappiness(bool forced)
    {
        float happiness = m_CharacterData!.Happiness;
        if (happiness == m_CurrentHappiness && !forced) return;
        m_CurrentHappiness = happiness;
        if (happiness == 1) Trigger(m_AnimatorData.Reaction02Hash);
        m_Animator?.Set(m_AnimatorData.HappinessHash, happiness);
    }

    void CheckCleaniness()
    {
        float cleanliness = m_CharacterData!.Cleanliness;
        if (cleanliness == m_CurrentCleaniness) return;
        if (cleanliness > m_CurrentCleaniness) LastBrushTime = Time.Now;
        m_CurrentCleaniness = cleanliness;
        if (cleanliness == 1) Trigger(m_AnimatorData.Reaction02Hash);
    }

    /// <summary>Rears, then trots off ahead.</summary>
    public void StartLeaving()
    {
        isLeaving = true;
        Speak();
        m_Animator?.CrossFade("SetOff", 0.1f);
        Run(Leave());
    }

    IEnumerator Leave()
    {
        const float rearDuration = 0.65f, speed = 4.5f, accelerationRate = 3;
        for (float time = -rearDuration; ; time += Time.Delta)
        {
            if (time > 0) Node.LocalPosition += new Vector3(0, 0, speed * MathF.Min(1, time * accelerationRate) * Time.Delta);
            yield return null;
        }
    }

    // Ignored while the horse is leaving: it would slide along while it nods.
    void Trigger(int trigger)
    {
        if (!isLeaving) m_Animator?.Trigger(trigger);
    }

    void OpenMouth(bool isOpen) => m_Animator?.Set(m_AnimatorData.OpenMouthHash, isOpen);
    void FeedCharacter() => Trigger(m_AnimatorData.MouthChewHash);
    void NoEatAnimation() => Trigger(m_AnimatorData.NoHash);
    void OnNewDecorationInScene() => Trigger(m_AnimatorData.PosReactionHash);

    void StartHeadFollow(Node target)
    {
        if (m_HeadFollow == null) return;
        m_HeadFollow.SetFollowTransform(target);
        m_HeadFollow.EnableHeadFollowing(true);
    }

    void EndHeadFollow() => m_HeadFollow?.EnableHeadFollowing(false);

    void SetFoodColourRamp(string foodId)
    {
        if (foodId == m_CurrentFoodColourRamp || m_EatingParticles == null) return;
        if (Resources.Load<Texture>(string.Format(FOOD_COLOUR_RAMP_PATH, foodId)) is not { } texture) return;
        m_CurrentFoodColourRamp = foodId;
        if (m_EatingParticles.SharedMaterial is { } material && material.Has(ramp)) m_EatingParticles.Material.Set(ramp, texture);
    }

    void PlayEatingParicles() => m_EatingParticles?.Play();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_MouthChewAnimationEvent?.Timer.OnDone -= PlayEatingParicles;
        m_CharacterData?.UnregisterObserver(this);
    }
}
