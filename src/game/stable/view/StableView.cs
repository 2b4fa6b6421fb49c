using Velmora.Analytics;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>The stable: care for the horse, then ride. The other part: opening and closing, with their fades and zooms.</summary>
public partial class StableView : View
{
    public const string PLAY_ACTION = "PLAY", HOME_BUTTON = "STABLE_HOME_BUTTON", ITEM_PURCHASE_VIEW = "ITEM_PURCHASE_POPUP",
    HAPPINESS_VO_EVENT = "HAPPINESS_VO_EVENT",
        FIRST_TIME_VISIT_EVENT = "FIRST_TIME_VISIT_EVENT", ACTIVITY_CHANGED_EVENT = "ACTIVITY_CHANGED_EVENT", WHEEL_HINT_EVENT = "WHEEL_HINT_EVENT",
        PROMISED_ACTIVITY = "PROMISED_ACTIVITY";

    [Stored] public Node? m_CharacterAnchor;
    [Stored] public CharacterHairGroomingController? m_GroomingController;
    [Stored] public EmberUIController m_EmberUIController = null!;
    [Stored] public StableScrollItemController? m_StableScrollItemController;
    [Stored] public EmberMiniGameController? m_MiniGameController;
    [Stored] public StableHappinessMeterController? m_StableHappinessController;
    [Stored] public CharacterRotationController? m_CharacterRotation;
    [Stored] public FoodGameController? m_FoodGameController;
    [Stored] public BrushGameController? m_BrushGameController;
    [Stored] public DecorationItemManager? m_DecorationItemManager;
    [Stored] public StableHintManager? m_StableHintManager;
    [Stored] public StableBubbleHintManager? m_StableBubbleHintManager;
    [Stored] public StableFtuxContext? m_FtuxContext;
    [Stored] public StableRunUIButton? m_PlayButton;
    [Stored] public UIButton? m_HomeButton;
    [Stored] public ArmourEnhancementPanel? m_EnhancementPanel;
    [Stored] public ArmourLegend? m_EnhancementLegend;
    [Stored] public StableBackgroundSetUp? m_BackgroundSetUP;
    [Stored] public Sound? m_PlayButtonJingle;
    RideDefinition m_CurrentRide = null!;
    string m_CharacterId = eCharacterId.LILY;
    CharacterData m_CharacterData = new();
    StableCharacterBehaviour? m_CharacterBehaviour;
    bool m_ItemPurchased;
    string m_TransitionAction = "";

    public eCharacterId CharacterId => m_CurrentRide.CharacterId;
    public CharacterData CharacterData => m_CurrentRide.CharacterData;
    public StableHappinessMeterController? HappinessController => m_StableHappinessController;
    float Happiness => StableDataManager.Instance.GetHappinessPoints(CharacterId);

    void NotifyVoiceover(string eventKey, object? eventObject = null, Action? onEnd = null) =>
        NotifyObservers(VoiceoverEventHandler.BuildParameters(eventKey, eventObject, null, onEnd is null ? null : _ => onEnd()));

    public void LoadCharacter()
    {
        if (m_CharacterAnchor != null)
        {
            string name = EnumExtensions.EnumToAssetName(CharacterId);
            if (Resources.Load<Node>(string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.STABLE_ID, name)) is { } template)
                m_CharacterBehaviour = Copy(template, m_CharacterAnchor).Get<StableCharacterBehaviour>();
            if (m_CharacterBehaviour != null) SetUpCharacter(m_CharacterBehaviour, name);
        }
        m_GroomingController?.Initialize(CharacterId, CharacterData.Cleanliness);
    }

    void SetUpCharacter(StableCharacterBehaviour horse, string name)
    {
        horse.Node.Name = name + CharacterBehaviour.STABLE_ID;
        horse.Node.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        (horse.Node.LocalPosition, horse.Node.LocalRotation, horse.Node.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        horse.Initialize(CharacterId, CharacterData);
        if (m_FoodGameController != null)
        {
            m_FoodGameController.RegisterObserver(horse);
            m_FoodGameController.Initialize(CharacterId);
        }
        m_DecorationItemManager?.RegisterObserver(horse);
    }

    void UpdateCharacterData(eActivity activity, eCharacterId horse)
    {
        CharacterData.Update(CharacterId, true);
        if (activity == eActivity.ARMOR) m_CharacterRotation?.ResetRotation();              // turns the horse back to show what it wears now
    }

    /// <summary>Starts the ride. A hungry horse stays to eat.</summary>
    public void PlayGame()
    {
        float happiness = Happiness;
        if (happiness > 0)
        {
            m_TransitionAction = PLAY_ACTION;
            m_PlayButton!.IsEnabled = false;                                            // not grayed out, as the tap was accepted
            CharacterData.Update(CharacterId, false);                                       // armor may still be hidden in its smoke
            if (!FlowManager.Instance.TriggerAction(PLAY_ACTION, new() { ["RideDefinition"] = m_CurrentRide })) m_PlayButton.SetEnabled(true);
            CustomAudioManager.Instance.PlayJingle(m_PlayButtonJingle);  // last: it cuts off lines whose callbacks check whether the player is leaving
            return;
        }
        HappinessController?.LowEnergy();
        NotifyVoiceover(HAPPINESS_VO_EVENT, happiness);
    }

    void HomeButtonTapped() => m_TransitionAction = HOME_BUTTON;

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is not StableScrollItemController tray) return;
        if (args is StableScrollItemController.EVENT_ON_ACTIVITY_CHANGED) OnActivityChanged(tray.CurrentActivity);
        else if (args is StableScrollItemController.EVENT_ON_ACTIVITY_LEFT) NotifyVoiceover(ACTIVITY_CHANGED_EVENT);  // cancels its lines at once
        else if (args is Dictionary<string, object?> table && table.TryGetValue(StableScrollItemController.UNLOCKED_TRAY_ITEM, out object? id))
            m_CharacterBehaviour?.OnItemUnlocked(id?.ToString() ?? "", UpdateSelectionStates);
    }

    void OnActivityChanged(eActivity activity)
    {
        VelmoraAnalyticsEvents.AddStableMenuVisited(activity.ToString());
        Reminder.Task = null;                                                           // the last shelf's task no longer applies
        NotifyVoiceover(ACTIVITY_CHANGED_EVENT);                                        // nor do its pending lines
        var saveManager = CustomSaveManager.Instance;
        if (activity == eActivity.ARMOR && !saveManager.HasViewedArmour) Introduce(() => saveManager.HasViewedArmour = true);
        if (activity == eActivity.DECOR && !saveManager.HasViewedRoom) Introduce(() => saveManager.HasViewedRoom = true);

        bool isBrushing = activity == eActivity.BRUSH, isArmour = activity == eActivity.ARMOR;
        m_CharacterBehaviour?.OnActivityChanged(!isBrushing, isBrushing);
        if (isArmour) m_EnhancementPanel?.Enable(null);
        else
        {
            m_EnhancementPanel?.Disable(false, null);
            m_EnhancementLegend?.SetEnabled(false);
        }
        if (m_CharacterRotation == null) return;
        m_CharacterRotation.BrushRotate = isBrushing;
        m_CharacterRotation.IsEnabled = isArmour;

        void Introduce(Action onHeard) => NotifyVoiceover(ACTIVITY_CHANGED_EVENT, activity, () =>
        {
            onHeard();
            if (m_StableScrollItemController?.HasAvailableItem(activity) == false) Reminder.CancelInstruction();  // not repeated if nothing is affordable
        });
    }

    public void RefreshItems(bool forced)
    {
        if (m_StableScrollItemController?.ScrollData is not StableScrollData data || (!m_ItemPurchased && !forced)) return;
        m_ItemPurchased = false;
        data.Refresh();
    }

    public void UpdateSelectionStates() => (m_StableScrollItemController?.ScrollData as StableScrollData)?.UpdateSelectionStates();
}
