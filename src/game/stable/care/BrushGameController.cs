using Velmora.Analytics;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>Brushing the horse clean: dirt fades where the brush moves.</summary>
public partial class BrushGameController : StableTouchableGameController
{
    public const string BRUSH_GAME_DONE_VO_EVENT = "BRUSH_GAME_DONE_VO_EVENT", MIN_DISTANCE_TO_EQUIP_KEY = "MinBrushDistanceToEquip",
        TELEMETRY_SELECTED_BRUSH = "selected_brush";
    const float ButtonMargin = 40;

    [Stored] public Vector3 m_IPhoneSpawnScale = new(1.2f, 1.2f, 1);
    [Stored] public Sound? m_CleanHorseJingle;
    [Stored] public float m_BrushSFXWaitTime = 0.5f, m_MinBrushDistanceToEquip = 2000;
    [Stored] public CharacterHairGroomingController? m_GroomingController;
    [Stored] public List<Node> m_Buttons = [];                                              // a waiting brush must not cover these
    readonly Timer m_BrushSFXTimer = new();
    readonly List<Hit> hits = [];
    List<CharacterChannelDirtController> m_CurrentDirtBoxes = [], touchedParts = [];
    float m_Cleaniness, m_TotalDragDistOnHorse;
    bool m_HasEquipedBrush, m_CompletedGame, hasPraised;

    public override bool IsItemWanted => HasItem && !GameEnd;
    public bool GameEnd => m_Cleaniness >= 1;
    protected override float IdleTimeout => GameEnd && StableSaveManager.Instance.BrushFtuxComplete ? 4 : base.IdleTimeout;
    public bool IsClean(eBodyPartId part) => m_CharacterId == null || StableDataManager.Instance.GetCleanliness(m_CharacterId, part) >= 1;
    CharacterHairGroomingController? Grooming => m_GroomingController;

    protected override void OnFirstFrame()
    {
        m_MinBrushDistanceToEquip = DataParser.GetSetting(MIN_DISTANCE_TO_EQUIP_KEY, m_MinBrushDistanceToEquip);
        m_BrushSFXTimer.StartTime = m_BrushSFXWaitTime;
        m_BrushSFXTimer.OnDone = StopSFX;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        m_BrushSFXTimer.Update();
    }

    /// <summary>The brush only returns by itself when nothing is left to brush.</summary>
    protected override void FlyToTray()
    {
        Praise();
        base.FlyToTray();
    }

    // Once per visit: the horse is clean.
    void Praise()
    {
        if (!hasPraised) NotifyObservers(VoiceoverEventHandler.BuildParameters(BRUSH_GAME_DONE_VO_EVENT, VoiceoverResourcesData.FTUX_06_GROOMING_DONE));
        hasPraised = true;
    }

    public override void Initialize(eCharacterId character)
    {
        base.Initialize(character);
        SetUpCleaniness();
    }

    // A horse that was already clean is not celebrated again.
    void SetUpCleaniness()
    {
        float stored = StableDataManager.Instance.GetCleanliness(m_CharacterId!);
        if (GameEnd && m_Cleaniness == stored) m_CompletedGame = true;
        m_Cleaniness = stored;
    }

    public override void NewItem(Node? item, StableBaseTrayItem? stableTrayDataItem, bool draggedFromTray) =>
        NewItem(item, stableTrayDataItem, draggedFromTray, playParticles: !draggedFromTray, resetTotalDrag: true);

    public void NewItem(Node? item, StableBaseTrayItem? brushTrayDataItem, bool draggedFromTray, bool playParticles, bool resetTotalDrag)
    {
        base.NewItem(item, brushTrayDataItem, draggedFromTray);
        if (m_CurrentItem == null) return;
        Rescale(m_IPhoneSpawnScale);
        brushTrayDataItem?.DataStableItem?.ItemSelectedPurchased();
        SetUpBrushSpecificParticles(CurrentItemId);
        SetUpCleaniness();
        m_HasEquipedBrush = false;
        if (!draggedFromTray && !GameEnd) NotifyInactivity(false, eActivity.BRUSH);
        if (resetTotalDrag) m_TotalDragDistOnHorse = 0;
        if (!playParticles) return;
        if (m_RevealSmokeCloud != null)
        {
            m_RevealSmokeCloud.Node.Position = Node.Position - 2 * Vector3.UnitZ;           // the brush would hide it
            m_RevealSmokeCloud.Play();
        }
        m_BrushParticleReveal?.Play();
        AudioManager.Instance.PlaySFX(m_ItemInSFX);
    }

    public override bool OnItemTouchBegin(Vector3 touchPosition)
    {
        Tween.KillAll(Node);
        bool isClaimed = base.OnItemTouchBegin(touchPosition);
        (previousStrokePosition, previousStrokeOffset) = (WorldPoint(touchPosition), default);
        NotifyInactivity(true, eActivity.BRUSH);
        Grooming?.SetEnabled(true);
        Grooming?.Reposition(touchPosition);
        return isClaimed;
    }

    public override void OnItemTouchMoved(Vector3 touchPosition)
    {
        base.OnItemTouchMoved(touchPosition);
        UpdateDirtChannels(touchPosition);
        SyncStrokeSound(WorldPoint(touchPosition));
        m_BrushSFXTimer.Restart();
        if (m_TotalDragDistOnHorse >= m_MinBrushDistanceToEquip && !m_HasEquipedBrush)
        {
            m_HasEquipedBrush = true;
            Telemetry.Grooming_Steps(TELEMETRY_SELECTED_BRUSH, CurrentItemId, StableSaveManager.Instance.BrushFtuxComplete ? "False" : "True");
            EquipBrush();
            if (GameEnd) CompleteActivity();
        }
        CheckToEndGame();
        Grooming?.Reposition(touchPosition);
    }

    void EquipBrush()
    {
        if (m_StableBaseTrayItem != null) StableDataManager.Instance.SelectItem(CurrentItemId, eActivity.BRUSH, m_StableBaseTrayItem.Character);
    }

    // The first touch of a part only begins a stroke; further ones on the same part clean it.
    void UpdateDirtChannels(Vector3 touchPosition)
    {
        if (m_CharacterCamera == null) return;
        var viewportPosition = CameraManager.Instance.MainCamera.WorldToViewport(WorldPoint(touchPosition));
        var cameraPosition = m_CharacterCamera.Node.Position;
        var ray = new Ray(cameraPosition, (m_CharacterCamera.ViewportToWorld(viewportPosition with { Z = 1 }) - cameraPosition).Normalized());
        hits.Clear();
        CollisionWorld.RayCast(ray, ~0, hits);
        touchedParts.Clear();
        foreach (var part in hits.Select(hit => hit.Collider.Node.Get<CharacterChannelDirtController>()).Append(Grooming?.RaycastHair(ray)))
        {
            if (part == null || touchedParts.Contains(part)) continue;
            if (!m_CurrentDirtBoxes.Remove(part)) part.BeginBrush(viewportPosition);
            else if (m_StableBaseTrayItem is BrushTrayDataItem brush)
                StableDataManager.Instance.IncreaseCleanliness(brush.Character, part.BodyPart, part.UpdateBrush(viewportPosition) * brush.CleaningMultiplierValue);
            touchedParts.Add(part);
        }
        if (touchedParts.Count == 0)
        {
            StopParticles();
            StopSFX();
        }
        else
        {
            if (m_BrushSparkle is { IsPlaying: false }) m_BrushSparkle.Play();
            PlaySFX();
            m_TotalDragDistOnHorse += m_DeltaDrag;
        }
        foreach (var formerPart in m_CurrentDirtBoxes) formerPart.EndBrush();
        (m_CurrentDirtBoxes, touchedParts) = (touchedParts, m_CurrentDirtBoxes);
    }

    public override void OnItemTouchEnded(Vector3 touchPosition, bool draggedFromTray)
    {
        base.OnItemTouchEnded(touchPosition, draggedFromTray);
        if (HasItem && StableDataManager.Instance.GetCleanliness(m_CharacterId!) < 1) NotifyInactivity(false, eActivity.BRUSH);
    }

    protected override void Release()
    {
        StopParticles();
        StopSFX();
        m_BrushSFXTimer.Stop();
        Grooming?.SetEnabled(false);
        base.Release();
    }

    /// <summary>Leaves the brush floating, but never over a button, where it would catch all taps.</summary>
    public override void Float()
    {
        base.Float();
        if (m_CurrentItem == null || m_SpawnLocation == null || m_Collider?.Bounds is not { } bounds) return;
        bounds.Size += new Vector3(2 * ButtonMargin);                                       // only their centers are checked
        if (m_Buttons.Exists(it => bounds.Contains(it.Position with { Z = bounds.Center.Z })))
            Tween.Move(Node, m_SpawnLocation.Position with { Z = Node.Position.Z }, 0.4f).With(Ease.InOutQuad);
    }

    protected override void NotifyIfStillInGame()
    {
        if (!GameEnd || !m_HasEquipedBrush) base.NotifyIfStillInGame();
    }

    void CheckToEndGame()
    {
        SetUpCleaniness();
        if (!GameEnd || m_CompletedGame) return;
        Grooming?.ForceFinish();
        Telemetry.Grooming_Completed();
        m_HasEquipedBrush = true;
        string detail = m_StableBaseTrayItem == null ? "" : $"{CurrentItemId}-{EnumExtensions.EnumToAssetName(m_CharacterId!)}";
        EquipBrush();
        ReturnToTray();
        m_EmberMiniGameController?.StartMiniGame(eActivity.BRUSH, detail);
        CustomAudioManager.Instance.PlayJingle(m_CleanHorseJingle);
        m_CompletedGame = true;
        if (CustomSaveManager.Instance is { HasBrushSparklesVOPlayed: false, HasHeardCleanVO: false } saveManager && StableSaveManager.Instance.BrushFtuxComplete
            && eBrushId.COLOURED_VARIANTS.Contains(StableDataManager.Instance.GetSelectedBrush(m_CharacterId!)))                // only these sparkle
        {
            saveManager.HasBrushSparklesVOPlayed = true;
            NotifyObservers(VoiceoverEventHandler.BuildParameters(BRUSH_GAME_DONE_VO_EVENT, "BRUSH_SPARKLES", null,
                _ => saveManager.HasHeardCleanVO = FlowManager.Current?.CurrentView is StableView { IsIdle: true }));  // repeated after the next launch if cut off
        }
        else if (StableSaveManager.Instance.BrushFtuxComplete) Praise();
        CompleteActivity();
    }

    void CompleteActivity()
    {
        hasPraised |= !StableSaveManager.Instance.BrushFtuxComplete;                        // the lesson has its own praise
        NotifyObservers(eStableFtuxStateId.ACTIVITY_COMPLETE);
    }

    public override void RemoveCurrentItem()
    {
        Tween.KillAll(Node);                                                                // the next one gets its own position
        m_StableBaseTrayItem?.DataStableItem?.UnSelectItem();
        base.RemoveCurrentItem();
        Destroy(m_BrushParticleReveal?.Node);
        Destroy(m_BrushSparkle?.Node);
        (m_BrushParticleReveal, m_BrushSparkle) = (null, null);
        NotifyInactivity(true, eActivity.BRUSH);                                            // "rub here" needs a brush
    }

    public void ResetDebug(eCharacterId character)
    {
        Initialize(character);
        m_CompletedGame = false;
        Grooming?.ResetDebug();
    }
}
