using Vorel.Patterns.Observer;
using Vorel.Sprites;
using eActivity = Velmora.ActivityScrollableObject.eActivity;

namespace Velmora;

/// <summary>An icon of what would help before the next ride, and the speech that explains it.</summary>
public class FailedRunNotification : Subject
{
    public enum NotificationState { NONE, NO_ENERGY, NEW_ITEM, EQUIP_ARMOUR, MULTIPLE_FAILS }

    public const string EVENT_FAILED_RUN_NOTIFICATION = "FailedRunNotification", NOTIFICATION_STATE = "NOTIFICATION_STATE", ICON_NAME = "Notification_{0}";

    [Stored] public Pulse? m_StableButtonPulse;
    [Stored] public Particles? m_StableButtonEffect;
    [Stored] public VorelSprite? m_Icon;

    BouncyScale? m_BounceIn;
    eCharacterId? horseId;
    NotificationState m_State;

    public bool HasNotification => m_State is NotificationState.NO_ENERGY or NotificationState.NEW_ITEM or NotificationState.EQUIP_ARMOUR;
    public NotificationState State => m_State;
    /// <summary>The stable activity that the icon points to.</summary>
    public eActivity Activity { get; private set; } = eActivity.NONE;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_BounceIn = Node.Get<BouncyScale>();
        if (m_BounceIn != null) m_BounceIn.Initialize(true);
    }

    public void Initialize(bool hasLowEnergy, eCharacterId characterId, int funds, IReadOnlyCollection<eArmourId> equippedArmours, bool hasMultipleFails)
    {
        var stable = StableDataManager.Instance;
        horseId = characterId;
        if (hasLowEnergy)
            Set(NotificationState.NO_ENERGY, eActivity.FOOD);
        else if (stable.CanAffordCheapestArmour(characterId, funds))
            Set(hasMultipleFails ? NotificationState.EQUIP_ARMOUR : NotificationState.NEW_ITEM, eActivity.ARMOR);
        else if (stable.CanAffordCheapestDecor(characterId, funds))
            Set(hasMultipleFails ? NotificationState.MULTIPLE_FAILS : NotificationState.NEW_ITEM, eActivity.DECOR);
        else if (stable.CanAffordCheapestBrush(funds))
            Set(hasMultipleFails ? NotificationState.MULTIPLE_FAILS : NotificationState.NEW_ITEM, eActivity.BRUSH);
        else if (hasMultipleFails && eArmourId.GetCharacterArmours(characterId).Exists(it => stable.IsPurchased(it) && IsBare(eArmourId.GetBodyPart(it))))
            Set(NotificationState.EQUIP_ARMOUR, eActivity.ARMOR);

        bool IsBare(eBodyPartId part) => equippedArmours.All(it => eArmourId.GetBodyPart(it) != part);
    }

    void Set(NotificationState state, eActivity activity)
    {
        (m_State, Activity) = (state, activity);
        SetIcon(activity);
    }

    public void SetIcon(eActivity activity) => m_Icon?.SwitchSprite(string.Format(ICON_NAME, activity));

    public void Show()
    {
        if (m_State == NotificationState.NONE) return;
        if (m_State == NotificationState.NO_ENERGY) m_BounceIn?.StartBounce(() =>
        {
            if (m_StableButtonPulse != null) m_StableButtonPulse.IsEnabled = true;
        });
        else
        {
            if (m_StableButtonEffect != null) m_StableButtonEffect.Play();
            m_BounceIn?.StartBounce(null);
        }
        PlayVO();
    }

    public void PlayVO() =>
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_FAILED_RUN_NOTIFICATION,
            new Dictionary<string, object?> { [NOTIFICATION_STATE] = m_State, [FailedRunPopupView.FAILED_RUN_CHARACTER] = horseId }));
}
