using Velmora.Analytics;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>Carousel item: a horse in front of its stable.</summary>
public partial class CarouselScrollDataItem : ScrollDataItem, ISubject
{
    public const string EVENT_ENDLESS_MODE_UNLOCKED = "EventEndlessModeUnlocked";

    [Stored] public Node m_CharacterAnhcor = null!;
    [Stored] public StableAssetController? m_AssetController;
    [Stored] public UIButton m_StartGameButton = null!;
    [Stored] public MainMenuCharacterBehaviour? m_CharacterBehaviour;
    protected eCharacterId m_CharacterId = eCharacterId.LILY;
    protected CharacterData m_CharacterData = new();
    readonly List<IObserver> m_ObserverList = [];

    public bool IsInitialized { get; private set; }
    public eCharacterId CharacterId => m_CharacterId;
    public MainMenuCharacterBehaviour? Behaviour => m_CharacterBehaviour;
    public bool CanPlay => Behaviour is { IsReady: true };

    public virtual void RegisterObserver(IObserver observer)
    {
        if (!m_ObserverList.Contains(observer)) m_ObserverList.Add(observer);
    }

    public virtual void UnregisterObserver(IObserver observer) => m_ObserverList.Remove(observer);

    public virtual void NotifyObservers(object? args)
    {
        foreach (var observer in m_ObserverList.ToArray()) observer.OnNotify(this, args!);
    }

    public void RegisterVoiceoverEventHandler(VoiceoverEventHandler handler) => RegisterObserver(handler);
    public void UnregisterVoiceoverEventHandler(VoiceoverEventHandler handler) => UnregisterObserver(handler);

    public virtual void Initialize(int index)
    {
        if (IsInitialized) return;
        IsInitialized = true;
        m_CharacterId = ItemID!.AssetNameToEnum();
        m_CharacterData = new(m_CharacterId);
        if (m_CharacterBehaviour == null)
        {
            Log.Warning(m_CharacterId.Value + "'s CharacterBehaviour is null, loading dynamically.");
            LoadCharacter(m_CharacterId);
        }
        m_CharacterBehaviour?.Initialize(m_CharacterAnhcor, m_CharacterId, m_CharacterData);
        m_AssetController?.Initialize(index, m_CharacterId, () => { }, OnEndlessModeUnlocked);
        m_StartGameButton.ButtonFiredResponse += OnStartGameButtonFired;
    }

    void OnEndlessModeUnlocked() => NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_ENDLESS_MODE_UNLOCKED, m_CharacterId, null,
        _ => m_AssetController?.OnEndlessModeExplained()));

    public virtual void MoveForward(bool immediate, bool startNameVo)
    {
        Behaviour?.MoveForward(immediate);
        if (startNameVo || !CustomSaveManager.Instance.HasViewedStable) StartNameTimer();
    }

    public virtual void MoveBackward(bool immediate)
    {
        Behaviour?.MoveBackward(immediate);
        m_Timer.Stop();
    }

    /// <summary>Works once per visit: the handler is removed as soon as a press is accepted.</summary>
    public virtual void OnStartGameButtonFired()
    {
        if (!CanPlay || FlowManager.Current?.CurrentView is not MainMenuView { IsIdle: true } menu) return;
        m_StartGameButton.ButtonFiredResponse -= OnStartGameButtonFired;
        menu.Marketing.HideHubButton();
        FlowParameters parameters = new() { ["RideDefinition"] = RideDefinition.CreateRide(m_CharacterId, m_CharacterData) };
        CustomAudioManager.Instance.PlayCharacterSelectedJingle();
        Telemetry.Character_Selected(ItemID!);
        m_Timer.Stop();
        menu.DisplayUI(false);
        menu.GoToStableScene(parameters);
    }

    bool IsPayoffHorse => PayoffController.IsInPayoff && PayoffController.PayoffCharacter == m_CharacterId;

    public void StartPayoff()
    {
        if (IsPayoffHorse) m_AssetController?.StartPayoffSequence();
    }

    public void UpdateHighScore()
    {
        if (IsPayoffHorse) m_AssetController?.UpdateHighScore();
    }

    public void Refresh()
    {
        m_AssetController?.Refresh(m_CharacterId);
        Behaviour?.Refresh();
    }

    public void SetEnableHorseVisual(bool isVisible)
    {
        if (Behaviour is { } horse) horse.Node.Active = isVisible;
    }

    public void EnableFluff(bool isActive) => Behaviour?.ToggleAnimations(isActive);

    /// <summary>Used when the scene is built.</summary>
    public void SetupScrollDataItem(eCharacterId characterId)
    {
        m_AssetController?.SetupAllAssets(characterId);
        LoadCharacter(characterId);
    }

    public void LoadCharacter(eCharacterId characterId)
    {
        if (m_CharacterBehaviour != null) Destroy(m_CharacterBehaviour.Node);
        string path = string.Format(CharacterBehaviour.RESOURCE_PATH_FORMAT, CharacterBehaviour.MAIN_MENU_ID, characterId.Value.EnumToAssetName());
        if (Resources.Load<Node>(path) is not { } template) return;
        var horse = Copy(template, Node);
        horse.SetLayer(Layers.IndexOf("Character"), includeChildren: true);
        m_CharacterBehaviour = horse.Get<MainMenuCharacterBehaviour>();
    }
}
