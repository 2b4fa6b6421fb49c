using System.Collections;
using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.Types.Coroutines;
using Vorel.UI.Components;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>Store page: presents a horse and what it can do, and sells it for embers.</summary>
public class StoreView : View
{
    /// <summary>The parts of a frame for one aspect ratio.</summary>
    public readonly record struct sPackLayout(float Resolution, Node FrameAnchor,
        BoundedText CharacterTitle, Renderer CharacterImage, BoxCollider BuyButtonCollider);

    public const string EMBER_STORE_KEY = "EMBER_STORE", PARAM_KEY_CHARACTER_ID = "CHARACTER_ID", PARAM_KEY_UNLOCKED_PACKS = "UNLOCKED_PACK_NAMES";
    public const string FLOW_ACTION_CLOSE = "CLOSE", STORE_OPEN_VO_EVENT = "STORE_OPEN_VO_EVENT", CHARACTER_PACK_NAME = "Prefabs/Characters/Store/{0}";

    [Stored] public Node m_TouchBlocker = null!, m_ContentAnchor = null!;
    [Stored] public List<UIPanel> m_Panels = [];
    [Stored] public UIButton? m_CloseButton, m_BackgroundCloseButton;
    [Stored] public StoreEmberButton m_StoreEmberButton = null!;
    [Stored] public EmberUIController? m_EmberUIController;
    [Stored] public Sound? m_PurchaseJingle;
    readonly List<string> m_NewlyUnlockedPacks = [];
    List<string> m_AlreadyUnlockedPacks = [];
    Node? m_CharacterPanel;
    eCharacterId? m_CharacterId;
    int m_PanelsCurrentlyAnimating;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        m_CharacterId = parameters?.GetValueOrDefault(PARAM_KEY_CHARACTER_ID) switch { eCharacterId id => id, string text => (eCharacterId)text, _ => null };
        m_AlreadyUnlockedPacks = [.. StoreExtensions.GetUnlockedCharacters().Select(it => it.Value)];
        EnableCorrectPackLayout();
        m_CloseButton?.ButtonFiredResponse += ClosePopup;
        m_BackgroundCloseButton?.ButtonFiredResponse += ClosePopup;
        foreach (var panel in m_Panels) panel.PanelAnimationComplete += OnPanelDoneAnimating;
        m_TouchBlocker.Active = true;
        bool isForSale = parameters?.GetValueOrDefault(EMBER_STORE_KEY) is int && m_CharacterId is not null;
        m_StoreEmberButton.Node.Active = isForSale;
        if (!isForSale) return;
        m_StoreEmberButton.Initialize((int)parameters![EMBER_STORE_KEY]!, m_CharacterId!);
        m_StoreEmberButton.RegisterObserver(this);
    }

    public void EnableCorrectPackLayout()
    {
        if (m_CharacterId is null || Resources.Load<Node>(string.Format(CHARACTER_PACK_NAME, m_CharacterId.Value.EnumToAssetName())) is not { } template)
            return;
        m_CharacterPanel = Copy(template, m_ContentAnchor);
        m_CharacterPanel.LocalPosition = default;
    }

    protected override void StartOpeningSequence()
    {
        base.StartOpeningSequence();
        this.StartStoppableCoroutine(StartPanelAnimation(true, true));
    }

    /// <summary>Ignored while the panels are still moving.</summary>
    public IEnumerator StartPanelAnimation(bool show, bool forceYield)
    {
        if (m_Panels.Count == 0) OnPanelDoneAnimating(!show);
        if (m_Panels.Count == 0 || m_PanelsCurrentlyAnimating > 0) yield break;
        if (forceYield) yield return null;
        m_PanelsCurrentlyAnimating = m_Panels.Count;
        foreach (var panel in m_Panels)
        {
            if (show) panel.Show();
            else panel.Hide();
        }
    }

    public void OnPanelDoneAnimating(bool isHidden)
    {
        if (--m_PanelsCurrentlyAnimating > 0) return;
        m_PanelsCurrentlyAnimating = 0;
        if (isHidden) OnPanelsHidden();
        else OnPanelsShowing();
    }

    public void OnPanelsShowing()
    {
        m_TouchBlocker.Active = false;
        NotifyObservers(VoiceoverEventHandler.BuildParameters(STORE_OPEN_VO_EVENT, m_CharacterId));
    }

    public void ClosePopup()
    {
        if (m_TouchBlocker.Active) return;                                                 // still opening, or already closing
        m_StoreEmberButton.EmberButton.CancelButton();
        m_StoreEmberButton.EmberButton.IsEnabled = false;                                  // it slides out with the page
        m_TouchBlocker.Active = true;
        VoiceoverManager.Instance.Stop();                                                  // else the next horse's name would not be heard
        this.StartStoppableCoroutine(StartPanelAnimation(false, true));
    }

    /// <summary>The back key closes the page with the same animation as its own button.</summary>
    public override bool OnTriggerAction(string? action, FlowParameters? parameters)
    {
        if (action == FLOW_ACTION_CLOSE && !m_TouchBlocker.Active)
        {
            ClosePopup();
            return false;
        }
        if (action == FLOW_ACTION_CLOSE) parameters?.TryAdd(PARAM_KEY_UNLOCKED_PACKS, m_NewlyUnlockedPacks);
        return base.OnTriggerAction(action, parameters);
    }

    public void OnPanelsHidden() => FlowManager.Instance.TriggerAction(FLOW_ACTION_CLOSE, new() { [PARAM_KEY_UNLOCKED_PACKS] = m_NewlyUnlockedPacks });

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        if (subject is not StoreEmberButton || args is not string horse) return;
        if (!m_NewlyUnlockedPacks.Contains(horse) && !m_AlreadyUnlockedPacks.Contains(horse))
        {
            CustomAudioManager.Instance.PlayJingle(m_PurchaseJingle);
            m_NewlyUnlockedPacks.Add(horse);
            PendingMoments.Add(eMoment.Door, horse);
        }
        m_StoreEmberButton.Node.Active = false;                                            // already paid
        ClosePopup();
    }

    protected override void OnFocusLost()
    {
        base.OnFocusLost();
        TouchManager.Instance.CancelAllTouches();
        SetUIActive(false);
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        SetUIActive(true);
        m_EmberUIController?.UpdateEmberCounter(0);
    }

    public void SetUIActive(bool isActive)
    {
        foreach (var part in (Component?[])[m_CloseButton, m_BackgroundCloseButton, m_EmberUIController])
            part?.Node.Active = isActive;
        m_StoreEmberButton.EmberButton.SetEnabled(isActive);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_CloseButton?.ButtonFiredResponse -= ClosePopup;
        m_BackgroundCloseButton?.ButtonFiredResponse -= ClosePopup;
        m_StoreEmberButton.UnregisterObserver(this);
        foreach (var panel in m_Panels) panel.PanelAnimationComplete -= OnPanelDoneAnimating;
    }
}
