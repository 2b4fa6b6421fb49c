using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Extensions;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Feeding: the horse opens its mouth for what comes near, and eats what is brought to it.</summary>
public partial class FoodGameController : StableTouchableGameController
{
    public const string MOUTH_OPEN = "OpenMouth", MOUTH_CLOSE = "CloseMouth", MOUTH_CHEW = "MouthChew", MOUTH_NO = "No",
        TELEMETRY_SELECTED_FOOD = "selected_food", APPETITE_NOT_RESTORED_VO = "APPETITE_NOT_RESTORED_VO";
    const float TapSlop = 24;

    [Stored] public Vector3 m_IPhoneSpawnScale = new(1.2f, 1.2f, 1);
    [Stored] public string m_BodyPart = "";                                                 // the horse's head
    [Stored] public Node? m_CharacterAnchor, m_GodRayAnchor;
    [Stored] public float m_MinimumDistance = 500, m_ScaleDurationCurrentItem = 0.4f, m_TurnSpeed, m_GodRayScaleUpTime = 0.4f, m_GodRayScaleDownTime = 0.8f;
    [Stored] public Particles? m_SparkleParticleSystem;
    [Stored] public Vector3 m_ScaleAmount = new(1.2f, 1.2f, 1), m_ParticleOffScaleAmount = new(0, 0, -1);
    [Stored] public Sound? m_CrunchyFoodSFX, m_SoftFoodSFX, m_RefusalSFX, m_ChracterFullEnergyJingle;
    Node? m_Head, muzzle;
    float m_Appetite;
    bool m_JustFedCharacter;
    Vector3 touchStart;

    public override bool IsItemWanted => HasItem && !IsCharacterFull;
    public bool IsCharacterFull => m_Appetite >= 1 || Maths.AlmostEquals(m_Appetite, 1);
    // An idle player gets a hint before the fruit returns to its shelf, unless the horse is full. During the tutorial it waits without a limit.
    protected override float IdleTimeout => !StableSaveManager.Instance.FoodFtuxComplete ? base.IdleTimeout : IsCharacterFull ? 8 : 20;
    public bool JustFedCharacter => m_JustFedCharacter;

    public override void Initialize(eCharacterId character)
    {
        base.Initialize(character);
        ReadAppetite();
    }

    void ReadAppetite() => m_Appetite = StableDataManager.Instance.GetAppetite(m_CharacterId!);

    public override void NewItem(Node? item, StableBaseTrayItem? foodTrayDataItem, bool draggedFromTray)
    {
        base.NewItem(item, foodTrayDataItem, draggedFromTray);
        if (m_CurrentItem == null) return;
        Rescale(m_IPhoneSpawnScale);
        (foodTrayDataItem as FoodTrayDataItem)?.OnItemInScene();
        ReadAppetite();
        m_JustFedCharacter = false;
        if (m_CharacterAnchor != null && m_Head == null)
        {
            VelMora.Extensions.TransformExtensions.FindTransformContainingName(m_BodyPart, m_CharacterAnchor, ref m_Head, exactMatch: true);
            VelMora.Extensions.TransformExtensions.FindTransformContainingName(StableCharacterBehaviour.FOOD_PARTICLE_ANCHOR, m_CharacterAnchor,
                ref muzzle, exactMatch: true);
        }
        if (!draggedFromTray) NewItemRevealSequence();
    }

    void NewItemRevealSequence()
    {
        var fruit = m_CurrentItem!;
        if (m_SparkleParticleSystem != null)
        {
            m_SparkleParticleSystem.Node.Position = fruit.Position + m_ParticleOffScaleAmount;
            m_SparkleParticleSystem.Play();
        }
        Tween.Scale(fruit, m_ScaleAmount, m_ScaleDurationCurrentItem).With(Ease.Linear).OnComplete(() =>
            Tween.Scale(fruit, Vector3.One, m_ScaleDurationCurrentItem).With(Ease.Linear).OnComplete(() =>
            {
                if (m_GodRayAnchor != null) Tween.Scale(m_GodRayAnchor, Vector3.Zero, m_GodRayScaleDownTime).With(Ease.InOutQuad).OnComplete(DisableGodRays);
            }));
        if (m_GodRayAnchor != null)
        {
            m_GodRayAnchor.LocalScale = Vector3.Zero;
            m_GodRayAnchor.Position = fruit.Position - m_ParticleOffScaleAmount;
            m_GodRayAnchor.Active = true;
            Tween.Scale(m_GodRayAnchor, Vector3.One, m_GodRayScaleUpTime).With(Ease.InOutQuad);
        }
        if (m_RevealSmokeCloud == null) return;
        m_RevealSmokeCloud.Node.Position = fruit.Position + 2 * m_ParticleOffScaleAmount;
        m_RevealSmokeCloud.Play();
        AudioManager.Instance.PlaySFX(m_ItemInSFX);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (m_GodRayAnchor is { Active: true }) m_GodRayAnchor.Rotate(new(0, 0, m_TurnSpeed * Time.Delta));
    }

    void DisableGodRays()
    {
        if (m_GodRayAnchor == null) return;
        Tween.KillAll(m_GodRayAnchor);
        m_GodRayAnchor.LocalScale = Vector3.Zero;
        m_GodRayAnchor.Active = false;
    }

    public override bool OnItemTouchBegin(Vector3 touchPosition)
    {
        bool isClaimed = base.OnItemTouchBegin(touchPosition);
        touchStart = WorldPoint(touchPosition);
        SetMouthState();
        DisableGodRays();
        return isClaimed;
    }

    public override void OnItemTouchMoved(Vector3 touchPosition)
    {
        base.OnItemTouchMoved(touchPosition);
        SetMouthState();
    }

    void SetMouthState()
    {
        if (m_Appetite >= 1) return;
        NotifyObservers(MOUTH_OPEN);
        NotifyObservers(Node);
    }

    public override void OnItemTouchEnded(Vector3 touchPosition, bool draggedFromTray)
    {
        Release();
        bool isTap = !draggedFromTray && Vector3.Distance(WorldPoint(touchPosition), touchStart) < TapSlop;        // a tap feeds it too
        bool isOffered = isTap || FoodOnHead(touchPosition), isTutorial = !StableSaveManager.Instance.FoodFtuxComplete;
        if (IsCharacterFull)
        {
            if (isOffered)
            {
                NotifyObservers(MOUTH_NO);
                AudioManager.Instance.PlaySFX(m_RefusalSFX);
            }
            ReturnToTray();
            if (isTutorial) NotifyInactivity(true, eActivity.FOOD);
        }
        else if (isOffered)
        {
            FeedCharacter();
            if (!isTutorial) return;
            NotifyInactivity(true, eActivity.FOOD);
            if (!StableSaveManager.Instance.FoodFtuxComplete) NotifyInactivity(false, eActivity.FOOD);      // the first bite completes the tutorial
        }
        else if (IsPositionInTray(WorldPoint(touchPosition))) PutBack();
        else FlyToTray();
    }

    public override void Float() => FlyToTray();

    // Fruit and head are drawn by different cameras, so their apparent positions are compared.
    Vector3? GetApparentPosition(Node? part) => part == null || m_CharacterCamera == null ? null
        : CameraManager.Instance.MainCamera.ViewportToWorld(m_CharacterCamera.WorldToViewport(part.Position));

    /// <summary>Where the horse bites.</summary>
    public Vector3? Mouth => GetApparentPosition(muzzle);
    bool FoodOnHead(Vector3 touchPosition)
    {
        if (GetApparentPosition(m_Head) is not { } head) return false;
        var offset = WorldPoint(touchPosition) - head;
        return new Vector2(offset.X, offset.Y).Length() <= m_MinimumDistance;
    }

    void FeedCharacter()
    {
        if (m_Appetite >= 1 || m_StableBaseTrayItem is not FoodTrayDataItem food) return;
        string id = food.ItemID!, detail = $"{id}-{EnumExtensions.EnumToAssetName(m_CharacterId!)}";
        Telemetry.Feeding_Steps(TELEMETRY_SELECTED_FOOD, id, StableSaveManager.Instance.FoodFtuxComplete ? "False" : "True");
        VelmoraAnalyticsEvents.FruitsUsed.Add(id);
        StableDataManager.Instance.IncreaseAppetite(food.Character, food.ReplenishValue);
        if (food.Price >= 1) StableDataManager.Instance.UseFoodItem(id, 1);                 // free food is never used up
        m_HappinessMeter?.SetMeter(true);
        ReadAppetite();                                                                     // the meter rounds up if the horse is almost full
        m_JustFedCharacter = true;
        NotifyObservers(new[] { MOUTH_CHEW, id });
        FlyToMouth(eFoodId.SOFTFOOD.Exists(it => it.Value == id) ? m_SoftFoodSFX : m_CrunchyFoodSFX);
        RemoveCurrentItem();
        if (IsCharacterFull)
        {
            m_Appetite = 1;
            CustomAudioManager.Instance.PlayJingle(m_ChracterFullEnergyJingle);
            m_EmberMiniGameController?.StartMiniGame(eActivity.FOOD, detail);
            Telemetry.Feeding_Completed();
        }
        NotifyObservers(eStableFtuxStateId.ACTIVITY_COMPLETE);
    }

    public override void RemoveCurrentItem()
    {
        NotifyObservers(MOUTH_CLOSE);
        m_StableBaseTrayItem?.RefreshItem();
        m_SparkleParticleSystem?.Stop();
        m_RevealSmokeCloud?.Stop();
        DisableGodRays();
        base.RemoveCurrentItem();
    }
}
